/*
 * Ties the ranking and profile requests to a desk: the handlers are private, so other code just
 * constructs the object, which reads the rules and holds a changeable world by reference.
 */
#pragma once
#include "server/Desk.h"
#include "server/Rules.h"
#include "server/World.h"
#include "service/server/outgoing/LeaderboardRequests.h"

struct LeaderboardPlayerData;

// The leaderboards of players and alliances, and the players' profiles.
class Rankings {
public:
    Rankings(Desk& desk, const Rules& rules, World& world);

private:
    void leaderboard(Account& captain, LeaderboardRequest& request);
    void profile(Account& captain, LeaderboardRequestPlayerProfileRequest& request);
    std::shared_ptr<LeaderboardPlayerData> recordOf(const Account& captain) const;

    const Rules& _rules;
    World& _world;
};
