#pragma once
#include "server/sector/Sector.h"

class Battles;
class Journeys;
class Rules;
class Sectors;
class World;

// Attacks on the bases of captains who play without protection: now and then by a patrol or by a neighbour of another
// faction, and sooner by a neighbour whose base the captain has attacked. The raiders come out of a transgate, fly to
// the base, besiege it, and leave through a gate. Captains who are absent, in training or in battle are spared.
class Raids : public Object {
public:
    Raids(Rules& rules, World& world, Battles& battles, Sectors& sectors, Journeys& journeys);

    void resume();  // after a restart: continues the raids of fleets that are in battle
    void everySecond();

private:
    struct Raid {
        std::shared_ptr<Account> captain;
        Sector* sector;
        std::string fleet;
        std::string grudge;     // key of the neighbour whom the raid avenges; empty for none
        bool besieged = false;  // the fleet has fought at the base, and leaves
        bool leaves = false;
    };

    void onSiege(Account& captain, const Account& owner);  // a neighbour whose base is attacked will take revenge
    int leastPeace(const Account& captain) const;
    bool isRaidDue(Account& captain) const;  // counts `peace` down each second; true if a raid may begin
    void begin(const std::shared_ptr<Account>& captain, int tick);
    std::shared_ptr<Body> createRaiders(Account& captain, const Account* enemy, Sector& home, Point target,
                                        int tick) const;
    void warn(const Raid& raid, const Body& fleet) const;
    void threaten(Account& captain, const Account& enemy, const std::string& grudge) const;  // by a letter
    std::shared_ptr<Account> enemyOf(const Account& captain, const std::string& grudge) const;
    bool advance(Raid& raid, int tick);
    void attack(const Raid& raid, Body& fleet, Body& base);

    Rules& _rules;
    World& _world;
    Battles& _battles;
    Sectors& _sectors;
    Journeys& _journeys;
    std::vector<Raid> _raids;
};
