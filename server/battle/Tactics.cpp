#include "server/battle/Tactics.h"

#include <algorithm>
#include <iterator>

#include "server/battle/Fight.h"

namespace {

using Unit = Fight::Unit;

// The damage that it takes to destroy a unit.
double enduranceOf(const Unit& unit) {
    double endurance = 0;
    for (int kind = 0; kind < Fight::KINDS; ++kind)
        endurance += unit.health / std::max(Fight::THINNEST, 1 - unit.armor[kind]) + unit.shield * unit.shielding[kind];
    return endurance / double(Fight::KINDS);
}

bool isFit(const Unit& unit) {
    constexpr double LEAST_HEALTH = 0.35;
    return unit.alive() && unit.health >= LEAST_HEALTH * unit.maxHealth;
}

Point middleOf(const Fight& fight, const std::vector<int>& ships) {
    Point sum;
    for (int ship : ships) sum = sum + fight.units[ship].place;
    return {sum.x / double(ships.size()), sum.y / double(ships.size())};
}

// Chooses the enemy ship that can be destroyed soonest, judged by its endurance and distance. Enemies that one of the
// ships is hunting already are preferred.
int preyOf(const Fight& fight, const std::vector<int>& ships, Point middle) {
    constexpr double NEAR = 150, KEPT = 0.8;
    int prey = -1;
    double least = 1e18;
    for (int i = 0; i < int(fight.units.size()); ++i) {
        const Unit& enemy = fight.units[i];
        if (enemy.side == fight.units[ships.front()].side || !enemy.alive() || !enemy.isShip()) continue;
        const double way = distance(enemy.place, middle) / NEAR;
        double effort = enduranceOf(enemy) * (1 + way * way);
        if (std::ranges::any_of(ships, [&](int ship) { return fight.units[ship].selected == i; })) effort *= KEPT;
        if (effort >= least) continue;
        least = effort;
        prey = i;
    }
    return prey;
}

// Sends a damaged ship behind the others, away from the enemy, unless it is near that place already.
void retire(Unit& unit, Point others, Point enemy) {
    constexpr double BEHIND = 350;
    const double way = std::max(1.0, distance(others, enemy));
    const Point away = (others - enemy) * BEHIND;
    unit.goal = Fight::inside({others.x + away.x / way, others.y + away.y / way});
    if (distance(unit.goal, unit.place) > BEHIND / 2) unit.order = Unit::MOVE;
}

}  // namespace

void lead(Fight& fight, const std::vector<int>& ships, int level) {
    constexpr int FOCUS = 4, ALL_FOCUS = 40, RETIRING = 7;  // levels from which on fleets know these tactics
    constexpr int UNDER_FIRE = 20;                          // ticks
    std::vector<int> fit;
    std::ranges::copy_if(ships, std::back_inserter(fit), [&](int ship) { return isFit(fight.units[ship]); });
    if (fit.empty() || level < FOCUS) return;
    const Point middle = middleOf(fight, fit);
    const int prey = preyOf(fight, fit, middle);
    if (prey < 0) return;
    const double obeying = double(ships.size()) * std::min(1.0, double(level) / ALL_FOCUS);
    for (std::size_t i = 0; i < ships.size(); ++i) {
        Unit& unit = fight.units[ships[i]];
        if (!unit.alive()) continue;
        unit.selected = double(i) < obeying ? prey : unit.organic;
        const bool suffers = !isFit(unit) && fight.now - unit.shotAt <= UNDER_FIRE;
        if (level >= RETIRING && suffers && unit.order == Unit::HUNT) retire(unit, middle, fight.units[prey].place);
    }
}
