#pragma once
#include "pack/solid/Solid.h"

enum class Harm { Damaged, Destroyed };

// Tears holes into what stands above the ground plate, or leaves only stumps and rubble of it.
void harm(Solid& solid, Harm harm, double size, int seed);
