#pragma once
#include "server/sector/Inhabitants.h"

class Battles;
class Mailroom;
class Rewards;
class Sectors;
class World;

// Somebody comes for a captain who plays without protection: now and then a patrol or a neighbour of another people,
// and sooner whomever he has attacked. Out of a transgate they fly to his base, besiege it, and leave as they came.
// Nobody comes to those who are absent, in training or at war already.
class Raids {
public:
    Raids(Sectors& sectors, Rules& rules, World& world, Battles& battles, const Inhabitants& inhabitants,
          const Mailroom& mailroom, Rewards& rewards);

    void everySecond(int tick);
    void resume(const std::shared_ptr<Account>& captain, Sector& sector, const std::string& fleet);  // that fights
    void resent(Account& captain, const std::string& neighbour);  // whose base he has attacked

private:
    struct Raid {
        std::shared_ptr<Account> captain;
        Sector* sector;
        std::string fleet;
        std::string grudge;     // a neighbour, for whose sake they come
        bool besieged = false;  // the base: they have had their fight
        bool leaves = false;
    };

    int leastPeace(const Account& captain) const;
    bool passTime(Account& captain) const;  // true: his peace is over
    void begin(const std::shared_ptr<Account>& captain, int tick);
    std::shared_ptr<Body> fitOut(Account& captain, const Account* enemy, Sector& home, Point target, int tick) const;
    void warn(Account& captain, const Raid& raid, const Account* enemy) const;
    std::shared_ptr<Account> enemyOf(const Account& captain, const std::string& grudge) const;
    int levelFor(const Account& captain) const;
    bool goOn(Raid& raid, int tick);
    void attack(const Raid& raid, Body& fleet, Body& base);

    Sectors& _sectors;
    Rules& _rules;
    World& _world;
    Battles& _battles;
    const Inhabitants& _inhabitants;
    const Mailroom& _mailroom;
    Rewards& _rewards;
    std::vector<Raid> _raids;
};
