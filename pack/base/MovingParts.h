#pragma once
#include "pack/core/Pack.h"

// What turns, glows or changes on buildings of the base. The client lays it over them at places of its own.
Pack::Pictures drawAnimations();
Pack::Pictures drawConstruction();
// Heads of turrets in 45 headings, five levels each.
struct Turret {
    std::string code;  // the letters of its frames
    double x, y;       // where clients put its middle in the picture of its platform
};
Pack::Pictures drawTurrets(const std::vector<Turret>& turrets);
// The two directions in which a force field can run.
Pack::Pictures drawForcefield();
// Marks for the lots of 5, 10 and 15 cells.
Pack::Pictures drawGrid();
