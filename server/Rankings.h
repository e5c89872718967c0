#pragma once
#include "server/Desk.h"
#include "server/Rules.h"
#include "server/World.h"
#include "service/server/outgoing/LeaderboardRequests.h"

struct LeaderboardPlayerData;

// Who is how good at what, and who everybody is.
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
