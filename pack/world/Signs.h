#pragma once
#include "pack/core/Pack.h"

// Marks on ships, buildings and bases: shields around them, rings under them, bars and symbols over them.
Pack::Pictures drawShields();      // of ships, with the rings that mark the selected ones
Pack::Pictures drawBaseShields();  // domes over buildings
Pack::Pictures drawSectorShields();
Pack::Pictures drawSigns();
Pack::Pictures drawBars();
