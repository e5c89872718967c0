#pragma once
#include <cstddef>
#include <deque>
#include <iterator>

// The only source of random numbers: at least 0, less than 1. Tests use a FixedChance: while it exists, chance()
// returns its `numbers` in order, and `after` for every further call.
double chance();
void seedChance(unsigned seed);  // for tests that need the same long series of numbers in every run

// A random element of a list, which must not be empty.
template <class List>
const auto& anyOf(const List& list) {
    return list[std::size_t(chance() * double(std::size(list)))];
}

class FixedChance {
public:
    explicit FixedChance(std::deque<double> numbers, double after = 0);
    ~FixedChance();
};
