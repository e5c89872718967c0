/*
 * Founds bases on a practice server through test players, who send protocol messages and check the
 * answers that come back. A player first settles or enters, and the baseline received then is the
 * reference for the later checks. Some cases hold that baseline against the prototype tables,
 * others against a newer baseline after a sign-in or a mission. Within a case the players share
 * one server, so a name used by one is taken for the next.
 */
#include <doctest/doctest.h>

#include <set>

#include "enum/FactionEnum.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseGrid.h"
#include "platform/Network.h"
#include "service/server/incoming/MailResponses.h"
#include "service/server/incoming/ProxyResponses.h"
#include "service/server/incoming/UniverseResponses.h"
#include "service/server/outgoing/MailRequests.h"
#include "tests/server/Commander.h"

TEST_CASE("new captain: the base is complete, and all its buildings stand in valid places") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    auto baseline = player->settle("Ada");

    // One grid serves the whole loop, so a building is tested against those placed before it, not
    // just against the bounds.
    StarbaseGrid grid;
    for (auto& data : baseline->buildings) {
        CAPTURE(data->type);
        CAPTURE(data->baseX);
        CAPTURE(data->baseY);
        BuildingVO building;
        building.importData(*data, PrototypeModel::instance().getBuildingPrototype(data->type));
        CHECK(grid.addToGrid(building) == StarbaseGrid::ALL_CLEAR);
    }
    for (const char* type :
         {"CommandCenter", "ConstructionBay", "Dock", "ReactorStation", "ResourceDepot", "Surveillance",
          "OfficersLounge", "Academy", "WeaponsDesignFacility", "DefenseDesignFacility", "AdvancedTechFacility",
          "ShipDesignFacility", "PointDefensePlatform", "ShieldGenerator", "Pylon", "StarbasePlatformA"})
        CHECK_MESSAGE(buildingOf(*baseline, type), type);
    player->signIn();
    CHECK(player->next<StarbaseBaselineResponse>()->buildings.size() == baseline->buildings.size());
    CHECK(baseline->fleets.size() == 5);
    CHECK(baseline->fleets[0]->level > 0);
    CHECK(baseline->research.size() > 20);
    CHECK(baseline->buffs.size() == 2);
    CHECK(baseline->offers.empty());  // the practice server sells no palladium
    CHECK(baseline->tradeRoutes.size() == 5);
    CHECK(baseline->bases[0]->stock.credits > 0);

    player->send(UniverseCreateCharacterRequest());  // a second click: the server must not ask for a character again
    // Silence cannot be awaited, so the time sync sent afterwards acts as a marker. Once its
    // answer is heard, the create request has had its turn, provided the server handles messages
    // in order.
    player->send(TimeSyncRequest());
    runUntil([&] { return player->heard(TimeSyncResponse::PROTOCOL, TimeSyncResponse::HEADER); });
    using Asks = UniverseNeedCharacterCreateResponse;
    CHECK_FALSE(player->heard(Asks::PROTOCOL, Asks::HEADER));

    auto rival = make<TestPlayer>(practice);
    rival->enter("Ada");  // the name is taken
    CHECK(rival->next<UniverseNeedCharacterCreateResponse>());
    // The first prompt greets any newcomer; only this second one shows that the name was refused.
    CHECK(rival->next<UniverseNeedCharacterCreateResponse>());
}

TEST_CASE("new captain: a grown one has the research for all own ships and modules") {
    ManualClock clock;
    PracticeServer practice;
    for (auto [faction, race] : {std::pair{FactionEnum::VUR, "Terran_Female2"},
                                 {FactionEnum::ZAVOVOVUDIV, "Veil_Female1"},
                                 {FactionEnum::ZIRIRAZA, "Regula_Female2"}}) {
        auto player = make<TestPlayer>(practice);
        player->faction = faction;
        player->race = race;
        // The faction makes the name unique, because all three captains live on the same server.
        auto baseline = player->settle(std::string("Ada ") + faction);
        auto& tables = PrototypeModel::instance();
        auto know = [&](const IPrototype& used) {
            const std::string research = used.getUnsafeValue("requiredResearch").text();
            const bool known = std::ranges::count(baseline->research, research, &ResearchData::prototype) > 0;
            // An item without required research passes. The inner parentheses are needed, since
            // doctest cannot take apart a bare || expression.
            CHECK_MESSAGE((research.empty() || known), research);
        };
        for (auto& ship : baseline->ships) {
            know(*tables.getShipPrototype(ship->prototype));
            // The set starts empty for each ship, so two ships may carry the same category.
            std::set<std::string> kinds;  // unique categories: a ship carries one module of each
            for (auto& fitted : ship->modules) {
                // REQUIRE ends the case here, so an empty name never reaches the prototype lookup.
                REQUIRE_FALSE(fitted.module.empty());
                auto module = tables.getWeaponPrototype(fitted.module);
                know(*module);
                const std::string kind = module->getUnsafeValue("uniqueCategory").text();
                // insert() reports false in second for a category already present: of two modules
                // sharing one, the first passes and the second fails. Modules without a category
                // skip the insert and may repeat.
                CHECK_MESSAGE((kind.empty() || kinds.insert(kind).second), kind);
            }
        }
        for (auto& building : baseline->buildings)
            for (auto& fitted : building->modules) know(*tables.getWeaponPrototype(fitted.module));
    }
}

TEST_CASE("server texts: they are in the player's language, or in English if that is unknown") {
    struct Speaker {
        const char *tag, *welcome;
    };
    ManualClock clock;
    PracticeServer practice;
    // The first entry spells out Speaker so that the list's type can be deduced; the bare braces
    // after it convert to that type. The regional tag de-AT must find the German text, while a tag
    // shaped like a path must fall back to English.
    for (auto [tag, welcome] : {Speaker{"de-AT,en;q=0.5", "Willkommen in der Nachbarschaft"},
                                {"../en", "Welcome to the neighborhood"},
                                {"", "Welcome to the neighborhood"}}) {
        // This setting is shared, not per player, so it has to be in place before the player
        // enters.
        network().language = tag;
        auto player = make<TestPlayer>(practice);
        player->enter(std::string("Ada") + tag);
        player->next<StarbaseBattleAlertResponse>();
        player->send(MailRequestInboxRequest());
        CHECK(player->next<MailInboxResponse>()->mailData.back()->subject == welcome);
    }
}

// The fixture supplies player and baseline. The baseline keeps the state at founding, which the
// reward checks at the end compare against.
TEST_CASE_FIXTURE(Beginner,
                  "new captain: a beginner gets a small base and the training, which pays its rewards if skipped") {
    CHECK(baseline->buildings.size() == 5);
    CHECK(baseline->ships.size() == 3);
    // Must hold before missions[0] is read.
    REQUIRE(baseline->missions.size() == 1);
    CHECK(baseline->missions[0]->missionPrototype == "FTE_VUR_Intro");

    StarbaseMissionStepRequest step;
    step.missionPrototype = "FTE_VUR_Intro";
    step.progress = 1;
    player->begin(step);
    StarbaseMissionAcceptRewardsRequest reward;
    // The reward request needs the id from the completion message, so the step has to be sent
    // first.
    reward.missionPersistence = player->next<StarbaseMissionCompleteResponse>()->missionPersistence;
    player->begin(reward);
    auto update = player->next<StarbaseBaselineResponse>();
    CHECK(update->missions.back()->missionPrototype == "FTE_VUR_Starting_Mission");

    player->send(StarbaseSkipTrainingRequest());
    // The update held from before already has missions, so a new one must be fetched before the
    // test. Baselines without missions are passed over.
    do update = player->next<StarbaseBaselineResponse>();
    while (update->missions.empty());
    CHECK(update->missions.back()->missionPrototype == "VUR_Ch0_M1");
    // at() throws if this baseline carries no player, where plain indexing would be undefined
    // behaviour.
    CHECK(update->players.at(0)->premium > baseline->players[0]->premium);
    CHECK(update->bases.at(0)->stock.credits > baseline->bases[0]->stock.credits);
}

TEST_CASE_FIXTURE(Beginner, "training: it also ends when the command center grows") {
    // The order matters: the shipyard is upgraded first to meet the center's requirement.
    for (const char* kind : {"ConstructionBay", "CommandCenter"}) {  // the center needs a better shipyard
        StarbaseUpgradeBuildingRequest upgrade;
        upgrade.buildingPersistence = buildingOf(*baseline, kind)->id;
        upgrade.expectedCost.hardCurrencyCost = 1;
        player->begin(upgrade);
    }
    // The upgrades may also bring baselines that carry no missions, and back() on an empty list is
    // undefined, so the loop waits for one that has some.
    auto update = player->next<StarbaseBaselineResponse>();
    while (update->missions.empty()) update = player->next<StarbaseBaselineResponse>();
    CHECK(update->missions.back()->missionPrototype == "VUR_Ch0_M1");
}
