#pragma once
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <optional>
#include <string>
#include <vector>

#include "base/Geometry.h"
#include "enum/AttackMethodEnum.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/server/BattleEntityTypeEnum.h"
#include "enum/server/WeaponStateEnum.h"
#include "model/Simulation.h"
#include "model/prototype/PrototypeVO.h"

// The simulation of a battle, without players and messages. Coordinates are those of the ground, on the same scale as
// gun ranges: x to the right, y towards the viewer. Clients see the ground at an angle: their y is half of this one.
// Units and shots refer to units by their index in `units`, which they also keep when they have fallen.
class Fight {
public:
    static constexpr double TICK = Simulation::TICK;  // seconds
    static constexpr int LIMIT = 3000;                // ticks from `begins`; a base that still stands then has won
    static constexpr double WIDTH = 5000, HEIGHT = 10000;
    static constexpr double APART = 1.5;  // least distance between two ships, as a multiple of the sum of their radii
    static constexpr double THINNEST = 0.3;  // share of a hit that gets through any armor

    static Point towards(double heading, double length) {
        return {length * std::cos(heading), length * std::sin(heading)};
    }
    // The point itself, or the nearest one on the battlefield.
    static Point inside(Point place) { return {std::clamp(place.x, 0.0, WIDTH), std::clamp(place.y, 0.0, HEIGHT)}; }

    // The distance between two ships as players see it: less if one is behind the other.
    static double gap(Point one, Point other) {
        constexpr double DEPTH = 0.65;
        return std::hypot(one.x - other.x, DEPTH * (one.y - other.y));
    }

    // A plain enumeration, as it is also an index.
    enum Kind : int { ENERGY, EXPLOSIVE, FORCE, KINDS };  // the records' damageType - 1
    // Saved worlds contain these numbers.
    enum class Side { ATTACKERS = 0, DEFENDERS = 1, NOBODY = 2 };
    using enum Side;

    // A gun or an active defence: its module, and where that sits on the hull.
    struct Mount {
        PrototypeVOPtr record;
        std::string slot;
        std::string attachPoint;
        int module = 0;  // the module's number on its ship
    };

    struct Gun : Mount {
        AttackMethodEnum::Type method = AttackMethodEnum::PROJECTILE;
        Kind kind = ENERGY;
        double damage = 0, damageASecond = 0;  // damageASecond is the value that tooltips show
        // burst: number of shots in a row; volley: number of shots at the same time; the other three are seconds
        double burst = 1, volley = 1, fireTime = 0, reload = 0, charge = 0;
        double minRange = 0, maxRange = 0, halfArc = std::numbers::pi;
        double speed = 0, turn = 0;  // of a shot, per second; `turn` in radians
        double splash = 0, splashDamage = 0, fuse = 0;
        // Area attacks: duration and time between two hits in seconds, and half the angle of the cone (0: all around).
        double duration = 0, tickRate = 0, halfCone = 0;
        double drones = 0, damageTime = 0, droneHealth = 0, lifeTime = 0, rebuildTime = 0;
        double tracking = 0, targeting = 0, resolution = 0, penetration = 0;  // modifiers that follow from the ratings
        bool hampers = false;  // its hits weaken the target for a while: Debuff

        bool off = false;
        using enum WeaponStateEnum;
        WeaponStateEnum state = READY;
        // tick of the next shot, with a fraction: rounded up, fast guns would lose a fifth of their fire
        double next = 0;
        int left = 0;  // shots left in this burst
        int out = 0;   // drones in flight
        double dealt = 0;
        int firstFired = 0;
    };

    // An active defence: its chance in per cent to stop a shot, by attack method. After stopping a shot, and after each
    // attempt on a drone, it rests for `delay` seconds.
    struct Guard : Mount {
        std::array<double, AttackMethodEnum::METHODS> stops{};
        double droneDamage = 0, delay = 0, range = 0, next = 0;
        bool smart = false;  // ignores shots that would miss anyway
    };

    struct Debuff {
        int stacks = 0;
        int begin = 0;
        int end = 0;
    };

    struct Unit {
        std::string id;
        BattleEntityTypeEnum type = BattleEntityTypeEnum::SHIP;
        Side side = ATTACKERS;
        Point place;
        double heading = 0, speed = 0;
        double maxSpeed = 0, turn = 0, acceleration = 0, radius = 30;
        Point drift;     // movement per second, in addition to `speed` ahead
        int rounds = 1;  // direction in which the unit circles its target: 1 or -1
        double health = 1, maxHealth = 1;
        double least = 0;                              // `health` never falls below this
        double evasion = 0, masking = 0, profile = 0;  // modifiers that follow from the ratings
        std::array<double, KINDS> armor{};             // share of a hit that armor absorbs, by kind of damage
        std::array<double, KINDS> shielding{};         // damage that a full shield absorbs, by kind
        double shield = 0;                             // how much of the shield is left, 0 to 1
        int shieldHit = -LIMIT;
        std::vector<int> domes;  // indices of the generators that cover this building
        Point end;               // of a wall, which begins at `place`
        bool heart = false;      // the base is lost with this building
        std::vector<Gun> guns;
        std::vector<Guard> guards;

        // All units fire at enemies in range. HOLD stays, and only pursues an attacker that is out of its range. GUARD
        // stays until it fires, or until a unit nearby or the base is shot at. Then it hunts. MOVE flies to `goal`.
        // HUNT closes in on its target.
        enum class Order { HOLD, GUARD, MOVE, HUNT };
        using enum Order;
        Order order = HOLD;
        Order rests = HUNT;  // the order that follows a MOVE
        Point goal;
        int arrived = -LIMIT;         // tick in which the unit reached `goal`
        std::optional<Point> corner;  // next corner of the unit's way, if walls are in between
        int selected = -1;            // index of the target that the player has chosen, or -1
        int organic = -1;             // index of the target that the unit has chosen by itself, or -1
        int phase = 0;                // decides in which ticks the unit plans, as all units take turns
        double keep = 0;              // the distance from which the unit fights: all its guns reach
        int foe = -1;                 // index of the last unit that shot at this one, in tick `shotAt`
        int shotAt = -LIMIT;
        int wall = -1;  // index of the last wall that stopped the unit, at `barrier` in tick `barred`
        Point barrier;
        int barred = -LIMIT;
        std::array<Debuff, KINDS> debuffs{};  // energy weakens its fire, explosive its armor, force its engines
        int fell = -1;                        // tick in which the unit was destroyed, or -1
        bool gone = false;                    // the unit has retreated

        int target() const { return selected >= 0 ? selected : organic; }
        Point velocity() const { return drift + towards(heading, speed); }
        bool alive() const { return health > 0 && !gone; }
        double healthLeft() const { return std::ceil(health) / std::ceil(maxHealth); }  // 0 to 1, as clients show it
        bool isShip() const { return type == BattleEntityTypeEnum::SHIP; }
        bool isWall() const { return type == BattleEntityTypeEnum::FORCEFIELD; }
    };

    struct Shot {
        int id = 0;
        AttackMethodEnum::Type method = AttackMethodEnum::NONE;  // NONE once the shot is over
        int by = 0, gun = 0, target = 0;
        int aimedAt = 0;  // index of the intended unit; `target` may be a wall in front of that unit
        Point place, start, end;
        double heading = 0;
        int startTick = 0, finishTick = 0;
        bool hits = false;
        bool tried = false;     // an active defence has tried to stop the shot
        bool orbiting = false;  // the drone circles its target
        bool atWall = false;
        double health = 0, next = 0;
    };

    // The events of the last tick, which Teller sends to clients.
    struct News {
        struct Ended {
            int shot;
            AttackMethodEnum::Type method;
            RemoveReasonEnum reason;
            Point place;
        };
        struct Stopped {
            int shot, by;
            std::string attachPoint;
        };
        struct Struck {  // a hit of an area attack, or of a shot's blast on a unit beside its target
            int shot, target;
        };
        std::vector<Shot> fired;
        std::vector<Ended> ended;
        std::vector<Stopped> stopped;
        std::vector<Struck> struck;
        std::vector<int> left;  // units that were destroyed or have retreated
    };

    explicit Fight(std::uint64_t seed = 1) : _seed(seed * 0x9E3779B97F4A7C15u | 1) {}

    int add(Unit unit);  // units may join during the battle, too
    void tick();

    void retreat(int unit) { _leaving.push_back(unit); }  // takes effect with the next tick
    // The index of the generator whose shield protects a building now, or -1.
    int domeOver(const Unit& building) const;
    bool over() const { return _over; }
    Side winner() const { return _winner; }

    std::vector<Unit> units;
    std::vector<Shot> shots;  // also beams and areas, while they are visible
    News news;
    int now = 0;
    int begins = 0;  // tick in which the fight begins: nobody moves or fires before

private:
    double chance();
    void sort();
    template <class Each>
    void forEachNear(Point place, double radius, Each each);
    void plan(int index);
    void chooseTarget(int index);
    int preyOf(const Unit& unit) const;
    void move(int index);
    Point steer(Unit& unit, Point to, double stop) const;
    void flyToGoal(Unit& unit);
    void advance(Unit& unit, Point next);
    void circle(Unit& unit, int prey);
    Point driftAround(Unit& unit, const Unit& prey) const;
    void shift(Unit& unit, Point velocity) const;
    void driftApart(int index);
    std::optional<Point> wayAround(const Unit& unit, Point goal) const;
    bool reaches(const Unit& unit, const Gun& gun, const Unit& target) const;
    int targetOf(const Unit& unit, const Gun& gun) const;
    void fire(int index);
    void shoot(int index, int gun, int target);
    void noteAttack(int by, int at);
    void aim(Shot& shot, Gun& gun, const Unit& target);
    bool hits(const Unit& by, const Gun& gun, const Unit& target);
    bool intercepted(Shot& shot);
    void fly(Shot& shot);
    void flyStraight(Shot& shot);
    void chase(Shot& shot);
    void pulse(Shot& shot);
    void swarm(Shot& shot);
    void strike(Shot& shot);
    void hurtAround(const Shot& shot, Gun& gun);
    bool hurt(int target, double damage, Gun& gun);
    void fall(int index);
    void hamper(Unit& unit, Kind kind) const;
    void end(Shot& shot, RemoveReasonEnum reason);
    int wallBetween(Side side, Point from, Point to, Point& at) const;
    void checkEnd();

    std::uint64_t _seed;
    int _lastShot = 0;
    Side _winner = NOBODY;
    bool _over = false;
    bool _hasBase = false;  // there is a base in the middle
    std::vector<int> _walls;
    std::vector<int> _leaving;

    // The grid by which forEachNear() finds units: their indices, sorted by cell.
    std::vector<int> _cellBegin, _cellOf, _sorted;
    double _left = 0, _top = 0;
    double _widest = 0;  // largest radius of a unit
    int _columns = 1, _rows = 1;
};
