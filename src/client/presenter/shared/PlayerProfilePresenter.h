/*
 * Serves the window that shows a player's profile. Profiles are read from the PlayerModel; one
 * that isn't there is requested through the social controller, and its arrival is learned from the
 * model's signal. The questions about the user himself are answered from the current base, and
 * each has a plain answer for when there is none. Actions such as inviting, reporting, renaming or
 * moving the base are handed on to the controllers.
 */
#pragma once
#include "controller/ChatController.h"
#include "controller/SocialController.h"
#include "controller/TravelController.h"
#include "controller/transaction/TransactionController.h"
#include "model/chat/ChatModel.h"
#include "model/player/PlayerModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IPlayerProfilePresenter.h"

class PlayerProfilePresenter : public CastovarPresenter<IPlayerProfilePresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_chatController, _chatModel, _playerModel, _sectorModel, _socialController, _starbaseModel,
                     _transactionController, _travelController);
    }

    /* Only looks in the model and asks nobody. For a player who isn't there, add a listener and
       call requestPlayer(). */
    std::shared_ptr<PlayerVO> getPlayer(const std::string& key) const override { return _playerModel->getPlayer(key); }
    void requestPlayer(const std::string& key, const std::string& nameSearch) override {
        _socialController->leaderboardRequestPlayerProfile(key, nameSearch);
    }
    void addOnPlayerVOAddedListener(const Listener<PlayerVO&>& listener) override {
        _playerModel->onPlayerAdded.add(listener);
    }

    void allianceSendInvite(const std::string& key) override { _socialController->allianceSendInvite(key); }
    void reportPlayer(const std::string& key) override {
        _chatController->sendReportChat(key);
        /* A report also mutes the player. One who is muted already is left as he is. */
        if (!_chatModel->isMuted(key)) _chatModel->mutePlayer(key);
    }
    void gotoCoords(int x, int y, const std::string& sector) override { _travelController->gotoCoords(x, y, sector); }

    void renamePlayer(const std::string& name) override { _transactionController->starbaseRenamePlayer(name); }
    void relocateStarbase(const std::string& targetPlayer) override {
        _transactionController->starbaseRelocateStarbase(targetPlayer);
    }
    bool currentPlayerInABattle() const override {
        const auto& base = _starbaseModel->currentBase();
        /* True if either address is filled, so a battle at the base and an instanced mission both
           count. Without a base the answer is false. */
        return base && !(base->battleServerAddress.empty() && base->instancedMissionAddress.empty());
    }
    std::string getCurrentUsersHomeSector() const override {
        const auto& base = _starbaseModel->currentBase();
        /* Empty if there is no current base, so callers must be ready for a sector ID that matches
           nothing. */
        return base ? base->sectorID() : "";
    }
    bool isNeighbour(const PlayerVO& player) const override {
        const auto& base = _starbaseModel->currentBase();
        /* Both the sector and the position are passed on, since positions alone don't tell sectors
           apart. Without a base nobody is a neighbour. */
        return base && base->adjoins(player.baseSector, {player.baseXPos, player.baseYPos});
    }
    bool hasSectorSplitTestCohort(const std::string& sector) const override {
        /* Searches the destinations one by one by their IDs. */
        auto found = std::ranges::find(_sectorModel->destinations(), sector, [](auto& one) { return one->id; });
        /* The end is checked first, because an unknown sector has no record to read; it counts as
           having no cohort. */
        return found != _sectorModel->destinations().end() && (*found)->splitTestCohortPrototype;
    }

private:
    /* The pointers are null until inject() fills them, so no other method may be called before it.
       They aren't owned. */
    ChatController* _chatController = nullptr;
    ChatModel* _chatModel = nullptr;
    PlayerModel* _playerModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    SocialController* _socialController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
    TravelController* _travelController = nullptr;
};
