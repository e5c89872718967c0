#pragma once
#include <string_view>

#include "pack/sky/Light.h"

namespace sky {

struct Gas {
    Vector deep;  // colour of gas that doesn't glow
    Vector middle;
    Vector pale;  // colour of gas in the light
    float strength;
    float cover;  // amount of gas: above 0 more than average, below 0 less
};
Gas gas(int deep, int middle, int pale, float strength, float cover);  // colours as 0xRRGGBB

// Two veils of gas, lit from the upper left, each partly shaded by its own dust. The picture tiles without seams.
Light nebula(std::string_view name, int side, const Gas& first, const Gas& second);

}  // namespace sky
