/*
 * Supplies noise in two ways. `Clouds` fills whole tiling grids at once by shaping a random
 * spectrum and transforming it, while `noise` and `layeredNoise` compute a value at any point in
 * space from `hash`, without stored state. `Field::blur` works on the grids and wraps like them.
 * The same input gives the same `hash`, so pictures built on it can be repeated.
 */
#include "pack/sky/Noise.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "pack/core/Fourier.h"

namespace sky {

namespace {

using Complex = std::complex<float>;

// Swaps rows and columns in place. Starting at x0 = y0 and x = y + 1 visits each pair once; a
// second visit would undo the swap. Small blocks keep both places of a swap near recently used
// memory.
void turnOver(std::vector<Complex>& values, int side) {
    constexpr int BLOCK = 32;
    for (int y0 = 0; y0 < side; y0 += BLOCK) {
        for (int x0 = y0; x0 < side; x0 += BLOCK) {
            for (int y = y0; y < std::min(y0 + BLOCK, side); y++) {
                for (int x = std::max(x0, y + 1); x < std::min(x0 + BLOCK, side); x++) {
                    std::swap(values[std::size_t(y) * side + x], values[std::size_t(x) * side + y]);
                }
            }
        }
    }
}

void level(Field& field) {
    double sum = 0;
    double squares = 0;
    for (float value : field.values()) {
        sum += value;
        squares += double(value) * value;
    }
    double count = static_cast<double>(field.values().size());
    double mean = sum / count;
    // The lower limit stops a constant field from causing a division by zero; its values all end
    // near 0.
    double scale = 1 / std::sqrt(std::max(squares / count - mean * mean, 1e-12));
    for (float& value : field.values()) value = static_cast<float>((value - mean) * scale);
}

// A running mean over 2 * reach + 1 values, which wraps around at the end.
void average(const float* from, float* to, int count, int reach, std::size_t stride) {
    // A double keeps rounding errors from piling up along the row.
    double sum = 0;
    for (int i = -reach; i <= reach; i++) sum += from[std::size_t((i + count) % count) * stride];
    float scale = 1.0f / static_cast<float>(2 * reach + 1);
    int enter = (reach + 1) % count;
    int leave = (count - reach) % count;
    for (int i = 0; i < count; i++) {
        to[i] = static_cast<float>(sum) * scale;
        sum += from[std::size_t(enter) * stride] - from[std::size_t(leave) * stride];
        if (++enter == count) enter = 0;
        if (++leave == count) leave = 0;
    }
}

}  // namespace

float Vector::length() const {
    return std::sqrt(dot(*this));
}

Vector Vector::unit() const {
    // The limit lets a null vector stay null instead of dividing by zero.
    return *this * (1 / std::max(length(), 1e-9f));
}

// Three running means in a row approximate a Gaussian blur.
void Field::blur(float radius) {
    // Three means of this reach have a variance of reach * (reach + 1); solved for reach, that
    // makes `radius` the standard deviation. A radius of 2 gives 1.56, rounded to 2. The reach is
    // at least 1, so even radius 0 blurs a little.
    int reach = std::max(1, static_cast<int>(std::lround(std::sqrt(radius * radius + 0.25f) - 0.5f)));
    std::vector<float> line(std::max(_width, _height));
    std::vector<float> next(line.size());
    for (int y = 0; y < _height; y++) {
        average(row(y), line.data(), _width, reach, 1);
        average(line.data(), next.data(), _width, reach, 1);
        average(next.data(), row(y), _width, reach, 1);
    }
    // Sixteen columns at a time: a single column would load a whole cache line for each value.
    constexpr int STRIP = 16;
    std::vector<float> strip(std::size_t(STRIP) * _height);
    for (int x0 = 0; x0 < _width; x0 += STRIP) {
        int columns = std::min(STRIP, _width - x0);
        for (int y = 0; y < _height; y++) {
            for (int x = 0; x < columns; x++) strip[std::size_t(x) * _height + y] = row(y)[x0 + x];
        }
        for (int x = 0; x < columns; x++) {
            float* column = strip.data() + std::size_t(x) * _height;
            average(column, line.data(), _height, reach, 1);
            average(line.data(), next.data(), _height, reach, 1);
            average(next.data(), column, _height, reach, 1);
        }
        for (int y = 0; y < _height; y++) {
            for (int x = 0; x < columns; x++) row(y)[x0 + x] = strip[std::size_t(x) * _height + y];
        }
    }
}

// Random phases with strengths that follow a power law. The spectrum isn't symmetric, so the real and the imaginary
// part of its transform are two independent clouds.
Clouds::Clouds(int side, float slope, float slowest, Random& random) : first(side, side), second(side, side) {
    std::vector<Complex> values(std::size_t(side) * side);
    for (int y = 0; y < side; y++) {
        // The upper half of a spectrum holds the negative frequencies, so index side - 1 means one
        // wave, as index 1 does.
        float v = static_cast<float>(std::min(y, side - y));
        for (int x = 0; x < side; x++) {
            float u = static_cast<float>(std::min(x, side - x));
            float square = u * u + v * v;
            // Drawn even for places that are skipped, so `slowest` doesn't change the phases of
            // the others.
            float angle = static_cast<float>(random.real() * 2 * std::numbers::pi);
            if (square == 0 || square < slowest * slowest) continue;
            // `square` is the frequency squared, hence slope / 4. With slope 4, twice the
            // frequency has a quarter of the strength.
            float strength = std::pow(square, -slope / 4);
            values[std::size_t(y) * side + x] = {strength * std::cos(angle), strength * std::sin(angle)};
        }
    }
    Fourier fourier(side);
    // The first pass transforms the rows, the second the columns, which `turnOver` has made into
    // rows. The second turn restores the order.
    for (int pass = 0; pass < 2; pass++) {
        for (int y = 0; y < side; y++) fourier.run(values.data() + std::size_t(y) * side);
        turnOver(values, side);
    }
    for (std::size_t i = 0; i < values.size(); i++) {
        first.values()[i] = values[i].real();
        second.values()[i] = values[i].imag();
    }
    level(first);
    level(second);
}

float hash(std::int32_t x, std::int32_t y, std::int32_t z) {
    // Unsigned products wrap around by definition, so negative and large coordinates are fine;
    // signed ones could overflow.
    std::uint32_t mixed = static_cast<std::uint32_t>(x) * 73856093u ^ static_cast<std::uint32_t>(y) * 19349663u ^
                          static_cast<std::uint32_t>(z) * 83492791u;
    mixed = (mixed ^ (mixed >> 13)) * 1274126177u;
    mixed = (mixed ^ (mixed >> 16)) * 2246822519u;
    // Sixteen bits divided by 65535, so both 0 and 1 can occur.
    return static_cast<float>((mixed >> 8) & 0xFFFF) * (1.0f / 65535.0f);
}

float noise(Vector point) {
    // Rounds down for negative numbers too: -0.3 lies in cell -1 at 0.7. A cast alone would fold
    // the cells on both sides of zero together.
    float fx = std::floor(point.x);
    float fy = std::floor(point.y);
    float fz = std::floor(point.z);
    float u = point.x - fx;
    float v = point.y - fy;
    float w = point.z - fz;
    // Flattens the slope at the borders of each cell, where straight blending would leave creases.
    u = u * u * (3 - 2 * u);
    v = v * v * (3 - 2 * v);
    w = w * w * (3 - 2 * w);
    int x = static_cast<int>(fx);
    int y = static_cast<int>(fy);
    int z = static_cast<int>(fz);
    auto along = [&](int dy, int dz) {
        float a = hash(x, y + dy, z + dz);
        return a + (hash(x + 1, y + dy, z + dz) - a) * u;
    };
    float near = along(0, 0);
    near += (along(1, 0) - near) * v;
    float far = along(0, 1);
    far += (along(1, 1) - far) * v;
    return near + (far - near) * w;
}

float layeredNoise(Vector point, int octaves, float gain) {
    float strength = 1;
    float sum = 0;
    float total = 0;
    for (int i = 0; i < octaves; i++) {
        sum += strength * noise(point);
        total += strength;
        strength *= gain;
        // Rotate each octave: the square grid of the bumps would show otherwise.
        point = Vector{0.80f * point.y + 0.60f * point.z, -0.80f * point.x + 0.36f * point.y - 0.48f * point.z,
                       -0.60f * point.x - 0.48f * point.y + 0.64f * point.z} *
                    2.03f +
                Vector{7.7f, 7.7f, 7.7f};
    }
    // Dividing by the summed strengths keeps the range at 0 to 1. It needs at least one octave.
    return sum / total;
}

}  // namespace sky
