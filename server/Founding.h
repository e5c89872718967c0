#pragma once
#include "server/Missions.h"
#include "server/World.h"

class Alliances;
class Mailroom;

// How captains come into the world.
class Founding {
public:
    Founding(Rules& rules, Works& works, World& world, const Missions& missions, const Alliances& alliances,
             const Mailroom& mailroom, bool beginners);

    void settle(Captain& captain, const std::string& faction, const std::string& race, const std::string& name) const;
    void settleNeighbours() const;  // in a new world

private:
    void addCharacter(Captain& captain, const std::string& faction, const std::string& race,
                      const std::string& name) const;
    void addBase(Captain& captain, const std::string& table) const;
    void addFleet(Captain& captain, const std::string& name, const std::vector<std::shared_ptr<ShipData>>& ships) const;
    std::shared_ptr<ShipData> makeShip(Captain& captain, const std::string& hull) const;
    void begin(Captain& captain) const;
    void lookBack(Captain& captain) const;
    void addResearch(Captain& captain) const;
    void addBattle(Captain& captain, const Captain& enemy) const;

    Rules& _rules;
    Works& _works;
    World& _world;
    const Missions& _missions;
    const Alliances& _alliances;
    const Mailroom& _mailroom;
    bool _beginners;
};
