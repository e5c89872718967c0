/*
 * Checks how the values and modifiers of prototypes become the stats of a base, a building, a ship
 * or one module, and what follows for costs and damage per second. The fixture loads one set of
 * prototypes and an empty base; the tests then add buildings by type or set up a ship by hand. The
 * expected numbers follow from that shared JSON, so a change to it can affect several tests.
 */
#include <doctest/doctest.h>

#include "base/Log.h"
#include "controller/command/Bindings.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "service/server/incoming/data/StarbaseRecords.h"
#include "util/StatCalcUtil.h"

namespace {

// Lets a test set prototype and modules directly, without a fleet or base. As isShip() is true,
// modifiers with affectsShips false are left out.
struct Ship : EquippedVO {
    bool isShip() const override { return true; }
};

struct Fixture {
    Context context;

    Fixture() {
        bindAll(context);
        context.get<StarbaseModel>();
        // Each odd case has its modifier: "beams" holds where attackType is 1, "land" not for
        // ships, "loop" has a condition on the very stat it changes, and "odd" has a word for a
        // number. "nobody", which A lists, has no record and must not disturb the others.
        prototypes().addPrototypeData(Value::parse(R"({
            "ConstantPrototypes": {
                "buildingResourceCostScalar": {"key": "a", "value": 0.8},
                "buildingBuildTimeScalar": {"key": "b", "value": 0.5}},
            "StatModPrototypes": {
                "flat":   {"key": "flat", "stat": "cap", "scope": 4, "flatBonus": 20, "additivePercent": 30, "multiplier": 2},
                "factor": {"key": "factor", "stat": "cap", "scope": 3, "flatBonus": 0, "additivePercent": 20, "multiplier": 1.5},
                "own":    {"key": "own", "stat": "cap", "scope": 2, "flatBonus": 5, "additivePercent": 0, "multiplier": 1},
                "half":   {"key": "half", "stat": "cap", "scope": 4, "flatBonus": 0, "additivePercent": 50, "multiplier": 1},
                "plus":   {"key": "plus", "stat": "cap", "scope": 4, "flatBonus": 100, "additivePercent": 0, "multiplier": 1},
                "beams":  {"key": "beams", "stat": "damage", "scope": 2, "flatBonus": 0, "additivePercent": 50, "multiplier": 1,
                           "conditionStat": "attackType", "conditionComp": "==", "conditionValue": 1},
                "land":   {"key": "land", "stat": "damage", "scope": 1, "flatBonus": 7, "additivePercent": 0, "multiplier": 1,
                           "affectsShips": false, "conditionStat": "", "conditionComp": ""},
                "loop":   {"key": "loop", "stat": "speed", "scope": 1, "flatBonus": 3, "additivePercent": 0, "multiplier": 1,
                           "conditionStat": "speed", "conditionComp": ">", "conditionValue": 100},
                "odd":    {"key": "odd", "stat": "speed", "scope": 1, "flatBonus": "much", "additivePercent": 0}},
            "BuildingPrototypes": {
                "A": {"key": "A", "itemClass": "A", "level": 1, "sizeX": 5, "sizeY": 5, "constructionCategory": "Base",
                      "cap": 100, "slots": ["gun"], "alloyCost": 1000, "buildTimeSeconds": 90,
                      "statMods": ["flat", "nobody", "own"]},
                "B": {"key": "B", "itemClass": "B", "level": 1, "sizeX": 5, "sizeY": 5, "constructionCategory": "Base",
                      "slots": [], "statMods": ["factor"]},
                "C": {"key": "C", "statMods": ["plus", "half"]}, "D": {"key": "D", "statMods": ["half", "plus"]}},
            "ShipPrototypes": {
                "Hull": {"key": "Hull", "slots": ["gun", "beam", "bay"], "damage": 1000, "speed": 50,
                         "statMods": ["beams", "loop", "odd"]}},
            "WeaponPrototypes": {
                "Gun": {"key": "Gun", "slotType": "Weapon", "attackMethod": 1, "attackType": 2, "damage": 10, "burstSize": 3,
                        "volleySize": 2, "fireTime": 0.5, "reloadTime": 2, "alloyCost": 500, "statMods": ["land"]},
                "Beam": {"key": "Beam", "slotType": "Weapon", "attackMethod": 4, "attackType": 1, "damage": 20,
                         "duration": 4, "tickRate": 0.5, "statMods": []},
                "Bay": {"key": "Bay", "slotType": "Drone", "attackMethod": 5, "damage": 30, "maxDrones": 3, "damageTime": 6},
                "Odd": {"key": "Odd", "slotType": "Weapon", "attackMethod": 1, "damage": 30}}})"));
        BaseData base;
        base.id = "base";
        starbases().importBaseWithoutTrade(base);
    }
    PrototypeModel& prototypes() { return context.get<PrototypeModel>(); }
    StarbaseModel& starbases() { return context.get<StarbaseModel>(); }
    // The type is also the id, so building a type again updates the building that is there. The
    // tests use this to change a state. The base has to be imported before.
    void build(const std::string& type, StarbaseBuildStateEnum buildState = StarbaseBuildStateEnum::DONE) {
        BuildingData data;
        data.id = type;
        data.baseID = "base";
        data.type = type;
        data.buildState = buildState;
        starbases().importBuildingData(data);
    }
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "base stats: bonuses are added, percentages summed, factors multiplied") {
    build("A", StarbaseBuildStateEnum::BUILDING);
    // A is still under construction, so its modifiers don't count yet; under repair, below, they
    // do.
    CHECK(StatCalcUtil::baseStatCalc("cap", 100) == 100);
    build("A", StarbaseBuildStateEnum::REPAIRING);
    build("B");
    // "flat" and "factor" reach the whole base: 100 + 20 = 120, then 30 + 20 = 50 percent of it,
    // 60, then the factors 2 * 1.5 = 3, which gives 540. The 5 of "own" isn't in it.
    CHECK(StatCalcUtil::baseStatCalc("cap", 100) == (120 + 60) * 3);
    // With the building's own value and its modifier "own".
    CHECK(StatCalcUtil::baseStatCalc("cap", 0, "A") == (125 + 62.5) * 3);
    // Nothing here is named "elsewhere", so the given value comes back without the modifiers of
    // "base".
    CHECK(StatCalcUtil::baseStatCalc("cap", 7, "", "elsewhere") == 7);
    BaseData other;
    other.id = "other";
    starbases().importBaseWithoutTrade(other);
    CHECK(StatCalcUtil::baseStatCalc(*starbases().getBaseByID("other"), "cap", 100) == 100);
}

TEST_CASE_FIXTURE(Fixture, "building stats: the building's own modifiers apply in their order") {
    // Both start at 0, as neither has a cap. C adds 100 and then takes 50 percent more: 150. D
    // takes 50 percent of nothing first and then adds 100.
    for (auto [type, value] : {std::pair{"C", 150}, {"D", 100}}) {
        BuildingVO building;
        building.setPrototype(prototypes().getBuildingPrototype(type));
        CHECK(StatCalcUtil::buildingStatCalc("cap", building) == value);
    }
}

TEST_CASE_FIXTURE(Fixture, "ship stats: the ship's own, and those of the module in a slot") {
    auto module = [&](const char* key) { return prototypes().getWeaponPrototype(key); };
    Ship ship;
    ship.setPrototype(prototypes().getShipPrototype("Hull"));
    ship.setModules(
        {{"gun", module("Gun")}, {"beam", module("Beam")}, {"bay", module("Bay")}, {"none", module("Gun")}});
    CHECK(StatCalcUtil::entityStatCalc(ship, "damage") == 1000);
    // 10 from the Gun and 5 from the caller. The hull's 1000 isn't added, "land" leaves out ships,
    // and "beams" needs attackType 1 where the Gun has 2.
    CHECK(StatCalcUtil::entityStatCalc(ship, "damage", 5, "gun") == 15);
    // The modifier's condition applies to the module in the slot.
    CHECK(StatCalcUtil::entityStatCalc(ship, "damage", 0, "beam") == 30);
    // 6 hits of 10 in a cycle of 3.5 seconds, made of three times fireTime and one reload.
    CHECK(StatCalcUtil::moduleDps(ship, "gun") == 10 * 3 * 2 / (0.5 * 3 + 2));
    CHECK(StatCalcUtil::moduleDps(ship, "beam") == 30 * 4 / 4.0);
    // 30 damage from each of 3 drones in 6 seconds: 90 / 6.
    CHECK(StatCalcUtil::moduleDps(ship, "bay") == 15);

    // A planned refit counts as if it were done. This one empties a slot, and puts a module without a cycle time into
    // another.
    ship.setRefitModules({{"gun", nullptr}, {"beam", module("Odd")}});
    CHECK(StatCalcUtil::entityStatCalc(ship, "damage", 0, "gun") == 0);
    CHECK(StatCalcUtil::moduleDps(ship, "gun") == 0);
    // The new module has 30 damage; dividing it by a cycle of 0 must not get through as infinity.
    CHECK(StatCalcUtil::moduleDps(ship, "beam") == 0);
}

TEST_CASE_FIXTURE(Fixture, "stats: faulty modifiers are logged and ignored") {
    std::vector<std::string> lines;
    // `lines` is declared first so that it outlives the log target, which writes to it by
    // reference.
    LogTarget log([&](const LogLine& line) { lines.emplace_back(line.text); });
    Ship ship;
    ship.setPrototype(prototypes().getShipPrototype("Hull"));
    CHECK(StatCalcUtil::entityStatCalc(ship, "speed") == 50);
    // "loop" asks whether speed is above 100 while speed is still being worked out, so it is
    // dropped and the hull's 50 remains. The message on "odd" comes first, though Hull lists it
    // after "loop".
    CHECK(lines ==
          std::vector<std::string>{"odd has no number for flatBonus.", "A modifier of speed depends on itself."});
}

TEST_CASE_FIXTURE(Fixture, "building costs: those of the refit if the building is finished, else its own") {
    build("A", StarbaseBuildStateEnum::BUILDING);
    // The reference is used until the end, also after the second build("A"), so an import must
    // update the building in place.
    BuildingVO& building = *starbases().getBuildingByID("A");
    building.equipModule(prototypes().getWeaponPrototype("Gun"), "gun");
    // Under construction, the price is the building's own, without the Gun: 1000 * 0.8.
    CHECK(building.costs().alloy == 800);
    CHECK(building.buildTimeSeconds() == 45);
    CHECK(building.buildingDps() == 29);  // (10 + 7) * 6 / 3.5
    building.buildState = StarbaseBuildStateEnum::DONE;
    // Once the building is finished, its module is what costs: the Gun's 500 * 0.8.
    CHECK(building.costs().alloy == 400);
    building.equipRefitModule(nullptr, "gun");
    CHECK(building.costs().alloy == 0);
    CHECK(building.buildingDps() == 0);
    build("A");  // the new record has no modules: the present ones stay
    CHECK(building.modules().size() == 1);
}
