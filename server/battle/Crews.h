#pragma once
#include <cmath>
#include <span>

#include "model/player/PlayerVO.h"
#include "server/Rules.h"
#include "server/battle/Fight.h"

class EquippedVO;
class ShipVO;

// Who fights, and with what, from the game's own records and by the calculators that tooltips use.

// As others are told of him.
std::shared_ptr<PlayerVO> playerOf(const Account& captain);

// Somebody whom the server plays: a "Patrol", a "Trader".
std::shared_ptr<PlayerVO> playerOf(const std::string& faction, const std::string& kind);

bool isTrader(const PlayerVO& player);

Fight::Unit unitOf(const EquippedVO& entity, const std::string& id, int side);

// What a ship carries: kinds of modules without their grade, taken in turn for the slots that fit, all of one grade
// where the power allows it.
struct Design {
    std::string hull;
    std::span<const char* const> guns;
    std::span<const char* const> guards;
    std::span<const char* const> techs;
    int grade = 1;
};
std::shared_ptr<ShipVO> shipOf(const Design& design, const Rules& rules);

// What ships or buildings can take and deal together. Of two fleets of the same might the one that is led wins.
struct Might {
    double health = 0, damage = 0;

    void add(const EquippedVO& entity, double share = 1);
    double value() const { return std::sqrt(health * damage); }
    int level() const;  // as everybody reads it of a fleet, whose ever it is
};

// The hull that leads a fleet of such a level, and by which it is known on the map.
std::string flagshipOf(const PlayerVO& owner, int level);

// The fleet of somebody whom the server plays, as mighty as its level says; traders have theirs for the escort of a
// transport. The same style brings the same ships.
std::vector<std::shared_ptr<ShipVO>> fleetOfLevel(const PlayerVO& owner, int level, int style, const Rules& rules);

// Captains whom the server plays have no base before somebody attacks it: now they have one, as strong as its rating
// and half full of goods. After each battle they mend it.
void furnishBase(Account& captain, const Rules& rules);
