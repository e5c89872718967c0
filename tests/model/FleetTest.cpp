/*
 * Checks what the client computes for ships and fleets: fighting values, costs, repair times, and
 * which ship has which place. Tests add records to a captain's baseline, call apply(), and compare
 * the models with numbers worked out from the game's tables, so that a change of the tables alone
 * seldom breaks them. Some tests build a ShipVO by hand instead, as a design that was never in the
 * baseline. The repair tests also set constants of their own, which replace those of the tables in
 * the fixture's context.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <cmath>

#include "base/Clock.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/transaction/TransactionVO.h"
#include "tests/model/Captain.h"
#include "util/StatCalcUtil.h"
#include "util/StringUtil.h"

namespace {

constexpr const char* HULL = "VUR_Corvette1";
constexpr const char* GUN = "ParticleBlaster1";
constexpr const char* RANGE = "LinearAccelerator1";  // raises the range of guns like GUN
constexpr const char* FRAME = "IntegrityField1";     // raises the health
constexpr const char* FREIGHTER = "VUR_Transport3";  // a rare hull with more cargo space
constexpr const char* DRIVE = "TransgateBeacon1";    // raises the speed on the map

// sumOfParts() counts exactly these parts and the hull, so a change here needs the same change
// there.
const std::vector<ModuleSlot> FITTED = {{"Corvette1_Weapon1", GUN},
                                        {"Corvette1_Weapon2", GUN},
                                        {"Corvette1_Tech1", RANGE},
                                        {"Corvette1_Structure1", FRAME}};

// Adds to Captain the means to read the tables, set constants and find ships by number. The repair
// scalar is set to 1 so that the expected times are plain sums of table values.
struct Admiral : Captain {
    Admiral() { setConstant("shipRepairTimeScalar", 1); }  // repairs take as long as the tables say
    // Wraps the value as the tables have it: the table's name, then the record's key, then its
    // fields. Constants can be set before or after apply(), but a fleet's repair time needs
    // updateFleetStats() or another apply() to follow them.
    void setConstant(const char* key, Value value) {
        prototypes().addPrototypeData(
            Value::Map{{"ConstantPrototypes", Value::Map{{key, Value::Map{{"key", key}, {"value", value}}}}}});
    }
    // A number from the game's tables.
    double tableValue(const char* record, const char* field) {
        // Looks among the ships first and then among the weapons, where guns and other modules are
        // found alike. The record must be in one of the two, since the result is used without a
        // check.
        PrototypeVOPtr found = prototypes().getShipPrototype(record);
        if (!found) found = prototypes().getWeaponPrototype(record);
        return found->getValue(field).number();
    }
    // Holds for a HULL with the FITTED modules; the gun counts twice because two slots have it.
    double sumOfParts(const char* field) {
        return tableValue(HULL, field) + 2 * tableValue(GUN, field) + tableValue(RANGE, field) +
               tableValue(FRAME, field);
    }
    // Turns the record's first stat mod into a factor: an additivePercent of 20 gives 1.2. Further
    // mods of the record are ignored, so it suits records whose first mod is the one under test.
    double percent(const char* record) {
        PrototypeVOPtr found = prototypes().getShipPrototype(record);
        if (!found) found = prototypes().getWeaponPrototype(record);
        const std::string& mod = found->getValue("statMods").list()[0].text();
        return 1 + prototypes().getStatModPrototypeByName(mod)->getValue("additivePercent").number() / 100;
    }
    // The number is the order in which the test added the record, from 0, as in the ids that
    // Captain makes. These overloads would hide Captain's methods of the same names, hence the
    // using declarations below.
    std::shared_ptr<ShipVO> ship(int number) { return fleets().getShip("7.base1.ship" + std::to_string(number)); }
    FleetVO& fleet(int number) { return *fleets().getFleet("7.base1.fleet" + std::to_string(number)); }
    using Captain::fleet;
    using Captain::ship;

    // Repairs the fleet as far as a transaction with so many milliseconds left has come.
    void repair(FleetVO& damaged, double remaining) {
        // The transaction lives just for this call. Its remaining time tells how far the repair
        // has come, so a smaller number means healthier ships.
        TransactionVO transaction;
        transaction.state = StarbaseTransactionStateEnum::TIMER_RUNNING;
        transaction.serverTimeRemainingMS = int(remaining);
        fleets().repairFleet(&damaged, false, &transaction);
    }
};

// Notes which fleets were reported as changed, in order, so that a test also sees a signal that
// came twice.
struct Ear : Object {
    std::vector<FleetVO*> heard;
    void onChange(FleetVO* fleet) { heard.push_back(fleet); }
};

}  // namespace

TEST_CASE_FIXTURE(Admiral, "fleet: its values follow from the game's own tables") {
    fleet("Lance").level = 3;
    ship(HULL, FITTED, "7.base1.fleet0", 0).currentHealth = 0.25;
    ship(FREIGHTER, {{"Transport3_Tech1", DRIVE}}, "7.base1.fleet0", 4).shipName = "Mule";
    ship(HULL, FITTED);
    apply();
    // Two of the three ships have a place in the fleet, and ships() lists those without one.
    // builtShipCount() counts them all.
    REQUIRE(fleets().ships().size() == 1);
    CHECK(fleets().builtShipCount() == 3);
    CHECK(fleets().maxAvailableShipSlots == 30);

    const ShipVO& corvette = *ship(0);
    double shot = tableValue(GUN, "damage") * tableValue(GUN, "burstSize");
    // One cycle fires the whole burst, then reloads and charges. With a burst of 4, a fireTime of
    // 0.5, a reloadTime of 2 and a chargeTime of 1, it takes 5 seconds.
    double cycle = tableValue(GUN, "fireTime") * tableValue(GUN, "burstSize") + tableValue(GUN, "reloadTime") +
                   tableValue(GUN, "chargeTime");
    // The value of each gun is cut to an integer before the sum: two guns of 10.6 give 20, not 21.
    CHECK(corvette.shipDps() == 2 * int(shot / cycle));
    CHECK(corvette.maxRange() == int(tableValue(GUN, "maxRange") * percent(RANGE)));
    // This is the health of the undamaged ship, so the current health of 0.25 has no part in it.
    CHECK(corvette.healthAmount() == doctest::Approx(tableValue(HULL, "health") * percent(FRAME)));
    CHECK(corvette.powerUsage() ==
          2 * tableValue(GUN, "powerCost") + tableValue(RANGE, "powerCost") + tableValue(FRAME, "powerCost"));
    // A health of 0.25 leaves 0.75 to repair, and cost and time are that share of the sum over
    // hull and modules.
    CHECK(corvette.repairCosts().credits == int(0.75 * sumOfParts("repairCredits")));
    CHECK(corvette.currentRepairTime() == 0.75 * sumOfParts("repairTimeSeconds"));
    CHECK(corvette.scrapCosts().alloy == int(0.2 * sumOfParts("alloyCost")));
    // A finished ship without a refit or a new name has nothing left to pay for or to build.
    CHECK(corvette.costs().alloy == 0);
    CHECK(corvette.buildTimeSeconds() == 0);
    CHECK(corvette.tooltip().find("Particle Blaster") != std::string::npos);
    CHECK(corvette.tooltip().find(StringUtil::commaFormatNumber(std::round(corvette.healthAmount()))) !=
          std::string::npos);

    const FleetVO& lance = fleet(0);
    CHECK(lance.name() == "Lance");
    CHECK(lance.asset() == corvette.asset());
    CHECK(lance.getShipIDByIndex(4) == ship(1)->id);
    CHECK(lance.numOfShips() == 2);
    // The mean of the two ships: (0.25 + 1) / 2.
    CHECK(lance.currentHealth() == 0.625);
    CHECK(lance.needsRepair());
    // Makes sure that the freighter would be the slower ship without its drive. The fleet moves at
    // the speed of its slowest ship, and the drive raises that of its own ship alone.
    CHECK(tableValue(FREIGHTER, "mapSpeed") < tableValue(HULL, "mapSpeed"));
    CHECK(lance.sectorSpeed() ==
          std::min(tableValue(HULL, "mapSpeed"), tableValue(FREIGHTER, "mapSpeed") * percent(DRIVE)));
    // The freighter's bonus comes from the stat mod of its hull, not from a module.
    CHECK(lance.maxCargo() == tableValue(HULL, "cargo") + tableValue(FREIGHTER, "cargo") * percent(FREIGHTER));
    CHECK(lance.costs().credits == corvette.repairCosts().credits);  // a fleet costs as much as its repair
    CHECK(lance.buildTimeSeconds() == int(corvette.currentRepairTime()));
}

TEST_CASE_FIXTURE(Admiral, "ship costs: designs cost all their parts, refits the new ones, and a new name a fee") {
    auto module = [&](const char* key) { return prototypes().getWeaponPrototype(key); };
    auto hull = prototypes().getShipPrototype(HULL);
    ShipVO design;
    design.setPrototype(hull);
    design.equipModule(module(GUN), "Corvette1_Weapon1");
    CHECK(design.costs().credits == tableValue(HULL, "creditsCost") + tableValue(GUN, "creditsCost"));
    CHECK(design.scrapCosts().credits == 0);
    int time = design.buildTimeSeconds();
    // A new name adds 50000 credits and 5 seconds to the design.
    design.setNewShipName("Bold");
    CHECK(design.costs().credits == 50000 + tableValue(HULL, "creditsCost") + tableValue(GUN, "creditsCost"));
    CHECK(design.buildTimeSeconds() == time + 5);
    // The modules belong to slots of the old hull, so a change of hull drops them.
    design.setPrototype(prototypes().getShipPrototype("VUR_Destroyer1"));
    CHECK(design.modules().empty());

    ship(HULL, FITTED).shipName = "Old";
    apply();
    // The refit is planned on a copy, and the ship in the model keeps its values until the refit
    // is finished.
    auto refit = ship(0)->clone();
    CHECK(refit->costs().credits == 0);
    refit->equipRefitModule(module("ParticleBlaster2"), "Corvette1_Weapon1");
    CHECK(refit->costs().credits == tableValue("ParticleBlaster2", "creditsCost"));
    // Choosing the module that is already fitted takes the planned change back instead of adding
    // one that costs nothing.
    refit->equipRefitModule(module(GUN), "Corvette1_Weapon1");  // the same module as before
    CHECK(refit->refitModules().empty());
    // A null module means that the slot is to be emptied. That is free, and of the two guns one is
    // left, so the damage is halved.
    refit->equipRefitModule(nullptr, "Corvette1_Weapon1");
    CHECK(refit->costs().credits == 0);
    CHECK(refit->shipDps() == ship(0)->shipDps() / 2);
    // The tooltip still describes the ship as it was, although shipDps() already counts the
    // planned removal.
    CHECK(refit->tooltip() == ship(0)->tooltip());
    refit->setCurrentHealth(0);
    CHECK(refit->repairCosts().alloy == sumOfParts("repairAlloy"));  // includes the module that the refit removes

    // Complete the refit.
    ship(0)->setRefitModules(refit->refitModules());
    // Moves the planned changes into the ship's modules and clears the plan. The plan has to be
    // copied from the clone first, since the model's ship doesn't know it.
    fleets().finishRefit(ship(0)->id);
    CHECK(ship(0)->shipDps() == refit->shipDps());
    CHECK(ship(0)->refitModules().empty());
}

TEST_CASE_FIXTURE(Admiral, "ship design: every kind of armor raises the armor that is shown") {
    for (const char* armor : {"PlastisteelArmor1", "DispersionArmor1", "DeflectorArmor1", "NeutroniumArmor5"}) {
        CAPTURE(armor);
        ShipVO design;
        design.setPrototype(prototypes().getShipPrototype(HULL));
        // Measured before the module is equipped, so that the armor of the hull itself can't pass
        // for the module's.
        const double bare = StatCalcUtil::entityStatCalc(design, "armor");
        auto module = prototypes().getWeaponPrototype(armor);
        design.equipModule(module, "Corvette1_Defense1");
        CHECK(StatCalcUtil::entityStatCalc(design, "armor") > bare);
        const std::string told = StringUtil::getTooltip(module->tooltipKind(), *module);
        CHECK(told.find("Armor: ") != std::string::npos);
    }
}

TEST_CASE_FIXTURE(Admiral, "ship design: the damage of drone bays isn't part of the ship's") {
    constexpr const char *BAY = "DroneBay1", *SLOT = "Transport3_DroneBay1";
    ShipVO design;
    design.setPrototype(prototypes().getShipPrototype(FREIGHTER));
    design.equipModule(prototypes().getWeaponPrototype(BAY), SLOT);
    // For example, 4 drones with a damage of 30 and a damageTime of 2 give 60. The bay has this
    // value on its own, while the ship's sum leaves it out.
    CHECK(StatCalcUtil::moduleDps(design, SLOT) ==
          tableValue(BAY, "damage") * tableValue(BAY, "maxDrones") / tableValue(BAY, "damageTime"));
    CHECK(design.shipDps() == 0);
}

TEST_CASE_FIXTURE(Admiral, "fleet: faulty ships are left out or get no place in it, and others are kept") {
    fleet("Lance");
    // The unknown hull loses the whole ship, so 5 of the 6 are built. Unknown modules or slots
    // merely leave ship 1 without guns, and it keeps place 1 as the first to claim it. Ship 2
    // comes too late for that place, -1 and 6 are no places, and ship 5 names a fleet that doesn't
    // exist. These last four stay as ships without a fleet.
    ship("Rowing_Boat", {}, "7.base1.fleet0", 0);
    ship(HULL, {{"Corvette1_Weapon1", "Slingshot"}, {"Cellar", GUN}}, "7.base1.fleet0", 1);
    ship(HULL, FITTED, "7.base1.fleet0", 1);
    ship(HULL, FITTED, "7.base1.fleet0", -1);
    ship(HULL, FITTED, "7.base1.fleet0", 6);
    ship(HULL, FITTED, "nowhere", 2);
    apply();
    CHECK(fleets().builtShipCount() == 5);
    CHECK(fleets().ships().size() == 4);
    CHECK(fleet(0).numOfShips() == 1);
    CHECK(ship(1)->shipDps() == 0);
    for (int i = 2; i <= 5; ++i) CHECK(ship(i)->fleetOwner.empty());
}

TEST_CASE_FIXTURE(Admiral, "fleet: ships join it and leave it, and get the server's ids") {
    fleet("Lance");
    ship(HULL, {}, "7.base1.fleet0", 0);
    ship(HULL, {});
    apply();
    auto ear = make<Ear>();
    fleets().onUpdatedFleetsSignal.add(on<&Ear::onChange>(ear.get()));
    fleets().assignShipToFleet(fleet(0), ship(1), 5);
    // The same assignment again changes nothing, so a single signal is expected.
    fleets().assignShipToFleet(fleet(0), ship(1), 5);
    CHECK(ear->heard == std::vector{&fleet(0)});
    CHECK(fleets().ships().empty());
    baseline.update = true;
    apply();  // the server's record still has the ship without a fleet
    CHECK(ship(1)->fleetOwner == fleet(0).id);
    fleets().removeShipFromFleet(ship(0)->id);
    CHECK(fleets().ships() == FleetModel::Ships{ship(0)});
    CHECK(fleet(0).numOfShips() == 1);

    // Ships ordered by the client have ids of its own until the server names them.
    for (const char* id : {"clientside_ship.1", "clientside_ship.2"}) {
        auto ordered = ship(0)->clone();
        ordered->id = id;
        fleets().addShip(ordered);
    }
    auto ordered = fleets().getShip("clientside_ship.1");
    // The object stays the same and is found under its new id, so pointers to it remain good.
    fleets().updateShipID(ordered->id, "7.base1.ship7");
    CHECK(fleets().getShip("7.base1.ship7") == ordered);
    fleets().updateShipID("clientside_ship.2", ship(0)->id);  // the server's record of this ship has arrived before
    // Ships 0, 1 and 7 remain. The second ordered ship gave way to the record that already had its
    // id, or it would count twice.
    CHECK(fleets().builtShipCount() == 3);
    CHECK(fleets().ships() == FleetModel::Ships{ship(0), ordered});
    // Removing a ship altogether also frees its place in the fleet.
    fleets().removeShip(ship(1)->id);
    CHECK(fleet(0).numOfShips() == 0);
    CHECK(fleets().builtShipCount() == 2);
}

TEST_CASE_FIXTURE(Admiral, "fleet repair: the ships are repaired one after another") {
    ManualClock clock;
    fleet("Lance");
    for (int slot = 0; slot < 2; ++slot) ship(HULL, {}, "7.base1.fleet0", slot).currentHealth = 0.5;
    apply();
    FleetVO& lance = fleet(0);
    double whole = tableValue(HULL, "repairTimeSeconds");
    // Two ships at half health need half the hull's time apiece, and in sequence that makes one
    // whole.
    CHECK(lance.repairTime() == whole);
    // With a quarter of the time left, three quarters have passed. The first half of the time
    // completed ship 0, and the next quarter raised ship 1 from 0.5 to 0.75.
    repair(lance, whole * 250);
    CHECK(ship(0)->currentHealth() == 1);
    CHECK(ship(1)->currentHealth() == doctest::Approx(0.75));

    // The flag completes the repair at once, without a transaction.
    fleets().repairFleet(&lance, true);
    CHECK(lance.currentHealth() == 1);
    CHECK(!lance.needsRepair());
    CHECK(lance.costs().credits == 0);

    buff("RepairSpeed_1d");  // doubles the speed
    // The records still say 0.5, so this damages the ships again and there is something to repair
    // at the doubled speed.
    apply();
    lance.updateFleetStats();
    CHECK(lance.repairTime() == int(whole / 2));
}

TEST_CASE_FIXTURE(Admiral, "fleet repair: with the new system, the time depends on level and damage") {
    ManualClock clock;
    setConstant("isNewRepairSystemActive", true);
    setConstant("RepairTimeRatingScale", 10);
    setConstant("RepairTimeRatingExponent", 0.1);
    setConstant("RepairTimeDamageExponent", 2);
    setConstant("RepairTimeDamageAmountShift", 1);
    setConstant("RepairTimeDamageScale", 2);
    setConstant("RepairTimeDamageFactorShift", 1);
    fleet("Lance").level = 3;
    for (int slot = 0; slot < 2; ++slot) ship(HULL, {}, "7.base1.fleet0", slot).currentHealth = 0.5;
    apply();
    FleetVO& lance = fleet(0);
    CHECK(lance.repairTime() == 36);  // 10 e^0.3 e^1 = 36.7
    // The inverse of the repair time: 36 / (10 e^0.3) = 2.667, and ln 2.667 / 2 = 0.4905 of
    // damage. The health of 0.5095 is then rounded to hundredths, so it isn't quite the 0.5 of the
    // records.
    CHECK(lance.GetFleetHealthFromRepairTimeRemaining() == 0.51);
    CHECK(lance.shownDamage(*ship(0)) == doctest::Approx(0.49));
    // Of 36 seconds 6 are left, so 30 have passed. Here both ships are repaired at the same time,
    // each at the rate of its own table time.
    repair(lance, 6000);
    for (int i = 0; i < 2; ++i)
        CHECK(ship(i)->currentHealth() == doctest::Approx(0.5 + 30 / tableValue(HULL, "repairTimeSeconds")));

    setConstant("useLogarithmicDamageScale", true);
    // Undoes the repair above, so that the second formula starts from the same damage as the
    // first.
    for (int i = 0; i < 2; ++i) ship(i)->setCurrentHealth(0.5);
    lance.updateFleetStats();
    CHECK(lance.repairTime() == 24);  // (2 ln 1.5 + 1) 10 e^0.3 = 24.4
    // Solved for the damage again: 24 / (10 e^0.3) = 1.778, and e^(0.778 / 2) - 1 = 0.4755. This
    // result isn't rounded to hundredths, and the narrow epsilon would reject 0.52.
    CHECK(lance.GetFleetHealthFromRepairTimeRemaining() == doctest::Approx(0.5245).epsilon(0.001));
}
