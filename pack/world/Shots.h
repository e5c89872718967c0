#pragma once
#include "pack/core/Pack.h"

// Shots of all weapons. They point to the right; beams begin at their left edge.
Pack::Pictures drawShots();
Pack::Pictures drawThrusters();
// Weapons that sweep an area: the picture is as large as their range.
Pack::Pictures drawPhotonBurster();
Pack::Pictures drawDisintegratorArc();
Pack::Pictures drawKineticPulser();
