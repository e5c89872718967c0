#pragma once
#include <limits>

#include "base/Geometry.h"
#include "server/Account.h"
#include "service/server/incoming/SectorResponses.h"

class Rules;

// The order of a body, and what belongs to it. World saves those of the captains' fleets.
struct Course {
    enum State {
        MOVES,        // to the order's destination
        LOADS,        // cargo from the wreck that is the order's target
        INTERRUPTED,  // by a fight, scrambled engines or the protection of the captain's base
    };

    std::shared_ptr<SectorOrderData> order;  // null if the body has none
    State state = MOVES;
    Point beyond;            // destination behind the gate, for a move to another sector
    std::string joins;       // key of the battle that the attack is to join; empty for none
    double agreed = 0;       // end of the protection that the captain gives up for the attack; 0 for none
    bool holdsFire = false;  // until the captain repeats the order to attack, or the protection has ended
    double ends = 0;  // when the fleet arrives or may resume the order, in milliseconds since 1970; only set for saving

    bool is(State wanted) const { return order && state == wanted; }
    void fields(Fields& f, int version);
};

// Anything that a sector contains: bases, fleets, gates, depots, wrecks and the markers of missions. Without an order
// its place is that of `data`; place() also follows orders.
struct Body : Object {
    static constexpr double PACE = 0.5;  // units per second for each point of a ship's speed on the map

    std::shared_ptr<SectorEntityData> data = make<SectorEntityData>();
    std::shared_ptr<SectorObjectiveData> marker;  // of a mission: sent to clients instead of `data`
    std::string seenBy;                           // key of the only captain who sees the body; empty: all do
    double speed = 0;                             // units per second; 0: the body never moves
    int restsUntil = 0;                           // tick from which the body roams, or resumes an interrupted order
    double cargo = 0;                             // goods that are left in a wreck
    std::vector<double> ships;                    // health of each ship, 0 to 1; only for the server's fleets,
                                                  // and empty before their first battle
    bool raids = false;                           // attacks somebody's base: Raids gives its orders

    Course course;

    // The tick in which scrambled engines work again. Orders that a fleet gets before are interrupted at once.
    int scrambledUntil = std::numeric_limits<int>::min();

    const std::string& id() const { return data->id; }
    bool moves() const { return course.is(Course::MOVES); }
    Point place(int tick) const;
    Point destination() const;  // its place if it doesn't move
    bool isBase() const;
    double mend(double share);  // repairs the ships by this share of full health; returns the body's new health
    void fields(Fields& f);     // the fields that SavedBody stores: they don't include orders
};

// The bodies of one sector, and the captains who watch it. Changes are collected; tell() sends them at the end of a
// tick.
class Sector {
public:
    Sector(std::shared_ptr<SectorData> data, const Rules& rules);

    const std::shared_ptr<SectorData> data;
    const double size;                               // of each side, in units
    std::vector<std::shared_ptr<PlayerVO>> players;  // the bodies' owners
    std::vector<std::shared_ptr<Body>> bodies;
    bool explored = false;  // a captain's fleet has been here: from then on restarts keep patrols, traders and wrecks

    std::shared_ptr<Body> find(const std::string& id) const;
    std::shared_ptr<Body> gateNextTo(Point place) const;
    bool isAwaited(const Body& body) const;  // whether a fleet has an order that leads to the body, even if interrupted
    std::shared_ptr<PlayerVO> ownerOf(const Body& body) const;  // null for gates, depots, wrecks and markers
    // The point around which a captain's targets lie: the base if it stands in this sector, else the sector's centre.
    Point middleFor(const Account& captain) const;
    // The place where a fleet that leaves now meets its target.
    Point meetingPoint(const Body& fleet, const Body& target, int tick) const;
    // Where a fleet rests that is sent to `place`: there, or beside the captains' fleets that are or will be there.
    // Patrols don't count, as they soon fly on.
    Point restingPlace(const Body& fleet, Point place) const;
    void add(const std::shared_ptr<Body>& body);
    // Adds a body from before a restart, in place of a new one with the same id.
    void putBack(const std::shared_ptr<Body>& body);
    void remove(const std::shared_ptr<Body>& body, RemoveReasonEnum reason);
    void meet(const std::shared_ptr<PlayerVO>& player);  // adds an owner; clients are told if he is new or has changed

    void order(Body& body, OrderEnum type, Point target, int tick, const std::string& targetID = "",
               const std::string& destination = "");
    void send(Body& fleet, OrderEnum type, const Body& target, int tick);  // orders a fleet to meet its target
    void halt(Body& body, int tick);  // ends the body's movement at its present place
    void stop(Body& body, int tick);  // halts a moving body, and tells the clients
    void show(Body& body, double health, double cargo = 0, bool isProtected = false);
    void mark(const std::shared_ptr<SectorBattleData>& battle);  // shows a battle that is new or has changed
    void end(const std::string& battle);

    void enter(Account& captain, int tick);
    void leave(const Account& captain);
    void tell(int tick);
    void tellAll(int tick);  // sends the whole sector again to the captains who watch it

private:
    using News = SectorAlwaysVisibleUpdateResponse;
    using Battles = std::vector<std::shared_ptr<SectorBattleData>>;
    struct Visibility {
        std::string owner;
        std::string seenBy;
    };
    struct Visitor {
        Account* captain;
        std::shared_ptr<ProxyLink> link;  // on which the captain asked for the sector; a later login has another one
    };

    const Battles& asSeenBy(const Account& captain, const Battles& battles) const;
    void dropGoneVisitors();
    Point freePlace(const Body& fleet, const Body& target, Point middle, int first) const;

    Battles _battles;
    std::vector<Visitor> _visitors;
    std::map<std::string, Visibility> _visibility;  // by body id; kept until the body's removal was sent
    std::shared_ptr<News> _news = make<News>();
};
