#pragma once
#include "pack/base/Style.h"

// The floors of a base, with the machinery beneath them. Their upper side lies at z = 0; a cell is 18 units wide.

Solid platformArm(const Style& style);
enum class Lights { LINES, RING };
// A platform of 15 cells.
Solid platform(const Style& style, Lights lights);
// The floor under a pylon, and the remains of a destroyed pylon with its floor.
Solid pylonBase(const Style& style, int level);
Solid destroyedPylon(const Style& style, int level);
// The hub in the middle of every base.
Solid hub(const Style& style);
// Extension 0 to 3 of the hub: the base gets one after the other as its owner's level rises.
Solid hubExtension(const Style& style, int number);
// The outpost behind the hub's far corner.
Solid hubCorner(const Style& style);
