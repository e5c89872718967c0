/*
 * Simulates battles between generated ships to measure two things: how long a tick takes, and how
 * much of a weapon's promised damage reaches a hull. A Duel places both rows and couples a Fight
 * with the Teller that is constructed from it. The load part steps fight and teller together,
 * while the weapon part steps only the fight and then reads the state of its units. The seeds are
 * fixed numbers, counted from 1, and don't come from a clock.
 */
#include <cmath>
#include <cstdio>

#include "bench/Bench.h"
#include "model/fleet/ShipVO.h"
#include "model/prototype/PrototypeModel.h"
#include "server/battle/Crews.h"
#include "server/battle/Teller.h"

namespace {

using Ships = std::vector<std::shared_ptr<ShipVO>>;

// A battle between two rows of ships that face each other, and the Teller that writes its messages.
struct Duel {
    // The attackers go in first. damageShare() relies on this order: with one ship on each side,
    // units[0] is the gunner and units[1] the target.
    Duel(const Ships& attackers, const Ships& defenders, int seed) : fight(std::uint64_t(seed)), teller(fight) {
        line(attackers, Fight::ATTACKERS);
        line(defenders, Fight::DEFENDERS);
    }
    void line(const Ships& ships, Fight::Side side) {
        const bool attacks = side == Fight::ATTACKERS;
        PlayerVO owner;
        owner.id = attacks ? "attacker" : "defender";
        for (std::size_t i = 0; i < ships.size(); ++i) {
            // The prefix keeps the ids of the two sides apart and the index those within a side:
            // "attacker0", "defender3".
            Fight::Unit unit = unitOf(*ships[i], owner.id + std::to_string(i), side);
            // The rows stand 900 apart. The index and the size are converted to double before the
            // subtraction, because an unsigned difference would wrap for the first half of the
            // row. With 20 ships the offsets run from -1100 to 990; a single ship stands at -55.
            unit.place = {Fight::WIDTH / 2 + (attacks ? -450 : 450),
                          Fight::HEIGHT / 2 + (double(i) - double(ships.size()) / 2) * 110};
            unit.heading = attacks ? 0 : std::numbers::pi;
            unit.order = Fight::Unit::HUNT;
            fight.add(std::move(unit));
            teller.add(*ships[i], owner);
        }
    }

    // Must stay above `teller`: members are initialized in the order of their declaration, and the
    // teller's constructor takes the fight.
    Fight fight;
    Teller teller;
};

constexpr const char* GUNS[] = {"PulseLaser", "StrikeCannon", "Railgun", "PlasmaMissile"};
constexpr const char* GUARDS[] = {"EnergyShield", "PlastisteelArmor", "AntiMissileSystem"};

Ships squadron(int count, const Rules& rules) {
    // Copies one pointer `count` times, so the whole squadron shares a single ShipVO. Duel::line()
    // makes a separate unit from it for each place in the row.
    return Ships(std::size_t(count), shipOf({"VUR_Corvette1", GUNS, GUARDS, {}, 1}, rules));
}

void load(Bench& bench) {
    constexpr int BATTLES = 50, SIDE = 20, TICKS = 300, MANY = 500;
    Rules rules;
    const Ships side = squadron(SIDE, rules), many = squadron(MANY, rules);
    std::vector<std::unique_ptr<Duel>> battles;
    // Each Duel has its own place on the heap, so that a growing vector doesn't move a fight away
    // from the teller that was constructed with it.
    for (int i = 0; i < BATTLES; ++i) battles.push_back(std::make_unique<Duel>(side, side, i + 1));
    Duel huge(many, many, 1);
    auto tick = [](Duel& duel) {
        duel.fight.tick();
        duel.teller.update();
    };
    // The battles go on from round to round, so the medians cover successive stages of a battle
    // and not just its first tick.
    auto times = Bench::medians(TICKS, {[&] {
                                            for (auto& battle : battles) tick(*battle);
                                        },
                                        [&] { tick(huge); }});
    bench.limit("50 battles of 40 ships, a tick of 100 ms", times[0] / 1000, 20, "ms");
    // The small battles hold 50 * 20 = 1000 ships a side and the huge one 500, so AS_MANY is 2.
    // Half the time of the 50 battles is the floor for as many ships in one.
    constexpr double AS_MANY = double(BATTLES) * SIDE / MANY;
    bench.ratio("1000 ships in one battle, by 25 of 40", times[1], times[0] / AS_MANY, 8);
}
const Bench loadBench("battles", load);

// Returns a ship that has this weapon in all slots where it fits, and nothing else.
std::shared_ptr<ShipVO> gunner(const std::string& weapon, const Rules& rules) {
    auto module = rules.tables.getWeaponPrototype(weapon + "1");
    const std::string& type = module->getValue("slotType").text();
    // The dreadnought is the default; weapons for slots of type "Weapon" or "Arc" get a corvette
    // instead.
    std::string hull = "VUR_Dreadnought1";
    if (type == "Weapon") hull = "VUR_Corvette1";
    if (type == "Arc") hull = "VUR_Corvette3";
    auto ship = make<ShipVO>();
    ship->built = true;
    ship->setPrototype(rules.tables.getShipPrototype(hull));
    for (const Value& slot : ship->slots())
        if (rules.tables.getSlotPrototype(slot.text())->getValue("slotType").text() == type)
            ship->equipModule(module, slot.text());
    return ship;
}

// Lets a ship fire at a corvette until the corvette is destroyed or the battle's time is up. Returns the damage to her
// hull, divided by the damage that the weapon's tooltip promises for this time.
double damageShare(const std::shared_ptr<ShipVO>& gunner, const std::shared_ptr<ShipVO>& target) {
    // Damage and promise are summed over all seeds before the division, so a long duel weighs more
    // than a short one.
    constexpr int DUELS = 20;
    double taken = 0, promised = 0;
    for (int seed = 1; seed <= DUELS; ++seed) {
        Duel duel({gunner}, {target}, seed);
        Fight& fight = duel.fight;
        Fight::Unit& prey = fight.units[1];
        // Without guns the target can't shoot back and cut the measurement short.
        prey.guns.clear();
        for (int leg = 0; !fight.over(); fight.tick()) {
            // The target is still on its way. The tick is in the loop's header, so `continue`
            // doesn't skip it. Duel starts units with HUNT, so the first pass sets a goal at once.
            if (prey.order == Fight::Unit::MOVE) continue;
            prey.order = Fight::Unit::MOVE;
            // The goals lie on a circle of 300 around the centre, 2.4 radians apart, so the target
            // keeps crossing it. Leg 1 gives about (-221, +203). Braces evaluate from left to
            // right, so y uses the leg that x has just counted up.
            prey.goal = {Fight::WIDTH / 2 + 300 * std::cos(++leg * 2.4), Fight::HEIGHT / 2 + 300 * std::sin(leg * 2.4)};
        }
        taken += prey.maxHealth - prey.health;
        // A gun's promise starts with its first shot, so the approach doesn't count against it,
        // and a gun that never fired promises nothing. A gun with 50 a second that first fires at
        // tick 100 of 400 promises 50 * 300 * TICK.
        for (const Fight::Gun& gun : fight.units[0].guns)
            if (gun.firstFired) promised += gun.damageASecond * (fight.now - gun.firstFired) * Fight::TICK;
    }
    return taken / promised;
}

void weapons(Bench& bench) {
    constexpr const char* WEAPONS[] = {
        "PulseLaser",       "DisintegrationRay", "GravitonBeam",      "ParticleBlaster", "StrikeCannon",
        "Railgun",          "PlasmaMissile",     "AntimatterTorpedo", "GravitonBomb",    "PhotonBurster",
        "DisintegratorArc", "KineticPulser",     "GravitonPulseNode", "FusionBeamer",    "MissileBattery",
        "DroneBay",         "AssaultSquadron",   "BombardierWing"};
    constexpr const char* PROTECTIONS[] = {"EnergyShield",      "ConcussiveShield", "KineticShield",
                                           "DispersionArmor",   "PlastisteelArmor", "DeflectorArmor",
                                           "AntiMissileSystem", "DeflectorScreen",  "DistortionWeb"};
    Rules rules;
    std::printf("Damage that reaches a corvette's hull, in per cent of what the tooltip promises\n%-20s%8s%8s", "",
                "a second", "bare");
    // Cuts the names to nine characters in columns of ten, so that a blank is left between them.
    for (const char* protection : PROTECTIONS) std::printf("%10.9s", protection);
    double least = 1, most = 0;
    for (const char* weapon : WEAPONS) {
        auto ship = gunner(weapon, rules);
        double promised = 0;
        for (const Fight::Gun& gun : unitOf(*ship, "", Fight::ATTACKERS).guns) promised += gun.damageASecond;
        const double bare = damageShare(ship, shipOf({"VUR_Corvette1", {}, {}, {}, 1}, rules));
        std::printf("\n%-20s%8.0f%8.0f", weapon, promised, 100 * bare);
        for (const char* const& protection : PROTECTIONS)
            std::printf("%10.0f",
                        100 * damageShare(ship, shipOf({"VUR_Corvette1", {}, {&protection, 1}, {}, 1}, rules)));
        // Only the bare hull counts for the limits below; the columns with protections are just
        // printed.
        least = std::min(least, bare);
        most = std::max(most, bare);
    }
    std::printf("\n");
    bench.limit("the weapon that does most of its promise", most * 100, 125, "%");
    // Measures the shortfall: a least share of 0.45 gives 55 and holds.
    bench.limit("and the one that fails it most", (1 - least) * 100, 60, "%");
}
const Bench weaponBench("weapons", weapons);

}  // namespace
