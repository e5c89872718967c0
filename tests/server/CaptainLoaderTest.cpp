/*
 * Checks how the server copes, when it starts, with a saved state that names entries its tables
 * don't have, such as "Gone1". The tests with the fixture change the state of a stopped server,
 * start it again and compare what a new Commander is told with what was there before. Some also
 * open the copies that the server keeps of a state before it removes anything from it. The last
 * test begins with a state file instead and lets a battle go on after the loss.
 */
#include "model/transaction/TransactionVO.h"
#include "server/World.h"
#include "tests/server/Commander.h"

namespace {

// A captain after a month, whose saved state is changed before the server starts again.
struct Returning {
    Returning() { captain->enter("Ida"); }

    // Runs `change` on the saved state and comes back as the same captain. Inside, the name means
    // the parameter, not this method. The new Commander knows nothing from before, so whatever the
    // tests read afterwards was sent by the restarted server.
    void change(const std::function<void(World&, Account&)>& change) {
        // Copied first, because the Commander that holds the player is replaced before the id is
        // used.
        const std::string guest = captain->player->guestID;
        practice.stop([&](World& world) { change(world, *world.findByName("Ida")); });
        practice.start();
        captain = make<Commander>(practice, clock);
        captain->enter("", guest);
    }

    // The order matters: the captain is made from the clock and the server and keeps references to
    // both, so it has to be created last and destroyed first.
    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<Commander> captain = make<Commander>(practice, clock);
};

}  // namespace

TEST_CASE_FIXTURE(Returning, "missing entries: the price of works on them comes back, and nothing else is lost") {
    std::vector<std::shared_ptr<ShipData>> ships;
    unsigned palladium = 0;
    change([&](World&, Account& ida) {
        StarbaseBaselineResponse& own = *ida.property;
        // Shares the records with the account, so the changes made below show in `ships`, too. The
        // list itself keeps its length for the comparisons after the restart.
        ships = own.ships;
        auto& academy = *buildingOf(own, "Academy");
        auto& shield = *buildingOf(own, "ShieldGenerator");
        auto& pylon = *buildingOf(own, "Pylon");
        // Makes sure that there is a planned module to lose. This has to happen before the table
        // below takes references into these lists, as growing could move their elements.
        for (auto* planned : {&ships[2]->refitModules, &shield.refitModules}) planned->emplace_back();
        const struct {
            int request;
            std::string id;
            // A reference into the saved state: assigning to it in the loop is what makes the
            // entry go missing.
            std::string& entry;
            std::string key = "Gone1";
        } works[] = {
            {RequestEnum::STARBASE_BUILD_SHIP, ships[0]->id, ships[0]->prototype},
            {RequestEnum::STARBASE_REPAIR_FLEET, ships[0]->fleetOwner, ships[0]->prototype},
            {RequestEnum::STARBASE_BUILD_SHIP, ships[1]->id, ships[1]->modules.at(0).module},
            {RequestEnum::STARBASE_REFIT_SHIP, ships[2]->id, ships[2]->refitModules[0].module},
            {RequestEnum::STARBASE_REPAIR_BASE, pylon.id, pylon.type},
            {RequestEnum::STARBASE_UPGRADE_BUILDING, academy.id, academy.type, "Academy10"},  // has no next level
            {RequestEnum::STARBASE_REFIT_BUILDING, shield.id, shield.refitModules[0].module},
            {RequestEnum::STARBASE_RESEARCH, own.research[0]->id, own.research[0]->prototype},
            {RequestEnum::STARBASE_BUY_STORE_ITEM, own.buffs[0]->id, own.buffs[0]->prototype},
            {RequestEnum::STARBASE_NEGOTIATE_CONTRACT, own.tradeRoutes[0]->id, own.tradeRoutes[0]->factionPrototype},
            // The last one's palladium has brought goods, as in all contracts that end early.
            {RequestEnum::STARBASE_NEGOTIATE_CONTRACT, own.tradeRoutes[1]->id, own.tradeRoutes[1]->contractPrototype},
        };
        // Only the works from the table may be paid back, or the sum below would be wrong.
        ida.works.clear();
        unsigned price = 1;  // doubled for each work, so that the sum tells whose price is missing
        for (const auto& [request, id, entry, key] : works) {
            entry = key;
            auto& work = *ida.works.emplace_back(make<Work>());
            work.state->id = id;
            work.state->messageID = request;
            work.state->ends = Clock::epoch() + Rules::HOUR;
            work.paid.palladium = price;
            price *= 2;
        }
        // The eleven works cost 1, 2, 4 and so on up to 1024, which leaves `price` at 2048. 2048 /
        // 2 - 1 = 1023 is the sum of the first ten, so the last contract's 1024 isn't expected
        // back.
        palladium = ida.player().premium + price / 2 - 1;
        // These losses have no work and hence no price; the premium must not change because of
        // them.
        ships[3]->modules.at(0).module = own.blueprints[0]->blueprintPrototype = "Gone1";
        ida.prizes = {"Gone1"};
    });
    const StarbaseBaselineResponse& own = *captain->own;
    CHECK(own.players[0]->premium == palladium);
    CHECK(captain->works.empty());
    // The two that are gone fit ships 0 and 1, which were still being built. A ship whose refit is
    // called off stays, and ship 3 loses just the missing module.
    CHECK(own.ships.size() == ships.size() - 2);
    CHECK(byID(own.ships, ships[3]->id)->modules.size() == ships[3]->modules.size() - 1);

    // The next loss doesn't replace the copy from before the first one.
    change([&](World&, Account& ida) { ida.prizes = {"Gone1"}; });
    const auto copies = practice.copies();
    // The oldest copy comes first. It has all ships, while the second was taken at the next loss
    // and therefore lacks the two that went before.
    REQUIRE(copies.size() == 2);
    CHECK(World(copies[0]).findByName("Ida")->property->ships.size() == ships.size());
    CHECK(World(copies[1]).findByName("Ida")->property->ships.size() == ships.size() - 2);
}

TEST_CASE_FIXTURE(Returning, "missing entries: bases and fleets leave a missing sector, after a copy") {
    change([&](World&, Account& ida) {
        auto sector = make<SectorData>();
        sector->id = "sector.999";
        ida.base().sector = sector;
        ida.property->fleets[0]->sector = "sector.999";
    });
    CHECK(captain->own->bases[0]->sector->id == "sector.1");
    // A fleet without a sector is at its base, so it doesn't depend on the sector that is gone.
    CHECK(captain->fleet()->sector.empty());
    REQUIRE(practice.copies().size() == 1);
    // The copy was made before the repair of the state and still names the missing sector.
    CHECK(World(practice.copies()[0]).findByName("Ida")->base().sector->id == "sector.999");
}

TEST_CASE_FIXTURE(Returning, "missing entries: buildings fall to the highest level there is, and no goods are lost") {
    constexpr double CARGO = 1000;
    double before = 0;
    change([&](World&, Account& ida) {
        FleetData& fleet = *ida.property->fleets[0];
        fleet.sector = ida.base().sector->id;
        fleet.currentCargo = CARGO;
        for (auto& ship : ida.property->ships)
            if (ship->fleetOwner == fleet.id) ship->prototype = "Gone1";
        buildingOf(*ida.property, "CommandCenter")->type = "CommandCenter12";
        // "CommandCenter12" has a known class and can fall to level 10. "Gone6" belongs to no
        // class in the tables, so these buildings disappear.
        for (auto& building : ida.property->buildings)
            if (classOf(building->type) == "ResourceDepot") building->type = "Gone6";
        // Taken after the changes but before the server loads them, so it includes neither the
        // cargo nor any refund.
        before = ida.base().stock.goods();
    });
    CHECK(captain->fleet()->sector.empty());
    CHECK(captain->building("CommandCenter")->type == "CommandCenter10");
    CHECK_FALSE(captain->building("ResourceDepot"));
    // Looks at the server's state, since `owed` is part of the account and not of the property
    // that the captain is sent. Goods may be in the stock or still owed, so only the sum tells
    // whether any were lost.
    practice.stop([&](World& world) {
        const Account& ida = *world.findByName("Ida");
        // Includes the price of the ships' modules.
        CHECK(ida.base().stock.goods() + ida.owed.goods() > before + CARGO);
    });
}

TEST_CASE_FIXTURE(Returning, "missing entries: the story goes on with the next mission, also beyond its former end") {
    const struct {
        std::vector<std::string> saved;  // all but the last one are finished
        bool finished;                   // the last one, too
        std::string current;
    } stories[] = {
        {{"VUR_Ch3_M2", "VUR_Ch3_M9"}, false, "VUR_Ch3_M3"},
        {{"VUR_Ch3_M9"}, false, "VUR_Ch4_M1"},
        {{"VUR_Ch9_M9", "VUR_Ch10_M5"}, true, "VUR_Ch10_M6"},
        {{"VUR_Ch10_M6"}, true, "VUR_Ch10_M6"},
        {{"VUR_Ch10_M6", "VUR_Ch10_M7"}, false, "VUR_Ch10_M6"},
        {{"FTE_VUR_Intro", "FTE_VUR_Gone"}, false, "VUR_Ch0_M1"},  // a grown captain needs no training
        {{"FTE_VUR_Intro", "VUR_Ch3_M9"}, false, "VUR_Ch4_M1"},
    };
    for (const auto& [saved, finished, current] : stories) {
        CAPTURE(saved.back());
        change([&](World&, Account& ida) {
            // Each round starts from an empty list, so the rows don't depend on each other
            // although they share one captain.
            ida.property->missions.clear();
            for (const std::string& key : saved) {
                auto& mission = *ida.property->missions.emplace_back(make<MissionData>());
                mission.id = ida.newID("mission");
                mission.missionPrototype = key;
                mission.accepted = true;
                // For the first row this gives true for M2 and false for M9. It compares keys, so
                // a row must not name its last mission twice.
                mission.rewardAccepted = finished || key != saved.back();
                if (mission.rewardAccepted) mission.progress = 1000;
            }
        });
        CHECK(captain->own->missions.back()->missionPrototype == current);
    }
}

TEST_CASE("missing entries: the server goes on without whole tables, also with a battle under way") {
    auto lose = [](const auto& records, auto entry) {
        // A shared_ptr has no ->* operator, hence the record is dereferenced first.
        for (const auto& record : records) (*record).*entry = "Gone1";
    };
    enum { ALL_BUT_SHIPS, SHIPS, SHIPS_OF_BOTH_SIDES };
    for (const int missing : {ALL_BUT_SHIPS, SHIPS, SHIPS_OF_BOTH_SIDES}) {
        CAPTURE(missing);
        ManualClock clock;
        PracticeServer practice;
        // The server must be gone before its state file is replaced; it would otherwise go on with
        // the old state.
        practice.server = nullptr;
        // A relative path: the tests have to run in the directory that contains `tests`.
        std::filesystem::copy_file("tests/server/version11.state", practice.options.state,
                                   std::filesystem::copy_options::overwrite_existing);
        practice.start();
        practice.stop([&](World& world) {
            REQUIRE(world.battles.size() == 1);
            // The enemy is a patrol, whose ships don't come from the state.
            if (missing == SHIPS_OF_BOTH_SIDES) world.battles[0]->parties.erase(world.battles[0]->parties.begin());
            for (const auto& captain : world.captains) {
                const StarbaseBaselineResponse& own = *captain->property;
                if (missing != ALL_BUT_SHIPS) {
                    lose(own.ships, &ShipData::prototype);
                    // Everything else stays known in these two cases, so that the loss of the
                    // ships is tested by itself.
                    continue;
                }
                // The ships themselves stay known here and keep fighting, but with a single module
                // that is missing.
                for (const auto& ship : own.ships) ship->modules = {{"Weapon1", "Gone1"}};
                lose(own.buildings, &BuildingData::type);
                lose(own.research, &ResearchData::prototype);
                lose(own.blueprints, &BlueprintData::blueprintPrototype);
                lose(own.buffs, &BuffData::prototype);
                lose(own.missions, &MissionData::missionPrototype);
                lose(own.tradeRoutes, &TradeRouteData::factionPrototype);
                for (const auto& offer : captain->scans) offer->blueprint = "Gone1";
            }
        });
        for (int times = 0; times < 2; ++times) {  // first from the changed state, then from the one written after it
            practice.start();
            auto captain = make<Commander>(practice, clock);
            captain->enter("", "ida");
            // Long enough for the battle to end, which the empty front then confirms.
            captain->play(400);
            CHECK(captain->front.empty());
            CHECK(captain->own->ships.empty() == (missing != ALL_BUT_SHIPS));
            practice.stop();
        }
    }
}
