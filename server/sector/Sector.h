#pragma once
#include "platform/Geometry.h"
#include "server/Account.h"
#include "service/server/incoming/SectorResponses.h"

// Something in a sector, as everybody is told of it. It stands where its record says, or is on its way from there.
struct Body : Object {
    static constexpr double PACE = 0.5;  // units a second for each point of a ship's speed on the map

    std::shared_ptr<SectorEntityData> data = make<SectorEntityData>();
    std::shared_ptr<SectorObjectiveData> marker;  // of a mission: told instead of the record
    std::string seenBy;                           // the only captain who is told of it; empty for all
    std::shared_ptr<SectorOrderData> order;       // none while it rests
    std::shared_ptr<SectorOrderData> loading;     // by which it rests beside a wreck, and takes its cargo in
    Point beyond;                                 // behind the gate to which a remote move leads
    double speed = 0;                             // units a second; 0: it never moves
    int restsUntil = 0;                           // tick from which it roams, or resumes `interrupted`
    double agreed = 0;                            // the end of his protection, as its captain knew it when he sent it,
    static constexpr double WAITS = -1;           // or that it has come there and been held up by a newer one
    double cargo = 0;                             // of a derelict: what is left in it
    std::vector<double> ships;                    // of those whom the server plays: the health that the last battle
                                                  // has left to each, 0 to 1; before the first there are none
    bool raids = false;                           // somebody's base: it comes and goes as Raids say

    // An order of a captain's fleet that a fight or scrambled engines have stopped. Null if none.
    std::shared_ptr<SectorOrderData> interrupted;

    const std::string& id() const { return data->id; }
    Point place(int tick) const;
    double mend(double share);  // what its health comes to then
    void fields(Fields& f);     // without its orders
};

// What lies in one sector and who looks at it. All that changes in a tick is told at its end.
class Sector {
public:
    explicit Sector(std::shared_ptr<SectorData> data) : data(std::move(data)) {}

    const std::shared_ptr<SectorData> data;
    std::vector<std::shared_ptr<PlayerVO>> players;  // who owns something here
    std::vector<std::shared_ptr<Body>> bodies;
    bool explored = false;  // a captain's fleet has been here: whom it has met and what it has taken stays so

    std::shared_ptr<Body> find(const std::string& id) const;
    std::shared_ptr<Body> gateNextTo(Point place) const;
    void add(const std::shared_ptr<Body>& body);
    void putBack(const std::shared_ptr<Body>& body);  // since before the server began: in its own place
    void remove(const std::shared_ptr<Body>& body, int reason);
    void meet(const std::shared_ptr<PlayerVO>& player);  // told when he is new or has changed

    void order(Body& body, int type, Point target, int tick, const std::string& targetID = "",
               const std::string& destination = "");
    void halt(Body& body, int tick);  // where it is
    void stop(Body& body, int tick);  // the same, and everybody sees it
    void show(Body& body, double health, double cargo = 0, bool bubbled = false);
    void mark(const std::shared_ptr<SectorBattleData>& battle);  // a new one, or one that has changed
    void end(const std::string& battle);

    void enter(Account& captain, int tick);
    void leave(const Account& captain);
    void tell(int tick);
    void tellAll(int tick);  // to those who look at it, as if they had just come

private:
    using News = SectorAlwaysVisibleUpdateResponse;
    using Battles = std::vector<std::shared_ptr<SectorBattleData>>;
    struct Kin {
        std::string owner;
        std::string seenBy;
    };
    struct Visitor {
        Account* captain;
        std::shared_ptr<ProxyLink> link;  // on which the captain asked for the sector; a later login has another one
    };

    const Battles& asSeenBy(const Account& captain, const Battles& battles) const;
    void dropGoneVisitors();

    Battles _battles;
    std::vector<Visitor> _visitors;
    std::map<std::string, Kin> _kin;  // by body, also of what has just gone
    std::shared_ptr<News> _news = make<News>();
};
