#pragma once
#include <optional>

#include "server/Desk.h"
#include "server/World.h"
#include "server/sector/Inhabitants.h"
#include "service/server/outgoing/SectorRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"

class Battles;
class Sectors;
class Works;

// Sends the captains' fleets through the sectors: takes their orders, and carries them out where the fleets arrive.
// Body::interrupted holds the orders that must wait.
class Journeys {
public:
    Journeys(Sectors& sectors, Desk& desk, const Rules& rules, Works& works, World& world, Missions& missions,
             Battles& battles);

    // In each tick Sectors calls advance() for all bodies that are due, also for those that the server moves.
    bool isDue(const Body& body) const;
    void advance(Sector& sector, const std::shared_ptr<Body>& body);

    // Begins a battle. If the target is fighting already, the fleet joins that battle, on the side of its faction.
    void attack(Sector& sector, Body& fleet, Body& target);

    void turnHome(Account& captain);    // the base has moved: recalled fleets fly to its new place
    void endDefence(Account& captain);  // of bases that have moved to another sector

    // A battle has begun, or its parties have changed: stops its fleets.
    void onBattle(Sector& sector, const std::vector<std::string>& fleets);
    // The fleet is damaged and alone after its retreat: it doesn't resume an attack by itself.
    static void onRetreat(Body& fleet);
    // The fleet has survived a battle: it joins the siege of the base that it defends, if there is one.
    void onBattleEnd(Sector& sector, Body& fleet);

    void keep();    // copies the fleets' orders to World::courses
    void resume();  // after a restart: gives the fleets their orders back, and lets them catch up
    // Moves the captains' fleets through a time without ticks, after a restart or the machine's sleep.
    void catchUp(int since, int now);

private:
    void command(Account& captain, SectorOrderRequest& request);
    void recall(Account& captain, StarbaseRecallFleetRequest& request);
    void sendHome(Account& captain, Sector& sector, Body& fleet, std::shared_ptr<const Body> gate = nullptr);

    void arrive(Sector& sector, const std::shared_ptr<Body>& body);
    void carryOut(Account& captain, Sector& sector, const std::shared_ptr<Body>& body,
                  const std::shared_ptr<FleetData>& record, SectorOrderData& order, Body* target);
    Sector* travel(Account& captain, Sector& from, const std::shared_ptr<Body>& fleet, const std::string& destination,
                   std::optional<Point> goal = {});
    void load(Sector& sector, Body& fleet, double seconds);

    bool holdsFire(const Account& captain, const Body& fleet, OrderEnum order, const Body* target) const;
    bool isTooLate(const Body& fleet, const Body* target) const;
    void tellSpared(const Body& fleet, const Body& target);
    void tackle(Sector& sector, Body& fleet, Body& target);
    void interrupt(Sector& sector, Body& body);
    bool canResume(const Sector& sector, const Body& fleet) const;
    void resumeOrder(Sector& sector, Body& fleet);
    void callDefenders(Sector& sector, const Body& base);
    void defend(Sector& sector, Body& fleet, const Body& base);

    // Calls `visit` with the sector, body and record of each captain's fleet in space.
    template <class Visit>
    void forEachFleet(Visit visit) const;
    void keepOrder(const Body& fleet);
    void restoreOrder(Body& fleet, const Course& course);

    Sectors& _sectors;
    const Rules& _rules;
    Works& _works;
    World& _world;
    Missions& _missions;
    Battles& _battles;
};
