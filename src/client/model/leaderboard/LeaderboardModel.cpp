/*
 * Files a response under its scope and type, then passes the refreshed board to the listeners.
 */
#include "model/leaderboard/LeaderboardModel.h"

#include "service/server/incoming/LeaderboardResponses.h"

void LeaderboardModel::updateLeaderboardEntry(const LeaderboardResponse& response) {
    const LeaderboardData& data = *response.leaderboardData;
    lastRequestedType = data.leaderboardType;
    lastLeaderboardScope = data.leaderboardScope;
    // Creates the board on the first response for this pair; later ones refill it.
    LeaderboardVO& leaderboard = _leaderboards[{data.leaderboardScope, data.leaderboardType}];
    leaderboard.update(data);
    onLeaderboardDataUpdated.dispatch(leaderboard);
}
