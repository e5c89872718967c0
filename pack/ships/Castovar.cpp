#include <cmath>

#include "pack/ships/Hulls.h"
#include "pack/solid/Renderer.h"

// The empire's machines: long faceted blocks of black green, thin cut lines of light, bronze clasps, side blades that
// stand apart.
namespace {
constexpr int circuited = 1;

Material carved(int rgb, double shine, double gloss, double plateSize, double plates, int mark = 0) {
    Material material = plated(rgb, shine, gloss, plateSize, plates);
    material.mark = mark;
    return material;
}
const Material stone = carved(0x33443A, 0.03, 16, 11, 1.3, circuited);
const Material shade = carved(0x1D2822, 0.03, 16, 9, 1.2);
const Material bronze = carved(0x7A6A3E, 0.7, 30, 9, 0.3);
const Material fire = lamp(0x38F050, 2.2);
const Material line = lamp(0x38F050, 0.85);

// A six-sided block with a flat crest and steep flanks, pointed at both ends and widest at `widest`.
struct Block {
    double stern, bow, widest, beam, height, y = 0, z = 0, crest = 0.16, keel = 0.5;
};
void block(Solid& ship, const Block& b, const Material& material) {
    auto section = [&](double x, double size) -> Solid::Ring {
        double side = b.beam * size, top = b.beam * b.crest * size + 0.05,
               bottom = b.beam * b.crest * size * 1.6 + 0.05;
        double high = b.z + b.height * size, low = b.z - b.height * b.keel * size;
        return {{x, b.y - side, b.z}, {x, b.y - top, high},   {x, b.y + top, high},
                {x, b.y + side, b.z}, {x, b.y + bottom, low}, {x, b.y - bottom, low}};
    };
    ship.stack({section(b.stern, 0.3), section(b.stern + (b.widest - b.stern) * 0.25, 0.72), section(b.widest, 1),
                section(b.widest + (b.bow - b.widest) * 0.55, 0.62), section(b.bow, 0.02)},
               material);
}
}  // namespace

Solid makeCastovarHull(HullClass hullClass) {
    struct Build {
        double length;
        int clasps, blades;
    };
    static constexpr Build builds[] = {{24, 1, 1}, {30, 2, 1}, {40, 3, 2}, {52, 3, 2},
                                       {66, 3, 3}, {86, 3, 3}, {52, 3, 2}};
    auto [length, clasps, blades] = builds[int(hullClass)];
    double l = length, w = l * 0.2, h = w * 1.25;
    Solid ship;
    block(ship, {-l * 0.66, l, -l * 0.16, w, h}, stone);
    ship.box(-l * 0.1, l * 0.36, -w * 0.035, w * 0.035, h * 0.6, h * 0.985, line);
    block(ship, {-l * 0.52, -l * 0.02, -l * 0.36, w * 0.42, h * 1.1, 0, h * 0.62, 0.2, 0.1}, shade);
    for (int i = 0; i < clasps; ++i) {
        double x = l * (-0.3 + 0.32 * i), size = 1 - std::fabs(x + l * 0.16) / l * 0.85;
        ship.box(x - w * 0.1, x + w * 0.1, -w * 0.98 * size, w * 0.98 * size, -h * 0.12, h * 0.34 * size, bronze, 0.3);
    }
    for (int i = 0; i < blades; ++i) {
        double size = 1 - i * 0.2, x = -l * (0.08 + 0.17 * i), y = w * (1.55 + i * 0.86), z = -w * 0.16 * i;
        bothSides([&](double s) {
            block(ship,
                  {x - l * 0.46 * size, x + l * (0.8 - 0.05 * i) * size, x - l * 0.02, w * 0.44 * size, h * 0.66 * size,
                   s * y, z},
                  i % 2 ? stone : shade);
            ship.box(x - l * 0.16 * size, x + l * 0.26 * size, s * y - w * 0.03, s * y + w * 0.03, h * 0.35 * size + z,
                     h * 0.655 * size + z, line);
            if (i > 0) return;
            for (double at : {-0.14, 0.1}) {  // what holds the first blade
                ship.box(x + at * l - w * 0.09, x + at * l + w * 0.09, std::min(s * w * 0.5, s * y),
                         std::max(s * w * 0.5, s * y), -w * 0.08, w * 0.12, bronze, 0.2);
            }
        });
    }
    bothSides([&](double s) {
        Vec place{-l * 0.71, s * w * 0.34, h * 0.1};
        ship.lathe(place + Vec{l * 0.11, 0, 0}, {-1, 0, 0}, {{0, w * 0.24}, {l * 0.11, w * 0.22}}, bronze, 6, 0);
        ship.lathe(place, {-1, 0, 0}, {{-0.4, w * 0.17}, {0.3, w * 0.17}}, fire, 6, 0);
        ship.flames.push_back({place, w * 1.1, w * 0.17, linear(0x38F050)});
        if (hullClass != HullClass::Transport) return;
        for (double at : {0.1, -0.2, -0.5}) {  // cargo
            ship.lathe({l * at, s * w * 1.2, 0}, {0, 0, 1},
                       {{-w * 0.6, w * 0.3}, {-w * 0.2, w * 0.62}, {w * 0.2, w * 0.62}, {w * 0.6, w * 0.3}}, stone, 6,
                       0);
        }
    });

    // Circuits glow in grooves along the stone.
    ship.paint = {[l = float(l), w = float(w), glow = linear(0x38F050) * 0.4f](Spot& spot) {
        if (spot.material.mark != circuited || spot.normal.z <= 0.05f) return;
        float column = std::floor(spot.place.x / (l * 0.155f)), across = std::fabs(spot.place.y) / (w * 0.3f);
        float row = std::round(across);
        bool lit = spotNoise({column * 7.31, row * 3.77, 0.5}) > 0.58f;
        if (lit && std::fabs(across - row) * w * 0.3f < l * 0.006f) spot.glow += glow;
    }};
    return ship;
}
