#pragma once
#include <algorithm>
#include <cstdint>

// The colour change that an object passes on to its children: out = in * factor + offset. The alpha is only multiplied.
struct Paint {
    float red = 1;
    float green = 1;
    float blue = 1;
    float alpha = 1;
    float redOffset = 0;
    float greenOffset = 0;
    float blueOffset = 0;
    bool additive = false;

    bool operator==(const Paint&) const = default;

    static Paint of(std::uint32_t color, double alpha = 1) {
        constexpr float SHARE = 1.f / 255;
        return {float(color >> 16 & 255) * SHARE, float(color >> 8 & 255) * SHARE, float(color & 255) * SHARE,
                float(alpha)};
    }
    Paint operator*(const Paint& inner) const {
        return {red * inner.red,
                green * inner.green,
                blue * inner.blue,
                alpha * inner.alpha,
                redOffset + red * inner.redOffset,
                greenOffset + green * inner.greenOffset,
                blueOffset + blue * inner.blueOffset,
                additive || inner.additive};
    }

    // The two colours for a Vertex, premultiplied. Additive objects have alpha 0: their colours are added to those
    // beneath.
    std::uint32_t factor() const {
        std::uint32_t own = additive ? 0 : byte(alpha) << 24;
        return byte(red * alpha) | byte(green * alpha) << 8 | byte(blue * alpha) << 16 | own;
    }
    std::uint32_t offset() const {
        if (redOffset == 0 && greenOffset == 0 && blueOffset == 0) return 0;
        return byte(redOffset * alpha) | byte(greenOffset * alpha) << 8 | byte(blueOffset * alpha) << 16;
    }

private:
    static std::uint32_t byte(float value) { return std::uint32_t(std::min(std::max(0.f, value), 1.f) * 255.f + .5f); }
};
