#pragma once
#include <string_view>
#include <vector>

#include "pack/core/Image.h"
#include "pack/sky/Noise.h"

namespace sky {

// A picture in linear light. Colours are multiplied by what they cover already, so that glow can shine without
// covering.
struct Light {
    int width;
    int height;
    std::vector<Vector> pixels;
    std::vector<float> cover;  // 0 to 1

    Light(int width, int height)
        : width(width), height(height), pixels(std::size_t(width) * height), cover(pixels.size()) {}
    std::size_t index(int x, int y) const { return std::size_t(y) * width + x; }
    Vector& at(int x, int y) { return pixels[index(x, y)]; }
    void blur(float radius);                   // round the edges, colours only
    void lay(const Light& top, int x, int y);  // what sticks out is cut off
    Image opaque() const;                      // in front of black
    Image clear() const;
};

Vector colour(int rgb);  // 0xRRGGBB

// A field of stars that tiles without seams: most are hardly seen, `bright` of them have a halo.
void addStars(Light& light, std::string_view name, int count, int bright, float strength);

}  // namespace sky
