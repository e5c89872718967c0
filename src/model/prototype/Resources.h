#pragma once
#include "base/Numbers.h"

// An amount of each resource: a price, loot, a yield. All lists and screens keep to this order. Code writes them with
// their names: {.credits = 50, .energy = 7}.
struct Resources {
    double credits = 0;
    double alloy = 0;
    double energy = 0;
    double synthetic = 0;

    static constexpr double Resources::*ALL[] = {&Resources::credits, &Resources::alloy, &Resources::energy,
                                                 &Resources::synthetic};

    void operator+=(const Resources& more) {
        for (auto one : ALL) this->*one += more.*one;
    }
    Resources operator*(double factor) const {  // cut to whole numbers, as the server does it
        Resources part;
        for (auto one : ALL) part.*one = toInt(this->*one * factor);
        return part;
    }
};
