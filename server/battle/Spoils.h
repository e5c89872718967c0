#pragma once
#include "server/Missions.h"
#include "server/battle/Battle.h"

// What a captain has gained or lost in a battle.
struct Spoils {
    Resources loot;  // negative for losses
    std::string blueprint;
    bool cargoFull = false;
};

// Whether only captains took part. Neighbours count as captains, the owners of the server's fleets don't.
bool isPvP(const BattleLogDetailsResponse& battle);

// Ids of the players who have won with at least one fleet or base, also of the server's fleets' owners. Empty in a
// draw.
std::vector<std::string> victorsOf(const Battle& battle);

// Recomputes a captain's fleet from its damaged ships, and queues both for the client.
void countDamage(const Battle::Party& party, const Rules& rules);

// Updates a captain's fleet that has left its battle. Without a surviving ship the fleet returns to the dock. Returns
// the cargo that is lost with it.
Resources bringHome(const Battle::Party& party, const Rules& rules);

// Settles a battle that is over: damage, loot, rewards, experience and logs are entered into the captains' records.
// Returns the gains and losses by player key.
std::map<std::string, Spoils> settle(const Battle& battle, const Rules& rules, Works& works, Missions& missions);
