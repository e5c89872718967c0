#pragma once
#include "server/Missions.h"
#include "server/World.h"

class Alliances;

// Creates captains with their bases and fleets: those of players, and the neighbours of a new world.
class Founding {
public:
    Founding(Rules& rules, Works& works, World& world, const Missions& missions, const Alliances& alliances,
             bool beginners);

    void settle(Account& captain, const std::string& faction, const std::string& race, const std::string& name) const;
    void settleNeighbours() const;  // once, in a new world

private:
    void addCharacter(Account& captain, const std::string& faction, const std::string& race,
                      const std::string& name) const;
    void addBase(Account& captain, const std::string& table) const;
    void addStock(Account& captain, const std::string& table) const;
    void addFleet(Account& captain, const std::string& name, const std::vector<std::shared_ptr<ShipData>>& ships) const;
    std::shared_ptr<ShipData> makeShip(Account& captain, const std::string& hull) const;
    void startSmall(Account& captain) const;  // gives a small base, a fleet and the first mission of the training
    void startGrown(Account& captain) const;  // gives a base, fleets and research as after a month of play
    void addFleets(Account& captain) const;
    void addContract(Account& captain, const std::string& prototype) const;
    void markHome(Account& captain) const;
    void meetNeighbours(Account& captain) const;
    void addResearch(Account& captain) const;
    void addBattle(Account& captain, const Account& enemy) const;

    Rules& _rules;
    Works& _works;
    World& _world;
    const Missions& _missions;
    const Alliances& _alliances;
    bool _beginners;
};
