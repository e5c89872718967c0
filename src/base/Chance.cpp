/*
 * Draws numbers from one engine for the whole process, or from a prepared queue while `fixed`
 * holds one.
 */
#include "base/Chance.h"

#include <optional>
#include <random>

namespace {
std::optional<std::deque<double>> fixed;
double afterFixed = 0;
std::mt19937_64 engine(std::random_device{}());
}  // namespace

double chance() {
    // Keeps 53 bits, which a double holds exactly, so the largest result is 1 - 2^-53.
    if (!fixed) return double(engine() >> 11) * 0x1p-53;
    if (fixed->empty()) return afterFixed;
    double number = fixed->front();
    fixed->pop_front();
    return number;
}

void seedChance(unsigned seed) {
    engine.seed(seed);
}

FixedChance::FixedChance(std::deque<double> numbers, double after) {
    fixed = std::move(numbers);
    afterFixed = after;
}
FixedChance::~FixedChance() {
    fixed.reset();
}
