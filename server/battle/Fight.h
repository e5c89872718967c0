#pragma once
#include <array>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <optional>
#include <string>
#include <vector>

#include "enum/RemoveReasonEnum.h"
#include "enum/server/BattleEntityTypeEnum.h"
#include "model/Simulation.h"
#include "model/prototype/PrototypeVO.h"
#include "platform/Geometry.h"

// A battle and its rules, without players and messages. It lies on the ground: x to the right, y towards the viewer, in
// the units of the ranges. Clients see the ground from the side: their y is half of this one. Units and shots refer to
// each other by their places in the lists; a unit keeps its place when it has fallen.
class Fight {
public:
    static constexpr double TICK = Simulation::TICK;  // seconds
    static constexpr int LIMIT = 3000;                // ticks: then the defenders have held out
    static constexpr double WIDTH = 5000, HEIGHT = 10000;
    static constexpr double APART = 1.5;     // from ship to ship, in radii of both
    static constexpr double THINNEST = 0.3;  // of a hit gets through any armor

    // How far ships lie apart for those who see them from the side: less, where one is behind the other.
    static double gap(Point one, Point other) {
        constexpr double DEPTH = 0.65;
        return std::hypot(one.x - other.x, DEPTH * (one.y - other.y));
    }

    enum Family { BEAM = 1, SHOT, MISSILE, AREA, DRONES };  // the records' attackMethod
    enum Kind { ENERGY, EXPLOSIVE, FORCE, KINDS };          // the records' damageType - 1
    enum Side { ATTACKERS, DEFENDERS, NOBODY };

    // A module that looks out into the world: which one, and where it stands on its hull.
    struct Mount {
        PrototypeVOPtr record;
        std::string slot;
        std::string attachPoint;
        int module = 0;  // its number on the ship
    };

    struct Gun : Mount {
        int family = SHOT;
        int kind = ENERGY;
        double damage = 0, damageASecond = 0;                                // the latter as tooltips promise it
        double burst = 1, volley = 1, fireTime = 0, reload = 0, charge = 0;  // seconds
        double minRange = 0, maxRange = 0, halfArc = std::numbers::pi;
        double speed = 0, turn = 0;  // of a shot, a second
        double splash = 0, splashDamage = 0, fuse = 0;
        double duration = 0, tickRate = 0, halfCone = 0;  // of areas; without a cone they reach all around
        double drones = 0, damageTime = 0, droneHealth = 0, lifeTime = 0, rebuildTime = 0;
        double tracking = 0, targeting = 0, resolution = 0, penetration = 0;  // what the ratings come to
        bool hampers = false;                                                 // whom it hits is hampered for a while

        bool off = false;
        enum State { READY, CHARGING, FIRING };
        int state = READY;
        double next = 0;  // tick, with its fraction: rounded up, fast guns would lose a fifth of their fire
        int left = 0;     // shots of this burst
        int out = 0;      // drones
        double dealt = 0;
        int firstFired = 0;
    };

    // An active defence: the chance in per cent to stop a shot of each family, and how long it rests after a success.
    struct Guard : Mount {
        std::array<double, DRONES + 1> stops{};
        double droneDamage = 0, delay = 0, range = 0, next = 0;
        bool smart = false;  // leaves alone what would miss
    };

    struct Debuff {
        int stacks = 0;
        int begin = 0;
        int end = 0;
    };

    struct Unit {
        std::string id;
        int type = BattleEntityTypeEnum::SHIP;
        int side = ATTACKERS;
        double x = 0, y = 0, heading = 0, speed = 0;
        double maxSpeed = 0, turn = 0, acceleration = 0, radius = 30;
        Point drift;     // a second, besides its way ahead
        int rounds = 1;  // the way in which it circles: -1 for the other
        double health = 1, maxHealth = 1;
        double least = 0;                              // health that nobody takes from it
        double evasion = 0, masking = 0, profile = 0;  // what the ratings come to
        std::array<double, KINDS> armor{};             // likewise
        std::array<double, KINDS> shielding{};         // what the whole shield takes of each kind
        double shield = 0;                             // how much of it stands, 0 to 1
        int shieldHit = -LIMIT;
        double domeRadius = 0;  // a generator's: its shield stands for all buildings in there
        int dome = -1;          // the generator that covers this building
        Point end;              // of a wall, which begins at x and y
        bool heart = false;     // the base falls with it
        std::vector<Gun> guns;
        std::vector<Guard> guards;

        // All fire at what comes into reach. Who guards hunts as soon as his side is shot at near by. Who holds a place
        // leaves it only for those who shoot at him from beyond his reach.
        enum Order { HOLD, GUARD, MOVE, HUNT };
        int order = HOLD;
        int rests = HUNT;  // what it does where it was sent to
        Point goal;
        int arrived = -LIMIT;         // there
        std::optional<Point> corner;  // of its way, where that leads around walls
        int selected = -1;            // the target that its player has chosen
        int organic = -1;             // the one that it turns to by itself
        double keep = 0;              // the distance from which all its guns reach
        int foe = -1;                 // who shot at it last, and when
        int shotAt = -LIMIT;
        int wall = -1;  // that has stopped it, where, and when
        Point barrier;
        int barred = -LIMIT;
        std::array<Debuff, KINDS> debuffs{};  // energy hampers its fire, explosive its armor, force its engines
        int fell = -1;                        // the tick in which it was destroyed
        bool gone = false;                    // has retreated

        int target() const { return selected >= 0 ? selected : organic; }
        Point velocity() const { return {drift.x + speed * std::cos(heading), drift.y + speed * std::sin(heading)}; }
        bool alive() const { return health > 0 && !gone; }
        double healthLeft() const { return std::ceil(health) / std::ceil(maxHealth); }  // 0 to 1, as clients show it
        bool isShip() const { return type == BattleEntityTypeEnum::SHIP; }
        bool isWall() const { return type == BattleEntityTypeEnum::FORCEFIELD; }
    };

    struct Shot {
        int id = 0;
        int family = 0;  // 0 once it is over
        int by = 0, gun = 0, target = 0;
        int aimedAt = 0;  // a wall before it may be what is hit
        double x = 0, y = 0, heading = 0;
        Point start, end;
        int startTick = 0, finishTick = 0;
        bool hits = false;
        bool tried = false;     // to intercept it
        bool orbiting = false;  // a drone
        bool atWall = false;
        double health = 0, next = 0;
    };

    // What the last tick has done, for those who tell of it.
    struct News {
        struct Ended {
            int shot, family, reason;
            double x, y;
        };
        struct Stopped {
            int shot, by;
            std::string attachPoint;
        };
        struct Struck {
            int area, target;
        };
        std::vector<Shot> fired;
        std::vector<Ended> ended;
        std::vector<Stopped> stopped;
        std::vector<Struck> struck;
        std::vector<int> left;  // units, whether they were destroyed or retreated
    };

    explicit Fight(std::uint64_t seed = 1) : _seed(seed * 0x9E3779B97F4A7C15u | 1) {}

    int add(Unit unit);  // also while others are fighting
    void cover();        // buildings by the domes, once all stand
    void tick();

    void retreat(int unit) { _leaving.push_back(unit); }  // with the next tick
    bool over() const { return _over; }
    int winner() const { return _winner; }

    std::vector<Unit> units;
    std::vector<Shot> shots;  // beams and areas as well, while they are seen
    News news;
    int now = 0;
    int begins = 0;  // the tick; before it nobody moves

private:
    double chance();
    void sort();
    template <class Each>
    void near(double x, double y, double radius, Each each);
    void think(int index);
    void choose(int index);
    int preyOf(const Unit& unit) const;
    void move(int index);
    void steer(Unit& unit, Point to, double distance, bool exactly);
    void circle(Unit& unit, int prey);
    Point driftAround(Unit& unit, const Unit& prey) const;
    void shift(Unit& unit, Point velocity) const;
    void spread(int index);
    std::optional<Point> wayAround(const Unit& unit, Point goal) const;
    bool reaches(const Unit& unit, const Gun& gun, const Unit& target) const;
    int targetOf(const Unit& unit, const Gun& gun) const;
    void fire(int index);
    void shoot(int index, int gun, int target);
    void provoke(int by, int at);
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
    void hamper(Unit& unit, int kind) const;
    void end(Shot& shot, int reason);
    int wallBetween(int side, Point from, Point to, Point& at) const;
    void judge();

    std::uint64_t _seed;
    int _lastShot = 0;
    int _winner = NOBODY;
    bool _over = false;
    bool _hasBase = false;  // in the middle
    std::vector<int> _walls;
    std::vector<int> _leaving;

    // Units by the cell that they are in.
    std::vector<int> _cellBegin, _cellOf, _sorted;
    double _left = 0, _top = 0;
    int _columns = 1, _rows = 1;
};
