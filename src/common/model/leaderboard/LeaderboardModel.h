#pragma once
#include <map>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/leaderboard/LeaderboardVO.h"

struct LeaderboardResponse;

// All leaderboards that the player has opened. Types and scopes are LeaderboardEnum values.
class LeaderboardModel : public Model {
public:
    int lastRequestedType = LeaderboardEnum::BASE_RATING;
    int lastLeaderboardScope = LeaderboardEnum::PLAYER_GLOBAL;

    // Null if the data must be requested (again).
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
