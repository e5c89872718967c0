#pragma once
#include "pack/core/Pack.h"

// What turns, glows or changes on buildings of the base. The client lays it over them at places of its own.
Pack::Pictures drawAnimations();
Pack::Pictures drawConstruction();
// Heads of turrets in 45 headings, for the mounts whose codes are given ("CC", "DB", "BC", "SC", "MP"), five levels
// each.
Pack::Pictures drawTurrets(const std::vector<std::string>& codes);
// The two directions in which a force field can run.
Pack::Pictures drawForcefield();
// Marks for the lots of 5, 10 and 15 cells.
Pack::Pictures drawGrid();
