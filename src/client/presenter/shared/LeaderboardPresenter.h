/*
 * Gives the view the leaderboard that was last chosen. The chosen type and scope are kept in the
 * LeaderboardModel and not here, so a query for another board first stores them there and then
 * reads the model. The social controller is asked for a board only when the model has none.
 */
#pragma once
#include "controller/SocialController.h"
#include "model/leaderboard/LeaderboardModel.h"
#include "model/sector/SectorModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/ILeaderboardPresenter.h"

class LeaderboardPresenter : public CastovarPresenter<ILeaderboardPresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_leaderboardModel, _sectorModel, _socialController);
    }

    LeaderboardEnum::Type currentLeaderboardType() const override { return _leaderboardModel->lastRequestedType; }
    LeaderboardEnum::Scope currentLeaderboardScope() const override { return _leaderboardModel->lastLeaderboardScope; }
    const LeaderboardVO* getLeaderboardData() override {
        const LeaderboardVO* board = _leaderboardModel->getLeaderboardData();
        /* The caller still gets null after this request. It has to listen with
           addOnLeaderboardDataUpdatedListener() to learn of the board. */
        if (!board) _socialController->leaderboardRequest(currentLeaderboardType(), currentLeaderboardScope());
        return board;
    }
    const LeaderboardVO* getLeaderboardDataByType(LeaderboardEnum::Type type, LeaderboardEnum::Scope scope) override {
        /* Both must be stored before the next call, which takes no arguments and reads them from
           the model. */
        _leaderboardModel->lastRequestedType = type;
        _leaderboardModel->lastLeaderboardScope = scope;
        return getLeaderboardData();
    }
    void addOnLeaderboardDataUpdatedListener(const Listener<const LeaderboardVO&>& listener) override {
        _leaderboardModel->onLeaderboardDataUpdated.add(listener);
    }

    void requestPlayer(const std::string& playerKey, const std::string& nameSearch) override {
        _socialController->leaderboardRequestPlayerProfile(playerKey, nameSearch);
    }
    std::string getSectorName(const std::string& id) const override { return _sectorModel->getSectorNameFromID(id); }

private:
    LeaderboardModel* _leaderboardModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    SocialController* _socialController = nullptr;
};
