#pragma once
#include "presenter/ICastovarPresenter.h"

class FleetVO;

// Behind the alert that the player's base or fleet is being fought.
class IAttackAlertPresenter : public ICastovarPresenter {
public:
    // Without a fleet it is one of his bases.
    virtual bool hasBattleEnded(const std::string& battleServerAddress, const std::string& fleetID = "") const = 0;
    virtual void joinBattle(const std::string& battleServerAddress, const std::string& fleetID = "") = 0;
    virtual void declineBattle() = 0;  // who waits for him there need wait no longer
    virtual void addFleetUpdateListener(const Listener<FleetVO*>& listener) = 0;
};
