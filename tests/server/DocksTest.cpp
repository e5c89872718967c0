/*
 * Plays the client against a practice server and checks which dock, shipyard, research and
 * purchase orders it grants, what they cost and how they change fleets and ships. Most cases build
 * a clock, a server and a commander, enter, send typed requests through ask, then read the
 * commander's own data for the outcome. Where a case needs a state that orders don't give, it
 * stops the server, edits the saved world in the callback, starts again and enters with the same
 * guest ID before asking more. Requests are often reused with a few fields changed, so earlier
 * settings stay in force until they are overwritten.
 */
#include <doctest/doctest.h>

#include "enum/CurrencyEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/fleet/FleetVO.h"
#include "platform/Network.h"
#include "server/Docks.h"
#include "server/Rules.h"
#include "server/World.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/outgoing/LeaderboardRequests.h"
#include "tests/server/Commander.h"

TEST_CASE_FIXTURE(Beginner, "dock: an upgrade brings another fleet") {
    CHECK(baseline->fleets.size() == 1);
    StarbaseUpgradeBuildingRequest upgrade;
    upgrade.buildingPersistence = buildingOf(*baseline, "Dock")->id;
    upgrade.purchaseType = PurchaseTypeEnum::INSTANT;
    // The offer must not be zero: an upgrade at once for no palladium is refused as too dear.
    upgrade.expectedCost.hardCurrencyCost = 1;
    player->begin(upgrade);
    auto update = player->next<StarbaseBaselineResponse>();
    // The update carries the new fleet alone, not the one already in the baseline, hence size 1
    // and index 0.
    REQUIRE(update->fleets.size() == 1);
    CHECK(update->fleets[0]->name == "Fleet 2");
}

TEST_CASE_FIXTURE(Beginner, "dock: a fleet that comes overnight is listed last, and named in the player's language") {
    // Has to be set before entering, so that the server knows the language when it names the fleet
    // later.
    network().language = "de";
    player->enter("", player->guestID);
    StarbaseUpgradeBuildingRequest upgrade;
    upgrade.buildingPersistence = buildingOf(*baseline, "Dock")->id;
    upgrade.purchaseType = PurchaseTypeEnum::NORMAL;
    player->begin(upgrade);
    REQUIRE(player->answer()->success);
    // The loop uses up IDs until one ends in 129, so the fleet created afterwards gets an ID from
    // further along than in a fresh world. Its place in the list must not suffer from that.
    practice.stop([](World& world) {
        while (!world.findByName("Bo")->newID("").ends_with("129")) continue;  // as after some evenings
    });
    // Time passes between stop and start, so the upgrade falls due while no server is running and
    // has to be completed after the restart.
    clock.advance(24 * Rules::HOUR);
    practice.start();
    player->enter("", player->guestID);
    // Entering again brings the full list, so both fleets are expected here. The vector is copied,
    // which lets it outlive the response it came from.
    const auto fleets = player->next<StarbaseBaselineResponse>()->fleets;
    REQUIRE(fleets.size() == 2);
    CHECK(fleets[1]->name == "Flotte 2");
}

TEST_CASE("dock: a new fleet takes the place of one that was removed") {
    // No server is needed: newFleet works directly on an account that has one base.
    Account captain;
    captain.property->bases = {make<BaseData>()};
    auto& fleets = captain.property->fleets;
    // The IDs are copied as strings because the fleet itself is erased next. Declarators are
    // initialised from left to right, so the removed one is the first in the vector.
    const std::string removed = newFleet(captain, "")->id, other = newFleet(captain, "")->id;
    fleets.erase(fleets.begin());
    // An ID derived from the number of fleets would fail here: with one of two left, the count is
    // 1 again, as it was when the second fleet was made, and the second ID would be given twice.
    CHECK(newFleet(captain, "")->id == removed);
    CHECK(removed != other);
}

TEST_CASE("shipyard: ships are refitted and recycled only while their fleet is at home") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    auto ship = std::ranges::find(captain->own->ships, captain->fleet()->id, [](auto& one) { return one->fleetOwner; });
    REQUIRE(ship != captain->own->ships.end());
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {captain->fleet()->id};
    // Required, since the two refusals below prove something only if the fleet is really away.
    REQUIRE(captain->ask(launch));
    StarbaseRefitShipRequest refit;
    refit.shipPersistence = (*ship)->id;
    // An empty module name asks for the slot to be emptied.
    refit.modules = {{(*ship)->modules.front().slot, ""}};
    CHECK_FALSE(captain->ask(refit));
    StarbaseRecycleShipRequest scrap;
    scrap.shipPersistence = (*ship)->id;
    CHECK_FALSE(captain->ask(scrap));

    auto home =
        std::ranges::find(captain->own->ships, captain->fleet(2)->id, [](auto& one) { return one->fleetOwner; });
    // Noted before the first ship is scrapped, because the fleet's capacity has to shrink with it.
    const double room = captain->fleet(2)->cargoCapacity;
    scrap.shipPersistence = (*home)->id;
    CHECK(captain->ask(scrap));
    CHECK(captain->fleet(2)->cargoCapacity < room);
    // Loops over a copy, as each granted order changes the commander's list of ships. Ships of
    // other fleets are left alone.
    for (const auto& ship : std::vector(captain->own->ships)) {
        scrap.shipPersistence = ship->id;
        if (ship->fleetOwner == captain->fleet(2)->id && ship != *home) REQUIRE(captain->ask(scrap));
    }
    launch.fleets = {captain->fleet(2)->id};
    CHECK_FALSE(captain->ask(launch));  // the fleet has no ships left
}

TEST_CASE("dock: a fleet's rating counts no destroyed ships, but the ranking keeps the highest one") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    const int whole = captain->fleet()->level;
    // Sets the health in the saved world, restarts and returns the fleet's new level. Ships in
    // position 0 keep theirs, so a health of 0 leaves the flagship as the one ship that counts.
    auto comeBack = [&](double health) {  // of all ships but the flagship
        practice.stop([&](World& world) {
            for (auto& ship : world.find(captain->id())->property->ships)
                if (ship->positionIndex > 0) ship->currentHealth = health;
        });
        practice.start();
        captain->enter("", captain->player->guestID);
        return captain->fleet()->level;
    };
    // Damage alone doesn't lower the rating: a ship with a tenth of its health counts in full, one
    // with 0 not at all.
    CHECK(comeBack(0.1) == whole);
    const int flagship = comeBack(0);
    CHECK(flagship > 0);
    CHECK(flagship < whole);
    LeaderboardRequest board;
    captain->player->send(board);
    const auto rows = captain->player->next<LeaderboardResponse>()->leaderboardData->players;
    const auto own = std::ranges::find(rows, captain->id(), [](auto& row) { return row->playerKey; });
    // The fleet is now rated by its flagship alone, so a value of at least the old level must have
    // been kept from before the losses.
    CHECK((*own)->highestFleetRating >= whole);
}

TEST_CASE("refit: a ship with two armors from former times can be changed, but can't exchange only one of them") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    StarbaseRefitShipRequest refit;
    practice.stop([&](World& world) {
        for (auto& ship : world.find(captain->id())->property->ships) {
            // Damaged corvettes are passed over because a refit of them would be refused for that
            // reason. If several match, each gets the modules and the last one is refitted.
            if (ship->prototype != "VUR_Corvette1" || ship->currentHealth < 1) continue;
            refit.shipPersistence = ship->id;
            ship->modules = {{"Corvette1_Weapon1", "ParticleBlaster1"},
                             {"Corvette1_Defense1", "PlastisteelArmor1"},
                             {"Corvette1_Defense2", "PlastisteelArmor1"}};
        }
    });
    practice.start();
    captain->enter("", captain->player->guestID);
    // The changes build on each other, on the same ship. The weapon can change while both armors
    // stay; exchanging the first armor is refused while the second is there; emptying the second
    // slot is allowed; after that the same exchange succeeds.
    const std::pair<ModuleSlot, bool> changes[] = {{{"Corvette1_Weapon1", "Railgun1"}, true},
                                                   {{"Corvette1_Defense1", "PlastisteelArmor2"}, false},
                                                   {{"Corvette1_Defense2", ""}, true},
                                                   {{"Corvette1_Defense1", "PlastisteelArmor2"}, true}};
    for (const auto& [change, possible] : changes) {
        CAPTURE(change.module);
        refit.modules = {change};
        // Bought at once, so the ship isn't still in the yard when the next change is asked for.
        refit.purchaseType = PurchaseTypeEnum::INSTANT;
        refit.expectedCost.hardCurrencyCost = 1;
        CHECK(captain->ask(refit) == possible);
    }
}

TEST_CASE("orders: the server refuses what the client's windows forbid") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    // In turn: no modules at all, armor without a weapon, a weapon in a defense slot, a slot the
    // hull doesn't have, and one slot filled twice. The valid design comes last because it
    // occupies the yard.
    const struct {
        std::vector<ModuleSlot> modules;
        bool possible;
    } designs[] = {{{}, false},
                   {{{"Fighter1_Defense1", "PlastisteelArmor1"}}, false},
                   {{{"Fighter1_Weapon1", "ParticleBlaster1"}, {"Fighter1_Defense1", "ParticleBlaster1"}}, false},
                   {{{"Fighter1_Weapon1", "ParticleBlaster1"}, {"Fighter1_Weapon9", ""}}, false},
                   {{{"Fighter1_Weapon1", "ParticleBlaster1"}, {"Fighter1_Weapon1", "ParticleBlaster1"}}, false},
                   {{{"Fighter1_Weapon1", "ParticleBlaster1"}}, true}};
    for (const auto& [modules, possible] : designs) {
        StarbaseBuildShipRequest build;
        build.shipPrototype = "VUR_Fighter1";
        build.modules = modules;
        build.purchaseType = PurchaseTypeEnum::NORMAL;
        CHECK(captain->ask(build) == possible);
        // Makes sure that a design is refused for itself and not for lack of resources, which
        // would let the check above pass for the wrong reason.
        CHECK(captain->refusal != "too dear");
    }
    // The order matters: the second research is granted and keeps the laboratory busy, which is
    // why the third is refused.
    for (const auto& [research, possible] : {std::pair{"Tech_PulseLaser_Rare", false},  // its blueprint is missing
                                             {"Tech_Railgun2", true},
                                             {"Tech_AntimatterTorpedo2", false}}) {  // the laboratory is busy
        CAPTURE(research);
        StarbaseResearchRequest study;
        study.researchPrototype = research;
        study.purchaseType = PurchaseTypeEnum::NORMAL;
        CHECK(captain->ask(study) == possible);
        CHECK(captain->refusal != "too dear");
    }
    // The same corvette is asked for twice. After 120 seconds Railgun2 is still being researched
    // and the design is refused; a further 86400 seconds later the research is done and it is
    // accepted.
    for (const bool known : {false, true}) {
        StarbaseBuildShipRequest build;
        build.shipPrototype = "VUR_Corvette1";
        build.modules = {{"Corvette1_Weapon1", "Railgun2"}};
        build.purchaseType = PurchaseTypeEnum::NORMAL;
        captain->rest(known ? 24 * 3600 : 120);  // the yard is free again, the research goes on
        CHECK(captain->ask(build) == known);
    }

    StarbaseRepairFleetRequest repair;
    repair.fleetId = captain->fleet(1)->id;
    repair.purchaseType = PurchaseTypeEnum::NORMAL;
    REQUIRE(captain->ask(repair));
    StarbaseRecycleShipRequest scrap;
    // Any ship of the fleet will do, so the last match is kept. Being under repair must protect it
    // from the scrapyard.
    for (const auto& ship : captain->own->ships)
        if (ship->fleetOwner == repair.fleetId) scrap.shipPersistence = ship->id;
    CHECK_FALSE(captain->ask(scrap));

    const std::string fleet = captain->fleet()->id;
    StarbaseUpdateFleetRequest assemble;
    assemble.fleetId = fleet;
    // The index is the slot and an empty string leaves it free. The fleet is thus reduced to a
    // single ship, first in slot 1, with the flagship's slot 0 empty.
    assemble.ships.resize(FleetVO::SLOTS);
    for (const auto& ship : captain->own->ships)
        if (ship->fleetOwner == fleet) assemble.ships[1] = ship->id;
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {fleet};
    // A fleet without a flagship may be assembled; the refusal comes at the launch. After the swap
    // the same ship is in slot 0 and the launch is granted.
    REQUIRE(captain->ask(assemble));
    CHECK_FALSE(captain->ask(launch));  // without a flagship
    std::swap(assemble.ships[0], assemble.ships[1]);
    REQUIRE(captain->ask(assemble));
    CHECK(captain->ask(launch));
}

TEST_CASE("orders: the server refuses what only a changed client can request") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    practice.stop([&](World& world) {
        Account& saved = *world.find(captain->id());
        for (auto& building : saved.property->buildings)  // allows another turret
            if (classOf(building->type) == "CommandCenter") building->type = "CommandCenter9";
        saved.base().stock.energy = 1000;  // less than an upgrade costs
    });
    practice.start();
    captain->enter("", captain->player->guestID);
    auto build = [](const char* type, int x, int y) {
        auto request = make<StarbaseBuildNewBuildingRequest>();
        request->buildingPrototype = type;
        request->locationX = x;
        request->locationY = y;
        request->expectedCost.hardCurrencyCost = 1;
        return request;
    };
    auto design = [](const char* hull, std::vector<ModuleSlot> modules) {
        auto request = make<StarbaseBuildShipRequest>();
        request->shipPrototype = hull;
        request->modules = std::move(modules);
        return request;
    };
    auto study = make<StarbaseResearchRequest>();
    study->researchPrototype = "Tech_SOV_Corvette1";
    auto buff = make<StarbaseBuyStoreItemRequest>();
    buff->buffPrototype = "Event_Income";

    captain->watchSector(captain->own->bases[0]->sector->id);
    // Watches the sector first, since the bodies searched are those the commander has been shown.
    // Of several bodies of the wanted type, the last becomes the target.
    auto moveTo = [&](const std::string& sector, SectorEntityTypeEnum type) {
        auto request = make<StarbaseMoveStarbaseToTransgateRequest>();
        request->targetSector = sector;
        captain->watchSector(sector);
        for (const auto& [id, body] : captain->bodies)
            if (body->type == type) request->targetTransgate = id;
        return request;
    };
    const std::string home = captain->own->bases[0]->sector->id, foreign = "sector.3";

    auto refit = make<StarbaseRefitShipRequest>();
    auto scrap = make<StarbaseRecycleShipRequest>();
    // Both requests get the same damaged ship, so its damage is what stands against the refit and
    // the scrap.
    for (const auto& ship : captain->own->ships)
        if (ship->currentHealth < 1) refit->shipPersistence = scrap->shipPersistence = ship->id;
    refit->shipName = "Old Faithful";

    auto platform = build("StarbasePlatformA", 335, 290);
    // With a normal purchase the platform is still under construction when the turret is put on it
    // at the same coordinates, 335 and 290. That leaves a running transaction to cancel.
    platform->purchaseType = PurchaseTypeEnum::NORMAL;
    REQUIRE(captain->ask(*platform));
    REQUIRE(captain->ask(*build("PointDefensePlatform1", 335, 290)));
    auto cancel = make<StarbaseCancelTransactionRequest>();
    // The commander's works give the key of the transaction running for a building or ship, and
    // cancelling needs that key.
    for (const auto& building : captain->own->buildings)
        if (building->buildState == StarbaseBuildStateEnum::BUILDING) cancel->serverKey = captain->works[building->id];

    // No price is offered. As the stock was cut to 1000 energy, getting the missing resources
    // would cost palladium just as finishing at once does.
    auto improve = [&](PurchaseTypeEnum purchaseType) {
        auto request = make<StarbaseUpgradeBuildingRequest>();
        request->buildingPersistence = captain->building("ReactorStation")->id;
        request->purchaseType = purchaseType;
        return request;
    };
    auto fill = make<StarbaseBuyResourceRequest>();
    fill->resource = CurrencyEnum::ALLOY;
    fill->percent = 100;
    auto parts = make<StarbaseBuyoutBlueprintRequest>();
    parts->blueprintPersistence = captain->own->blueprints.front()->id;
    parts->partsPurchased = 1;

    // Rows without a third entry expect the default refusal. The requests are all made while this
    // table is filled, so the sectors are watched before the first of them is sent.
    const struct {
        std::string what;
        std::shared_ptr<TransactionRequest> request;
        std::string refusal = "not possible now";
    } requests[] = {
        {"a turret of the second level", build("PointDefensePlatform2", 345, 290)},
        {"research of another people", study},
        {"a ship of another people", design("SOV_Fighter1", {{"Fighter1_Weapon1", "ParticleBlaster1"}})},
        {"a ship of the empire", design("CAS_Fighter1", {{"Fighter1_Weapon1", "ParticleBlaster1"}})},
        {"a ship with two shields", design("VUR_Corvette1", {{"Corvette1_Weapon1", "ParticleBlaster1"},
                                                             {"Corvette1_Defense1", "EnergyShield1"},
                                                             {"Corvette1_Defense2", "KineticShield1"}})},
        {"an event's buff", buff},
        {"the price of a platform that carries a turret", cancel},
        {"a place for the base beside a depot", moveTo(home, SectorEntityTypeEnum::DEPOT)},
        {"a place for the base in another people's sector", moveTo(foreign, SectorEntityTypeEnum::TRANS_GATE)},
        {"a refit of a damaged ship", refit},
        {"the scrap of a damaged ship", scrap},
        {"an upgrade at once, for no palladium", improve(PurchaseTypeEnum::INSTANT), "too dear"},
        {"missing resources for no palladium", improve(PurchaseTypeEnum::GET_RESOURCES), "too dear"},
        {"the store's resources for no palladium", fill, "too dear"},
        {"a blueprint's part for no palladium", parts},
    };
    for (const auto& [what, request, refusal] : requests) {
        CAPTURE(what);
        // Cleared so that the text of an earlier refusal can't satisfy the check below.
        captain->refusal.clear();
        CHECK_FALSE(captain->ask(*request));
        CHECK(captain->refusal == refusal);
    }
}

TEST_CASE("prices: above the depots' capacity only repairs and refits can be bought, for palladium") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    practice.stop([&](World& world) {
        auto& property = *world.find(captain->id())->property;
        // Without depots and command center the base can hold less than these orders cost. The
        // ships are wrecked as well, so that the repair has a price.
        std::erase_if(property.buildings, [](auto& one) {
            return classOf(one->type) == "ResourceDepot" || classOf(one->type) == "CommandCenter";
        });
        for (auto& ship : property.ships) ship->currentHealth = 0;
    });
    practice.start();
    captain->enter("", captain->player->guestID);
    StarbaseRepairFleetRequest repair;
    repair.fleetId = captain->fleet()->id;
    StarbaseRefitBuildingRequest refit;
    refit.buildingPersistence = captain->building("PointDefensePlatform")->id;
    refit.modules = {{"BaseTurretWeapon", "SentinelMount2"}};
    StarbaseBuildShipRequest build;
    build.shipPrototype = "VUR_Destroyer1";
    build.modules = {{"Destroyer1_Weapon1", "ParticleBlaster1"}};
    // Holds references, so the loop changes and resends the same three requests instead of copies.
    const struct {
        TransactionRequest& request;
        bool ownedAlready;
    } orders[] = {{repair, true}, {refit, true}, {build, false}};
    // Nine attempts, of which two are sold: the repair and the refit bought at once. INSTANT comes
    // last because its success would leave nothing to refuse for the other two ways.
    for (const auto& [request, ownedAlready] : orders)
        for (auto way : {PurchaseTypeEnum::NORMAL, PurchaseTypeEnum::GET_RESOURCES, PurchaseTypeEnum::INSTANT}) {
            CAPTURE(request.header);
            CAPTURE(way);
            captain->refusal.clear();
            request.purchaseType = way;
            // One palladium is offered for the two ways that may charge it, so their refusal isn't
            // due to an offer of zero.
            request.expectedCost.hardCurrencyCost = way == PurchaseTypeEnum::NORMAL ? 0 : 1;
            const bool sold = ownedAlready && way == PurchaseTypeEnum::INSTANT;
            CHECK(captain->ask(request) == sold);
            if (!sold) CHECK(captain->refusal == "too dear");
        }
}

TEST_CASE("prices: an order without a build time costs no palladium, whatever the client offers") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    // Reads the balance anew at each call, after the orders have changed it.
    auto palladium = [&] { return captain->own->players.front()->premium; };
    const unsigned before = palladium();
    StarbaseRefitBuildingRequest refit;
    refit.buildingPersistence = captain->building("PointDefensePlatform")->id;
    refit.purchaseType = PurchaseTypeEnum::INSTANT;
    refit.expectedCost.hardCurrencyCost = 1;
    // The gun is fitted first and taken out again in the second round. With 50 palladium before,
    // both rounds must end at 49, although the second also offers 1.
    for (const char* module : {"SentinelMount2", ""}) {
        refit.modules = {{"BaseTurretWeapon", module}};
        CHECK(captain->ask(refit));
        CHECK(palladium() == before - 1);  // paid once, for the gun
    }
}

TEST_CASE("prices: GET RESOURCES costs no palladium if nothing is missing any more") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    const unsigned before = captain->own->players.front()->premium;
    StarbaseUpgradeBuildingRequest upgrade;
    upgrade.buildingPersistence = captain->building("Pylon")->id;
    upgrade.purchaseType = PurchaseTypeEnum::GET_RESOURCES;
    // The offer is a limit and not a charge: the stock covers the upgrade, so the balance must
    // stay as it was.
    upgrade.expectedCost.hardCurrencyCost = 1;
    CHECK(captain->ask(upgrade));
    CHECK(captain->own->players.front()->premium == before);
}

TEST_CASE("refit: cancelling it restores the ship's name and returns the price") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    // Kept as the state before the refit; the name and credits are compared with it after the
    // cancellation.
    auto baseline = player->settle("Ove");
    StarbaseRefitShipRequest refit;
    refit.purchaseType = PurchaseTypeEnum::NORMAL;
    refit.shipPersistence = baseline->ships.front()->id;
    // The new name is the whole change, with no modules given, yet the refit still costs credits.
    refit.shipName = "Old Faithful";
    player->begin(refit);
    auto begun = player->next<StarbaseBaselineResponse>();
    CHECK(begun->ships.front()->shipName == refit.shipName);
    CHECK(begun->bases.front()->stock.credits < baseline->bases.front()->stock.credits);
    StarbaseCancelTransactionRequest cancel;
    // The answer to the refit names its transaction, so it has to be read before the cancellation
    // is sent.
    cancel.serverKey = player->answer()->serverKey;
    player->begin(cancel);
    auto stopped = player->next<StarbaseBaselineResponse>();
    CHECK(stopped->ships.front()->shipName.empty());
    CHECK(stopped->bases.front()->stock.credits == baseline->bases.front()->stock.credits);
}

TEST_CASE("refit: the ship returns to its slot, if that is free and its fleet at home") {
    constexpr int SECOND = 1, LAST = 5;
    constexpr double DAY = 86400;
    // The case runs once for each subcase, with a fresh server. The empty third one leaves the
    // value at STOPPED, which means the refit is cancelled.
    enum End { STOPPED, DONE, AT_ONCE } end = STOPPED;
    SUBCASE("refitted") {
        end = DONE;
    }
    SUBCASE("refitted at once") {
        end = AT_ONCE;
    }
    SUBCASE("as she was") {}
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    const std::string fleet = captain->fleet()->id;
    // Gives the ID of the ship in a slot of this fleet, or an empty string if the slot is free. It
    // looks at the current data, so the result changes as ships move.
    auto in = [&](int slot) {
        for (const auto& ship : captain->own->ships)
            if (ship->fleetOwner == fleet && ship->positionIndex == slot) return ship->id;
        return std::string();
    };
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {fleet};
    // Sends the ship in the slot to the yard, runs the given step while she is there, ends the
    // refit in the way of the subcase and tells whether she is back in her slot. Bought at once,
    // she never leaves and the step is skipped.
    auto refitAndBack = [&](int slot, auto meanwhile) {
        StarbaseRefitShipRequest refit;
        refit.purchaseType = end == AT_ONCE ? PurchaseTypeEnum::INSTANT : PurchaseTypeEnum::NORMAL;
        // The comparison turns into the price: 1 if bought at once, otherwise 0.
        refit.expectedCost.hardCurrencyCost = end == AT_ONCE;
        refit.shipPersistence = in(slot);
        refit.shipName = "Old Faithful";
        const int level = captain->fleet()->level;
        REQUIRE(captain->ask(refit));
        if (end != AT_ONCE) {
            CHECK(in(slot).empty());
            meanwhile();
        }
        StarbaseCancelTransactionRequest cancel;
        cancel.serverKey = captain->works[refit.shipPersistence];
        if (end == STOPPED) captain->ask(cancel);
        if (end == DONE) captain->rest(DAY);
        const bool back = in(slot) == refit.shipPersistence;
        // The fleet has its old level exactly if the ship is back: a ship that stays out must not
        // be counted, and one that returned must be.
        CHECK((captain->fleet()->level == level) == back);
        return back;
    };
    // With the flagship in the yard the fleet can't launch, but her slot stays free and she
    // returns to it.
    CHECK(refitAndBack(0, [&] { CHECK_FALSE(captain->ask(launch)); }));
    if (end == AT_ONCE) return;
    CHECK_FALSE(refitAndBack(SECOND, [&] {
        StarbaseUpdateFleetRequest assemble;
        assemble.fleetId = fleet;
        // Sends the ships for slots 0 to 4 as those from 0, 5, 2, 3 and 4. Slot 1 is then taken by
        // the former last ship, so the refitted one can't return.
        for (int slot = 0; slot < LAST; ++slot) assemble.ships.push_back(in(slot == SECOND ? LAST : slot));
        REQUIRE(captain->ask(assemble));
    }));
    // This is the ship that moved up from the last slot. Her place stays free this time, but the
    // fleet is away when her refit ends.
    const std::string ship = in(SECOND);
    CHECK_FALSE(refitAndBack(SECOND, [&] { REQUIRE(captain->ask(launch)); }));
    StarbaseRecallFleetRequest recall;
    recall.fleet = fleet;
    captain->play(1);  // until the sector shows the fleet
    REQUIRE(captain->ask(recall));
    // An empty sector means that the fleet is at home again. Then the ship that had to wait takes
    // her slot without a further order.
    captain->play([&] { return captain->fleet()->sector.empty(); });
    CHECK(in(SECOND) == ship);
}

TEST_CASE("refit: a wrecked ship that leaves the yard during its fleet's repair isn't repaired with it") {
    constexpr int SLOT = 1;
    constexpr double DAY = 86400;
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    const std::string fleet = captain->fleet()->id;
    std::string wreck;
    for (const auto& ship : captain->own->ships)
        if (ship->fleetOwner == fleet && ship->positionIndex == SLOT) wreck = ship->id;
    StarbaseRefitShipRequest refit;
    refit.purchaseType = PurchaseTypeEnum::NORMAL;
    refit.shipPersistence = wreck;
    refit.shipName = "Old Faithful";
    // Ordered while the ship is still whole, since a refit of a damaged one is refused. The damage
    // is put into the saved world afterwards.
    REQUIRE(captain->ask(refit));
    practice.stop([&](World& world) {  // older servers also took wrecks into the yard
        // The wreck is matched by her ID because a ship in the yard isn't found under her fleet.
        // She gets health 0, the rest of the fleet 0.5, so the repair has something to do.
        for (auto& ship : world.find(captain->id())->property->ships)
            if (ship->id == wreck || ship->fleetOwner == fleet) ship->currentHealth = ship->id == wreck ? 0 : 0.5;
    });
    practice.start();
    captain->enter("", captain->player->guestID);
    StarbaseRepairFleetRequest repair;
    repair.purchaseType = PurchaseTypeEnum::NORMAL;
    repair.fleetId = fleet;
    // Has to begin before the cancellation, while the wreck is still in the yard and outside the
    // fleet being repaired.
    REQUIRE(captain->ask(repair));
    StarbaseCancelTransactionRequest cancel;
    cancel.serverKey = captain->works[wreck];
    captain->ask(cancel);
    // A day is enough for the repair to finish, with the wreck back in the fleet for the rest of
    // it.
    captain->rest(DAY);
    for (const auto& ship : captain->own->ships) {
        // Without this check the next one could pass with the wreck missing from the fleet.
        // Together they demand that she is back with health 0 while the others have 1.
        if (ship->id == wreck) CHECK(ship->fleetOwner == fleet);
        if (ship->fleetOwner == fleet) CHECK(ship->currentHealth == (ship->id == wreck ? 0 : 1));
    }
}
