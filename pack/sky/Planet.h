#pragma once
#include <string_view>
#include <vector>

#include "pack/sky/Light.h"

namespace sky {

struct Ring {
    float inner = 0;  // in radii of the planet; 0 for no ring
    float outer = 0;
    int colour = 0;
    // height of the ring's ellipse as a share of its width: the more it is tilted toward the viewer, the higher
    float height = 0.3f;
};

struct World {
    enum Kind { SEA, DRY, GAS, ICE, LAVA, ROCK, SUN };
    Kind kind = ROCK;
    float radius = 300;
    // colours from the lowest to the highest ground; for gas giants those of the bands, from dark to light
    std::vector<int> ground;
    int air = 0x6BB8FF;
    float airStrength = 1;
    float clouds = 0;
    int cities = 0;  // colour of the cities' lights at night; 0 for no cities
    Ring ring;
};

// A planet in the middle of a square picture, lit from the upper left. `name` seeds its surface.
Light planet(std::string_view name, int side, const World& world);

}  // namespace sky
