#pragma once
#include "base/Clock.h"
#include "model/Simulation.h"
#include "server/battle/Battles.h"
#include "server/sector/Inhabitants.h"
#include "server/sector/Journeys.h"
#include "server/sector/Raids.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/SectorRequests.h"

class Timer;

// All sectors, and the bodies in them: bases, fleets, wrecks and the targets of missions. Journeys moves the captains'
// fleets, while the server's own move by themselves.
class Sectors : public Object {
public:
    static constexpr double TICK = 1000.0 / Simulation::TICKS_A_SECOND;  // milliseconds

    Sectors(Desk& desk, Rules& rules, Works& works, World& world, Missions& missions, Battles& battles);
    ~Sectors() override;

    int tick = 1;  // the present one; Journeys::catchUp() goes back to earlier ones
    std::shared_ptr<Sector> sector(const std::string& id) const;

    // Brings the body of a captain's fleet up to date with the captain's record.
    void showFleet(const Account& captain, const FleetData& fleet);
    // Places the target of the captain's current mission, and removes that of the mission or step before.
    void prepareErrand(const Account& captain);
    // The target of the captain's current mission, if it is in this sector; else null.
    std::shared_ptr<const Body> errandIn(const Sector& sector, const Account& captain) const;

private:
    void connect(Account& captain, ProxyConnectToSectorRequest& request);
    void baseline(Account& captain, SectorRequestBaselineRequest& request);
    void look(Account&, SectorSetViewLocationRequest&) {}  // no answer: clients are always sent the whole sector
    void moveToPlayer(Account& captain, StarbaseMoveStarbaseRequest& request);
    void moveToGate(Account& captain, StarbaseMoveStarbaseToTransgateRequest& request);
    void moveBase(Account& captain, const TransactionRequest& request, Sector* to, const std::string& neighbour);

    // Saves and resumes fleets' orders, patrols, wrecks and battles, over a restart or while the machine sleeps.
    void keep();
    void moveTimes(double milliseconds);
    void resume();
    void bringBack(const SavedBody& saved);
    void bringBack(const Battle& battle);
    bool wakeUp();

    void showCaptains();
    void showBase(const Account& captain);
    void onTick();
    void roam(Sector& sector, Body& body);
    void onBattle(const std::string& place, const std::shared_ptr<SectorBattleData>& battle);
    void onRetreat(const std::string& place, const std::string& fleet);
    void onBattleEnd(const BattleEnd& end);

    Rules& _rules;
    Works& _works;
    World& _world;
    Missions& _missions;
    Battles& _battles;
    Inhabitants _inhabitants;
    Journeys _journeys;
    std::shared_ptr<Raids> _raids;
    std::vector<std::shared_ptr<Sector>> _sectors;
    std::map<Account*, Sector*> _visited;         // the sector that each client is connected to
    std::map<std::string, std::string> _errands;  // by captain key: id of the current mission's target
    std::map<std::string, Sector*> _homes;        // by base id: the sector that shows the base; null while it moves
    std::shared_ptr<Timer> _clock;
    // Milliseconds of the machine's sleep, plus a constant.
    double _sleepTime = millis(Clock::lasting()) - Clock::exact();
};
