/*
 * Plays whole battles and builds fleets and bases from the rule tables, to check that balance and
 * layout stay within bounds. The constructor of Duel sets up both sides and begins the battle, so
 * a test can look at the starting places at once or call play to run it to the end. A led fleet
 * gets new orders at intervals on the way, and the outcome is then read from the fight and from
 * the captain's ships. Each test case makes its own Rules, which its battles share.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <cmath>

#include "enum/FactionEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/prototype/PrototypeModel.h"
#include "server/Docks.h"
#include "server/battle/Battle.h"
#include "server/battle/Crews.h"

namespace {

// The modules stand in the order of the hull's slots, since they are paired by index.
struct Fitted {
    const char* hull;
    std::vector<const char*> modules;
};

// One battle of a captain's fleet against a patrol of the same level.
struct Duel {
    // Between duels of the same fleet, number changes only the names of the battle and of the
    // patrol.
    Duel(const std::vector<Fitted>& fleet, int number, const Rules& rules)
        : battle("duel" + std::to_string(number), SectorData(), rules) {
        captain->setKey("captain");
        captain->identity = "a player";
        captain->property->players = {make<BaselinePlayerData>()};
        captain->player().faction = FactionEnum::VUR;
        captain->property->bases = {make<BaseData>()};
        auto own = newFleet(*captain, "");
        for (const Fitted& design : fleet) {
            auto ship = make<ShipData>();
            ship->id = captain->newID("ship");
            ship->prototype = design.hull;
            ship->currentHealth = 1;
            ship->fleetOwner = own->id;
            // The size is taken before the ship is added, so positions run 0, 1, 2 and so on.
            ship->positionIndex = int(captain->property->ships.size());
            const Value::List& slots = rules.tables.getShipPrototype(design.hull)->getValue("slots").list();
            // Runs over the hull's slots, so a design must name at least as many modules as its
            // hull has slots.
            for (std::size_t i = 0; i < slots.size(); ++i)
                ship->modules.push_back({slots[i].text(), design.modules[i]});
            captain->property->ships.push_back(ship);
        }
        // Needs all ships in place, and must come before own->level is read for the patrol and for
        // the captain's own body.
        sumUp(*captain, *own, rules);
        auto patrol = bodyOf("patrol" + std::to_string(number), own->level);
        battle.add({patrol, playerOf(FactionEnum::CASTOVAR, "Patrol")}, nullptr, Fight::DEFENDERS);
        // The body takes the id that the ships carry as fleetOwner, which ties it to the captain's
        // fleet.
        battle.add({bodyOf(own->id, own->level), playerOf(*captain)}, captain, Fight::ATTACKERS);
        battle.begin("");
        battle.watch(captain);
    }
    // Static, so that tests can make a body without a Duel.
    static std::shared_ptr<SectorEntityData> bodyOf(const std::string& id, int level) {
        auto body = make<SectorEntityData>();
        body->id = id;
        body->type = SectorEntityTypeEnum::FLEET;
        body->level = level;
        body->currentHealthPct = 1;
        return body;
    }

    // Attacks the weakest enemy with all ships.
    void order() {
        // Needs at least one living defender, because weakest is used without a check; play calls
        // this only while the battle is not over. If two enemies have equal health, the first one
        // in the list is chosen.
        constexpr bool CLOSES_IN = true;
        const Fight::Unit* weakest = nullptr;
        for (const Fight::Unit& unit : battle.fight().units)
            if (unit.side == Fight::DEFENDERS && unit.alive() && (!weakest || unit.health < weakest->health))
                weakest = &unit;
        for (const auto& ship : captain->property->ships) battle.attack(*captain, ship->id, weakest->id, CLOSES_IN);
    }
    void play(bool isLed) {
        constexpr int BETWEEN_ORDERS = 20;  // ticks
        while (!battle.fight().over()) {
            if (isLed && battle.fight().now % BETWEEN_ORDERS == 0) order();
            battle.tick();
        }
        // The balance test reads currentHealth from the captain's ships, not from the units of the
        // fight, so this has to follow the last tick.
        battle.keepHealth();
    }

    // Declared before battle, so it exists when the battle is built and is released after it.
    std::shared_ptr<Account> captain = make<Account>();
    Battle battle;
};

}  // namespace

TEST_CASE("balance: a patrol of equal level ruins a fleet without orders, and loses to one with good orders") {
    constexpr int DUELS = 8;
    const Fitted fighter{"VUR_Fighter1", {"PulseLaser1", "PlastisteelArmor1"}};
    const Fitted heavy{"VUR_HeavyFighter1", {"PulseLaser1", "ParticleBlaster1", "PlastisteelArmor1", "ImpellerNodes1"}};
    const Fitted corvette{
        "VUR_Corvette1",
        {"PulseLaser1", "StrikeCannon1", "PlastisteelArmor1", "EnergyShield1", "ImprovedTracking1", "IntegrityField1"}};
    Rules rules;
    for (const auto& fleet : {std::vector{heavy, fighter, fighter, fighter, fighter, fighter},
                              std::vector{corvette, heavy, heavy, fighter, fighter}}) {
        CAPTURE(fleet.size());
        // Both arrays are indexed by isLed: 0 without orders, 1 with them.
        double lost[] = {0, 0};
        int won[] = {0, 0};
        for (bool isLed : {false, true}) {
            for (int number = 0; number < DUELS; ++number) {
                Duel duel(fleet, number, rules);
                duel.play(isLed);
                won[isLed] += duel.battle.fight().winner() == Fight::ATTACKERS;
                // Adds up the share of ships lost over all duels: with six ships, each loss counts
                // 1 / (8 * 6), so a sum above 0.5 means at least 25 of 48 ships.
                for (const auto& ship : duel.captain->property->ships)
                    lost[isLed] += (ship->currentHealth <= 0) / double(DUELS * fleet.size());
            }
        }
        CHECK(lost[false] > 0.5);
        // With eight duels, a led fleet may fail to win one at most.
        CHECK(won[true] >= DUELS - 1);
        CHECK(lost[true] < 0.7);
        CHECK(won[true] > won[false]);
    }
}

// Clients begin to look halfway between the first ship and the last one of the other owner.
TEST_CASE("battle: a small window shows all ships when it begins") {
    constexpr Point WINDOW{1024, 700};
    constexpr double HULL = 30;  // pixels from a ship's place to its edge
    Rules rules;
    for (std::size_t count = 1; count <= FleetVO::SLOTS; ++count) {
        const Fitted fighter{"VUR_Fighter1", {"PulseLaser1", "PlastisteelArmor1"}};
        // The duel is never played, so the units still stand where they began.
        const Duel duel(std::vector(count, fighter), 0, rules);
        const auto& ships = duel.battle.fight().units;
        const Point focus = (ships.front().place + ships.back().place) * 0.5;
        CAPTURE(count);
        CAPTURE(ships.size());
        for (const Fight::Unit& ship : ships) {
            const Point way = ship.place - focus;
            // Half the window less the hull: 512 - 30 leaves 482 pixels to each side, and 350 - 30
            // leaves 320 up and down, where the distance is first scaled by FLAT.
            CHECK(std::abs(way.x) < WINDOW.x / 2 - HULL);
            CHECK(std::abs(way.y) * Teller::FLAT < WINDOW.y / 2 - HULL);
        }
    }
}

// Ships circle in one direction and fire in certain angles: neither side may stand better for that.
TEST_CASE("battle: to equal fleets, the battlefield looks the same from both sides") {
    constexpr int LEVEL = 30;
    const Point middle{Fight::WIDTH / 2, Fight::HEIGHT / 2};
    Rules rules;
    Battle battle("equal", SectorData(), rules);
    for (auto side : {Fight::DEFENDERS, Fight::ATTACKERS})
        REQUIRE(battle.add(
            {Duel::bodyOf("fleet" + std::to_string(int(side)), LEVEL), playerOf(FactionEnum::CASTOVAR, "Patrol")},
            nullptr, side));
    const auto& ships = battle.fight().units;
    const std::size_t count = ships.size() / 2;
    // The loop below pairs ship i with ship i + count, which makes sense only if the first half of
    // the list belongs to one side and the second half to the other.
    REQUIRE(ships[count].side != ships[count - 1].side);
    // Checks a half turn about the middle: a ship at middle + (100, 40) needs its counterpart at
    // middle - (100, 40), less than 1 away.
    for (std::size_t i = 0; i < count; ++i)
        CHECK(distance(ships[i].place - middle, middle - ships[i + count].place) < 1);
}

TEST_CASE("balance: a patrol is as strong as its level says, and led by the ship that the map shows") {
    constexpr int HIGHEST = 52, STYLES = 4;
    Rules rules;
    const auto patrol = playerOf(FactionEnum::CASTOVAR, "Patrol");
    double before = 0;
    for (int level = 1; level <= HIGHEST; ++level) {
        CAPTURE(level);
        double mean = 0;
        for (int style = 0; style < STYLES; ++style) {
            const auto ships = fleetOfLevel(*patrol, level, style, rules);
            Might might;
            for (const auto& ship : ships) might.add(*ship);
            // Integer division widens the tolerance in steps: 1 up to level 5, 2 from level 6, 9
            // at level 52.
            CHECK(std::abs(might.level() - level) <= 1 + level / 6);
            // flagshipOf is not given the style, so all four styles of a level must put the same
            // hull first.
            CHECK(ships.front()->prototype()->name() == flagshipOf(*patrol, level));
            mean += might.value() / STYLES;
        }
        // The mean over the styles may fall by 2% at most from one level to the next, for example
        // from 1000 to 980. The first level is compared with 0.
        CHECK(mean >= 0.98 * before);
        before = mean;
    }
}

TEST_CASE("crews: the strongest fleets have a module in every slot, also in the drone bays") {
    constexpr int HIGHEST = 60;
    Rules rules;
    for (const char* people : {FactionEnum::CASTOVAR, FactionEnum::VUR})
        for (const auto& ship : fleetOfLevel(*playerOf(people, "Patrol"), HIGHEST, 0, rules)) {
            CAPTURE(ship->prototype()->name());
            CHECK(ship->fitted().size() == ship->slots().size());
        }
}

TEST_CASE("crews: neighbours' bases have weak barriers, also if a saved game holds better ones") {
    Rules rules;
    auto owner = make<Account>();
    owner->setKey("neighbour");
    owner->property->players = {make<BaselinePlayerData>()};
    owner->property->bases = {make<BaseData>()};
    owner->base().baseRating = 640;
    rules.enter(*owner);
    // The first round furnishes a new base; the second finds the better barriers that the first
    // one left in the slots.
    for (const bool saved : {false, true}) {
        CAPTURE(saved);
        furnishBase(*owner, rules);
        int barriers = 0;
        for (const auto& building : owner->property->buildings)
            for (ModuleSlot& slot : building->modules) {
                if (!building->type.starts_with("ShieldGenerator")) continue;
                ++barriers;
                CHECK(slot.module == "EnergyBarrier1");
                // Prepares the second round, in which furnishBase must put the weak barrier back.
                slot.module = "EnergyBarrier4";
            }
        // Keeps the test from passing without finding a barrier, and shows that furnishing twice
        // adds none.
        CHECK(barriers == 2);
    }
}

TEST_CASE("battle values: a stat that only a tech module grants counts for guns and armor") {
    static constexpr const char* GUNS[] = {"PulseLaser"};
    static constexpr const char* TECHS[] = {"ShieldExtender"};
    Rules rules;
    const auto ship = shipOf({"VUR_Corvette1", GUNS, {}, TECHS, 1}, rules);
    const auto extender = rules.tables.getWeaponPrototype("ShieldExtender1");
    const auto grant = rules.tables.getStatModPrototypeByName(extender->getValue("statMods").list()[0].text());
    grant->overrideValue("stat", "splashRadius");
    // Equality expects the whole splash to come from the module's bonus.
    CHECK(unitOf(*ship, "", Fight::ATTACKERS).guns[0].splash == grant->getValue("flatBonus").number());
    // A lambda, because the unit has to be worked out anew after the stat changes.
    const auto armor = [&] { return unitOf(*ship, "", Fight::ATTACKERS).armor[Fight::ENERGY]; };
    // Measured while the module still grants splashRadius, so the rise below can come only from
    // the second override.
    const double before = armor();
    grant->overrideValue("stat", "energyArmor");
    CHECK(armor() > before);
}
