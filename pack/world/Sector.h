#pragma once
#include "pack/core/Pack.h"
#include "pack/ships/Hulls.h"

// Objects on the map of a sector: bases of the sector's own people in five stages, whole and burning, and those of
// other peoples; gates, wrecks and the like.
Pack::Pictures drawSectorBases(People people, const std::string& key);
Pack::Pictures drawTransgate(People people, const std::string& key);
Pack::Pictures drawSectorObjects();
