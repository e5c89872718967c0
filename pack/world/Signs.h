#pragma once
#include "pack/core/Pack.h"

// What tells the player something about a thing: bubbles around it, rings under it, bars and marks over it.
Pack::Pictures drawShields();      // of ships, with the rings of what is selected
Pack::Pictures drawBaseShields();  // domes over buildings
Pack::Pictures drawSectorShields();
Pack::Pictures drawSigns();
Pack::Pictures drawBars();
