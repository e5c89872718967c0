#pragma once
#include "enum/LeaderboardEnum.h"
#include "presenter/ICastovarPresenter.h"

class LeaderboardVO;

// For the leaderboards.
class ILeaderboardPresenter : public ICastovarPresenter {
public:
    virtual LeaderboardEnum::Type currentLeaderboardType() const = 0;
    virtual LeaderboardEnum::Scope currentLeaderboardScope() const = 0;

    // getLeaderboardData() and getLeaderboardDataByType() return null, and request the data, if it isn't there yet.
    virtual const LeaderboardVO* getLeaderboardData() = 0;
    // also makes this leaderboard the current one
    virtual const LeaderboardVO* getLeaderboardDataByType(LeaderboardEnum::Type type, LeaderboardEnum::Scope scope) = 0;
    virtual void addOnLeaderboardDataUpdatedListener(const Listener<const LeaderboardVO&>& listener) = 0;

    virtual void requestPlayer(const std::string& playerKey, const std::string& nameSearch = "") = 0;
    virtual std::string getSectorName(const std::string& id) const = 0;
};
