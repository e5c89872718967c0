/*
 * Checks the starbase model against records such as the server sends. A case fills the baseline of
 * the Captain fixture with buildings, buffs, routes and bases, and apply() hands it to the models;
 * what is added later has no effect until the next apply(). The cases then read the results from
 * the current base or the model: sums over the game's tables, ids that change from the client's to
 * the server's, shields, stocks and remaining times. ManualClock stands in for real time where
 * durations matter.
 */
#include <doctest/doctest.h>

#include "base/Clock.h"
#include "enum/CurrencyEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuffVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/ShieldCover.h"
#include "model/starbase/StarbaseModel.h"
#include "model/starbase/TradeRouteVO.h"
#include "tests/model/Captain.h"
#include "util/StatCalcUtil.h"
#include "util/TradeRouteUtil.h"

namespace {

struct Ear : Object {
    int heard = 0;
    void onChange() { ++heard; }
};

}  // namespace

TEST_CASE_FIXTURE(Captain, "base: caps, incomes, prices and repair times follow from the game's own tables") {
    for (const char* type : {"CommandCenter7", "ResourceDepot5", "ResourceDepot5", "Surveillance6", "ConstructionBay6",
                             "Dock5", "ReactorStation4"})
        building(type);
    building("ResourceDepot9").buildState = StarbaseBuildStateEnum::BUILDING;  // adds nothing to the caps yet
    buff("RepairSpeed_1d");
    // The second buff gets an id of its own, so that it stands beside the first and doesn't share
    // its id.
    buff("Event_Income", "7.base1.buff2");
    apply();

    // The value of one field of a record's modifier for this stat, from the game's tables.
    auto of = [&](const char* record, const std::string& stat, const char* field) {
        auto& prototypes = context.get<PrototypeModel>();
        PrototypeVOPtr carrier = prototypes.getBuildingPrototype(record);
        if (!carrier) carrier = prototypes.getBuffPrototype(record);
        // The modifiers are named after their stat, with an underscore behind it. The underscore
        // keeps a stat from matching a longer one that starts with the same letters.
        for (const Value& name : carrier->getValue("statMods").list())
            if (name.text().starts_with(stat + "_"))
                return prototypes.getStatModPrototypeByName(name.text())->getValue(field).number();
        FAIL(record << " does not change " << stat);
        // FAIL ends the test case by throwing, so this line isn't reached; it gives the lambda a
        // value on each path.
        return 0.0;
    };
    // One command center and two depots count. The ResourceDepot9 is still under construction and
    // is missing from the sum.
    int cap =
        int(of("CommandCenter7", "ResourceCap", "flatBonus") + 2 * of("ResourceDepot5", "ResourceCap", "flatBonus"));
    CHECK(base().maxResources() == cap);
    CHECK(base().stock().alloy == unsigned(cap));  // the rest is lost
    CHECK(base().stock().credits == 500);
    CHECK(base().maxPower() == of("ReactorStation4", "MaxPower", "flatBonus"));
    CHECK(base().baseCreditIncome() == of("CommandCenter7", "ExpectedCreditIncome", "flatBonus"));
    // Percentages are added up before they are applied: 10 and 20 would give a factor of 1.3, not
    // 1.1 * 1.2 = 1.32.
    double more =
        of("Surveillance6", "CredIncome", "additivePercent") + of("Event_Income", "CredIncome", "additivePercent");
    CHECK(base().tradeRouteCreditIncome() ==
          unsigned(of("CommandCenter7", "CredIncome", "flatBonus") * (1 + more / 100)));
    CHECK(base().getBuildingMaxCount(TypeEnum::RESOURCE_DEPOT) == of("CommandCenter7", "MaxDepot", "flatBonus"));
    CHECK(TradeRouteUtil::maxUnlockedContracts() == of("Surveillance6", "MaxContracts", "flatBonus"));
    // For a base value of 1000, one percent is 10. A modifier of -5 would give 950.
    CHECK(StatCalcUtil::baseStatCalc("alloyCost", 1000) ==
          doctest::Approx(1000 + 10 * of("ConstructionBay6", "alloyCost", "additivePercent")));
    // One percent of 3600 is 36. The dock's percentage is applied first, and the result is then
    // halved.
    CHECK(StatCalcUtil::baseStatCalc("repairSpeed", 3600) ==
          doctest::Approx((3600 + 36 * of("Dock5", "repairSpeed", "additivePercent")) / 2));

    CHECK(currentUser().level() > 1);
    CHECK(currentUser().wallet.premium() == 50);
    CHECK(model().homeBase() == model().currentBase());
}

TEST_CASE_FIXTURE(Captain, "base: faulty records are left out, and others are kept") {
    building("Palace3");
    building("Dock1").modules = {{"gun", "Nothing"}};
    building("CommandCenter2").baseID = "nowhere";
    // Both coordinates still fit in an int, but their difference, 4000000000, doesn't.
    building("CommandCenter3", -2000000000, 2000000000);
    buff("Luck");
    route("Nobody");
    apply();
    // Four building records go in and two are kept, so a faulty record doesn't take the others
    // with it.
    CHECK(base().buildings().size() == 2);
    CHECK(base().buffs().empty());
    CHECK(base().tradeRoutes().size() == 5);  // one for each corporation that offers contracts
    CHECK(base().maxResources() > 0);
}

TEST_CASE_FIXTURE(Captain, "trade routes: each is open until the server sends its contract") {
    baseline.update = true;  // an update, as for a new base
    apply();
    // The client numbers its own routes from 1, so the route at index 1 has an id that ends in 2.
    auto open = base().tradeRoutes()[1];
    CHECK(open->id == "Harrow.clientside_tradeRoute.2");
    CHECK(open->end == 0);

    // The contract is matched to the open route by its corporation, since the server's record has
    // another id.
    TradeRouteData& data = route(open->corporation());
    data.contractPrototype = open->corporation() + "_Balanced";
    data.end = 5;
    data.productivity = 1.5;
    apply();
    CHECK(base().tradeRoutes().size() == 5);
    // The open route is filled in place and not exchanged, so pointers to it stay valid. Its id
    // changes, and the client's id finds nothing any more.
    CHECK(base().tradeRoutes()[1] == open);
    CHECK(model().getTradeRouteByID(data.id) == open);
    CHECK(!model().getTradeRouteByID("Harrow.clientside_tradeRoute.2"));
    CHECK(open->scale().alloy > 0);
    auto copy = open->clone();
    CHECK(copy->productivity == 1.5);
    // A clone takes over the values but gets an id of its own, so the two can't be confused in a
    // lookup.
    CHECK(copy->id != open->id);
}

TEST_CASE_FIXTURE(Captain, "buildings: the server's ids replace those of the client") {
    // This id is used again below, as the one that the server gives to a pylon already known under
    // a client id.
    building("CommandCenter1").id = "7.base1.building9";
    apply();
    for (const char* id : {"Harrow.clientside_building.1", "Harrow.clientside_building.2"}) {
        auto placed = make<BuildingVO>();
        placed->id = id;
        placed->baseID = "7.base1";
        placed->setPrototype(context.get<PrototypeModel>().getBuildingPrototype("Pylon1"));
        model().addBuilding(placed);
        // With a client id, a building doesn't count as built; it does once it has the server's
        // id.
        CHECK(!placed->built());
    }
    auto placed = model().getBuildingByID("Harrow.clientside_building.1");
    model().updateBuildingID(placed->id, "7.base1.building10");
    CHECK(model().getBuildingByID("7.base1.building10") == placed);
    CHECK(placed->built());
    // The server's record of this building has arrived before.
    model().updateBuildingID("Harrow.clientside_building.2", "7.base1.building9");
    // The command center and the first pylon remain. The second pylon is dropped, because its new
    // id already belongs to a building, and that building is kept as it was.
    CHECK(base().buildings().size() == 2);
    CHECK(model().getBuildingByID("7.base1.building9")->itemClass() == TypeEnum::COMMAND_CENTER);
    CHECK(model().removeBuildingByID("7.base1.building10") == placed);
    CHECK(base().getBuildingCount(TypeEnum::PYLON) == 0);
}

TEST_CASE_FIXTURE(Captain, "pylon: its reach is the same while it is placed, under construction and finished") {
    apply();
    auto pylon = make<BuildingVO>();
    pylon->id = "Harrow.clientside_building.1";
    pylon->baseID = "7.base1";
    pylon->setPrototype(context.get<PrototypeModel>().getBuildingPrototype("Pylon1"));
    const int reach = pylon->getValue("maxWallLength").integer();
    // The pylon isn't in a base yet, so its reach must come from its prototype alone.
    CHECK(pylon->shieldRadius() == reach);
    model().addBuilding(pylon);
    for (auto state : {StarbaseBuildStateEnum::BUILDING, StarbaseBuildStateEnum::DONE}) {
        pylon->buildState = state;
        CHECK(pylon->shieldRadius() == reach);
    }
}

TEST_CASE_FIXTURE(Captain, "shield generator: has its radius also in a base that isn't the current one") {
    auto other = make<BaseData>();
    other->id = "8.base1";
    baseline.bases.push_back(other);
    BuildingData& dome = building("ShieldGenerator1");
    dome.baseID = other->id;
    apply();
    // This makes sure that the case tests what it says: if the other base were the current one,
    // the next check would prove nothing.
    REQUIRE(model().currentBaseID() != other->id);
    // findBuilding() also looks outside the current base.
    auto generator = model().findBuilding(dome.id);
    CHECK(generator->shieldRadius() == generator->getValue("radius").integer());
}

TEST_CASE_FIXTURE(Captain, "shield generator: covers buildings whose middle is nearer than its radius in whole cells") {
    BuildingData& armed = building("ShieldGenerator4", 100, 100);
    // The slot's name is read from the prototype, so the module fits whatever name the tables use.
    const std::string slot = prototypes().getBuildingPrototype(armed.type)->getValue("slots").list()[0].text();
    armed.modules = {{slot, "EnergyBarrier1"}};
    const std::string unarmed = building("ShieldGenerator4", 100, 100).id;
    // Both are equally wide, so the distance of their middles is that of their corners. 256 is
    // 14.2 cells, cut to 14, and the distance must be less. For 113, 105 it is the root of 13 * 13
    // + 5 * 5 = 194, about 13.9, which is covered; 114, 100 is exactly 14 away and isn't.
    struct {
        int x, y;  // of a turret, which is as wide as the generator
        bool isCovered;
    } cases[] = {{113, 105, true}, {114, 100, false}, {100, 87, true}, {100, 86, false}};
    std::vector<std::string> turrets;
    for (auto& one : cases) turrets.push_back(building("PointDefensePlatform1", one.x, one.y).id);
    // The generator with the module was added first, so it is at the front.
    const std::string generator = baseline.buildings.front()->id;
    apply();
    auto find = [this](const std::string& id) -> BuildingVO& { return *model().getBuildingByID(id); };
    REQUIRE(find(generator).shieldRadius() == 256);  // 14.2 cells
    for (std::size_t i = 0; i < turrets.size(); ++i) {
        CAPTURE(i);
        CHECK(covers(find(generator), find(turrets[i])) == cases[i].isCovered);
        // Without a module, the generator at the same place covers none of the turrets.
        CHECK_FALSE(covers(find(unarmed), find(turrets[i])));
    }
    // The other generator stands on the same cells, at distance 0, and is covered; a generator
    // doesn't cover itself.
    CHECK(covers(find(generator), find(unarmed)));
    CHECK_FALSE(covers(find(generator), find(generator)));
}

TEST_CASE_FIXTURE(Captain, "base: resources, building counts and remaining times, also after a change of base") {
    ManualClock clock(1000);
    building("StarbasePlatformA");
    building("StarbaseArm");
    // Half health on this one dock is enough to make the whole base count as damaged.
    building("Dock2").currentHealth = 0.5;
    building("Dock3");
    building("Dock3");
    buff("Bubble_1d");
    apply();
    // The platform counts as 3 * 3 = 9 arms, and the single arm adds 1.
    CHECK(base().getBuildingCount(TypeEnum::STARBASE_ARM) == 3 * 3 + 1);  // platforms count by their size
    CHECK(base().getBuildingCount(TypeEnum::DOCK) == 3);
    // Index 3 is the first of the two Dock3: of equally high buildings, the earlier one is
    // returned.
    CHECK(model().getHighestBuilding(TypeEnum::DOCK) == base().buildings()[3]);
    CHECK(model().isBaseDamaged());

    auto ear = make<Ear>();
    model().addListener(on<&Ear::onChange>(ear.get()));
    base().deposit(499, CurrencyEnum::ALLOY);
    CHECK(!base().withdraw(500, CurrencyEnum::ALLOY));
    // The deposit was heard. The failed withdrawal changed nothing, as 499 is less than 500, and
    // told nobody.
    CHECK(ear->heard == 1);
    CHECK(base().withdraw(500, CurrencyEnum::PREMIUM));
    base().deposit(4294967295u, CurrencyEnum::ALLOY);
    // The stock stops at the highest unsigned value. Plain addition to the 499 would wrap round to
    // 498.
    CHECK(base().stock().alloy == 4294967295u);
    CHECK(ear->heard == 3);

    clock.advance(2000);
    // 2000 of the buff's 5000 ms have passed since apply().
    CHECK(base().bubbleTimeRemaining() == 3000);
    CHECK(model().getBuffByType("Protection")->timeRemainingMS() == 3000);
    clock.advance(9000);
    // 11000 ms have passed by now, which is 6000 too many; the remaining time stops at 0 and
    // doesn't become negative.
    CHECK(base().bubbleTimeRemaining() == 0);

    // A second base has its own caps from the start, and listeners are told of the change.
    BaseVO& first = base();
    auto second = make<BaseData>();
    second->id = "7.base2";
    second->stock.alloy = 7;
    baseline.bases.push_back(second);
    building("CommandCenter7").baseID = second->id;
    apply();
    // What was heard during apply() doesn't matter here; the count starts anew for the switch.
    ear->heard = 0;
    model().switchBase(second->id);
    CHECK(ear->heard == 1);
    CHECK(model().maxResources() > 0);
    CHECK(model().baseCreditIncome() > 0);
    model().currentBase()->deposit(1, CurrencyEnum::ALLOY);
    CHECK(ear->heard == 2);
    first.deposit(1, CurrencyEnum::ALLOY);  // this base isn't the current one any more
    CHECK(ear->heard == 2);
}

TEST_CASE_FIXTURE(Captain, "research: known at once if it needs no building, and a buff lifts all requirements") {
    auto& prototypes = context.get<PrototypeModel>();
    prototypes.addPrototypeData(Value::parse(R"({
        "ResearchPrototypes": {"Basics": {"key": "Basics", "requiredBuilding": "", "requiredBuildingClass": "",
                                          "filterCategory": "", "requiredResearch": ""}},
        "StatModPrototypes": {"free": {"key": "free", "modGroup": "", "stat": "disableReqs", "scope": 4, "flatBonus": 1,
                                       "additivePercent": 0, "multiplier": 1}},
        "BuffPrototypes": {"Free": {"key": "Free", "buffType": "Free", "statMods": ["free"]}}})"));
    apply();
    // The second call shows that research known from the start isn't added twice.
    apply();
    CHECK(base().research().size() == 1);
    CHECK(model().isResearched("Basics"));
    CHECK(!model().isResearched("Tech_VUR_Dreadnought3"));
    buff("Free");
    apply();
    // The modifier "disableReqs" opens this research although the base doesn't have it. The effect
    // ends as soon as the buff is removed, without another apply().
    CHECK(model().isResearched("Tech_VUR_Dreadnought3"));
    model().removeBuffByID("7.base1.buff1");
    CHECK(!model().isResearched("Tech_VUR_Dreadnought3"));
}
