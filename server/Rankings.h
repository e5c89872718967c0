#pragma once
#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/LeaderboardRequests.h"

// Who is how good at what, and who everybody is.
class Rankings {
public:
    Rankings(Desk& desk, World& world);

private:
    void leaderboard(Account& captain, LeaderboardRequest& request);
    void profile(Account& captain, LeaderboardRequestPlayerProfileRequest& request);

    World& _world;
};
