#pragma once
#include "pack/base/Style.h"

// Floors on which a base stands, with the works beneath them. Their upper side lies at z = 0, in units of 18 a cell.

Solid platformArm(const Style& style);
// Platforms of 15 cells: plain (A), and with a ring of light (B).
Solid platform(const Style& style, bool ring);
// The floor under a pylon, and what is left of both.
Solid pylonBase(const Style& style, int level);
Solid destroyedPylon(const Style& style, int level);
// The hub in the middle of every base.
Solid hub(const Style& style);
// What a base gains with its owner's level, under and around the hub: 0 to 3.
Solid hubExtension(const Style& style, int number);
// The outpost behind the hub's far corner.
Solid hubCorner(const Style& style);
