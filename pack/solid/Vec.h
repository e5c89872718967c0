/*
 * Small value type for geometry and colour, with arithmetic per component: `*` between two vectors
 * multiplies channel by channel, as for a tint, while dot() and cross() are the geometric
 * products.
 */
#pragma once
#include <algorithm>
#include <cmath>

// A point, a direction, or a colour in linear light.
struct Vec {
    float x = 0;
    float y = 0;
    float z = 0;

    constexpr Vec() = default;
    constexpr Vec(double x, double y, double z) : x(float(x)), y(float(y)), z(float(z)) {}

    constexpr bool operator==(const Vec&) const = default;
    constexpr Vec& operator+=(Vec other) { return *this = *this + other; }
    friend constexpr Vec operator+(Vec a, Vec b) { return make(a.x + b.x, a.y + b.y, a.z + b.z); }
    friend constexpr Vec operator-(Vec a, Vec b) { return make(a.x - b.x, a.y - b.y, a.z - b.z); }
    friend constexpr Vec operator*(Vec a, Vec b) { return make(a.x * b.x, a.y * b.y, a.z * b.z); }
    friend constexpr Vec operator*(Vec a, float factor) { return make(a.x * factor, a.y * factor, a.z * factor); }
    friend constexpr Vec operator*(float factor, Vec a) { return a * factor; }

private:
    // Sets the floats directly; the public constructor takes doubles and would widen and narrow
    // each value.
    static constexpr Vec make(float x, float y, float z) {
        Vec made;
        made.x = x;
        made.y = y;
        made.z = z;
        return made;
    }
};

constexpr float dot(Vec a, Vec b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr Vec cross(Vec a, Vec b) {
    // The order matters: x cross y gives +z, and swapping the arguments flips the sign.
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float length(Vec a) {
    return std::sqrt(dot(a, a));
}
// The lower limit avoids a division by zero, so a zero vector stays zero.
inline Vec unit(Vec a) {
    return a * (1 / std::max(length(a), 1e-9f));
}
// `part` is not clamped: outside 0 to 1 it extrapolates.
constexpr Vec mix(Vec a, Vec b, float part) {
    return a * (1 - part) + b * part;
}

Vec linear(int rgb);  // 0xRRGGBB to linear light
