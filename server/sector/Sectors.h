#pragma once
#include "model/Simulation.h"
#include "server/battle/Battles.h"
#include "server/sector/Inhabitants.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/SectorRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"

// All sectors, and the bodies in them: bases, fleets, wrecks and the targets of missions.
class Sectors : public Object {
public:
    static constexpr double TICK = 1000.0 / Simulation::TICKS_A_SECOND;  // milliseconds

    Sectors(Desk& desk, Rules& rules, Works& works, World& world, Missions& missions, Battles& battles);

    int tick = 1;  // the present one; Journeys::catchUp() goes back to earlier ones
    const std::vector<std::shared_ptr<Sector>>& all() const { return _sectors; }
    std::shared_ptr<Sector> sector(const std::string& id) const;

    Signal<Account&> onBaseMove;  // a captain has moved the base to another place

    void resume();  // after a restart: puts the saved bodies back, and resumes the battles
    void everySecond();
    void renew(Sector& sector) { _inhabitants.renew(sector); }

    // Bring the bodies of the captains' bases and fleets up to date with the captains' records.
    void showCaptains();
    void showFleet(const Account& captain, const FleetData& fleet);

    // Places the target of the captain's current mission, and removes that of the mission or step before. A target that
    // fights stays until the end of the battle, and a patrol as long as a fleet is on its way to it.
    void prepareErrand(const Account& captain);
    // The target of the captain's mission, if it is in this sector; else null.
    std::shared_ptr<Body> errandIn(const Sector& sector, const Account& captain) const;

private:
    void connect(Account& captain, ProxyConnectToSectorRequest& request);
    void baseline(Account& captain, SectorRequestBaselineRequest& request);
    void look(Account&, SectorSetViewLocationRequest&) {}  // no answer: clients are always sent the whole sector
    void moveToPlayer(Account& captain, StarbaseMoveStarbaseRequest& request);
    void moveToGate(Account& captain, StarbaseMoveStarbaseToTransgateRequest& request);
    void moveBase(Account& captain, const TransactionRequest& request, Sector* to, const std::string& neighbour);

    void keep();  // copies patrols, wrecks and the targets of missions to World::bodies
    void bringBack(const SavedBody& saved);
    bool isWanted(const Body& target, const Account& captain) const;
    void bringBack(const Battle& battle);
    void moveTimes(double milliseconds);
    void showBase(const Account& captain);

    Rules& _rules;
    Works& _works;
    World& _world;
    Missions& _missions;
    Battles& _battles;
    Inhabitants _inhabitants;
    std::vector<std::shared_ptr<Sector>> _sectors;
    std::map<Account*, Sector*> _visited;   // the sector that each client is connected to
    std::map<std::string, Sector*> _homes;  // by base id: the sector that shows the base; null while it moves
};
