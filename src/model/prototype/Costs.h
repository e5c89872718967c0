#pragma once
#include "base/Numbers.h"
#include "model/prototype/IPrototype.h"

// So much of each resource. Every step of a reckoning is cut to whole numbers, as the server does it.
struct Costs {
    int alloy = 0;
    int credits = 0;
    int energy = 0;
    int synthetic = 0;

    static Costs of(const IPrototype& item) {
        return {item.alloyCost(), item.creditsCost(), item.energyCost(), item.syntheticCost()};
    }
    void operator+=(const Costs& more) {
        alloy = toInt(double(alloy) + more.alloy);
        credits = toInt(double(credits) + more.credits);
        energy = toInt(double(energy) + more.energy);
        synthetic = toInt(double(synthetic) + more.synthetic);
    }
    Costs operator*(double factor) const {
        return {toInt(alloy * factor), toInt(credits * factor), toInt(energy * factor), toInt(synthetic * factor)};
    }
};
