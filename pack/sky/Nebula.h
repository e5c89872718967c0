#pragma once
#include <string_view>

#include "pack/sky/Light.h"

namespace sky {

struct Gas {
    Vector deep;  // where nothing glows
    Vector middle;
    Vector pale;  // where the light falls on it
    float strength;
    float cover;  // more gas above 0, less below
};
Gas gas(int deep, int middle, int pale, float strength, float cover);  // colours as 0xRRGGBB

// Two veils of gas, lit from the upper left, each hiding a part of its own light. Tiles without seams.
Light nebula(std::string_view name, int side, const Gas& first, const Gas& second);

}  // namespace sky
