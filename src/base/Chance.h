#pragma once
#include <deque>

// The one source of chance: a number from 0 up to, but never, 1. While a FixedChance lives (tests), its numbers come
// first, then 0.
double chance();

class FixedChance {
public:
    explicit FixedChance(std::deque<double> numbers);
    ~FixedChance();
};
