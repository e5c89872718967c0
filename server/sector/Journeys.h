#pragma once
#include <optional>

#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/SectorRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"

class Battles;
class Missions;
class Rules;
class Sectors;
class Works;
struct BattleEnd;

// Sends the captains' fleets through the sectors: takes their orders, and carries them out where the fleets arrive.
class Journeys : public Object {
public:
    Journeys(Desk& desk, const Rules& rules, Works& works, World& world, Missions& missions, Battles& battles,
             Sectors& sectors);

    void resume();                 // after a restart: gives the fleets their orders back, and lets them catch up
    void advance(Sector& sector);  // in each tick; also moves the fleets of the server
    void everySecond();
    // Moves the captains' fleets through a time without ticks, after a restart or the machine's sleep.
    void catchUp(int since, int now);

    // Begins a battle. If the target is fighting already, the fleet joins that battle, on the side of its faction.
    void attack(Sector& sector, Body& fleet, Body& target);

private:
    void command(Account& captain, SectorOrderRequest& request);
    void recall(Account& captain, StarbaseRecallFleetRequest& request);
    void turnHome(Account& captain);
    void sendHome(Account& captain, Sector& sector, Body& fleet, std::shared_ptr<const Body> gate = nullptr);

    bool isDue(const Body& body) const;
    void arrive(Sector& sector, const std::shared_ptr<Body>& body);
    void carryOut(Account& captain, Sector& sector, const std::shared_ptr<Body>& body,
                  const std::shared_ptr<FleetData>& record, SectorOrderData& order, Body* target);
    Sector* travel(Account& captain, Sector& from, const std::shared_ptr<Body>& fleet, const std::string& destination,
                   std::optional<Point> goal = {});
    void load(Sector& sector, Body& fleet, double seconds);

    bool holdsFire(const Account& captain, const Body& fleet, OrderEnum order, const Body* target) const;
    bool isTooLate(const Body& fleet, OrderEnum order, const Body* target) const;
    void tellSpared(const Body& fleet, const Body& target);
    void tackle(Sector& sector, Body& fleet, Body& target);
    void interrupt(Sector& sector, Body& body);
    bool canResume(const Sector& sector, const Body& fleet) const;
    void resumeOrder(Sector& sector, Body& fleet);
    void onBattle(const std::string& sectorID, const std::shared_ptr<SectorBattleData>& battle);
    void onRetreat(const std::string& sectorID, const std::string& fleet);
    void onBattleEnd(const BattleEnd& end);
    void callDefenders(Sector& sector, const Body& base);
    void defend(Sector& sector, Body& fleet, const Body& base);
    void endDefence(Account& captain);

    // Calls `visit` with the sector, body and record of each captain's fleet in space.
    template <class Visit>
    void forEachFleet(Visit visit) const;
    void keep();  // copies the fleets' orders to World::courses
    void keepOrder(const Body& fleet);
    void restoreOrder(Body& fleet, const Course& course);

    const Rules& _rules;
    Works& _works;
    World& _world;
    Missions& _missions;
    Battles& _battles;
    Sectors& _sectors;
};
