/*
 * Draws the emblems of the factions and companies and gives their colours. A table ties each name
 * to a path function and a colour. The path functions only lay out a path and paint nothing;
 * drawEmblem() scales the canvas to their units, runs one, and then strokes and fills that same
 * path in several layers. Because the emblem is one path, the direction in which its parts run
 * decides what is a hole.
 */
#include "pack/kit/Emblems.h"

#include <cmath>
#include <map>
#include <numbers>
#include <stdexcept>

namespace {

// Emblems are drawn around (0, 0) and reach from -10 to 10. Each is a single path, so that it can be filled, lit and
// cut out.
using Path = void (*)(Canvas&);

// Turns count clockwise from the right, as y grows downwards: around(0.25, 10) is (0, 10), the
// lowest point.
Point around(double turn, double radius) {
    return {std::cos(turn * 2 * std::numbers::pi) * radius, std::sin(turn * 2 * std::numbers::pi) * radius};
}

// A spear between wings.
void vur(Canvas& canvas) {
    canvas.shape({{0, -10}, {1.9, -3}, {1.3, 6}, {0, 9.6}, {-1.3, 6}, {-1.9, -3}});
    for (double side : {1.0, -1.0}) {
        for (int i = 0; i < 3; ++i) {
            // Each feather starts 3.7 lower and is 2.1 shorter than the last: they reach to 10,
            // 7.9 and 5.8.
            double y = -3.4 + i * 3.7, reach = 10 - i * 2.1;
            canvas.plus().shape(
                {{2.9 * side, y}, {reach * side, y - 4.6}, {(reach - 1.0) * side, y - 1.3}, {2.9 * side, y + 2.6}});
        }
    }
}

// A crescent that holds a flame.
void sov(Canvas& canvas) {
    std::vector<Point> crescent;
    for (int i = 0; i <= 30; ++i) crescent.push_back(around(0.25 + (i - 15) * 0.86 / 30, 9.6));
    // Goes back along the inner edge, so that both arcs close into one band. Lifting this edge by
    // 2.3 makes the band thick below, from 5.3 to 9.6, and thin at the tips.
    for (int i = 30; i >= 0; --i) {
        Point inner = around(0.25 + (i - 15) * 0.86 / 30, 7.6);
        crescent.push_back({inner.x * 0.98, inner.y - 2.3});
    }
    canvas.shape(crescent);
    canvas.plus().shape({{0, -8.4}, {2.5, -1.6}, {0, 4.4}, {-2.5, -1.6}});
    for (double side : {1.0, -1.0})
        canvas.plus().shape({{4.7 * side, -5.6}, {6.0 * side, -2.2}, {4.6 * side, 1.0}, {3.6 * side, -2.2}});
}

// A hammer before a wheel.
void roz(Canvas& canvas) {
    std::vector<Point> wheel;
    // Each tooth takes four points, where x holds the offset in turns and y the radius.
    for (int i = 0; i < 12; ++i)
        for (auto [offset, radius] : {Point{-0.028, 8}, {-0.018, 10}, {0.018, 10}, {0.028, 8}})
            wheel.push_back(around(i / 12.0 + offset, radius));
    canvas.shape(wheel);
    std::vector<Point> hole;
    // Runs against the wheel, so the windings cancel out and Cairo's default fill rule leaves a
    // hole. Counting upwards would fill it.
    for (int i = 36; i > 0; --i) hole.push_back(around(i / 36.0, 6.4));
    canvas.plus().shape(hole);
    // Lies within the hole. Its head's corners are 6.37 from the centre, just inside the radius of
    // 6.4, so a larger head would run into the wheel.
    canvas.plus().shape(
        {{-4.6, -4.4}, {4.6, -4.4}, {4.6, -0.6}, {1.1, -0.6}, {1.1, 5.2}, {-1.1, 5.2}, {-1.1, -0.6}, {-4.6, -0.6}});
}

// The last gate, closed.
void cas(Canvas& canvas) {
    std::vector<Point> outer, inner;
    for (int i = 0; i < 6; ++i) outer.push_back(around(i / 6.0 + 1 / 12.0, 10));
    // Reversed like the hole in roz(). The offset of 1/12 turn puts a corner at the top and the
    // bottom.
    for (int i = 6; i > 0; --i) inner.push_back(around(i / 6.0 + 1 / 12.0, 7.6));
    canvas.shape(outer).plus().shape(inner);
    // The mirrored leaf runs the other way, but both still fill: inside the hole the windings add
    // up to +1 and -1, and only 0 stays empty.
    for (double side : {1.0, -1.0})
        canvas.plus().shape({{0.6 * side, -6}, {4.6 * side, -3.6}, {4.6 * side, 3.6}, {0.6 * side, 6}});
}

void starwind(Canvas& canvas) {
    canvas.shape({{3, -9.6}, {4.6, -2.6}, {10, 0}, {4.6, 2.6}, {3, 9.6}, {1.4, 2.6}, {-3, 0}, {1.4, -2.6}});
    for (auto [x, y] : {Point{-10, -4.4}, {-8, 0}, {-10, 4.4}})
        canvas.plus().shape({{x, y - 0.9}, {-0.6 + x * 0.14, y - 0.9}, {-1.4 + x * 0.14, y + 0.9}, {x, y + 0.9}});
}

void solaris(Canvas& canvas) {
    std::vector<Point> dome;
    // Half turns from 0.5 to 1 give the upper half of a circle, moved down by 4 to stand on the
    // horizon.
    for (int i = 0; i <= 20; ++i) dome.push_back({around(0.5 + i / 40.0, 4.8).x, around(0.5 + i / 40.0, 4.8).y + 4});
    canvas.shape(dome);
    for (int i = 0; i < 7; ++i) {
        double turn = 0.5 + i / 12.0;
        // Rays narrow outwards, from 0.036 of a turn to 0.012, and long ones alternate with short
        // ones.
        Point a = around(turn - 0.018, 6.4), b = around(turn + 0.018, 6.4), c = around(turn + 0.006, i % 2 ? 9.6 : 12),
              d = around(turn - 0.006, i % 2 ? 9.6 : 12);
        canvas.plus().shape({{a.x, a.y + 4}, {b.x, b.y + 4}, {c.x, c.y + 4}, {d.x, d.y + 4}});
    }
    canvas.plus().shape({{-10, 5.6}, {10, 5.6}, {10, 7.4}, {-10, 7.4}});
}

void blueComet(Canvas& canvas) {
    canvas.circle({4.6, 4}, 4.4);
    // The tails run the same way round as the circle, so where they overlap it they merge instead
    // of cutting a hole.
    for (double at : {0.0, 1.0, 2.0}) {
        double x = 0.6 + at * 3.3, y = 6.4 - at * 4.4;
        canvas.plus().shape({{x, y},
                             {x - 8.4 + at * 1.1, y - 9.4 + at * 2.2},
                             {x - 6.8 + at * 1.3, y - 10.4 + at * 2.4},
                             {x + 1.5, y - 1.6}});
    }
}

void whiteDwarf(Canvas& canvas) {
    std::vector<Point> inner;
    // Reversed, to turn the disc into a ring; the star inside stays clear of it.
    for (int i = 40; i > 0; --i) inner.push_back(around(i / 40.0, 7.9));
    canvas.circle({0, 0}, 9.6).plus().shape(inner);
    canvas.plus().shape({{0, -6.4}, {1.3, -1.3}, {6.4, 0}, {1.3, 1.3}, {0, 6.4}, {-1.3, 1.3}, {-6.4, 0}, {-1.3, -1.3}});
}

void acmeUniversal(Canvas& canvas) {
    canvas.shape({{0, -10}, {8.8, -5}, {0, 0}, {-8.8, -5}});
    canvas.plus().shape({{-8.8, -3.4}, {-0.8, 1.2}, {-0.8, 10}, {-8.8, 5.2}});
    canvas.plus().shape({{8.8, -3.4}, {8.8, 5.2}, {0.8, 10}, {0.8, 1.2}});
}

struct Emblem {
    Path path;
    std::uint32_t color;
};

const std::map<std::string, Emblem> EMBLEMS = {
    {"VUR", {vur, 0x6BD7FF}},
    {"SOV", {sov, 0xC96BFF}},
    {"ROZ", {roz, 0xFF8A5A}},
    {"CAS", {cas, 0x60F080}},
    {"Starwind", {starwind, 0x7CE8D0}},
    {"Solaris", {solaris, 0xFFC04A}},
    {"BlueComet", {blueComet, 0x5AA8FF}},
    {"WhiteDwarf", {whiteDwarf, 0xE6F0FF}},
    {"AcmeUniversal", {acmeUniversal, 0xF07A60}},
};

// The reference points into the constant table, so it stays valid. Names must match exactly,
// including case.
const Emblem& emblem(const std::string& whose) {
    auto found = EMBLEMS.find(whose);
    if (found == EMBLEMS.end()) throw std::invalid_argument("Nobody sails under the sign of " + whose);
    return found->second;
}

}  // namespace

void drawEmblem(Canvas& canvas, const std::string& whose, Point center, double size) {
    const Emblem& sign = emblem(whose);
    std::uint32_t color = sign.color;
    canvas.at(center, size / 20, 0, [&] {
        sign.path(canvas);
        // One pixel in emblem units: at size 40 the scale is 2 and this is 0.5. It keeps the line
        // widths the same at each size, which must be above 0.
        double pixel = 20 / size;
        canvas.stroke(pixel * 9, {color, 0.06}).stroke(pixel * 5, {color, 0.12}).stroke(pixel * 2.6, {0x02060C, 0.6});
        // Covers the inner halves of the strokes before it, so their glow remains only outside.
        // The close stops at 0.45 and 0.5 make a sharp step from light to dark, like a reflection
        // on metal.
        canvas.fill(Gradient::down(-10, 10,
                                   {{0, {mix(color, 0xFFFFFF, 0.75)}},
                                    {0.45, {mix(color, 0xFFFFFF, 0.2)}},
                                    {0.5, {mix(color, 0x02060C, 0.12)}},
                                    {1, {mix(color, 0x02060C, 0.45)}}}));
        canvas.stroke(pixel, {mix(color, 0xFFFFFF, 0.55), 0.9});
    });
}

std::uint32_t emblemColor(const std::string& whose) {
    return emblem(whose).color;
}
