#pragma once
#include "base/Geometry.h"
#include "server/Rules.h"

// All sectors: two of each kind in the tables, the same in every world.
std::vector<std::shared_ptr<SectorData>> allSectors(const Rules& rules);

// The sector in which captains of that faction begin.
std::shared_ptr<SectorData> homeSector(const std::string& faction, const Rules& rules);

// Whether the sector belongs to the empire. Clients don't list such sectors among a gate's usual destinations: a
// separate route leads there.
bool isOfEmpire(const SectorData& sector, const Rules& rules);

// Moves the captain's base to its own place in that sector, which follows from the captain's number.
void placeBase(Account& captain, const SectorData& sector);

// Moves the captain's base to that place, and the captain's bookmarks of the base with it.
void placeBase(Account& captain, const SectorData& sector, Point place);

void markPlace(BookmarkData& bookmark, const SectorData& sector, Point place);
