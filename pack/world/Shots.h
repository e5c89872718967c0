#pragma once
#include "pack/core/Pack.h"

// What weapons shoot. Everything points to the right; beams begin at their left edge.
Pack::Pictures drawShots();
Pack::Pictures drawThrusters();
// Weapons that sweep an area: a picture as large as what they reach.
Pack::Pictures drawPhotonBurster();
Pack::Pictures drawDisintegratorArc();
Pack::Pictures drawKineticPulser();
