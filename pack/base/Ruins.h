#pragma once
#include "pack/solid/Solid.h"

enum class Harm { Damaged, Destroyed };

// Tears holes into everything above the ground plate (Damaged), or leaves only stumps and rubble (Destroyed).
void harm(Solid& solid, Harm harm, double size, int seed);
