/*
 * Passes the members of the leaderboard requests to Fields, whose call order is the message's
 * layout.
 */
#include "service/server/outgoing/LeaderboardRequests.h"

#include "base/Fields.h"

void LeaderboardRequest::fields(Fields& f) {
    f.i32(type);
    f.i32(scope);
}

void LeaderboardRequestPlayerProfileRequest::fields(Fields& f) {
    f.str(playerKey);
    f.str(nameSearch);
}
