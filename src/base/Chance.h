#pragma once
#include <cstddef>
#include <deque>
#include <iterator>

// The one source of chance: a number from 0 up to, but never, 1. While a FixedChance lives (tests), its numbers come
// first, and after them always the same one.
double chance();
void seedChance(unsigned seed);  // for tests that live through thousands of numbers, and want the same ones each time

// Of a list that isn't empty.
template <class List>
const auto& anyOf(const List& list) {
    return list[std::size_t(chance() * double(std::size(list)))];
}

class FixedChance {
public:
    explicit FixedChance(std::deque<double> numbers, double after = 0);
    ~FixedChance();
};
