#pragma once
#include <map>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/leaderboard/LeaderboardVO.h"

struct LeaderboardResponse;

// Every leaderboard that the player has looked at: types and scopes are LeaderboardEnum's.
class LeaderboardModel : public Model {
public:
    int lastRequestedType = LeaderboardEnum::BASE_RATING;
    int lastLeaderboardScope = LeaderboardEnum::PLAYER_GLOBAL;

    // None when it has to be asked for (again).
    const LeaderboardVO* getLeaderboardData() const {
        auto found = _leaderboards.find({lastLeaderboardScope, lastRequestedType});
        return found == _leaderboards.end() || found->second.needsUpdate() ? nullptr : &found->second;
    }
    const LeaderboardVO* getLeaderboardDataByType(int type, int scope) {
        lastRequestedType = type;
        lastLeaderboardScope = scope;
        return getLeaderboardData();
    }

    void updateLeaderboardEntry(const LeaderboardResponse& response);
    Signal<const LeaderboardVO&> onLeaderboardDataUpdated;

private:
    std::map<std::pair<int, int>, LeaderboardVO> _leaderboards;  // by scope and type
};
