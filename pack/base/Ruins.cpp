/*
 * Ruins a solid by giving it a function of position that tells how far a point is from a torn
 * edge, with values below zero where nothing is left. Noise scaled by the size shapes the holes or
 * stumps, and the seed shifts it. Only the rubble is added as real pieces.
 */
#include "pack/base/Ruins.h"

#include <cmath>
#include <numbers>
#include <string>

#include "pack/core/Random.h"
#include "pack/solid/Renderer.h"

namespace {
using std::numbers::pi;

void addRubble(Solid& solid, double size, int seed) {
    Random random("rubble " + std::to_string(seed));
    Material slab = plated(0x5A5E62, 0.2, 20, 4), beam = plated(0x2C2E30, 0.3, 20, 4);
    for (int i = 0; i < 46; ++i) {
        // The square root spreads the pieces evenly over the disc; without it they would crowd in
        // the middle.
        double angle = random.real(0, 2 * pi), way = std::sqrt(random.real()) * size * 0.82, turn = random.real(0, pi);
        double length = random.real(0.02, 0.085) * size, width = random.real(0.015, 0.04) * size,
               tilt = random.real(-0.6, 0.6);
        Solid piece;
        piece.box(-length, length, -width, width, 0, width * random.real(0.5, 1.4), random.below(3) ? slab : beam,
                  width * 0.2);
        double c = std::cos(turn), s = std::sin(turn), ct = std::cos(tilt), st = std::sin(tilt);
        // A tilted piece is lifted by part of its slope, so that its lower end doesn't sink far.
        Vec place{std::cos(angle) * way, std::sin(angle) * way, 3 + std::fabs(st) * length * 0.7};
        solid.join(piece, {place, {c * ct, s * ct, st}, {-s, c, 0}, {-c * st, -s * st, ct}, 1});
    }
}
}  // namespace

void harm(Solid& solid, Harm harm, double size, int seed) {
    float grain = 1 / float(size), shift = float(seed) * 7.3f;
    float floorTop = size > 60 ? 6.8f : 3.7f;
    // The floor's distance to a torn edge: small enough in places for scorch marks, but never below 2, where edges
    // glow.
    auto floor = [=](Vec p) {
        return 2 + 16 * std::max(0.0f, spotNoise(Vec{p.x, p.y, 0} * (grain * 6) + Vec{0, shift, 0}) - 0.2f);
    };
    if (harm == Harm::Damaged) {
        solid.whole = [=](Vec p) {
            // Adds 2, so the floor of a damaged building is never closer than 4 to a torn edge.
            if (p.z < floorTop) return floor(p) + 2;
            float solidity = spotNoise(p * (grain * 5.2f) + Vec{shift, shift, 0}) * 0.7f +
                             spotNoise(p * (grain * 15) + Vec{0, shift, shift}) * 0.3f;
            // Noise below 0.31 becomes a hole: 0.25 gives -2.9, 0.5 gives 9.1.
            return (solidity - 0.31f) * 48;
        };
        return;
    }
    addRubble(solid, size, seed);
    solid.whole = [=](Vec p) {
        if (p.z < floorTop) return floor(p);
        Vec ground{p.x, p.y, 0};
        // The noise ignores height, so each column is cut at one level and nothing floats.
        float wall = spotNoise(ground * (grain * 4.5f) + Vec{shift, 0, 0}) * 0.7f +
                     spotNoise(ground * (grain * 17) + Vec{0, shift, 0}) * 0.3f;
        // Squaring keeps most stumps low. For size 40, noise of 0.5 leaves about 9 units standing
        // and 0.68 or more the full 24.5.
        float rise = std::clamp((wall - 0.34f) * 3, 0.0f, 1.0f);
        return floorTop + 0.8f + rise * rise * 0.5f / grain - p.z;
    };
}
