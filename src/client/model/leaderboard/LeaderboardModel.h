/*
 * Caches one board per pair of scope and type, and remembers which pair is selected. A caller
 * selects a pair, requests the data if it gets null, and receives the board by the signal once the
 * response is stored.
 */
#pragma once
#include <map>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/leaderboard/LeaderboardVO.h"

struct LeaderboardResponse;

// All leaderboards that the player has opened.
class LeaderboardModel : public Model {
public:
    LeaderboardEnum::Type lastRequestedType = LeaderboardEnum::BASE_RATING;
    LeaderboardEnum::Scope lastLeaderboardScope = LeaderboardEnum::PLAYER_GLOBAL;

    // Null if the data must be requested (again).
    const LeaderboardVO* getLeaderboardData() const {
        // A board that is too old counts as missing, although its rows stay stored until the next
        // response.
        auto found = _leaderboards.find({lastLeaderboardScope, lastRequestedType});
        return found == _leaderboards.end() || found->second.needsUpdate() ? nullptr : &found->second;
    }
    // The selection changes even if null is returned.
    const LeaderboardVO* getLeaderboardDataByType(LeaderboardEnum::Type type, LeaderboardEnum::Scope scope) {
        lastRequestedType = type;
        lastLeaderboardScope = scope;
        return getLeaderboardData();
    }

    void updateLeaderboardEntry(const LeaderboardResponse& response);
    Signal<const LeaderboardVO&> onLeaderboardDataUpdated;

private:
    std::map<std::pair<LeaderboardEnum::Scope, LeaderboardEnum::Type>, LeaderboardVO> _leaderboards;
};
