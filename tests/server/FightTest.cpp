/*
 * Sets up small battles by hand and runs them tick by tick, to pin down how units steer, choose
 * targets, shoot, shield each other and win. Units come from standing() and attacker(), are
 * adjusted, and are then copied into the fight, so later changes must go through fight.units. A
 * unit's number is its position in the order of adding; `selected`, `domes` and the fight's news
 * refer to units by it, so reordering the add() calls changes what a test means.
 */
#include <doctest/doctest.h>

#include "server/battle/Fight.h"

namespace {

using Method = AttackMethodEnum;

// An unarmed defender. For a FORCEFIELD `place` is one end of the wall, and the caller must set
// `end` as well.
Fight::Unit standing(BattleEntityTypeEnum type, Point place) {
    Fight::Unit unit;
    unit.type = type;
    unit.side = Fight::DEFENDERS;
    unit.place = place;
    unit.health = unit.maxHealth = 500;
    return unit;
}

// A ship of the other side, with one gun.
Fight::Unit attacker(Method::Type method, double y = 0) {
    // The ship keeps the 500 health of standing(), ten times the damage of its gun.
    Fight::Unit ship = standing(BattleEntityTypeEnum::SHIP, {0, y});
    ship.side = Fight::ATTACKERS;
    ship.maxSpeed = 100;
    ship.acceleration = 50;
    ship.turn = 1;
    // Less than the gun's range of 300, so that a ship at this distance can still fire.
    ship.keep = 200;
    Fight::Gun gun;
    gun.method = method;
    gun.damage = 50;
    gun.reload = gun.fireTime = 0.5;
    gun.maxRange = 300;
    gun.speed = 400;
    gun.turn = 3;
    gun.halfArc = 1;
    ship.guns = {gun};
    return ship;
}

}  // namespace

TEST_CASE("fight: a ship that is sent against a base only breaks the wall in its way") {
    for (Method::Type method : {Method::BEAM, Method::PROJECTILE, Method::GUIDED}) {
        CAPTURE(method);
        Fight fight;
        Fight::Unit ship = attacker(method);
        ship.order = Fight::Unit::HUNT;
        Fight::Unit heart = standing(BattleEntityTypeEnum::BUILDING, {2000, 0});
        heart.heart = true;
        // The wall is so long that the way around either end is about 8280, against 2000 straight
        // through it.
        Fight::Unit wall = standing(BattleEntityTypeEnum::FORCEFIELD, {600, -4000});
        wall.end = {600, 4000};
        Fight::Unit turret = standing(BattleEntityTypeEnum::BUILDING, {1100, 300});  // armed, and out of reach
        turret.guns = ship.guns;
        // The heart becomes unit 1 because it is added second.
        ship.selected = 1;
        fight.add(ship);
        fight.add(heart);
        fight.add(wall);
        fight.add(turret);
        while (!fight.over()) {
            fight.tick();
            // Shots that are stopped by the wall must still be aimed at the heart: the wall is
            // broken because it is in the way, and the turret isn't fired at.
            for (const Fight::Shot& shot : fight.news.fired) CHECK(shot.aimedAt == ship.selected);
        }
        CHECK(fight.winner() == Fight::ATTACKERS);
        CHECK_FALSE(fight.units[2].alive());
    }
}

TEST_CASE("fight: a ship that attacks a pylon doesn't hit the pylon's walls") {
    constexpr int DIRECTIONS = 100;
    for (int i = 0; i < DIRECTIONS; ++i) {
        CAPTURE(i);
        Fight fight;
        const Point corner{1000.1, 900.3};  // places that no double holds exactly
        Fight::Unit ship = attacker(Method::PROJECTILE);
        // The half step keeps the ship from flying exactly along a wall: the headings are 1.8,
        // 5.4, 9 degrees and so on, and none of them is a multiple of 90.
        ship.heading = 2 * std::numbers::pi * (i + 0.5) / DIRECTIONS;
        // Starts 500 behind the pylon along its own heading, so that it already faces its target.
        ship.place = corner - Fight::towards(ship.heading, 500);
        ship.order = Fight::Unit::HUNT;
        ship.selected = 1;
        fight.add(ship);
        Fight::Unit pylon = standing(BattleEntityTypeEnum::PYLON, corner);
        pylon.heart = true;
        fight.add(pylon);
        for (Point way : {Point{700.7, 0}, Point{0, 700.7}}) {
            // One wall begins at the pylon and the other ends there, so both ends of a wall are
            // tried.
            Fight::Unit wall = standing(BattleEntityTypeEnum::FORCEFIELD, way.x > 0 ? corner : corner + way);
            wall.end = way.x > 0 ? corner + way : corner;
            fight.add(wall);
        }
        // `detours` counts the ticks in which the ship has a corner to fly around. Both must stay
        // 0, since the walls only touch the target and don't cover it.
        int atWall = 0, detours = 0;
        while (!fight.over()) {
            fight.tick();
            atWall += int(std::ranges::count(fight.news.fired, true, &Fight::Shot::atWall));
            detours += fight.units[0].corner.has_value();
        }
        CHECK(fight.winner() == Fight::ATTACKERS);
        CHECK(atWall == 0);
        CHECK(detours == 0);
    }
}

TEST_CASE("fight: a ship flies around a wall, but breaks out if walls enclose it") {
    constexpr Point FREE{400, 0}, GOAL{1000, 0};
    for (bool isShut : {false, true}) {
        CAPTURE(isShut);
        Fight fight;
        Fight::Unit ship = attacker(Method::PROJECTILE);
        ship.order = Fight::Unit::MOVE;
        // Once it has arrived it has to stay: on GUARD it would go hunting after its first shot.
        ship.rests = Fight::Unit::HOLD;
        ship.goal = GOAL;
        fight.add(ship);
        Fight::Unit enemy = standing(BattleEntityTypeEnum::SHIP, {-250, 0});  // in reach, and not in the way
        // Practically indestructible, so that the fight isn't won before the ship arrives.
        enemy.health = enemy.maxHealth = 1e9;
        fight.add(enemy);
        // The first wall stands across the way at x = 400. With the other two it forms a triangle
        // around the start at {0, 0}, while the enemy at x = -250 stays outside.
        const Point corners[] = {{FREE.x, -300}, {FREE.x, 300}, {-100, 0}};
        for (int i = 0; i < (isShut ? 3 : 1); ++i) {
            Fight::Unit wall = standing(BattleEntityTypeEnum::FORCEFIELD, corners[i]);
            // The last wall ends where the first begins: for i = 2 the index (2 + 1) % 3 is 0.
            wall.end = corners[(i + 1) % 3];
            fight.add(wall);
        }
        for (int i = 0; i < 600; ++i) fight.tick();
        CHECK(fight.units[0].place == GOAL);
        // Unit 2 is the wall across the way. It must survive if there is a way around it, and fall
        // if there is none.
        CHECK(fight.units[2].alive() != isShut);
    }
}

TEST_CASE("fight: a ship without orders pursues attackers of itself, its base and ships near it") {
    using enum Fight::Unit::Order;
    struct Case {
        const char* what;
        Fight::Unit::Order order;
        BattleEntityTypeEnum type;  // of the unit that is shot at
        double apart;               // distance from the ship to that unit; 0: it is the ship itself
        bool answers;
    };
    // The enemy at x = 800 shoots 900 far, and the victim stands at 0. A ship that is 300 apart is
    // 1100 from the enemy and so can't be hit itself; with 0 it is the target, 800 away.
    constexpr Case CASES[] = {{"it stands and burns", GUARD, BattleEntityTypeEnum::SHIP, 0, true},
                              {"it is shot at where it was sent to", HOLD, BattleEntityTypeEnum::SHIP, 0, true},
                              {"one beside it is", GUARD, BattleEntityTypeEnum::SHIP, 300, true},
                              {"one beside it is, but it was sent there", HOLD, BattleEntityTypeEnum::SHIP, 300, false},
                              {"one far away is", GUARD, BattleEntityTypeEnum::SHIP, 1500, false},
                              {"its base is", GUARD, BattleEntityTypeEnum::BUILDING, 1500, true}};
    for (const Case& one : CASES) {
        CAPTURE(one.what);
        Fight fight;
        Fight::Unit ship = attacker(Method::BEAM);
        ship.place.x = -one.apart;
        ship.order = one.order;
        fight.add(ship);
        Fight::Unit enemy = attacker(Method::BEAM);
        enemy.side = Fight::DEFENDERS;
        enemy.place.x = 800;
        enemy.guns[0].maxRange = 900;
        // It can't come nearer, so if it ends up within reach, the ship has moved. Its place below
        // also stays valid for the same reason.
        enemy.maxSpeed = 0;
        enemy.health = enemy.maxHealth = 1e9;
        fight.add(enemy);
        if (one.apart > 0) {
            Fight::Unit victim = standing(one.type, {});
            victim.side = Fight::ATTACKERS;
            fight.add(victim);
        }
        // The ship has to survive the approach through fire that reaches three times as far as its
        // own. This is set on the fight's copy, as the ship has been added already.
        fight.units[0].health = fight.units[0].maxHealth = 1e9;
        for (int i = 0; i < 600; ++i) fight.tick();
        const Fight::Unit& now = fight.units[0];
        // Range counts up to the enemy's hull, not to its center.
        const bool reaches = distance(now.place, enemy.place) <= now.guns[0].maxRange + enemy.radius;
        CHECK(reaches == one.answers);
    }
}

TEST_CASE("fight: a ship on guard hunts the next enemy once it has fired") {
    Fight fight;
    Fight::Unit ship = attacker(Method::BEAM);
    ship.order = Fight::Unit::GUARD;
    fight.add(ship);
    fight.add(standing(BattleEntityTypeEnum::BUILDING, {250, 0}));
    // Out of reach from the start, so the attackers can win only if the ship leaves its place
    // after destroying the first building.
    Fight::Unit heart = standing(BattleEntityTypeEnum::BUILDING, {2000, 0});
    heart.heart = true;
    fight.add(heart);
    while (!fight.over()) fight.tick();
    CHECK(fight.winner() == Fight::ATTACKERS);
}

TEST_CASE("fight: a ship backs away from a building that is too near for its gun") {
    Fight fight;
    Fight::Unit ship = attacker(Method::GUIDED);
    // The ship begins 50 from the building's center, half of what its gun needs.
    ship.guns[0].minRange = 100;
    ship.place.x = 1000;
    ship.order = Fight::Unit::HUNT;
    fight.add(ship);
    Fight::Unit heart = standing(BattleEntityTypeEnum::BUILDING, {1050, 0});
    heart.heart = true;
    fight.add(heart);
    while (!fight.over()) fight.tick();
    CHECK(fight.winner() == Fight::ATTACKERS);
}

// Otherwise clients would show its engines flicker.
TEST_CASE("fight: a ship that follows a slower one keeps a steady speed, whichever was added first") {
    constexpr int TICKS = 600;
    // The hunter is unit 0 in one pass and unit 1 in the other, because the order in which a tick
    // moves the units must not matter.
    for (int hunter : {0, 1}) {
        CAPTURE(hunter);
        Fight fight;
        for (int i : {0, 1}) {
            Fight::Unit ship = attacker(Method::BEAM);
            // Without damage the prey survives, and the pursuit lasts for all ticks.
            ship.guns[0].damage = 0;
            if (i == hunter) {
                ship.order = Fight::Unit::HUNT;
            } else {
                ship.side = Fight::DEFENDERS;
                ship.place.x = 400;
                ship.maxSpeed = 30;
                ship.order = Fight::Unit::MOVE;
                ship.goal = {4000, 0};
            }
            fight.add(ship);
        }
        int swings = 0;
        double speed = 0, change = 0;
        for (int i = 0; i < TICKS; ++i) {
            fight.tick();
            // The two exchanges keep the last speed and the last change of speed. A swing is a
            // change in the opposite direction: speeds of 30, 32 and 31 give changes of +2 and -1,
            // whose product is negative.
            const double before = std::exchange(speed, fight.units[hunter].speed);
            const double last = std::exchange(change, speed - before);
            swings += last * change < 0;
        }
        // Fewer than 30 swings in 600 ticks are tolerated, for catching up and settling.
        CHECK(swings < TICKS / 20);
    }
}

TEST_CASE("fight: a ship that has circled its prey flies straight to its goal, and stops there") {
    constexpr Point GOAL{2000, 4000};
    constexpr int CIRCLING = 200, FLIGHT = 300;  // ticks
    Fight fight;
    Fight::Unit ship = attacker(Method::PROJECTILE);
    ship.place = {2000, 5000};
    ship.order = Fight::Unit::HUNT;
    ship.rests = Fight::Unit::HOLD;
    ship.selected = 1;
    fight.add(ship);
    Fight::Unit prey = standing(BattleEntityTypeEnum::SHIP, {2200, 5000});
    prey.health = prey.maxHealth = 1e9;
    fight.add(prey);
    for (int i = 0; i < CIRCLING; ++i) fight.tick();
    // A reference into the fight's units, which is fine as no unit is added from here on.
    Fight::Unit& sent = fight.units[0];
    // Without some drift left from the circling the rest of the test would prove nothing.
    REQUIRE(sent.drift != Point());
    sent.order = Fight::Unit::MOVE;
    sent.goal = GOAL;
    // Thirty ticks to turn and lose the drift, before one single tick is measured.
    for (int i = 0; i < FLIGHT / 10; ++i) fight.tick();
    const Point before = sent.place;
    fight.tick();
    CHECK(distance(before + sent.velocity() * Fight::TICK, sent.place) < 0.01);  // enemies aim by this velocity
    for (int i = 0; i < FLIGHT; ++i) fight.tick();
    // Exactly equal: the ship must come to rest on the goal, not swing around it.
    CHECK(sent.place == GOAL);
}

TEST_CASE("fight: a ship that holds its place turns to an enemy behind it without moving") {
    Fight fight;
    fight.add(attacker(Method::BEAM));
    // The gun covers one radian to either side, so the ship has to turn before it can hit.
    fight.add(standing(BattleEntityTypeEnum::SHIP, {-200, 0}));
    while (!fight.over()) fight.tick();
    CHECK(fight.winner() == Fight::ATTACKERS);
    CHECK(fight.units[0].place == Point());
}

TEST_CASE("fight: two equal ships destroy each other in the same tick, and nobody wins") {
    Fight fight;
    for (Fight::Side side : {Fight::ATTACKERS, Fight::DEFENDERS}) {
        Fight::Unit twin = attacker(Method::BEAM);
        twin.side = side;
        twin.place.x = side == Fight::ATTACKERS ? 0 : 200;
        twin.guns[0].halfArc = 4;  // all around
        // One hit destroys the other. If a hit took effect before the other ship had its turn, the
        // one that was added first would win.
        twin.guns[0].damage = twin.health;
        // The attacker is unit 0 and the defender unit 1, so each has the other selected.
        twin.selected = side == Fight::ATTACKERS ? 1 : 0;
        fight.add(twin);
    }
    for (Fight::Unit& twin : fight.units) twin.guns[0].next = 0;  // both are ready
    while (!fight.over()) fight.tick();
    for (const Fight::Unit& twin : fight.units) CHECK_FALSE(twin.alive());
    CHECK(fight.winner() == Fight::NOBODY);
}

TEST_CASE("fight: neither side chooses its first targets sooner") {
    // Many seeds are needed, since the moment of choosing is a matter of chance within one fight.
    constexpr int FIGHTS = 200, SHIPS = 4, BEGINS = 100;
    int waited[] = {0, 0};  // ticks, by side
    for (int seed = 0; seed < FIGHTS; ++seed) {
        Fight fight(seed);
        fight.begins = BEGINS;
        for (int i = 0; i < 2 * SHIPS; ++i) {
            Fight::Unit ship = attacker(Method::BEAM, 100 * i);
            // The defenders are the first four in the list, so an advantage of being handled
            // earlier would show as a difference between the sides.
            if (i < SHIPS) ship.side = Fight::DEFENDERS;
            fight.add(ship);
        }
        // `organic` is -1 until a ship has chosen a target by itself. Each ship adds one to its
        // side's sum for every tick that leaves it without one.
        while (std::ranges::count(fight.units, -1, &Fight::Unit::organic)) {
            fight.tick();
            for (const Fight::Unit& ship : fight.units) waited[int(ship.side)] += ship.organic < 0;
        }
    }
    // The bound is 0.5 * 200 * 4 = 400 ticks, which is half a tick for each ship on average.
    CHECK(std::abs(waited[0] - waited[1]) < 0.5 * FIGHTS * SHIPS);
}

TEST_CASE("fight: a blast damages all enemies whose hulls it reaches, and clients are told of each") {
    constexpr double RADIUS = 80, DAMAGE = 10;
    Fight fight;
    Fight::Unit ship = attacker(Method::PROJECTILE);
    ship.guns[0].splash = RADIUS;
    ship.guns[0].splashDamage = DAMAGE;
    ship.selected = 1;
    fight.add(ship);
    const Point target{200, 0};
    fight.add(standing(BattleEntityTypeEnum::SHIP, target));
    struct Case {
        const char* what;
        double radius;
        Point way;  // from the target
        Fight::Side side;
        bool reached;
    };
    // Measured from the target, a blast reaches a hull at 80 plus the hull's radius: 109 is within
    // 80 + 30 = 110, 111 isn't, and 214 is within 80 + 135 = 215. The last one is near enough, but
    // on the gunner's side.
    constexpr Case CASES[] = {{"hull inside", 30, {0, 109}, Fight::DEFENDERS, true},
                              {"hull outside", 30, {0, -111}, Fight::DEFENDERS, false},
                              {"large building", 135, {214, 0}, Fight::DEFENDERS, true},
                              {"friend of the gunner", 30, {0, 50}, Fight::ATTACKERS, false}};
    for (const Case& one : CASES) {
        Fight::Unit other = standing(BattleEntityTypeEnum::BUILDING, target + one.way);
        other.radius = one.radius;
        other.side = one.side;
        fight.add(other);
    }
    while (fight.news.ended.empty() && !fight.over()) fight.tick();
    for (int i = 0; i < int(std::size(CASES)); ++i) {
        CAPTURE(CASES[i].what);
        // The gunner is unit 0 and the target unit 1; the cases follow in their order.
        const int unit = i + 2;
        CHECK(fight.units[unit].maxHealth - fight.units[unit].health == (CASES[i].reached ? DAMAGE : 0));
        // `reached` counts as 1 or 0 here: a unit that is hit must be reported once, not twice.
        CHECK(std::ranges::count(fight.news.struck, unit, &Fight::News::Struck::target) == CASES[i].reached);
    }
}

TEST_CASE("fight: drones do the damage that their bay's values promise, though each flies only for a while") {
    Fight fight;
    Fight::Unit carrier = attacker(Method::DRONE);
    Fight::Gun& bay = carrier.guns[0];
    // Three drones with 50 damage every 2 seconds promise 75 a second. The 15 seconds of
    // rebuilding after 30 seconds of flight must not lower the average by more than the tolerance.
    bay.drones = 3;
    bay.damageTime = 2;
    bay.lifeTime = 30;
    bay.rebuildTime = 15;
    fight.add(carrier);
    fight.add(standing(BattleEntityTypeEnum::SHIP, {200, 0}));
    fight.units[1].health = fight.units[1].maxHealth = 1e6;
    while (!fight.over()) fight.tick();
    const double promised = bay.drones * bay.damage / bay.damageTime;
    // `dealt` is read from the fight's copy of the bay; the local one only supplies the values.
    CHECK(fight.units[0].guns[0].dealt / (fight.now * Fight::TICK) == doctest::Approx(promised).epsilon(0.05));
}

TEST_CASE("fight: an active defence takes its damage to drones from a drone's health") {
    Fight fight;
    Fight::Unit carrier = attacker(Method::DRONE);
    carrier.guns[0].drones = 1;
    carrier.guns[0].lifeTime = 100;
    carrier.guns[0].droneHealth = 100;
    fight.add(carrier);
    Fight::Unit target = standing(BattleEntityTypeEnum::SHIP, {200, 0});
    Fight::Guard guard;
    guard.stops[Method::DRONE] = 100;
    guard.droneDamage = 40;
    guard.range = 300;
    target.guards = {guard};
    fight.add(target);
    std::vector<double> left;
    while (fight.news.stopped.empty() && !fight.over()) {
        fight.tick();
        // Notes the drone's health only when it has changed. Hits of 40 leave 60 and then 20; the
        // third one destroys the drone, so no further value appears.
        if (!fight.shots.empty() && (left.empty() || left.back() != fight.shots[0].health))
            left.push_back(fight.shots[0].health);
    }
    CHECK(left == std::vector<double>{100, 60, 20});
}

// Otherwise a gun that fires a little faster would do less damage to ships with shields.
TEST_CASE("fight: an empty shield recovers after a pause without hits, however slowly the enemy fires") {
    constexpr double SLOW = 6;  // seconds between two hits: shorter than the pause, but not by half
    Fight fight;
    Fight::Unit enemy = attacker(Method::BEAM);
    enemy.guns[0].reload = SLOW;
    fight.add(enemy);
    Fight::Unit ship = standing(BattleEntityTypeEnum::SHIP, {200, 0});
    ship.health = ship.maxHealth = 1e6;
    // A hit does 50, so each one empties the shield completely.
    ship.shielding.fill(10);  // less than one hit
    ship.shield = 1;
    fight.add(ship);
    for (int i = 0; i < 600; ++i) {
        fight.tick();
        // The shield is full until the first hit; from then on it must stay empty, since the next
        // hit comes before the pause is over.
        if (fight.units[1].shieldHit > 0) CHECK(fight.units[1].shield == 0);
    }
    // With the gun silent, the same number of ticks must be enough to fill the shield again.
    fight.units[0].guns[0].off = true;
    for (int i = 0; i < 600; ++i) fight.tick();
    CHECK(fight.units[1].shield == 1);
}

TEST_CASE("siege: a building is protected as long as one of the generators that cover it has a shield") {
    Fight fight;
    Fight::Unit generator = standing(BattleEntityTypeEnum::BUILDING, {0, 1000});
    generator.shield = 1;
    for (int i = 0; i < 2; ++i) fight.add(generator);
    Fight::Unit turret = standing(BattleEntityTypeEnum::BUILDING, {0, 0});
    // The numbers of the two generators. domeOver() gives the first of them that is alive and has
    // a shield, or -1 if there is none.
    turret.domes = {0, 1};
    fight.add(turret);
    CHECK(fight.domeOver(fight.units[2]) == 0);
    fight.units[0].health = 0;
    CHECK(fight.domeOver(fight.units[2]) == 1);
    fight.units[1].shield = 0;
    CHECK(fight.domeOver(fight.units[2]) == -1);
}

TEST_CASE("siege: a broken shield only returns after a pause without hits on the buildings that it covers") {
    Fight fight;
    fight.add(attacker(Method::BEAM));
    Fight::Unit generator = standing(BattleEntityTypeEnum::BUILDING, {0, 1000});  // out of reach
    generator.shielding.fill(10);
    // The shield is down from the start, as `shield` isn't set.
    generator.shieldHit = 0;
    fight.add(generator);
    Fight::Unit turret = standing(BattleEntityTypeEnum::BUILDING, {200, 0});
    turret.health = turret.maxHealth = 1e9;
    // The ship can hit only the turret. These hits must hold back the shield of unit 1, which
    // covers it.
    turret.domes = {1};
    fight.add(turret);
    bool returned = false;
    for (int i = 0; i < 600; ++i) {
        fight.tick();
        // Remembers a return even if the shield is gone again by the end.
        returned |= fight.units[1].shield > 0;
    }
    CHECK_FALSE(returned);
    fight.units[0].guns[0].off = true;
    for (int i = 0; i < 600; ++i) fight.tick();
    CHECK(fight.units[1].shield == 1);
}

TEST_CASE("siege: the attackers win when the command center falls, whatever other defenders are left") {
    for (const bool shipIsLast : {false, true}) {
        CAPTURE(shipIsLast);
        Fight fight;
        Fight::Unit heart = standing(BattleEntityTypeEnum::BUILDING, {200, 0});
        heart.heart = true;
        const Fight::Unit ship = standing(BattleEntityTypeEnum::SHIP, {4000, 0});
        fight.add(attacker(Method::BEAM));
        // Both orders are tried, so that the outcome can't depend on which defender comes last in
        // the list.
        fight.add(shipIsLast ? heart : ship);
        fight.add(shipIsLast ? ship : heart);
        while (!fight.over()) fight.tick();
        CHECK(fight.winner() == Fight::ATTACKERS);
        // The fight must end with the fall of the heart, not because its time is up.
        CHECK(fight.now < Fight::LIMIT);
    }
}

TEST_CASE("fight: ships that hunt the same enemy keep apart, and all have it in range") {
    Fight fight;
    Fight::Unit prey = standing(BattleEntityTypeEnum::SHIP, {1000, 0});
    prey.health = prey.maxHealth = 1e9;
    fight.add(prey);
    // All six start at the same point and hunt the same prey, so they stay on top of each other
    // unless something pushes them apart.
    for (int i = 0; i < 6; ++i) {
        Fight::Unit ship = attacker(Method::BEAM);
        ship.keep = 250;
        ship.order = Fight::Unit::HUNT;
        fight.add(ship);
    }
    for (int i = 0; i < 600; ++i) fight.tick();
    for (int i = 1; i < 7; ++i) {
        const Fight::Unit& ship = fight.units[i];
        CHECK(distance(ship.place, prey.place) < ship.guns[0].maxRange + prey.radius);
        // Compares each pair once. More than two radii between the centers means that the hulls
        // don't touch.
        for (int other = 1; other < i; ++other) CHECK(distance(ship.place, fight.units[other].place) > ship.radius * 2);
    }
}

TEST_CASE("fight: crowded ships don't drift through a wall") {
    constexpr double WALL = 400;
    Fight fight;
    fight.add(standing(BattleEntityTypeEnum::SHIP, {1000, 0}));
    Fight::Unit wall = standing(BattleEntityTypeEnum::FORCEFIELD, {WALL, -2000});
    wall.end = {WALL, 2000};
    wall.health = wall.maxHealth = 1e9;
    fight.add(wall);
    for (int i = 0; i < 12; ++i) {
        // The ships start only 1 apart, so they push each other hard while the wall stops them.
        Fight::Unit ship = attacker(Method::BEAM, i);
        ship.order = Fight::Unit::HUNT;
        fight.add(ship);
    }
    for (int i = 0; i < 600; ++i) fight.tick();
    for (const Fight::Unit& ship : fight.units)
        if (ship.side == Fight::ATTACKERS) CHECK(ship.place.x < WALL);
}
