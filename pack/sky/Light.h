#pragma once
#include <string_view>
#include <vector>

#include "pack/core/Image.h"
#include "pack/sky/Noise.h"

namespace sky {

// A picture in linear light. Colours are premultiplied by their cover, so that a glow adds light without hiding the
// background.
struct Light {
    int width;
    int height;
    std::vector<Vector> pixels;
    std::vector<float> cover;  // opacity, 0 to 1

    Light(int width, int height)
        : width(width), height(height), pixels(std::size_t(width) * height), cover(pixels.size()) {}
    std::size_t index(int x, int y) const { return std::size_t(y) * width + x; }
    Vector& at(int x, int y) { return pixels[index(x, y)]; }
    void blur(float radius);                   // wraps around at the edges; colours only, not `cover`
    void lay(const Light& top, int x, int y);  // draws `top` over this picture; parts beyond the edge are cut off
    Image opaque() const;                      // on a black background
    Image clear() const;
};

Vector colour(int rgb);  // 0xRRGGBB

// Adds stars that tile without seams: `count` small ones, most of them faint, and `bright` more with a halo.
void addStars(Light& light, std::string_view name, int count, int bright, float strength);

}  // namespace sky
