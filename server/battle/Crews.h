#pragma once
#include <cmath>
#include <span>

#include "model/player/PlayerVO.h"
#include "server/Rules.h"
#include "server/battle/Fight.h"

class EquippedVO;
class ShipVO;

// The owners, ships and bases that fight. Their values come from the game's tables, by the calculators that tooltips
// use.

// The captain's public record, as other players are sent it.
std::shared_ptr<PlayerVO> playerOf(const Account& captain);

// The owner of a server's fleet. `kind` is "Patrol", "Trader" or the target of a mission.
std::shared_ptr<PlayerVO> playerOf(const std::string& faction, const std::string& kind);

bool isNPC(const std::string& playerID);             // whether the id is that of such an owner
std::string kindOfNPC(const std::string& playerID);  // "Patrol" and so on; empty for captains
bool isTrader(const std::string& playerID);

Fight::Unit unitOf(const EquippedVO& entity, const std::string& id, Fight::Side side);

// A ship's equipment. Modules are named by kind, without their grade, and used in turn for the slots that fit them. All
// have the same grade, or a lower one where power is short.
struct Design {
    std::string hull;
    std::span<const char* const> guns;
    std::span<const char* const> guards;
    std::span<const char* const> techs;
    int grade = 1;
};
std::shared_ptr<ShipVO> shipOf(const Design& design, const Rules& rules);

// The combined strength of ships or buildings: the damage that they can take and deal. Of two fleets with the same
// might, the one that gets good orders wins.
struct Might {
    double health = 0, damage = 0;

    void add(const EquippedVO& entity, double share = 1);
    double value() const { return std::sqrt(health * damage); }
    int level() const;  // the level that clients show for such a fleet
};

// The name of the hull that leads a server's fleet of that level. The map shows the fleet as this ship.
std::string flagshipOf(const PlayerVO& owner, int level);

// The ships of a server's fleet, as strong as the level says. A trader's fleet is a transport with its escort. The same
// `style` gives the same ships.
std::vector<std::shared_ptr<ShipVO>> fleetOfLevel(const PlayerVO& owner, int level, int style, const Rules& rules);

// Gives a neighbour a base when one is first needed, as strong as its rating and with half-full depots. Later calls
// repair it, unless its last battle was less than an hour ago. Does nothing for players.
void furnishBase(Account& captain, const Rules& rules);
