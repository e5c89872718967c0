#pragma once
#include <memory>

#include "presenter/ICastovarPresenter.h"

struct PlayerVO;

// For the profile of the signed-in player or of another player.
class IPlayerProfilePresenter : public ICastovarPresenter {
public:
    virtual std::shared_ptr<PlayerVO> getPlayer(const std::string& key) const = 0;
    virtual void requestPlayer(const std::string& key, const std::string& nameSearch = "") = 0;
    virtual void addOnPlayerVOAddedListener(const Listener<PlayerVO&>& listener) = 0;

    virtual void allianceSendInvite(const std::string& key) = 0;
    virtual void reportPlayer(const std::string& key) = 0;  // also hides the player's lines in the chat
    virtual void gotoCoords(int x, int y, const std::string& sector) = 0;

    // Renaming and moving cost palladium. The player's base moves next to that of another player of the same faction.
    // It can't move during a battle, nor if one of the two sectors is private (hasSectorSplitTestCohort).
    virtual void renamePlayer(const std::string& name) = 0;
    virtual void relocateStarbase(const std::string& targetPlayer) = 0;
    virtual bool currentPlayerInABattle() const = 0;
    virtual std::string getCurrentUsersHomeSector() const = 0;
    // whether the bases of both players already lie side by side
    virtual bool isNeighbour(const PlayerVO& player) const = 0;
    virtual bool hasSectorSplitTestCohort(const std::string& sector) const = 0;
};
