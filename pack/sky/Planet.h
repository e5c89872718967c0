#pragma once
#include <string_view>
#include <vector>

#include "pack/sky/Light.h"

namespace sky {

struct Ring {
    float inner = 0;  // in radii of the planet; 0 for none
    float outer = 0;
    int colour = 0;
    float height = 0.3f;  // how far it is tilted toward the viewer
};

struct World {
    enum Kind { SEA, DRY, GAS, ICE, LAVA, ROCK, SUN };
    Kind kind = ROCK;
    float radius = 300;
    std::vector<int> ground;  // from the deepest to the highest place; for gas from dark to light bands
    int air = 0x6BB8FF;
    float airStrength = 1;
    float clouds = 0;
    int cities = 0;  // the colour of their lights; 0 for none
    Ring ring;
};

// A planet in the middle of a square picture, lit from the upper left. The name decides its face.
Light planet(std::string_view name, int side, const World& world);

}  // namespace sky
