#pragma once
#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/LeaderboardRequests.h"

// Who is how good at what, and who everybody is.
class Rankings {
public:
    Rankings(Desk& desk, World& world);

private:
    void leaderboard(Captain& captain, LeaderboardRequest& request);
    void profile(Captain& captain, LeaderboardRequestPlayerProfileRequest& request);

    World& _world;
};
