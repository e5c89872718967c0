#include "server/battle/Fight.h"

#include <algorithm>
#include <cmath>

using std::numbers::pi;

namespace {

using enum AttackMethodEnum::Type;

constexpr double CELL_SIZE = 400;    // of the grid for forEachNear()
constexpr int BETWEEN_THOUGHTS = 8;  // ticks
constexpr double STEP = 0.12;  // share of hit chance, armor or engine power that each of up to three debuffs takes away

double wrap(double angle) {
    return angle - 2 * pi * std::floor((angle + pi) / (2 * pi));
}

double bearing(Point from, Point to) {
    return std::atan2(to.y - from.y, to.x - from.x);
}

double cross(Point one, Point other) {
    return one.x * other.y - one.y * other.x;
}

// Whether the way from one point to the other leads through the wall, and where. A way from or to one of the wall's
// pylons doesn't.
bool crosses(Point from, Point to, const Fight::Unit& wall, Point& at) {
    for (Point pylon : {wall.place, wall.end})
        if (from == pylon || to == pylon) return false;
    const Point way = to - from, length = wall.end - wall.place;
    const double area = cross(way, length);
    if (std::abs(area) < 1e-9) return false;
    const double onWay = cross(wall.place - from, length) / area;
    const double onWall = cross(wall.place - from, way) / area;
    if (onWay < 0 || onWay > 1 || onWall < 0 || onWall > 1) return false;
    at = from + way * onWay;
    return true;
}

// The place where a ship gets past that end of a wall.
Point beyond(Point end, Point other) {
    constexpr double ROOM = 70;
    return end + (end - other) * (ROOM / distance(end, other));
}

double reachOf(const Fight::Unit& unit) {
    double reach = 0;
    for (const Fight::Gun& gun : unit.guns) reach = std::max(reach, gun.maxRange);
    return reach;
}

int ticks(double seconds) {
    return int(std::ceil(seconds / Fight::TICK));
}

}  // namespace

double Fight::chance() {
    _seed ^= _seed << 13;
    _seed ^= _seed >> 7;
    _seed ^= _seed << 17;
    return double(_seed >> 11) / 9007199254740992.0;
}

int Fight::add(Unit unit) {
    const int index = int(units.size());
    if (unit.isWall()) _walls.push_back(index);
    _hasBase |= unit.heart;
    // By chance, not in the order of the list: fleets that choose their first targets sooner win more often.
    unit.phase = int(chance() * BETWEEN_THOUGHTS);
    units.push_back(std::move(unit));
    return index;
}

// Sorts the units into the cells of the grid, for forEachNear().
void Fight::sort() {
    double right = -1e9, bottom = -1e9;
    _left = _top = 1e9;
    _widest = 0;
    for (const Unit& unit : units) {
        _widest = std::max(_widest, unit.radius);
        _left = std::min(_left, unit.place.x), right = std::max(right, unit.place.x);
        _top = std::min(_top, unit.place.y), bottom = std::max(bottom, unit.place.y);
    }
    // 0 without units: after a restart, all of a battle's ships may be missing in the tables.
    _columns = std::max(0, int((right - _left) / CELL_SIZE) + 1);
    _rows = std::max(0, int((bottom - _top) / CELL_SIZE) + 1);
    _cellBegin.assign(std::size_t(_columns * _rows) + 2, 0);
    _cellOf.resize(units.size());
    _sorted.resize(units.size());
    for (std::size_t i = 0; i < units.size(); ++i) {
        const Point place = units[i].place;
        _cellOf[i] = int((place.y - _top) / CELL_SIZE) * _columns + int((place.x - _left) / CELL_SIZE);
        ++_cellBegin[_cellOf[i] + 2];
    }
    for (std::size_t i = 2; i < _cellBegin.size(); ++i) _cellBegin[i] += _cellBegin[i - 1];
    for (std::size_t i = 0; i < units.size(); ++i) _sorted[_cellBegin[_cellOf[i] + 1]++] = int(i);
}

// Calls the function for all units whose hulls reach into the circle, and for others near them.
template <class Each>
void Fight::forEachNear(Point place, double radius, Each each) {
    radius += _widest;
    const int left = std::max(0, int((place.x - radius - _left) / CELL_SIZE));
    const int right = std::min(_columns - 1, int((place.x + radius - _left) / CELL_SIZE));
    const int top = std::max(0, int((place.y - radius - _top) / CELL_SIZE));
    const int bottom = std::min(_rows - 1, int((place.y + radius - _top) / CELL_SIZE));
    for (int row = top; row <= bottom; ++row)
        for (int column = left; column <= right; ++column)
            for (int i = _cellBegin[row * _columns + column]; i < _cellBegin[row * _columns + column + 1]; ++i)
                each(_sorted[i]);
}

void Fight::tick() {
    news = {};
    if (++now < begins) return;
    for (int unit : std::exchange(_leaving, {})) {
        if (!units[unit].alive()) continue;
        units[unit].gone = true;
        news.left.push_back(unit);
    }
    sort();
    // Ships always move in the same order: otherwise each would see its prey now before, now after the prey's own move,
    // and its engines would flicker.
    const int count = int(units.size());
    for (int unit = 0; unit < count; ++unit) {
        if (!units[unit].alive()) continue;
        if ((now + units[unit].phase) % BETWEEN_THOUGHTS == 0) plan(unit);
        if (units[unit].isShip()) move(unit);
    }
    // Chance decides from which end of the list the units fire, and those destroyed in this tick still fire: so the
    // order in the list gives no advantage. If the ends took turns, guns with an even number of ticks between two shots
    // would always begin at the same one.
    const bool backwards = chance() < 0.5;
    for (int i = 0; i < count; ++i) {
        const int unit = backwards ? count - 1 - i : i;
        if (units[unit].alive() || units[unit].fell == now) fire(unit);
    }
    for (Shot& shot : shots) fly(shot);
    std::erase_if(shots, [](const Shot& shot) { return shot.method == NONE; });

    // Ticks without a hit before a shield recovers, and from empty to full.
    constexpr int SHIELD_WAITS = 100, SHIELD_FILLS = 300;
    for (Unit& unit : units) {
        for (Debuff& debuff : unit.debuffs)
            if (now >= debuff.end) debuff.stacks = 0;
        const bool fills = unit.shielding[ENERGY] > 0 && unit.shield < 1 && now - unit.shieldHit > SHIELD_WAITS;
        if (fills && unit.alive()) unit.shield = std::min(1.0, unit.shield + 1.0 / SHIELD_FILLS);
    }
    checkEnd();
}

void Fight::plan(int index) {
    Unit& unit = units[index];
    if (unit.selected >= 0 && !units[unit.selected].alive()) unit.selected = -1;
    if (!unit.guns.empty()) chooseTarget(index);
    const int prey = preyOf(unit);
    unit.corner.reset();
    if (unit.order == Unit::MOVE)
        unit.corner = wayAround(unit, unit.goal);
    else if (prey >= 0)
        unit.corner = wayAround(unit, units[prey].place);
}

// Sets `organic`, the target that a unit chooses by itself: the nearest enemy in range, or the nearest of all for
// hunters and for ships without an enemy in range. Harmless buildings come last.
void Fight::chooseTarget(int index) {
    Unit& unit = units[index];
    constexpr double TURNING = 150;  // a turn by one radian counts as much as this distance
    constexpr double HARMLESS = 2000;
    const double reach = reachOf(unit);
    double nearest = 1e18;
    const int before = std::exchange(unit.organic, -1);
    auto weigh = [&](int i) {
        const Unit& other = units[i];
        if (other.side == unit.side || !other.alive() || other.isWall()) return;
        double way = distance(unit.place, other.place) +
                     TURNING * std::abs(wrap(bearing(unit.place, other.place) - unit.heading));
        if (!other.isShip() && other.guns.empty() && !other.heart) way += HARMLESS;
        way *= 0.85 + 0.3 * chance();  // chance, or all would turn to the same enemy
        if (i == before) way *= 0.6;   // or the unit would waver between two enemies
        if (way >= nearest) return;
        nearest = way;
        unit.organic = i;
    };
    if (unit.order != Unit::HUNT)
        forEachNear(unit.place, reach, [&](int i) {
            if (distance(unit.place, units[i].place) <= reach + units[i].radius) weigh(i);
        });
    if (unit.organic < 0 && unit.isShip())
        for (int i = 0; i < int(units.size()); ++i) weigh(i);
}

// Index of the enemy that a unit closes in on, or -1.
int Fight::preyOf(const Unit& unit) const {
    if (unit.order == Unit::HUNT) return unit.target();
    constexpr int REMEMBERED = 50, PATIENCE = 30;
    const bool suffers = now - unit.shotAt <= REMEMBERED && now - unit.arrived > PATIENCE;
    if (unit.order != Unit::HOLD || !suffers || unit.guns.empty()) return -1;
    const Unit& foe = units[unit.foe];
    return foe.alive() && distance(unit.place, foe.place) > reachOf(unit) + foe.radius ? unit.foe : -1;
}

void Fight::move(int index) {
    constexpr double FAR = WIDTH + HEIGHT;
    Unit& unit = units[index];
    const int prey = preyOf(unit), target = prey >= 0 ? prey : unit.target();
    if (unit.corner && (prey >= 0 || unit.order == Unit::MOVE)) {
        advance(unit, steer(unit, *unit.corner, -FAR));  // without slowing down
    } else if (unit.order == Unit::MOVE) {
        circle(unit, -1);  // a movement around a former prey ends on the way: enemies aim by the ship's velocity
        flyToGoal(unit);
        if (unit.place != unit.goal) return;
        unit.order = unit.rests;
        unit.arrived = now;
    } else if (target >= 0) {  // without a prey the ship only turns towards its target
        advance(unit, steer(unit, units[target].place, prey >= 0 ? unit.keep + units[target].radius : FAR));
    } else if (unit.speed > 0) {
        advance(unit, steer(unit, unit.place, 0));
    }
    // A ship circles only the enemy ship that was chosen for it, but backs away from any building.
    const bool keepsAway = prey >= 0 && (prey == unit.selected || !units[prey].isShip());
    circle(unit, keepsAway && !unit.corner ? prey : -1);
    if (unit.order == Unit::HUNT) driftApart(index);
}

// Moves a ship around its prey, with the bow towards the prey: ships that stand still are hit more often. If `prey` is
// -1, this movement ends.
void Fight::circle(Unit& unit, int prey) {
    const Point wanted = prey >= 0 ? driftAround(unit, units[prey]) : Point();
    const double off = distance(wanted, unit.drift), change = unit.acceleration * TICK;
    unit.drift = unit.drift + (wanted - unit.drift) * (off > change ? change / off : 1);
    if (unit.drift != Point()) shift(unit, unit.drift);
}

// The movement around the prey, if that is a ship, and back from a prey that is too near. The ship goes around on the
// side of the battlefield's middle, and is drawn towards it, so that the battle stays in sight.
Point Fight::driftAround(Unit& unit, const Unit& prey) const {
    constexpr double AROUND = 0.15, BACK = 0.2;  // shares of its speed
    // Shares of the distance that it keeps. It backs away from NEAR on, and at full speed from TOO_NEAR on.
    constexpr double TOO_NEAR = 0.7, NEAR = 0.8, FAR = 1.1;
    constexpr double OUTSIDE = 250, IN_SIGHT = 300;
    constexpr double HOMEWARDS = 0.05;  // share of the way to the middle, per second
    const Point middle{WIDTH / 2, HEIGHT / 2};
    const double keep = unit.keep + prey.radius, way = distance(unit.place, prey.place);
    const Point ahead = towards(bearing(unit.place, prey.place), 1), right{-ahead.y, ahead.x};
    const double toTheLeft = cross(unit.place - middle, ahead);
    if (std::abs(toTheLeft) > OUTSIDE) unit.rounds = toTheLeft > 0 ? 1 : -1;
    const double around = prey.isShip() && way < FAR * keep ? unit.rounds * AROUND * unit.maxSpeed : 0;
    const double back = std::clamp((NEAR - way / keep) / (NEAR - TOO_NEAR), 0.0, 1.0) * BACK * unit.maxSpeed;
    const double out = distance(unit.place, middle);
    const double home = out > IN_SIGHT && !_hasBase ? HOMEWARDS * (out - IN_SIGHT) / out : 0;
    return right * around - ahead * back + (middle - unit.place) * home;
}

// Moves a unit, whatever its engines do, but not through walls.
void Fight::shift(Unit& unit, Point velocity) const {
    const Point next = inside(unit.place + velocity * TICK);
    Point at;
    if (wallBetween(unit.side, unit.place, next, at) < 0) unit.place = next;
}

// The next corner of the shortest way around walls. Empty where the way is free, or breaking through is shorter.
std::optional<Point> Fight::wayAround(const Unit& unit, Point goal) const {
    constexpr double BREAKING = 1200;  // breaking through a wall counts as much as this distance
    auto isFree = [&](Point one, Point other) {
        Point at;
        return wallBetween(unit.side, one, other, at) < 0;
    };
    if (isFree(unit.place, goal)) return {};
    struct Corner {
        Point place;
        double left = 1e9;  // way from this corner to the goal
        std::optional<Point> next{};
        bool done = false;
    };
    std::vector<Corner> corners{{unit.place, distance(unit.place, goal) + BREAKING}, {goal, 0}};
    for (int index : _walls) {
        const Unit& wall = units[index];
        if (!wall.alive() || wall.side == unit.side) continue;
        corners.push_back({beyond(wall.place, wall.end)});
        corners.push_back({beyond(wall.end, wall.place)});
    }
    while (true) {
        Corner& nearest = *std::ranges::min_element(corners, {}, [](auto& one) { return one.done ? 1e18 : one.left; });
        if (&nearest == &corners.front()) return nearest.next;
        nearest.done = true;
        for (Corner& corner : corners) {
            const double left = nearest.left + distance(nearest.place, corner.place);
            if (corner.done || left >= corner.left || !isFree(corner.place, nearest.place)) continue;
            corner.left = left;
            corner.next = nearest.place;
        }
    }
}

// Hunting ships drift apart, or they would lie on top of each other before their prey.
void Fight::driftApart(int index) {
    constexpr double DRIFT_SPEED = 60;
    constexpr double TURN = 2.4;  // ships at the very same place part by angles that follow from their index
    Unit& unit = units[index];
    Point push;
    forEachNear(unit.place, 6 * APART * unit.radius, [&](int i) {
        const Unit& other = units[i];
        if (i == index || !other.isShip() || !other.alive()) return;
        const double room = APART * (unit.radius + other.radius);
        const double way = gap(unit.place, other.place);
        if (way >= room) return;
        const double angle = way > 1 ? bearing(other.place, unit.place) : index * TURN;
        push = push + towards(angle, 1 - way / room);
    });
    shift(unit, push * DRIFT_SPEED);
}

// Turns a ship towards a place, and sets its speed so that it can stop at the distance `stop` from there. Returns the
// ship's next place.
Point Fight::steer(Unit& unit, Point to, double stop) const {
    const double power = 1 - STEP * unit.debuffs[FORCE].stacks;
    const double left = distance(unit.place, to);
    const double off = left > 1 ? wrap(bearing(unit.place, to) - unit.heading) : 0;
    const double turn = unit.turn * power * TICK;
    unit.heading = wrap(unit.heading + std::clamp(off, -turn, turn));
    const double room = std::max(0.0, left - stop);
    // The highest speed from which the ship can still stop in time. It must not fly too far within this tick, either:
    // it would swing back and forth.
    const double fastest = std::min(std::sqrt(2 * unit.acceleration * room), room / TICK);
    // The ship slows down while its bow doesn't point at the goal.
    const double wanted = std::min(unit.maxSpeed * power, fastest) * std::max(0.0, std::cos(off));
    const double change = unit.acceleration * TICK;
    unit.speed += std::clamp(wanted - unit.speed, -2 * change, change);
    return unit.place + towards(unit.heading, unit.speed * TICK);
}

void Fight::flyToGoal(Unit& unit) {
    constexpr double CLOSE = 2;
    const Point next = steer(unit, unit.goal, 0);
    if (distance(unit.place, unit.goal) > std::max(unit.speed * TICK, CLOSE)) return advance(unit, next);
    unit.speed = 0;
    advance(unit, unit.goal);
}

// Moves a ship, unless a wall stops it.
void Fight::advance(Unit& unit, Point next) {
    if (int wall = wallBetween(unit.side, unit.place, next, unit.barrier); wall >= 0) {
        unit.speed = 0;
        unit.barred = now;
        unit.wall = wall;
        return;
    }
    unit.place = next;
}

bool Fight::reaches(const Unit& unit, const Gun& gun, const Unit& target) const {
    const Point way = target.place - unit.place;
    const double square = way.x * way.x + way.y * way.y, farthest = gun.maxRange + target.radius;
    if (square > farthest * farthest || square < gun.minRange * gun.minRange) return false;
    return gun.halfArc >= pi || std::abs(wrap(std::atan2(way.y, way.x) - unit.heading)) <= gun.halfArc;
}

int Fight::targetOf(const Unit& unit, const Gun& gun) const {
    // A wall in the unit's way is the first target for a unit with the order MOVE, and the last one for others.
    constexpr int STUCK = 20;
    const bool breaks = now - unit.barred < STUCK && units[unit.wall].alive() && gun.method != AREA &&
                        std::abs(wrap(bearing(unit.place, unit.barrier) - unit.heading)) <= gun.halfArc;
    if (breaks && unit.order == Unit::MOVE) return unit.wall;
    for (int target : {unit.selected, unit.organic})
        if (target >= 0 && units[target].alive() && reaches(unit, gun, units[target])) return target;
    return breaks ? unit.wall : -1;
}

void Fight::fire(int index) {
    Unit& unit = units[index];
    for (int g = 0; g < int(unit.guns.size()); ++g) {
        Gun& gun = unit.guns[g];
        if (gun.off || now < gun.next || (gun.method == DRONE && gun.out >= gun.drones)) continue;
        const int target = targetOf(unit, gun);
        if (target < 0 && gun.state != Gun::CHARGING) {
            if (gun.state == Gun::FIRING) gun.next = now + gun.reload / TICK;
            gun.state = Gun::READY;
            continue;
        }
        const double from = std::max(gun.next, now - 1.0);
        if (gun.state == Gun::READY && gun.charge > 0) {
            gun.state = Gun::CHARGING;
            gun.next = from + gun.charge / TICK;
            continue;
        }
        if (gun.state != Gun::FIRING) gun.left = int(gun.burst);
        gun.state = Gun::FIRING;
        if (target >= 0)  // else the target is gone, and the charged shot is lost
            for (int barrel = 0; barrel < int(gun.volley); ++barrel) shoot(index, g, target);
        if (gun.method == DRONE) {
            gun.state = Gun::READY;
            gun.next = from + 1 / TICK;
            continue;
        }
        gun.next = from + gun.fireTime / TICK;
        if (--gun.left > 0) continue;
        gun.state = Gun::READY;
        gun.next += (gun.reload + gun.duration) / TICK;
    }
}

// Decides by chance whether a shot hits, when it is fired; for areas and drones, whether one of their strikes does.
// Slow ships are hit more often.
bool Fight::hits(const Unit& by, const Gun& gun, const Unit& target) {
    constexpr double LEAST = 0.2;
    double evasion = target.evasion;
    if (target.maxSpeed > 0)
        evasion *= 0.5 + 0.5 * std::min(1.0, distance(target.velocity(), Point()) / target.maxSpeed);
    const double missed = std::max(0.0, evasion - gun.tracking) + std::max(0.0, target.masking - gun.targeting);
    // A large profile only undoes a part of the misses, so that evasion and masking help ships of every size.
    const double hit = std::max(LEAST, 1 - missed * std::max(0.0, 1 - target.profile - gun.resolution));
    return chance() < hit * (1 - STEP * by.debuffs[ENERGY].stacks);
}

int Fight::wallBetween(Side side, Point from, Point to, Point& at) const {
    int found = -1;
    double nearest = 1e18;
    for (int wall : _walls) {
        Point hit;
        if (!units[wall].alive() || units[wall].side == side || !crosses(from, to, units[wall], hit)) continue;
        const double way = distance(from, hit);
        if (way >= nearest) continue;
        nearest = way;
        found = wall;
        at = hit;
    }
    return found;
}

void Fight::shoot(int index, int g, int target) {
    const Unit& unit = units[index];
    Gun& gun = units[index].guns[g];
    const Unit& enemy = units[target];
    const bool breaks = enemy.isWall();
    Shot shot;
    shot.id = ++_lastShot;
    shot.method = gun.method;
    shot.by = index;
    shot.gun = g;
    shot.target = target;
    // Clients don't know where a wall is. They are told of a shot at the unit behind it, which hits the wall on its
    // way.
    shot.aimedAt = breaks && unit.target() >= 0 ? unit.target() : target;
    shot.place = shot.start = unit.place;
    shot.end = breaks ? unit.barrier : enemy.place;
    shot.startTick = now;
    shot.heading = bearing(unit.place, shot.end);
    shot.hits = hits(unit, gun, enemy);
    if (int wall = breaks ? target : wallBetween(unit.side, shot.start, shot.end, shot.end); wall >= 0) {
        shot.target = wall;
        shot.atWall = shot.hits = true;
    }
    noteAttack(index, target);
    if (!gun.firstFired) gun.firstFired = now;
    aim(shot, gun, enemy);
    news.fired.push_back(shot);
    shots.push_back(shot);
}

// Notes who shoots at a unit. Ships on guard begin to hunt if they are the ones who shoot, or if the unit is a building
// of their side, or a ship of their side that is near them.
void Fight::noteAttack(int by, int at) {
    constexpr double BESIDE = 500;
    Unit& target = units[at];
    target.foe = by;
    target.shotAt = now;
    for (Unit& unit : units)
        if (unit.order == Unit::GUARD && unit.side == target.side &&
            (!target.isShip() || distance(unit.place, target.place) <= BESIDE))
            unit.order = Unit::HUNT;
    if (units[by].order == Unit::GUARD) units[by].order = Unit::HUNT;
}

void Fight::aim(Shot& shot, Gun& gun, const Unit& target) {
    switch (gun.method) {
        case BEAM: {
            constexpr int SEEN = 3;  // ticks: clients show no hit before that
            shot.finishTick = now + std::max(SEEN, ticks(gun.fireTime));
            if (shot.hits && intercepted(shot)) shot.hits = false;
            if (shot.hits) hurt(shot.target, gun.damage, gun);
            return;
        }
        case PROJECTILE: {
            double way = distance(shot.start, shot.end);
            if (!shot.atWall) {  // aimed at the place where the target will be
                shot.end = shot.end + target.velocity() * (way / gun.speed);
                way = distance(shot.start, shot.end);
            }
            shot.heading = bearing(shot.start, shot.end);
            if (!shot.hits) {  // a miss goes past the target
                constexpr double BESIDE = 15, BEYOND = 120, SHORTEST = 60;
                const double aside = (target.radius + BESIDE) / std::max(SHORTEST, way);
                shot.heading += chance() < 0.5 ? -aside : aside;
                way += BEYOND;
                shot.end = shot.place + towards(shot.heading, way);
            }
            shot.finishTick = now + std::max(1, ticks(way / gun.speed));
            return;
        }
        case GUIDED: {
            constexpr double FAN = 1.2, DETOUR = 1.6;
            shot.heading += (chance() - 0.5) * FAN;
            shot.finishTick = now + ticks(DETOUR * (gun.maxRange + target.radius) / gun.speed);
            return;
        }
        case AREA:
            shot.finishTick = now + ticks(gun.duration);
            shot.next = now;
            return;
        default:
            shot.health = gun.droneHealth;
            shot.finishTick = now + ticks(gun.lifeTime);
            ++gun.out;
    }
}

// Whether the target's active defences stop a shot. They try it once for each shot, but again and again for drones.
bool Fight::intercepted(Shot& shot) {
    Unit& unit = units[shot.target];
    if (unit.guards.empty() || shot.tried) return false;
    const double way = distance(shot.place, unit.place);
    for (Guard& guard : unit.guards) {
        const double share = guard.stops[shot.method];
        const bool inRange = way <= guard.range || shot.method == BEAM;
        if (share <= 0 || now < guard.next || !inRange || (guard.smart && !shot.hits)) continue;
        const bool drone = shot.method == DRONE;
        shot.tried = !drone;
        const bool stopped = chance() * 100 < share;
        if (stopped || drone) guard.next = now + guard.delay / TICK;
        if (!stopped || (drone && (shot.health -= guard.droneDamage) > 0)) continue;
        news.stopped.push_back({shot.id, shot.target, guard.attachPoint});
        return true;
    }
    return false;
}

void Fight::fly(Shot& shot) {
    if (shot.startTick == now) return;
    switch (shot.method) {
        case BEAM:
            if (now >= shot.finishTick || !units[shot.by].alive()) end(shot, RemoveReasonEnum::Expired);
            return;
        case PROJECTILE:
            return flyStraight(shot);
        case GUIDED:
            return chase(shot);
        case AREA:
            return pulse(shot);
        default:
            return swarm(shot);
    }
}

void Fight::flyStraight(Shot& shot) {
    const double part = double(now - shot.startTick) / (shot.finishTick - shot.startTick);
    shot.place = shot.start + (shot.end - shot.start) * part;
    if (intercepted(shot)) return end(shot, RemoveReasonEnum::Intercepted);
    if (now >= shot.finishTick) strike(shot);
}

void Fight::chase(Shot& shot) {
    const Unit& target = units[shot.target];
    const Gun& gun = units[shot.by].guns[shot.gun];
    const Point to = shot.atWall ? shot.end : target.place;
    if (now >= shot.finishTick || !target.alive()) return end(shot, RemoveReasonEnum::Expired);
    const double turn = gun.turn * TICK, step = gun.speed * TICK;
    const Point before = shot.place;
    shot.heading = wrap(shot.heading + std::clamp(wrap(bearing(shot.place, to) - shot.heading), -turn, turn));
    shot.place = shot.place + towards(shot.heading, step);
    if (intercepted(shot)) return end(shot, RemoveReasonEnum::Intercepted);
    constexpr double HULL = 0.6;  // share of the target's radius within which missiles hit
    Point at;
    const bool pierces = shot.atWall && crosses(before, shot.place, target, at);
    if (pierces || distance(shot.place, to) <= target.radius * HULL + gun.fuse + step / 2) strike(shot);
}

// Hits all enemies around, or those in a cone that follows the target as far as the mount can turn.
void Fight::pulse(Shot& shot) {
    const Unit& unit = units[shot.by];
    Gun& gun = units[shot.by].guns[shot.gun];
    if (now >= shot.finishTick || !unit.alive()) return end(shot, RemoveReasonEnum::Expired);
    if (now < shot.next) return;
    shot.next += gun.tickRate / TICK;
    const double off = wrap(bearing(unit.place, units[shot.target].place) - unit.heading);
    const double heading = unit.heading + std::clamp(off, -gun.halfArc, gun.halfArc);
    forEachNear(unit.place, gun.maxRange, [&](int i) {
        const Unit& other = units[i];
        if (other.side == unit.side || !other.alive()) return;
        if (distance(unit.place, other.place) > gun.maxRange + other.radius) return;
        if (gun.halfCone > 0 && std::abs(wrap(bearing(unit.place, other.place) - heading)) > gun.halfCone) return;
        if (!hits(unit, gun, other)) return;
        hurt(i, gun.damage, gun);
        news.struck.push_back({shot.id, i});
    });
}

// Drones fly to their target and around it. Their place in the bay is free again when their flight time is over. Those
// that are shot down must be rebuilt first.
void Fight::swarm(Shot& shot) {
    const Unit& unit = units[shot.by];
    Gun& gun = units[shot.by].guns[shot.gun];
    auto leave = [&](RemoveReasonEnum reason) {
        --gun.out;
        end(shot, reason);
    };
    if (!unit.alive()) return leave(RemoveReasonEnum::ParentRemoved);
    if (now >= shot.finishTick) return leave(RemoveReasonEnum::Expired);
    if (!units[shot.target].alive()) {
        if (unit.organic < 0 || !units[unit.organic].alive()) return;
        shot.target = unit.organic;
    }
    constexpr double ABOVE = 40, NEAR = 1.6, CIRCLING = 12;
    const Unit& target = units[shot.target];
    const double way = distance(shot.place, target.place), ring = target.radius + ABOVE;
    shot.orbiting = way < ring * NEAR;
    shot.heading = bearing(shot.place, target.place);
    if (shot.orbiting) shot.heading -= pi / 2 * std::clamp(ring / std::max(way, 1.0), 0.0, 1.3);
    const double step = std::min(gun.speed * TICK, shot.orbiting ? CIRCLING : std::max(0.0, way - ring * 0.9));
    shot.place = shot.place + towards(shot.heading, step);
    if (!shot.orbiting) return;
    if (intercepted(shot)) {
        gun.next = std::max(gun.next, now + gun.rebuildTime / TICK);
        return leave(RemoveReasonEnum::Intercepted);
    }
    if (now < shot.next) return;
    shot.next = std::max(shot.next, now - 1.0) + gun.damageTime / TICK;
    if (hits(unit, gun, target)) hurt(shot.target, gun.damage, gun);
}

// A shot has reached its place: damages the target if it hits, and others around it.
void Fight::strike(Shot& shot) {
    const Unit& target = units[shot.target];
    if (!shot.hits || !target.alive()) return end(shot, RemoveReasonEnum::Expired);
    if (!shot.atWall) shot.place = target.place;
    Gun& gun = units[shot.by].guns[shot.gun];
    const bool shielded = hurt(shot.target, gun.damage, gun);
    if (gun.splash > 0) hurtAround(shot, gun);
    end(shot, shielded ? RemoveReasonEnum::ShieldComplete : RemoveReasonEnum::AttackComplete);
}

// Damages all other enemies whose hulls reach into the blast.
void Fight::hurtAround(const Shot& shot, Gun& gun) {
    forEachNear(shot.place, gun.splash, [&](int i) {
        const Unit& other = units[i];
        if (i == shot.target || !other.alive() || other.side == units[shot.by].side) return;
        if (distance(other.place, shot.place) > gun.splash + other.radius) return;
        hurt(i, gun.splashDamage, gun);
        news.struck.push_back({shot.id, i});
    });
}

int Fight::domeOver(const Unit& building) const {
    auto protects = [this](int dome) { return units[dome].alive() && units[dome].shield > 0; };
    auto dome = std::ranges::find_if(building.domes, protects);
    return dome == building.domes.end() ? -1 : *dome;
}

// Damages a unit. Its own shield, or that of the generator which covers it, is hit first. Returns whether the shield
// has absorbed all the damage.
bool Fight::hurt(int index, double damage, Gun& gun) {
    Unit& unit = units[index];
    if (!unit.alive()) return false;
    gun.dealt += damage;
    const int dome = domeOver(unit);
    Unit& shield = dome >= 0 ? units[dome] : unit;
    // Hits on an empty shield count, too: or it would recover between some volleys, and slower guns could be better.
    shield.shieldHit = now;
    // The same holds for the broken shields of all generators that cover this building.
    for (int covering : unit.domes)
        if (units[covering].shield <= 0) units[covering].shieldHit = now;
    if (shield.shield > 0 && shield.shielding[gun.kind] > 0) {
        shield.shield -= damage / shield.shielding[gun.kind];
        if (shield.shield >= 0) return true;
        damage = -shield.shield * shield.shielding[gun.kind];
        shield.shield = 0;
    }
    constexpr double MOST = 1.5;
    const double armor = std::max(0.0, unit.armor[gun.kind] - gun.penetration) - STEP * unit.debuffs[EXPLOSIVE].stacks;
    const double through = damage * std::clamp(1 - armor, THINNEST, MOST);
    gun.dealt -= damage - through;
    unit.health = std::max(unit.least, unit.health - through);
    if (gun.hampers && unit.isShip()) hamper(unit, gun.kind);
    if (!unit.alive()) fall(index);
    return false;
}

// Marks a unit as destroyed. The walls of a pylon fall with the pylon.
void Fight::fall(int index) {
    Unit& unit = units[index];
    unit.health = 0;
    unit.speed = 0;
    unit.fell = now;
    news.left.push_back(index);
    if (unit.type != BattleEntityTypeEnum::PYLON) return;
    for (int wall : _walls)
        if (units[wall].alive() &&
            (distance(units[wall].place, unit.place) < 1 || distance(units[wall].end, unit.place) < 1))
            fall(wall);
}

void Fight::hamper(Unit& unit, Kind kind) const {
    constexpr int LASTS = 80, MOST = 3;
    Debuff& debuff = unit.debuffs[kind];
    if (!debuff.stacks) debuff.begin = now;
    debuff.stacks = std::min(MOST, debuff.stacks + 1);
    debuff.end = now + LASTS;
}

void Fight::end(Shot& shot, RemoveReasonEnum reason) {
    news.ended.push_back({shot.id, shot.method, reason, shot.place});
    shot.method = NONE;
}

void Fight::checkEnd() {
    if (_over) return;
    auto stands = [this](Side side) {
        auto fights = [=](auto& unit) { return unit.side == side && unit.alive() && (unit.isShip() || unit.heart); };
        auto isLost = [=](auto& unit) { return unit.side == side && unit.heart && !unit.alive(); };
        // A base is lost with its heart, whatever ships are left.
        return std::ranges::any_of(units, fights) && std::ranges::none_of(units, isLost);
    };
    const bool attackers = stands(ATTACKERS), defenders = stands(DEFENDERS);
    _over = !attackers || !defenders || now >= begins + LIMIT;
    if (attackers != defenders)
        _winner = attackers ? ATTACKERS : DEFENDERS;
    else if (_over && defenders && _hasBase)
        _winner = DEFENDERS;
}
