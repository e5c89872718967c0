#pragma once
#include "pack/core/Pack.h"

// Parts of buildings that turn, glow or change. The client lays them over the buildings by fixed offsets.
Pack::Pictures drawAnimations();
Pack::Pictures drawConstruction();
// Heads of turrets in 45 headings, five levels each.
struct Turret {
    std::string code;  // names its frames
    double x, y;       // where the client puts the middle of a head's picture, in pixels of its platform's picture
};
Pack::Pictures drawTurrets(const std::vector<Turret>& turrets);
// Pieces of force field, in the two directions in which one can run.
Pack::Pictures drawForcefield();
// The marks that show where a building of 5, 10 or 15 cells can stand.
Pack::Pictures drawGrid();
