/*
 * Gives each people its look: a set of materials, and its own shapes for the parts that buildings
 * share. All styles pass through makeStyle, which derives the materials from seven colours, and
 * some are then adjusted. The style also carries its people, and foundation, storey and spire
 * choose their shape by it, so a caller writes the same calls for everyone. Smaller things such as
 * posts, clutter and domes keep one shape and differ only in material.
 */
#include "pack/base/Style.h"

#include <cmath>
#include <numbers>
#include <string>

#include "pack/core/Random.h"

namespace {
using std::numbers::pi;

// Averages the three channels at once. Clearing the lowest bit of each byte keeps the shift from
// pushing it into the byte below, and two halves of at most 127 can't overflow. The result may be
// one too low: 0xFF and 0x01 give 0x7F.
int mixed(int a, int b) {
    return ((a & 0xfefefe) >> 1) + ((b & 0xfefefe) >> 1);
}

// Points on the curve x^4 + y^4 = half^4, 9 degrees apart. On the axes they are half from the
// middle, at 45 degrees 1.19 times that. The first point isn't repeated at the end, so users must
// close the outline themselves.
Solid::Plan roundedSquare(double half) {
    Solid::Plan plan;
    for (int i = 0; i < 40; ++i) {
        double c = std::cos(i * pi / 20), s = std::sin(i * pi / 20);
        double reach = half / std::pow(std::pow(c, 4) + std::pow(s, 4), 0.25);
        plan.push_back({c * reach, s * reach});
    }
    return plan;
}

// The colours are plain integers told apart only by their order, so a swapped pair compiles
// without complaint. Ochre, pane, beacon and green are the same for every people.
Style makeStyle(People people, int wall, int steel, int dark, int paint, int light, int deck, int windows) {
    Style s;
    s.people = people;
    s.light = light;
    const bool grown = people == People::Zavovovudiv;
    double shine = grown ? 0.6 : 0.3;
    if (people == People::Castovar) shine = 0.08;  // carved
    s.wall = plated(wall, shine, 26, 8);
    s.steel = plated(steel, shine, 26, 6.5);
    s.dark = plated(dark, shine, 20, 5);
    s.paint = plated(paint, 0.35, 26, 8);
    s.ochre = plated(0xB98A3A, 0.25, 18, 6);
    s.deck = plated(deck, 0.2, 18, 40, 0.9);
    s.apron = plated(mixed(steel, deck), 0.2, 18, 10);
    s.rim = plated(mixed(wall, steel), 0.25, 22, 10, 1.1);
    // Changes these four in place. Apron, cabin and vault are plated on their own and keep their
    // usual plates.
    if (grown) {
        for (Material* material : {&s.wall, &s.steel, &s.dark, &s.rim}) {
            material->plates = 0.45f;
            material->metal = true;
        }
    }
    s.pane = glass(0x0B1A28, 1.3, 80);
    s.strip = lamp(light, 1.05);
    s.fire = lamp(light, 2);
    s.beacon = lamp(0xFF4030, 2.6);
    s.green = lamp(0x60FF80, 1.6);
    s.cabin = withWindows(plated(mixed(wall, steel), shine, 26, 6), linear(windows) * 1.7f, 1.8, 2.2, 0.5);
    s.vault = withWindows(plated(dark, 0.3, 26, 6), linear(light) * 1.5f, 1.9, 2.4, 0.32);
    return s;
}
}  // namespace

Style Style::of(People people) {
    // Vur leaves the switch and takes the colours at the end. A new people without a case would
    // get them too, but foundation, storey and spire would then build nothing for it, as they have
    // no default.
    switch (people) {
        case People::Vur:
            break;
        case People::Zavovovudiv:
            return makeStyle(people, 0x625890, 0x3E3660, 0x1D1730, 0xA07E58, 0xC96BFF, 0x332C48, 0xFFC8DC);
        case People::Ziriraza:
            return makeStyle(people, 0x7A6656, 0x4C4138, 0x26211E, 0x9C3A1C, 0xFF7D4F, 0x3E3630, 0xFF9C50);
        case People::Castovar:
            return makeStyle(people, 0x46564A, 0x2A362E, 0x121A15, 0x7A6A3E, 0x38F050, 0x1E2822, 0xD8FFB0);
    }
    return makeStyle(people, 0x8698A8, 0x56687A, 0x29343F, 0x1F78AC, 0x6BD7FF, 0x2E3B48, 0xFFE2A8);
}

// Uses Vur as its people, so neutral buildings have the shapes of Vur in grey.
Style Style::neutral() {
    return makeStyle(People::Vur, 0x8E959C, 0x5C6268, 0x2A2E32, 0x4A525C, 0xF0F4FF, 0x303438, 0xFFE8C0);
}

Style Style::ruined() {
    Style s = makeStyle(People::Vur, 0x6E7276, 0x4A4E52, 0x24272A, 0x5C5448, 0xFF8A40, 0x303234, 0xFFB060);
    s.strip = plated(0x15171A, 0.3, 20, 5, 0.2);  // the lights are out
    s.fire = lamp(0xFF6A20, 0.5);
    // Copies the dark strip, so it has to come after the strip is replaced.
    s.green = s.strip;
    s.cabin.windows = linear(0xFFB060) * 1.2f;
    s.cabin.windowsLit = 0.12f;
    s.vault.windowsLit = 0;
    return s;
}

// Works on a copy and leaves the original as it was. The deck, the pane and the lamps are not
// scaled.
Style Style::coarser(double factor) const {
    Style s = *this;
    for (Material* material : {&s.wall, &s.steel, &s.dark, &s.paint, &s.ochre, &s.apron, &s.rim, &s.cabin, &s.vault}) {
        material->plateSize *= float(factor);
    }
    return s;
}

// Fills the space from 0 to height, with half as the nominal distance from the middle to a side.
// Trims start a little below the top, so they sink in and share no face with it; horns and corner
// posts reach beyond half and above height.
void foundation(Solid& solid, const Style& s, double half, double height) {
    double r = half, h = height;
    switch (s.people) {
        case People::Vur:
            solid.prism(rectangle(-r, r, -r, r, r * 0.24), 0, h, s.apron, r * 0.03);
            bothSides([&](double side) {
                double edge = side * r * 0.94;
                // Only the two edges across the x axis glow; the other two get the same bar in
                // steel.
                solid.box(edge - r * 0.018, edge + r * 0.018, -r * 0.45, r * 0.45, h - 0.2, h + 0.6, s.strip);
                solid.box(-r * 0.45, r * 0.45, edge - r * 0.018, edge + r * 0.018, h - 0.2, h + 0.6, s.steel);
            });
            break;
        case People::Zavovovudiv: {
            // A rounded shell with a seam of light, held by four horns.
            solid.prism(roundedSquare(r * 1.02), 0, h, s.apron, r * 0.035, r * 0.01);
            std::vector<Solid::Ring> seam;
            Solid::Plan outer = roundedSquare(r * 0.955), inner = roundedSquare(r * 0.925);
            // Runs one step past the last point, and the modulo makes the final section equal to
            // the first, which closes the seam. Each section is a small upright rectangle between
            // the outer and the inner outline.
            for (std::size_t k = 0; k <= outer.size(); ++k) {
                const auto &a = outer[k % outer.size()], &b = inner[k % outer.size()];
                seam.push_back({{a.x, a.y, h - 0.2}, {a.x, a.y, h + 0.5}, {b.x, b.y, h + 0.5}, {b.x, b.y, h - 0.2}});
            }
            solid.stack(seam, s.strip, 0, false, false);
            for (int i = 0; i < 4; ++i) {
                double a = pi / 4 + i * pi / 2, x = std::cos(a), y = std::sin(a);
                // At 45 degrees the shell reaches 1.02 * 1.19 = 1.21 of r, so the horns start
                // inside its corners, then lean back inwards and thin out towards the tip.
                solid.tube({{x * r * 1.1, y * r * 1.1, 0},
                            {x * r * 1.2, y * r * 1.2, r * 0.1},
                            {x * r * 1.18, y * r * 1.18, r * 0.26},
                            {x * r * 1.06, y * r * 1.06, r * 0.4}},
                           {r * 0.08, r * 0.065, r * 0.04, r * 0.006}, s.paint, 9, 0.2);
            }
            break;
        }
        case People::Ziriraza:
            solid.prism(rectangle(-r, r, -r, r, r * 0.07), 0, h, s.apron, r * 0.03);
            bothSides([&](double side) {
                double edge = side * r * 0.92;
                solid.box(-r * 0.8, r * 0.8, edge - r * 0.05, edge + r * 0.05, h - 0.3, h + r * 0.05, s.paint,
                          r * 0.012);
                // Makes six blocks, from -0.7 to 0.7. The limit of 0.75 leaves room for rounding
                // in the sum, which could otherwise lose the last one.
                for (double x = -0.7; x < 0.75; x += 0.28) {
                    solid.box(r * x - r * 0.04, r * x + r * 0.04, edge - r * 0.06, edge + r * 0.06, h, h + r * 0.075,
                              s.dark, r * 0.01);
                }
                solid.box(edge - r * 0.03, edge + r * 0.03, -r * 0.5, r * 0.5, h - 0.2, h + 0.5, s.strip);
            });
            break;
        case People::Castovar:
            solid.prism(rectangle(-r, r, -r, r, r * 0.3), 0, h, s.apron, r * 0.05);
            for (int i = 0; i < 8; ++i) {
                double a = i * pi / 4, x = std::cos(a), y = std::sin(a);
                solid.tube({{x * r * 0.62, y * r * 0.62, h + 0.1}, {x * r * 0.98, y * r * 0.98, h + 0.1}}, {r * 0.012},
                           s.strip, 4, 0);
            }
            for (int i = 0; i < 4; ++i) {
                double a = pi / 4 + i * pi / 2;
                solid.prism(polygon(4, r * 0.08, std::cos(a) * r * 1.1, std::sin(a) * r * 1.1, a), 0, r * 0.36, s.wall,
                            r * 0.02, 0, 0.4);
            }
            break;
    }
}

// One floor of a building from z0 to z1 around x, y. The roof is the top's size as a share of the
// bottom's, which each people adjusts a little, so the same value doesn't give the same top for
// all.
void storey(Solid& solid, const Style& s, double radius, double z0, double z1, const Material& material, double roof,
            double x, double y) {
    // The bevel follows the smallest of three limits, so a low storey isn't eaten up by it. For
    // radius 29 and height 4.5 they are 2.61, 1.35 and 2.4, and 1.35 wins.
    double r = radius, h = z1 - z0, cut = std::min({r * 0.09, h * 0.3, 2.4});
    switch (s.people) {
        case People::Vur:
            solid.prism(polygon(8, r, x, y, pi / 8), z0, z1, material, cut, 0, roof);
            break;
        case People::Zavovovudiv:
            solid.lathe({x, y, z0}, {0, 0, 1},
                        {{0, r * 0.94},
                         {h * 0.25, r * 1.02},
                         {h * 0.6, r},
                         {h * 0.88, r * (roof + 0.02) * 0.97},
                         {h, r * roof * 0.88}},
                        material, 20, 0.4);
            break;
        case People::Ziriraza: {
            double half = r * 0.88;
            // The limit of 1 keeps the top from growing wider than the base when roof is near 1.
            solid.prism(rectangle(x - half, x + half, y - half, y + half, r * 0.16), z0, z1, material, cut, 0,
                        std::min(1.0, roof + 0.04));
            break;
        }
        case People::Castovar:
            solid.prism(polygon(6, r * 1.05, x, y), z0, z1, material, cut, 0, roof * 0.9);
            break;
    }
}

// The height is a scale rather than the exact top: the ball of Vur ends at 1.015 of it, the
// chimneys of Ziriraza at about 0.71. Anything that must clear or touch the tip has to allow for
// that.
void spire(Solid& solid, const Style& s, double z, double height, double x, double y) {
    double h = height;
    switch (s.people) {
        case People::Vur:
            solid.lathe({x, y, z}, {0, 0, 1}, {{0, h * 0.07}, {h * 0.17, h * 0.042}, {h * 0.95, h * 0.015}}, s.wall, 6);
            solid.ball({x, y, z + h * 0.97}, h * 0.045, s.beacon, 8, 6);
            break;
        case People::Zavovovudiv:
            // Three prongs, 120 degrees apart, bulge around the glowing ball and close in again
            // above it. They start below z, so their feet are hidden in the roof.
            for (int i = 0; i < 3; ++i) {
                double a = i * 2 * pi / 3 + 0.5, c = std::cos(a), t = std::sin(a);
                solid.tube({{x + c * h * 0.1, y + t * h * 0.1, z - h * 0.05},
                            {x + c * h * 0.26, y + t * h * 0.26, z + h * 0.25},
                            {x + c * h * 0.24, y + t * h * 0.24, z + h * 0.6},
                            {x + c * h * 0.08, y + t * h * 0.08, z + h}},
                           {h * 0.075, h * 0.07, h * 0.045, h * 0.006}, s.paint, 8, 0.2);
            }
            solid.ball({x, y, z + h * 0.2}, h * 0.12, s.fire, 10, 7);
            break;
        case People::Ziriraza:
            for (double side : {-1.0, 1.0}) {
                double at = y + side * h * 0.1;
                // Two radii at the same height of 0.6 make a sharp step, the collar of the
                // chimney.
                solid.lathe({x, at, z - 1}, {0, 0, 1},
                            {{0, h * 0.08}, {h * 0.6, h * 0.065}, {h * 0.6, h * 0.085}, {h * 0.7, h * 0.085}}, s.dark,
                            10, 0.3);
                solid.lathe({x, at, z + h * 0.69}, {0, 0, 1}, {{0, h * 0.055}, {h * 0.02, h * 0.055}}, s.fire, 10, 0);
            }
            break;
        case People::Castovar:
            // The glowing crystal is widest at about a third of its height and ends almost in a
            // point. The painted collar around its foot is wider there and hides where it enters
            // the roof.
            solid.lathe({x, y, z - 1}, {0, 0, 1}, {{0, h * 0.05}, {h * 0.35, h * 0.12}, {h, 0.05}}, s.fire, 4, 0);
            solid.lathe({x, y, z - 1}, {0, 0, 1}, {{0, h * 0.13}, {h * 0.1, h * 0.15}, {h * 0.16, h * 0.1}}, s.paint, 6,
                        0);
            break;
    }
}

// Stands on z = 0, as it takes no base height, and ends 1.6 above the given height because the
// lamp sits on top of the post.
void lightPost(Solid& solid, const Style& s, double x, double y, double height) {
    solid.box(x - 0.6, x + 0.6, y - 0.6, y + 0.6, 0, height, s.dark);
    solid.box(x - 1, x + 1, y - 1, y + 1, height, height + 1.6, s.fire);
}

// The bounds hold for the middles of the pieces only, so a box can stick out by up to 2.6 times
// size. Callers near an edge must leave that margin.
void clutter(Solid& solid, const Style& s, double x0, double x1, double y0, double y1, double z, int count, int seed,
             double size) {
    Random random("clutter " + std::to_string(seed));
    // Dark is listed twice, so it is drawn for two pieces in five on average.
    const Material* materials[] = {&s.steel, &s.wall, &s.dark, &s.dark, &s.paint};
    for (int i = 0; i < count; ++i) {
        double x = random.real(x0, x1), y = random.real(y0, y1), h = random.real(0.6, 2.4) * size;
        double length = random.real(0.7, 2.6) * size, width = random.real(0.7, 1.9) * size;
        const Material& material = *materials[random.below(5)];
        if (random.below(4) == 0) {
            solid.lathe({x, y, z - 0.3}, {0, 0, 1}, {{0, width}, {h * 1.3, width}, {h * 1.6, width * 0.6}}, material, 8,
                        0.3);
        } else {
            // The bevel is tied to the height as well, since a box of height 0.6 would lose most
            // of its side to the full 0.45.
            solid.box(x - length, x + length, y - width, y + width, z - 0.3, z + h, material,
                      std::min(0.45 * size, h * 0.3));
        }
    }
}

// The dome is always centred on the z axis. Flat scales its height alone, and the ribs and rings
// use the same factor to stay on its surface. With no ribs the loop doesn't run, so nothing is
// divided by zero.
void glassDome(Solid& solid, const Style& s, double radius, double z, double flat, const Material& inside, int ribs) {
    solid.ball({0, 0, z}, radius, inside, 20, 9, flat, 0);
    for (int i = 0; i < ribs; ++i) {
        double a = i * 2 * pi / ribs + 0.2;
        std::vector<Vec> arch;
        for (int k = 0; k < 7; ++k) {
            // Seven steps of 0.25 end at 1.5 radians, just short of the top at 1.57, so the ribs
            // almost meet there. The factor 1.02 holds them slightly outside the ball.
            double up = k * 0.25, out = radius * 1.02 * std::cos(up);
            arch.push_back({std::cos(a) * out, std::sin(a) * out, z + radius * 1.02 * flat * std::sin(up)});
        }
        solid.tube(arch, {radius * 0.032}, s.wall, 5, 0);
    }
    // Angles above the dome's foot. For radius 10 and flat 0.5 the first ring lies 1.85 above z
    // with a radius of 9.3.
    for (double up : {0.38, 0.85}) {
        solid.ring({0, 0, z + radius * flat * std::sin(up)}, radius * std::cos(up), radius * 0.028, s.wall, 24, 1, 0,
                   2 * pi, 4);
    }
}
