#pragma once
#include "platform/Geometry.h"
#include "server/Rules.h"

// Two of every kind of sector, the same in every galaxy of this server.
std::vector<std::shared_ptr<SectorData>> allSectors(const Rules& rules);

// The empire's own are on no list: gates have a route of their own there.
bool isOfEmpire(const SectorData& sector, const Rules& rules);

// Gives a base a place of its own in the sector.
void placeBase(Account& captain, const SectorData& sector);

// There, and nowhere else. Its captain's own bookmark on it moves along.
void placeBase(Account& captain, const SectorData& sector, Point place);

void markPlace(BookmarkData& bookmark, const SectorData& sector, Point place);
