#pragma once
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

// The fleet of somebody whom the server plays, as strong as its level says. The same style brings the same ships.
std::vector<std::shared_ptr<ShipVO>> fleetOfLevel(const std::string& faction, int level, int style, const Rules& rules);

// Captains whom the server plays have no base before somebody attacks it: now they have one, as strong as its rating
// and half full of goods. After each battle they mend it.
void furnishBase(Account& captain, const Rules& rules);
