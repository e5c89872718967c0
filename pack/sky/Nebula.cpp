/*
 * Paints glowing gas by turning noise into thickness, light and dust. `nebula` fills one `Matter`
 * and calls `add` once for each half of its pairs; `add` works out the thickness of the whole veil
 * before `lightThrough` marches across it, then blurs the lit gas into a glow and mixes the
 * colours. All reads wrap around, which makes the picture tile, and `side` must be a power of two.
 * Both veils only add light, so neither hides the other and `cover` stays 0.
 */
#include "pack/sky/Nebula.h"

#include <algorithm>
#include <cmath>

namespace sky {

namespace {

constexpr float SCREEN_WIDTH = 1280;  // pixels; the lengths below are shares of it
// Points up and to the left, as y grows downwards here. Its length is 1, so a step in
// `lightThrough` is 1280 / 90, about 14.2 pixels.
constexpr Vector TO_LIGHT{-0.8f, -0.6f, 0};

// The noise from which both veils of gas are made: each field is a pair, one for each veil.
struct Matter {
    Matter(int side, Random& random)
        : waves(side / SCREEN_WIDTH),
          bend(side / 4, 4.0f, waves, random),
          bend2(side / 4, 4.0f, waves, random),
          hue(side / 4, 4.2f, waves, random),
          body(side, 3.5f, waves, random),
          threads(side, 3.3f, 3 * waves, random),
          grain(side, 2.7f, 8 * waves, random),
          dust(side, 3.2f, waves, random) {}
    float waves;
    Clouds bend;
    Clouds bend2;
    Clouds hue;
    Clouds body;
    Clouds threads;
    Clouds grain;
    Clouds dust;
};

// Holds references into a `Matter`, which must outlive it.
struct Veil {
    const Field& bendX;
    const Field& bendY;
    const Field& hue;
    const Field& body;
    const Field& threads;
    const Field& grain;
    const Field& dust;
};

// How much light reaches each place: marches towards the light, and each step through gas absorbs some of it.
Field lightThrough(const Field& thickness) {
    const int side = thickness.width();
    Field soft = thickness;
    soft.blur(2);
    Field lit(side, side);
    constexpr int STEPS = 14;
    int dx[STEPS];
    int dy[STEPS];
    for (int i = 0; i < STEPS; i++) {
        // The last step lies 159 pixels to the left. Adding `side` keeps the offset from going
        // negative, so `side` must be at least 159.
        dx[i] = static_cast<int>(std::lround(TO_LIGHT.x * SCREEN_WIDTH / 90 * static_cast<float>(i + 1))) + side;
        dy[i] = static_cast<int>(std::lround(TO_LIGHT.y * SCREEN_WIDTH / 90 * static_cast<float>(i + 1))) + side;
    }
    for (int y = 0; y < side; y++) {
        float* row = lit.row(y);
        for (int i = 0; i < STEPS; i++) {
            const float* from = soft.row((y + dy[i]) % side);
            int shift = dx[i] % side;
            // Two loops replace a remainder for each pixel: the first reads up to the end of the
            // row, the second goes on from its start.
            for (int x = 0; x < side - shift; x++) row[x] += from[x + shift];
            for (int x = side - shift; x < side; x++) row[x] += from[x + shift - side];
        }
        // Light falls exponentially with the gas passed: a thickness of 0.2 at all 14 steps leaves
        // exp(-0.95), about 39 percent.
        for (int x = 0; x < side; x++) row[x] = std::exp(-row[x] * 0.34f);
    }
    return lit;
}

void add(Light& light, const Veil& veil, const Gas& gas, float share) {
    int side = light.width;
    Field thickness(side, side);
    Field cover(side, side);  // how much of the light the dust absorbs
    Field base(side, side);
    for (int y = 0; y < side; y++) {
        for (int x = 0; x < side; x++) {
            float px = static_cast<float>(x);
            float py = static_cast<float>(y);
            // The bend fields have a quarter of the side, hence the division by 4. A bend of 1
            // moves the later reads by about 70 pixels.
            float bx = veil.bendX.at(px / 4, py / 4);
            float by = veil.bendY.at(px / 4, py / 4);
            float qx = px + bx * SCREEN_WIDTH * 0.055f;
            float qy = py + by * SCREEN_WIDTH * 0.055f;
            float body = veil.body.at(qx, qy);
            // Peaks where the thread noise crosses zero, which draws thin lines instead of blobs.
            // A second shift, at right angles to the bend, parts them from the body.
            float ridge =
                1 - std::abs(veil.threads.at(qx + by * SCREEN_WIDTH * 0.02f, qy - bx * SCREEN_WIDTH * 0.02f)) * 0.85f;
            // Cut off at 0 because a negative number has no real power of 1.35. Average noise with
            // `gas.cover` 0 gives 0.55 - 0.35 = 0.2.
            float depth = std::max(0.0f, body * 0.55f + ridge * 0.55f - 0.35f + gas.cover);
            depth = std::pow(depth, 1.35f) * std::clamp(1 + 0.26f * veil.grain.at(qx, qy), 0.3f, 2.0f);
            thickness.row(y)[x] = depth;
            cover.row(y)[x] = std::clamp(veil.dust.at(qx, qy) * 0.6f + 0.1f, 0.0f, 1.0f);
            base.row(y)[x] = std::clamp(body, -1.0f, 2.0f);
        }
    }
    const Field lit = lightThrough(thickness);
    Field halo(side, side);
    for (std::size_t i = 0; i < halo.values().size(); i++) halo.values()[i] = thickness.values()[i] * lit.values()[i];
    // Copied before the first blur, so that both blurs start from the sharp picture.
    Field haze = halo;
    halo.blur(26);
    haze.blur(130);
    for (int y = 0; y < side; y++) {
        for (int x = 0; x < side; x++) {
            float hue = std::clamp(veil.hue.at(static_cast<float>(x) / 4, static_cast<float>(y) / 4) * 0.35f + 0.5f,
                                   0.0f, 1.0f);
            float depth = thickness.row(y)[x];
            float light_ = lit.row(y)[x];
            Vector glow = gas.middle * (halo.row(y)[x] * 0.8f + haze.row(y)[x] * 0.5f + depth * (0.25f + 0.55f * hue)) +
                          gas.pale * (depth * light_ * 1.9f * (0.25f + hue));
            Vector sum = gas.deep * (0.5f + 0.8f * hue + 0.25f * base.row(y)[x]) + glow * 0.55f;
            // Strong light thins the dust: full light leaves 0.7 of it, and light below 0.5 leaves
            // all.
            float dust = cover.row(y)[x] * std::clamp(1.3f - light_ * 0.6f, 0.0f, 1.0f);
            // Dust takes away up to 62 percent and puts back some of the deep colour, so it never
            // turns black.
            sum = sum * (1 - 0.62f * dust) + gas.deep * (0.55f * dust);
            Vector& pixel = light.at(x, y);
            pixel = pixel + Vector{std::max(sum.x, 0.0f), std::max(sum.y, 0.0f), std::max(sum.z, 0.0f)} *
                                (gas.strength * share);
        }
    }
}

}  // namespace

Gas gas(int deep, int middle, int pale, float strength, float cover) {
    return {colour(deep), colour(middle), colour(pale), strength, cover};
}

Light nebula(std::string_view name, int side, const Gas& first, const Gas& second) {
    Random random(name);
    Matter matter(side, random);
    Light light(side, side);
    add(light,
        {matter.bend.first, matter.bend2.first, matter.hue.first, matter.body.first, matter.threads.first,
         matter.grain.first, matter.dust.first},
        first, 1);
    add(light,
        {matter.bend.second, matter.bend2.second, matter.hue.second, matter.body.second, matter.threads.second,
         matter.grain.second, matter.dust.second},
        second, 0.55f);
    return light;
}

}  // namespace sky
