#include "server/battle/Tactics.h"

#include <algorithm>
#include <cmath>

#include "server/battle/Fight.h"

namespace {

using Unit = Fight::Unit;

// How much has to be thrown at it until it falls.
double enduranceOf(const Unit& unit) {
    double endurance = 0;
    for (int kind = 0; kind < Fight::KINDS; ++kind)
        endurance += unit.health / (1 - std::min(unit.armor[kind], 0.7)) + unit.shield * unit.shielding[kind];
    return endurance / double(Fight::KINDS);
}

// The enemy that falls soonest, and whoever is hunted already rather than another. Nobody runs far after one who flees.
int preyOf(const Fight& fight, const std::vector<int>& ships, Point middle) {
    constexpr double NEAR = 150, KEPT = 0.8;
    int prey = -1;
    double least = 1e18;
    for (int i = 0; i < int(fight.units.size()); ++i) {
        const Unit& enemy = fight.units[i];
        if (enemy.side == fight.units[ships.front()].side || !enemy.alive() || !enemy.isShip()) continue;
        const double way = std::hypot(enemy.x - middle.x, enemy.y - middle.y) / NEAR;
        double effort = enduranceOf(enemy) * (1 + way * way);
        if (std::ranges::any_of(ships, [&](int ship) { return fight.units[ship].selected == i; })) effort *= KEPT;
        if (effort >= least) continue;
        least = effort;
        prey = i;
    }
    return prey;
}

}  // namespace

void lead(Fight& fight, const std::vector<int>& ships, int level) {
    constexpr int FOCUS = 4, ALL_FOCUS = 40, RETIRING = 7;  // levels
    constexpr double BROKEN = 0.35, BEHIND = 350;
    constexpr int UNDER_FIRE = 20;  // ticks
    std::vector<int> fit;
    Point middle;
    for (int ship : ships) {
        const Unit& unit = fight.units[ship];
        if (!unit.alive() || unit.health < BROKEN * unit.maxHealth) continue;
        fit.push_back(ship);
        middle.x += unit.x;
        middle.y += unit.y;
    }
    if (fit.empty() || level < FOCUS) return;
    middle = {middle.x / double(fit.size()), middle.y / double(fit.size())};
    const int prey = preyOf(fight, fit, middle);
    if (prey < 0) return;
    const double obeying = double(ships.size()) * std::min(1.0, double(level) / ALL_FOCUS);
    for (int ship : ships) {
        Unit& unit = fight.units[ship];
        if (!unit.alive()) continue;
        unit.selected = ship - ships.front() < obeying ? prey : unit.organic;
        const bool broken = unit.health < BROKEN * unit.maxHealth;
        if (level < RETIRING || !broken || unit.order != Unit::HUNT || fight.now - unit.shotAt > UNDER_FIRE) continue;
        // Behind the others, out of the enemy's sight. Nobody moves there twice.
        const Unit& enemy = fight.units[prey];
        const double way = std::max(1.0, std::hypot(middle.x - enemy.x, middle.y - enemy.y));
        unit.goal = {std::clamp(middle.x + BEHIND * (middle.x - enemy.x) / way, 0.0, double(Fight::WIDTH)),
                     std::clamp(middle.y + BEHIND * (middle.y - enemy.y) / way, 0.0, double(Fight::HEIGHT))};
        if (std::hypot(unit.goal.x - unit.x, unit.goal.y - unit.y) > BEHIND / 2) unit.order = Unit::MOVE;
    }
}
