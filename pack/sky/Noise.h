#pragma once
#include <cmath>
#include <cstdint>
#include <vector>

#include "pack/core/Random.h"

namespace sky {

struct Vector {
    float x = 0;
    float y = 0;
    float z = 0;
    Vector operator+(Vector o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vector operator-(Vector o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vector operator*(float k) const { return {x * k, y * k, z * k}; }
    Vector operator*(Vector o) const { return {x * o.x, y * o.y, z * o.z}; }
    float dot(Vector o) const { return x * o.x + y * o.y + z * o.z; }
    float length() const;
    Vector unit() const;
};

// A grid of numbers that wraps around at its edges. For reading between its points both sides must be powers of two.
class Field {
public:
    Field(int width, int height) : _width(width), _height(height), _values(std::size_t(width) * height) {}
    int width() const { return _width; }
    int height() const { return _height; }
    float* row(int y) { return _values.data() + std::size_t(y) * _width; }
    const float* row(int y) const { return _values.data() + std::size_t(y) * _width; }
    float at(float x, float y) const {
        float left = std::floor(x);
        float top = std::floor(y);
        float u = x - left;
        float v = y - top;
        int x0 = static_cast<int>(left) & (_width - 1);
        int y0 = static_cast<int>(top) & (_height - 1);
        int x1 = (x0 + 1) & (_width - 1);
        const float* upper = row(y0);
        const float* lower = row((y0 + 1) & (_height - 1));
        float above = upper[x0] + (upper[x1] - upper[x0]) * u;
        return above + (lower[x0] + (lower[x1] - lower[x0]) * u - above) * v;
    }
    std::vector<float>& values() { return _values; }
    const std::vector<float>& values() const { return _values; }
    void blur(float radius);

private:
    int _width;
    int _height;
    std::vector<float> _values;
};

// Two independent clouds of noise that tile without seams, with mean 0 and deviation 1. `side` is a power of two.
// Strength falls with frequency^(-slope / 2); frequencies below `slowest` waves a side are left out.
struct Clouds {
    Clouds(int side, float slope, float slowest, Random& random);
    Field first;
    Field second;
};

float noise(Vector point);                                   // 0 to 1, smooth, about one bump per unit
float layeredNoise(Vector point, int octaves, float gain);   // 0 to 1
float hash(std::int32_t x, std::int32_t y, std::int32_t z);  // 0 to 1

}  // namespace sky
