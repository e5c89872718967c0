/*
 * Combines pictures in linear light and turns them into bytes for the screen. Painters add to or
 * lay over `pixels` first; `opaque` or `clear` comes last, because the film curve in `shown` isn't
 * linear and light can't be summed correctly after it. `addStars` adds light alone and leaves
 * `cover` as it was.
 */
#include "pack/sky/Light.h"

#include <algorithm>
#include <cmath>

namespace sky {

namespace {

// Maps linear light to a byte's share: first the response of film, then the screen's gamma (sRGB).
float shown(float light) {
    light = std::max(light, 0.0f) * 0.92f;
    // The curve flattens towards white: light 1 ends at about 0.91 after gamma, and white is
    // reached only at about 7.
    float film = std::min(light * (2.51f * light + 0.085f) / (light * (2.43f * light + 0.59f) + 0.14f), 1.0f);
    return film <= 0.0031308f ? film * 12.92f : 1.055f * std::pow(film, 1 / 2.4f) - 0.055f;
}

std::uint8_t byte(float value, float grain) {
    // The cast cuts off the fraction, so a grain of 0.5 rounds to the nearest byte, while a
    // varying grain dithers: 10.3 becomes 11 where the grain is at least 0.7, else 10.
    return static_cast<std::uint8_t>(std::clamp(value * 255 + grain, 0.0f, 255.0f));
}

}  // namespace

void Light::blur(float radius) {
    Field field(width, height);
    for (float Vector::*part : {&Vector::x, &Vector::y, &Vector::z}) {
        for (std::size_t i = 0; i < pixels.size(); ++i) field.values()[i] = pixels[i].*part;
        field.blur(radius);
        for (std::size_t i = 0; i < pixels.size(); ++i) pixels[i].*part = field.values()[i];
    }
}

void Light::lay(const Light& top, int x, int y) {
    // Starts at -y when `top` begins above this picture: y = -3 skips its first three rows.
    for (int row = std::max(0, -y); row < std::min(top.height, height - y); ++row) {
        for (int column = std::max(0, -x); column < std::min(top.width, width - x); ++column) {
            std::size_t from = top.index(column, row);
            std::size_t to = index(x + column, y + row);
            // Premultiplied colours need no factor for `top`. Where its cover is 0, its light is
            // simply added.
            pixels[to] = pixels[to] * (1 - top.cover[from]) + top.pixels[from];
            cover[to] = cover[to] * (1 - top.cover[from]) + top.cover[from];
        }
    }
}

Image Light::opaque() const {
    Image image(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const Vector& pixel = pixels[index(x, y)];
            std::uint8_t* to = image.at(x, y);
            // One grain serves all three channels, so that grey stays grey.
            float grain = hash(x, y, 0);  // dither: hides the steps between dark colours
            to[0] = byte(shown(pixel.x), grain);
            to[1] = byte(shown(pixel.y), grain);
            to[2] = byte(shown(pixel.z), grain);
            to[3] = 255;
        }
    }
    return image;
}

Image Light::clear() const {
    Image image(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            std::size_t i = index(x, y);
            float red = shown(pixels[i].x);
            float green = shown(pixels[i].y);
            float blue = shown(pixels[i].z);
            // A glow may have light but no cover. Taking the brightest channel as alpha keeps the
            // divisions below at 1 or less: red 0.2 and green 0.1 without cover give alpha 0.2,
            // red 1 and green 0.5.
            float alpha = std::min(std::max({red, green, blue, cover[i]}), 1.0f);
            std::uint8_t* to = image.at(x, y);
            to[3] = byte(alpha, hash(x, y, 0));
            if (to[3] == 0) continue;
            to[0] = byte(red / alpha, 0.5f);
            to[1] = byte(green / alpha, 0.5f);
            to[2] = byte(blue / alpha, 0.5f);
        }
    }
    return image;
}

Vector colour(int rgb) {
    auto part = [](int value) {
        float c = static_cast<float>(value & 255) / 255;
        // Undoes the gamma of `shown` but not its film curve, so 0x80 becomes light 0.216 and is
        // shown as about 155, not 128.
        return c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f);
    };
    return {part(rgb >> 16), part(rgb >> 8), part(rgb)};
}

void addStars(Light& light, std::string_view name, int count, int bright, float strength) {
    constexpr Vector WARM{1, 0.82f, 0.62f};
    constexpr Vector COLD{0.65f, 0.80f, 1};
    Random random(name);
    auto shine = [&](int x, int y, Vector glow) {
        // Adding the size once makes the remainder work for negative places. The halos reach 26
        // pixels, so neither side may be shorter than that.
        Vector& pixel = light.at((x + light.width) % light.width, (y + light.height) % light.height);
        pixel = pixel + glow;
    };
    for (int i = 0; i < count; ++i) {
        int x = random.below(light.width);
        int y = random.below(light.height);
        // A power law: a draw of 0.5 gives a power of about 0.037, and one of 0.99 about 0.6,
        // before `strength`.
        double rare = std::pow(1 - random.real(), -1 / 1.6) - 1;
        float power = static_cast<float>(std::min(rare * 0.035 + 0.018, 0.9)) * strength;
        float warmth = static_cast<float>(random.real());
        Vector glow = (WARM * warmth + COLD * (1 - warmth)) * power;
        shine(x, y, glow);
        // Comes after all draws for this star, so `strength` never moves the stars that follow.
        if (power < 0.12f) continue;
        for (auto [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) shine(x + dx, y + dy, glow * 0.28f);
    }
    constexpr int REACH = 26;
    for (int i = 0; i < bright; ++i) {
        int x = random.below(light.width);
        int y = random.below(light.height);
        float size = static_cast<float>(random.real(0.5, 1.3));
        float warmth = static_cast<float>(random.real()) * 0.45f;
        Vector tint = WARM * warmth + COLD * (1 - warmth);
        for (int dy = -REACH; dy <= REACH; ++dy) {
            for (int dx = -REACH; dx <= REACH; ++dx) {
                float distance = std::sqrt(static_cast<float>(dx * dx + dy * dy)) / size;
                // A core and two wider halos. The subtracted 0.002 brings even the largest size
                // close to zero at 26 pixels, so that no square edge shows.
                float power = std::exp(-distance * distance) * 1.2f +
                              std::exp(-std::pow(distance / 3.2f, 1.3f)) * 0.16f +
                              std::exp(-std::pow(distance / 9, 1.2f)) * 0.03f - 0.002f;
                shine(x + dx, y + dy, tint * (std::max(power, 0.0f) * strength));
            }
        }
    }
}

}  // namespace sky
