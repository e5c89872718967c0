#pragma once
#include <array>
#include <cstdint>
#include <vector>

// Pseudo-random numbers: a seed gives the same sequence on every client, which builds the backgrounds from it. For all
// other random numbers use base/Chance.h.
class Random {
public:
    explicit Random(std::int32_t seed);

    std::int32_t seed() const { return _seed; }
    std::int32_t nextInt();  // 0 to 2147483646
    double nextNumber();
    int nextMax(int maxValue);
    int nextMinMax(int minValue, int maxValue);  // less than maxValue, unless both are equal
    void nextBytes(std::vector<std::uint8_t>& buffer, int count);

private:
    static constexpr std::int32_t MBIG = 2147483647;
    static std::int32_t difference(std::int32_t a, std::int32_t b);

    std::int32_t _seed;
    std::array<std::int32_t, 56> _seedArray{};  // the first element isn't used
    int _inext = 0;
    int _inextp = 21;
};
