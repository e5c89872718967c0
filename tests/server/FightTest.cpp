#include <doctest/doctest.h>

#include <cmath>

#include "server/battle/Fight.h"

namespace {

Fight::Unit standing(int type, double x, double y) {
    Fight::Unit unit;
    unit.type = type;
    unit.side = Fight::DEFENDERS;
    unit.x = x;
    unit.y = y;
    unit.health = unit.maxHealth = 500;
    return unit;
}

// Of the other side, with one gun.
Fight::Unit attacker(int family, double y = 0) {
    Fight::Unit ship = standing(BattleEntityTypeEnum::SHIP, 0, y);
    ship.side = Fight::ATTACKERS;
    ship.maxSpeed = 100;
    ship.acceleration = 50;
    ship.turn = 1;
    ship.keep = 200;
    Fight::Gun gun;
    gun.family = family;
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

TEST_CASE("a ship that is sent against a base breaks the wall in its way, whatever else stands near") {
    for (int family : {Fight::BEAM, Fight::SHOT, Fight::MISSILE}) {
        CAPTURE(family);
        Fight fight;
        Fight::Unit ship = attacker(family);
        ship.order = Fight::Unit::HUNT;
        Fight::Unit heart = standing(BattleEntityTypeEnum::BUILDING, 2000, 0);
        heart.heart = true;
        Fight::Unit wall = standing(BattleEntityTypeEnum::FORCEFIELD, 600, -400);
        wall.end = {600, 400};
        Fight::Unit turret = standing(BattleEntityTypeEnum::BUILDING, 1100, 300);  // armed, and out of reach
        turret.guns = ship.guns;
        ship.selected = 1;
        fight.add(ship);
        fight.add(heart);
        fight.add(wall);
        fight.add(turret);
        while (!fight.over()) {
            fight.tick();
            for (const Fight::Shot& shot : fight.news.fired) CHECK(shot.aimedAt == ship.selected);
        }
        CHECK(fight.winner() == Fight::ATTACKERS);
        CHECK_FALSE(fight.units[2].alive());
    }
}

TEST_CASE("a ship that holds its place turns its guns to the enemy behind it, and stays where it is") {
    Fight fight;
    fight.add(attacker(Fight::BEAM));
    fight.add(standing(BattleEntityTypeEnum::SHIP, -200, 0));
    while (!fight.over()) fight.tick();
    CHECK(fight.winner() == Fight::ATTACKERS);
    CHECK(fight.units[0].x == 0);
    CHECK(fight.units[0].y == 0);
}

TEST_CASE("ships that hunt the same enemy lie side by side before it, and all of them reach it") {
    Fight fight;
    Fight::Unit prey = standing(BattleEntityTypeEnum::SHIP, 1000, 0);
    prey.health = prey.maxHealth = 1e9;
    fight.add(prey);
    for (int i = 0; i < 6; ++i) {
        Fight::Unit ship = attacker(Fight::BEAM);
        ship.keep = 250;
        ship.order = Fight::Unit::HUNT;
        fight.add(ship);
    }
    for (int i = 0; i < 600; ++i) fight.tick();
    for (int i = 1; i < 7; ++i) {
        const Fight::Unit& ship = fight.units[i];
        CHECK(std::hypot(ship.x - prey.x, ship.y - prey.y) < ship.guns[0].maxRange + prey.radius);
        for (int other = 1; other < i; ++other)
            CHECK(std::hypot(ship.x - fight.units[other].x, ship.y - fight.units[other].y) > ship.radius * 2);
    }
}

TEST_CASE("ships that crowd before a wall don't drift through it") {
    constexpr double WALL = 400;
    Fight fight;
    fight.add(standing(BattleEntityTypeEnum::SHIP, 1000, 0));
    Fight::Unit wall = standing(BattleEntityTypeEnum::FORCEFIELD, WALL, -2000);
    wall.end = {WALL, 2000};
    wall.health = wall.maxHealth = 1e9;
    fight.add(wall);
    for (int i = 0; i < 12; ++i) {
        Fight::Unit ship = attacker(Fight::BEAM, i);
        ship.order = Fight::Unit::HUNT;
        fight.add(ship);
    }
    for (int i = 0; i < 600; ++i) fight.tick();
    for (const Fight::Unit& ship : fight.units)
        if (ship.side == Fight::ATTACKERS) CHECK(ship.x < WALL);
}
