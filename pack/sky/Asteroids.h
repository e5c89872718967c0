#pragma once
#include <string_view>

#include "pack/sky/Light.h"

namespace sky {

struct Belt {
    int count = 30;
    float smallest = 6;  // diameter in pixels
    float largest = 60;
    float brightness = 1;
    int colour = 0x6A625A;
};

// A swarm of rocks that thins out towards the edges of the picture. No rock is cut off.
Light asteroids(std::string_view name, int width, int height, const Belt& belt);

}  // namespace sky
