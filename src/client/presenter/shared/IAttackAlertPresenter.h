#pragma once
#include "presenter/ICastovarPresenter.h"

// For the alert that the player's base or fleet is in a battle.
class IAttackAlertPresenter : public ICastovarPresenter {
public:
    // An empty fleetID stands for one of the player's bases.
    virtual bool hasBattleEnded(const std::string& battleServerAddress, const std::string& fleetID = "") const = 0;
    virtual void joinBattle(const std::string& battleServerAddress, const std::string& fleetID = "") = 0;
    virtual void declineBattle(const std::string& battleServerAddress) = 0;
};
