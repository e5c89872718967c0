/*
 * Generates pseudo-random numbers by subtraction within a table of 55 numbers: each draw replaces
 * one element with its difference from another, and the other functions derive their results from
 * such draws. A result depends on how many draws came before it, so adding, removing or swapping a
 * call changes what follows.
 */
#include "util/Random.h"

#include <cmath>

#include "base/Error.h"
#include "base/Numbers.h"

namespace {
constexpr int BAD_ARGUMENT = 3101;
}

// Subtracts with a wrap at 32 bits before the sign is tested: the sequences depend on it.
std::int32_t Random::difference(std::int32_t a, std::int32_t b) {
    auto result = std::int32_t(std::uint32_t(a) - std::uint32_t(b));
    return result < 0 ? std::int32_t(std::uint32_t(result) + std::uint32_t(MBIG)) : result;
}

Random::Random(std::int32_t seed) : _seed(seed) {
    constexpr std::uint32_t MSEED = 161803398;
    // Negated as unsigned, since the smallest 32-bit integer has no positive counterpart. Seeds 5
    // and -5 start the same sequence.
    std::uint32_t magnitude = seed < 0 ? 0u - std::uint32_t(seed) : std::uint32_t(seed);
    auto mj = std::int32_t(MSEED - magnitude);
    std::int32_t mk = 1;
    _seedArray[55] = mj;
    for (int i = 1; i < 55; ++i) {
        // 21 and 55 share no divisor, so the positions 21, 42, 8 and so on reach each element from
        // 1 to 54 once.
        auto& slot = _seedArray[std::size_t(21 * i % 55)];
        slot = mk;
        mk = difference(mj, mk);
        mj = slot;
    }
    for (int pass = 0; pass < 4; ++pass)
        for (int i = 1; i < 56; ++i) {
            auto& slot = _seedArray[std::size_t(i)];
            slot = difference(slot, _seedArray[std::size_t(1 + (i + 30) % 55)]);
        }
}

std::int32_t Random::nextInt() {
    _inext = _inext == 55 ? 1 : _inext + 1;
    _inextp = _inextp == 55 ? 1 : _inextp + 1;
    auto& slot = _seedArray[std::size_t(_inext)];
    slot = difference(slot, _seedArray[std::size_t(_inextp)]);
    return slot;
}

double Random::nextNumber() {
    // The factor is 1 / 2147483647, which keeps the result below 1.
    return nextInt() * 4.656612875245797e-10;
}

int Random::nextMax(int maxValue) {
    if (maxValue < 0) throw Error(BAD_ARGUMENT, "Argument \"maxValue\" must be positive.");
    return toInt(nextNumber() * maxValue);
}

int Random::nextMinMax(int minValue, int maxValue) {
    double range = double(maxValue) - minValue;
    if (range <= MBIG) return toInt(minValue + std::trunc(nextNumber() * range));
    // One draw has too few values for so wide a range, so a second one picks the sign. The sum and
    // division then map -2147483646 to 0 and 2147483646 to just under 1.
    double sample = nextInt();
    if (nextInt() % 2 == 0) sample = -sample;
    sample = (sample + 2147483646.0) / 4294967293.0;
    return toInt(minValue + std::trunc(sample * range));
}

void Random::nextBytes(std::vector<std::uint8_t>& buffer, int count) {
    for (int i = 0; i < count; ++i) buffer.push_back(std::uint8_t(nextInt() % 256));
}
