#pragma once
#include <optional>

#include "base/Clock.h"
#include "server/Docks.h"
#include "server/battle/Battles.h"
#include "server/sector/Inhabitants.h"
#include "server/sector/Raids.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/SectorRequests.h"

class Timer;

// All sectors, and the fleets in them: those of captains follow their orders, the server's own move by themselves.
class Sectors : public Object {
public:
    Sectors(Desk& desk, Rules& rules, Works& works, World& world, Docks& docks, Missions& missions, Battles& battles,
            const Mailroom& mailroom, Rewards& rewards);
    ~Sectors() override;

    std::shared_ptr<Sector> sector(const std::string& id) const;
    void send(Sector& sector, Body& fleet, int order, const Body& target) const;
    void attack(Sector& sector, Body& fleet, Body& target);

private:
    void connect(Account& captain, ProxyConnectToSectorRequest& request);
    void baseline(Account& captain, SectorRequestBaselineRequest& request);
    void look(Account&, SectorSetViewLocationRequest&) {}  // no answer: clients are always sent the whole sector
    void command(Account& captain, SectorOrderRequest& request);
    bool holdsFire(const Account& captain, const Body& fleet, int order, const Body* target) const;
    bool isTooLate(const Body& fleet, const Body* target) const;
    void recall(Account& captain, StarbaseRecallFleetRequest& request);
    void moveToPlayer(Account& captain, StarbaseMoveStarbaseRequest& request);
    void moveToGate(Account& captain, StarbaseMoveStarbaseToTransgateRequest& request);
    void moveBase(Account& captain, const TransactionRequest& request, Sector* to, const std::string& neighbour);
    void redirect(Account& captain);
    void sendHome(Account& captain, Sector& sector, Body& fleet, std::shared_ptr<const Body> gate = nullptr);

    // Saves and resumes fleets' orders, patrols, wrecks and battles, over a restart or while the machine sleeps.
    void keep();
    void keepBodies();
    void moveTimes(double milliseconds);
    void resume();
    void bringBack(const SavedBody& saved);
    void bringBack(const Battle& battle);
    void restoreOrder(const std::shared_ptr<Course>& course);
    void catchUp(int since, int now);
    bool wakeUp();

    // Brings the bodies of captains' bases and fleets up to date with the captains' records.
    void showCaptains();
    void showBase(const Account& captain);
    void showFleet(const Account& captain, const FleetData& fleet);
    void prepareErrand(const Account& captain);
    void endDefence(Account& captain);
    void onTick();
    void roam(Sector& sector, Body& body);
    void arrive(Sector& sector, const std::shared_ptr<Body>& body);
    void carryOut(Account& captain, Sector& sector, const std::shared_ptr<Body>& body,
                  const std::shared_ptr<FleetData>& record, SectorOrderData& order, Body* target);
    Sector* travel(Account& captain, Sector& from, const std::shared_ptr<Body>& fleet, const std::string& destination,
                   std::optional<Point> goal = {});
    void load(Sector& sector, Body& fleet, double seconds);
    Point meetingPoint(const Sector& sector, const Body& fleet, const Body& target) const;
    Point berth(const Sector& sector, const Body& fleet, const Body& target, Point middle, int first) const;
    void tackle(Sector& sector, Body& fleet, Body& target);
    void interrupt(Sector& sector, Body& body);
    bool canResume(const Sector& sector, const Body& fleet) const;
    void resumeOrder(Sector& sector, Body& fleet);
    void tellSpared(const Body& fleet, const Body& target);
    void callDefenders(Sector& sector, const Body& base);
    void defend(Sector& sector, Body& fleet, const Body& base);
    Contender contender(const Sector& sector, const Body& body) const;
    void onBattle(const std::string& place, const std::shared_ptr<SectorBattleData>& battle);
    void onRetreat(const std::string& place, const std::string& fleet);
    void onBattleEnd(const BattleEnd& end);

    Rules& _rules;
    Works& _works;
    World& _world;
    Docks& _docks;
    Missions& _missions;
    Battles& _battles;
    Rewards& _rewards;
    Inhabitants _inhabitants;
    Raids _raids;
    std::vector<std::shared_ptr<Sector>> _sectors;
    std::map<Account*, Sector*> _visited;         // the sector that each client is connected to
    std::map<std::string, std::string> _errands;  // by captain key: id of the current mission's target
    std::map<std::string, Sector*> _homes;        // by base id: the sector that shows the base; null while it moves
    std::shared_ptr<Timer> _clock;
    int _tick = 1;
    double _sleepTime = Clock::lasting() - Clock::exact();  // milliseconds of the machine's sleep, plus a constant
};
