#include "enum/LeaderboardEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "model/leaderboard/LeaderboardVO.h"
#include "model/prototype/PrototypeModel.h"
#include "server/World.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/outgoing/LeaderboardRequests.h"
#include "tests/server/Commander.h"

namespace {

struct Veteran {
    Veteran() { captain->enter("Ida"); }

    double score(std::string_view key) {
        captain->send(StarbaseAllScoresRequest());
        const auto answer = captain->player->next<StarbaseAllScoresResponse>();
        for (const auto& score : answer->scores)
            if (score->scoreKey == key) return score->value;
        return 0;
    }
    // As if he had done it long ago.
    void addScore(const std::string& key, double value) {
        const std::string guest = captain->player->guestID;
        practice.server->save();
        practice.server = nullptr;
        {
            World world(practice.options.state);
            world.findByName("Ida")->addScore(key, value);
            world.touch();
            world.save();
        }
        practice.start();
        captain->enter("", guest);
    }

    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<Commander> captain = make<Commander>(practice, clock);
};

}  // namespace

TEST_CASE_FIXTURE(Veteran, "what a board ranks, somebody has") {
    for (int scope : {LeaderboardEnum::PLAYER_GLOBAL, LeaderboardEnum::ALLIANCE_GLOBAL})
        for (int type = LeaderboardEnum::BASE_RATING; type <= LeaderboardEnum::WINS_VS_BASES; ++type) {
            const bool ofAlliances = type >= LeaderboardEnum::ALLIANCE_NUM_MEMBERS &&
                                     type <= LeaderboardEnum::ALLIANCE_AVERAGE_HIGHEST_FLEET_RATING;
            if (ofAlliances && scope == LeaderboardEnum::PLAYER_GLOBAL) continue;
            CAPTURE(scope);
            CAPTURE(type);
            LeaderboardRequest request;
            request.type = type;
            request.scope = scope;
            captain->send(std::move(request));
            LeaderboardVO board;
            board.update(*captain->player->next<LeaderboardResponse>()->leaderboardData);
            const auto& rows = scope == LeaderboardEnum::PLAYER_GLOBAL ? board.players() : board.alliances();
            auto best = std::ranges::find(rows, 1, [=](auto& row) { return row[type].rank; });
            REQUIRE(best != rows.end());
            CHECK((*best)[type].value > 0);
        }
}

TEST_CASE_FIXTURE(Veteran, "high achievements bring parts of a blueprint") {
    constexpr const char* THIRD = "Victor_3";
    const auto record = PrototypeModel::instance().getAchievementPrototypeByName(THIRD);
    addScore("Wins", record->getValue("scoreRequired").number());
    const double parts = score("BlueprintParts");
    for (int clicks = 0; clicks < 2; ++clicks) {
        StarbaseClaimAchievementRewardRequest claim;
        claim.achievement = captain->id() + ".achievement." + THIRD;
        captain->send(std::move(claim));
    }
    captain->keepPace();
    CHECK(score("BlueprintParts") == parts + record->getValue("blueprintRewardParts").integer());
}

TEST_CASE_FIXTURE(Veteran, "new sectors count once, and so does what is found in wrecks") {
    const std::string fleet = captain->fleet()->id, home = captain->own->bases[0]->sector->id;
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {fleet};
    REQUIRE(captain->ask(launch));
    captain->watchSector(home);
    auto nearest = [&](int type) {
        return std::ranges::find_if(captain->bodies, [=](auto& body) { return body.second->type == type; })->first;
    };
    captain->order(fleet, OrderEnum::SALVAGE, nearest(SectorEntityTypeEnum::DERELICT));
    captain->play([&] { return captain->fleet()->currentCargo > 0; });
    CHECK(score("ResourcesSalvaged") == captain->fleet()->currentCargo);

    const std::string there = home == "sector.2" ? "sector.3" : "sector.2";
    for (const std::string& to : {there, home, there}) {
        captain->watchSector(captain->fleet()->sector);
        captain->order(fleet, OrderEnum::TRANS_GATE_TRAVEL, nearest(SectorEntityTypeEnum::TRANS_GATE), to);
        captain->play([&] { return captain->fleet()->sector == to; });
        CHECK(score("SectorsVisited") == 1);
    }
}

TEST_CASE_FIXTURE(Veteran,
                  "a fleet that is at the goal before its captain has heard of the mission waits for his yes") {
    const std::string fleet = captain->fleet()->id;
    auto mission = [this] { return captain->own->missions.back(); };
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {fleet};
    REQUIRE(captain->ask(launch));
    captain->watchSector(mission()->sector);
    captain->play([this] { return !captain->markers.empty(); });
    captain->order(fleet, OrderEnum::WAYPOINT_TRAVEL, captain->markers.begin()->first);
    captain->play(600);
    CHECK(mission()->progress == 0);
    StarbaseMissionAcceptRequest yes;
    yes.missionPersistence = mission()->id;
    REQUIRE(captain->ask(yes));
    captain->play(2);
    CHECK(mission()->progress == 1);
}
