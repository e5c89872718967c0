#pragma once
#include <string_view>

#include "pack/sky/Light.h"

namespace sky {

struct Belt {
    int count = 30;
    float smallest = 6;  // across, in pixels
    float largest = 60;
    float brightness = 1;
    int colour = 0x6A625A;
};

// A swarm of rocks that thins out toward the edges of its picture, none of them cut.
Light asteroids(std::string_view name, int width, int height, const Belt& belt);

}  // namespace sky
