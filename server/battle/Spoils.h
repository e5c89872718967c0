#pragma once
#include "server/Missions.h"
#include "server/Scans.h"
#include "server/battle/Battle.h"

// What one captain has of a battle.
struct Spoils {
    Resources loot;  // below zero what he has lost
    std::string blueprint;
    bool cargoFull = false;
};

// Players who have won with at least one fleet or base. None in a draw.
std::vector<std::string> victorsOf(const Battle& battle);

// What has become of a fleet's ships is told of all of it.
void countDamage(const Battle::Party& party, const Rules& rules);

// A fleet has left its battle. Without a whole ship it is towed home, and what it carried is lost: so much.
Resources bringHome(const Battle::Party& party, const Rules& rules);

// Settles a battle that is over: damage and losses, loot and rewards, experience and the log. All is in the captains'
// own records then, by player.
std::map<std::string, Spoils> settle(const Battle& battle, const Rules& rules, Missions& missions, Scans& scans);
