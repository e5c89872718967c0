#pragma once
#include <cmath>
#include <cstdint>
#include <string_view>

// Pseudo-random numbers seeded by the name of what is made: the pack's bytes never depend on threads or order.
class Random {
public:
    explicit Random(std::string_view name) {
        for (char letter : name) _state = (_state ^ std::uint8_t(letter)) * 0x100000001b3;
        next();
    }

    std::uint32_t next() {
        _state = _state * 6364136223846793005 + 1442695040888963407;
        std::uint64_t mixed = (_state >> 33 ^ _state) * 0xff51afd7ed558ccd;
        return std::uint32_t(mixed >> 32);
    }
    int below(int count) { return int(std::uint64_t(next()) * count >> 32); }
    double real() { return next() / 4294967296.0; }  // at least 0, less than 1
    double real(double low, double high) { return low + (high - low) * real(); }
    double normal() {  // normally distributed around 0, with a deviation of 1
        double radius = std::sqrt(-2 * std::log(1 - real()));
        return radius * std::cos(6.283185307179586 * real());
    }

private:
    std::uint64_t _state = 0xcbf29ce484222325;
};
