#pragma once
#include "pack/core/Pack.h"
#include "pack/ships/Hulls.h"

// What lies on the map of a sector.
// Bases of the sector's own people in five stages, whole and burning, and those of the others who settled there.
Pack::Pictures drawSectorBases(People people, const std::string& key);
Pack::Pictures drawTransgate(People people, const std::string& key);
Pack::Pictures drawSectorObjects();
