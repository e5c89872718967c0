#pragma once
#include <algorithm>
#include <string_view>

#include "base/Numbers.h"

// An amount of each resource: a price, loot, income, a stock. Lists and screens show the resources in the order of
// these members.
struct Resources {
    double credits = 0;
    double alloy = 0;
    double energy = 0;
    double synthetic = 0;

    static constexpr double Resources::*ALL[] = {&Resources::credits, &Resources::alloy, &Resources::energy,
                                                 &Resources::synthetic};
    double* of(std::string_view currency);  // CurrencyEnum; null for any other text
    const double* of(std::string_view currency) const { return const_cast<Resources*>(this)->of(currency); }
    double goods() const { return alloy + energy + synthetic; }  // the amount that takes up cargo space

    void operator+=(const Resources& more) {
        for (auto one : ALL) this->*one += more.*one;
    }
    Resources upTo(const Resources& most) const {
        Resources part;
        for (auto one : ALL) part.*one = std::min(this->*one, most.*one);
        return part;
    }
    Resources operator*(double factor) const {  // cuts off fractions, as the server does
        Resources part;
        for (auto one : ALL) part.*one = toInt(this->*one * factor);
        return part;
    }
};
