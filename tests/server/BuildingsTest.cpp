/*
 * Plays a captain's base against a practice server and checks the rules for work on buildings:
 * repair, upgrade, research, recycling and moving. The first test reads the server's answers one
 * by one through TestPlayer. The others use Commander, whose ask() tells whether a request was
 * accepted and whose records then show the outcome. Two tests change the World while the server is
 * stopped, start it again and enter with the same guest id, so that what they check next comes
 * from the saved state.
 */
#include <doctest/doctest.h>

#include <set>

#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/prototype/PrototypeModel.h"
#include "tests/server/Commander.h"

using State = StarbaseTransactionStateEnum;

TEST_CASE("repair: each damaged building has a countdown of its own") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    auto baseline = player->settle("Eve");
    std::set<std::string> damaged;
    std::string ruin;
    for (auto& building : baseline->buildings) {
        if (building->currentHealth < 1) damaged.insert(building->id);
        if (building->currentHealth == 0) ruin = building->id;  // a turret with its gun
    }
    StarbaseRepairBaseRequest repair;
    repair.purchaseType = PurchaseTypeEnum::NORMAL;
    player->begin(repair);
    int seconds = 0;
    for (const char* part : {"PointDefensePlatform5", "SentinelMount2"})
        seconds += PrototypeModel::instance().getPrototypeByName(part)->getValue("repairTimeSeconds").integer();
    std::set<int> tokens;
    std::set<std::string> repaired;
    while (repaired.size() < damaged.size()) {
        auto answer = player->answer();
        // Other states of the same transactions come in between and don't count as a countdown.
        if (answer->state != State::TIMER_RUNNING) continue;
        repaired.insert(answer->id);
        if (answer->id == ruin) CHECK(answer->timeMS == 1000 * seconds);
        tokens.insert(answer->token);
    }
    CHECK(damaged.size() == 4);
    // The loop ends on the number of ids alone. This makes sure that they are the damaged
    // buildings and not others.
    CHECK(repaired == damaged);
    CHECK(tokens.size() == damaged.size());  // so that each has a countdown of its own
}

TEST_CASE("upgrade: it is also possible while the building is damaged, under repair or used for research") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    practice.stop([&](World& world) { world.find(captain->id())->player().premium = 1000; });
    practice.start();
    // Entering again fetches a new baseline; the old records would still show the former premium.
    captain->enter("", captain->player->guestID);
    StarbaseResearchRequest study;
    study.researchPrototype = "Tech_Railgun2";
    study.purchaseType = PurchaseTypeEnum::NORMAL;
    REQUIRE(captain->ask(study));
    auto grow = [&](const char* kind, PurchaseTypeEnum purchaseType) {
        StarbaseUpgradeBuildingRequest upgrade;
        // Looked up at each call, because an answer from the server replaces the building's
        // record.
        upgrade.buildingPersistence = captain->building(kind)->id;
        upgrade.purchaseType = purchaseType;
        upgrade.expectedCost.hardCurrencyCost = 50;
        return captain->ask(upgrade);
    };
    CHECK(grow("WeaponsDesignFacility", PurchaseTypeEnum::INSTANT));
    CHECK(grow("Dock", PurchaseTypeEnum::INSTANT));
    CHECK(captain->building("Dock")->currentHealth < 1);
    REQUIRE(grow("Dock", PurchaseTypeEnum::GET_RESOURCES));
    StarbaseCancelTransactionRequest cancel;
    // Must be read before the repair begins: `works` keeps one key for each building, and the
    // repair's answer for the dock would replace the upgrade's key.
    cancel.serverKey = captain->works[captain->building("Dock")->id];
    StarbaseRepairBaseRequest repair;
    repair.purchaseType = PurchaseTypeEnum::NORMAL;
    REQUIRE(captain->ask(repair));
    // With both works under way, the upgrade is the one shown. Once it is cancelled, the repair
    // that went on beneath it appears.
    CHECK(captain->building("Dock")->buildState == StarbaseBuildStateEnum::UPGRADING);
    captain->ask(cancel);
    CHECK(captain->building("Dock")->buildState == StarbaseBuildStateEnum::REPAIRING);
    CHECK(grow("Dock", PurchaseTypeEnum::INSTANT));
    CHECK(captain->building("Dock")->buildState == StarbaseBuildStateEnum::REPAIRING);
    CHECK(grow("Surveillance", PurchaseTypeEnum::GET_RESOURCES));
    // The type includes the level and stays the old one until the upgrade is done, so it can still
    // be read after the start.
    const std::string before = captain->building("Surveillance")->type;
    captain->play([&] { return captain->building("Surveillance")->currentHealth == 1; });
    CHECK(captain->building("Surveillance")->buildState == StarbaseBuildStateEnum::UPGRADING);
    captain->rest(24 * 3600);
    CHECK(captain->building("Surveillance")->buildState == StarbaseBuildStateEnum::DONE);
    CHECK(captain->building("Surveillance")->type != before);
    CHECK(captain->building("Dock")->currentHealth == 1);
}

TEST_CASE("research: one that the tables no longer have is paid back, and leaves the laboratory to others") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    StarbaseResearchRequest study;
    study.researchPrototype = "Tech_Railgun2";
    study.purchaseType = PurchaseTypeEnum::NORMAL;
    const double credits = captain->own->bases[0]->stock.credits;
    REQUIRE(captain->ask(study));
    CHECK(captain->own->bases[0]->stock.credits < credits);
    practice.stop(
        [](World& world) { world.findByName("Ida")->property->research.back()->prototype = "Tech_EnergyBarrier1"; });
    practice.start();
    captain->enter("", captain->player->guestID);
    CHECK(captain->own->bases[0]->stock.credits == credits);
    CHECK(captain->ask(study));
}

TEST_CASE("platforms: one that carries a building can't be recycled or moved") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    // A copy of the list, since ask() can replace or add records in the captain's own one. The
    // iterator and the loop below stay valid that way.
    const auto buildings = captain->own->buildings;
    const auto platform = std::ranges::find_if(
        buildings, [](auto& one) { return one->type == "StarbasePlatformB" && one->baseY == 320; });
    REQUIRE(platform != buildings.end());
    auto scrap = [&](const BuildingData& building) {
        StarbaseRecycleBuildingRequest request;
        request.buildingPersistence = building.id;
        return captain->ask(request);
    };
    StarbaseMoveBuildingRequest move;
    move.buildingKey = (*platform)->id;
    move.locationX = 290;
    move.locationY = 230;
    CHECK_FALSE(captain->ask(move));
    CHECK_FALSE(scrap(**platform));
    // Clears the whole row at 330, in front of the platform's 320, so that nothing stands on it
    // any more.
    for (const auto& turret : buildings)
        if (classOf(turret->type) == "PointDefensePlatform" && turret->baseY == 330) REQUIRE(scrap(*turret));
    // The same request as above, now accepted. Moving comes first, as a recycled platform couldn't
    // be moved.
    CHECK(captain->ask(move));
    CHECK(scrap(**platform));
}
