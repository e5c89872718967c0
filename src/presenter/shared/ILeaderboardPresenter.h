#pragma once
#include "presenter/ICastovarPresenter.h"

class LeaderboardVO;

// Behind the leaderboards: types and scopes are LeaderboardEnum's.
class ILeaderboardPresenter : public ICastovarPresenter {
public:
    virtual int currentLeaderboardType() const = 0;
    virtual int currentLeaderboardScope() const = 0;

    // None: it is on its way.
    virtual const LeaderboardVO* getLeaderboardData() = 0;
    virtual const LeaderboardVO* getLeaderboardDataByType(int type, int scope) = 0;  // from now on the current one
    virtual void addOnLeaderboardDataUpdatedListener(const Listener<const LeaderboardVO&>& listener) = 0;

    virtual void requestPlayer(const std::string& playerKey, const std::string& nameSearch = "") = 0;
    virtual std::string getSectorName(const std::string& id) const = 0;
};
