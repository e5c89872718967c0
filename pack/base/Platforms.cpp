/*
 * Builds the floors of a base as solids, from a small arm to the great hub with its extensions and
 * outpost. The floors get a deck on top first, then slabs, machines and keels below it, in the
 * materials of the given style. Helpers append to the solid they are handed, while larger parts
 * that face outwards are built along the x axis and joined turned. Slabs that hang beneath each
 * other overlap by a unit or more, so a changed height must be followed by the next slab down.
 */
#include "pack/base/Platforms.h"

#include <cmath>
#include <numbers>
#include <string>

#include "pack/base/Ruins.h"
#include "pack/core/Random.h"

namespace {
using std::numbers::pi;
// The hub is 46 cells wide, so HUB_HALF is 414. The extensions take many of their sizes from it,
// but the radius of the outer ring is a number of its own.
constexpr double CELL = 18, HUB_HALF = 23 * CELL;

// Building lots, lanes between them, and warning stripes at the corners.
std::function<void(Spot&)> deckPaint(double half) {
    // Captures by value, because the function is kept in the solid and runs after this call has
    // returned.
    return [half = float(half), yellow = linear(0xB07C2C), black = linear(0x1A1C1E)](Spot& spot) {
        // Paints only faces that look up and lie between 0.4 and 0.8, which picks out the top of
        // the deck slab at 0.6. If addDeck moves that slab, this test must move too.
        if (spot.normal.z < 0.8f || std::fabs(spot.place.z - 0.6f) > 0.2f) return;
        // Lines are counted from the deck's corner, not its middle. With a half of 135 the lots of
        // 90 units fit three times; on the hub, 828 units wide, a strip of 18 remains at the far
        // side.
        float x = spot.place.x + half, y = spot.place.y + half;
        // Distance to the nearest multiple of step: 100 with step 90 is 1.11 steps, 0.11 from the
        // nearest line, which gives 10 units.
        auto toLine = [](float at, float step) { return std::fabs(at / step - std::round(at / step)) * step; };
        float lot = std::min(toLine(x, 90), toLine(y, 90));
        // The factors add up where lines meet. Each lot line is also a cell line, since 90 is 5
        // times 18, so its middle is darkened to 0.42 * 0.74 = 0.31.
        if (lot < 1.3f) spot.color = spot.color * 0.42f;
        if (lot > 3 && lot < 5.6f) spot.color = spot.color * 1.4f;
        if (std::min(toLine(x, 18), toLine(y, 18)) < 0.45f) spot.color = spot.color * 0.74f;
        // The sum is twice the half at a corner, so this marks the four corners: beyond 208 of 270
        // on a platform. On an arm, with a half of 45, the limit would be 28 and the stripes would
        // cover most of the deck, hence the first test.
        if (half > 50 && std::fabs(spot.place.x) + std::fabs(spot.place.y) > half * 2 - 62) {
            // Rounding down keeps the stripes even across zero: -3 gives -1 and black, 3 gives 0
            // and yellow. Plain truncation would make the stripe in the middle twice as wide.
            spot.color = int(std::floor((spot.place.x - spot.place.y) / 7)) % 2 == 0 ? yellow : black;
        }
    };
}

// Machines that stick out beneath the two front edges.
void addWorks(Solid& solid, const Style& s, double half, double depth, int count, int seed) {
    // All draws come from one sequence, so a draw that is added, removed or swapped changes every
    // machine after it. Raising count leaves the earlier machines where they are.
    Random random("works " + std::to_string(seed));
    const Material* materials[] = {&s.wall, &s.steel, &s.dark, &s.paint, &s.vault};
    for (int i = 0; i < count; ++i) {
        double at = random.real(-half * 0.84, half * 0.84), length = random.real(7, 24), top = random.real(-22, -15);
        double out = half - 4 - random.real(0, 6), low = top - random.real(0.15, 0.75) * depth;
        const Material& material = *materials[random.below(5)];
        // Odd machines go to the +y edge and even ones to the +x edge; the other two edges get
        // none.
        if (i % 2) {
            solid.box(at - length, at + length, out - 22, out, low, top, material, 1.8);
        } else {
            solid.box(out - 22, out, at - length, at + length, low, top, material, 1.8);
        }
    }
}

// Lights and low rails along the edges. Tall rails would stick out of the picture at the far corner.
void addRim(Solid& solid, const Style& s, double half, double from, double to) {
    bothSides([&](double side) {
        // The strip is centred 0.4 inside the nominal edge and reaches 0.5 beyond it, so it stands
        // out from the rim, which ends 0.5 inside. The rail stands on the bare rim between the
        // deck's edge and the outer edge.
        double edge = side * (half - 0.4), rail = side * (half - 5);
        solid.box(from, to, edge - 0.9, edge + 0.9, -8.2, -6.8, s.strip);
        solid.box(edge - 0.9, edge + 0.9, from, to, -8.2, -6.8, s.strip);
        solid.box(from, to, rail - 1, rail + 1, 0, 1.8, s.steel, 0.3);
        solid.box(rail - 1, rail + 1, from, to, 0, 1.8, s.steel, 0.3);
    });
}

// The deck slab starts 0.4 below the rim's top, so the two never share a face. The paint belongs
// to the whole solid, which is why deckPaint has to find the deck by height and direction.
void addDeck(Solid& solid, const Style& s, double half, double cut) {
    solid.prism(rectangle(-half + 0.5, half - 0.5, -half + 0.5, half - 0.5, cut), -14, 0, s.rim, 1.6);
    solid.prism(rectangle(-half + 8, half - 8, -half + 8, half - 8, cut), -0.4, 0.6, s.deck);
    solid.paint = {deckPaint(half)};
}

void addKeel(Solid& solid, const Style& s, double radius, double top, double length) {
    // The axis points down, so the first number of each pair is a depth below top and the second a
    // radius.
    solid.lathe({0, 0, top}, {0, 0, -1},
                {{0, radius}, {length * 0.2, radius * 0.92}, {length * 0.3, radius * 0.6}, {length, radius * 0.16}},
                s.wall, 8, 0);
    // At this depth the body has narrowed to about 0.86 of the radius, so a band of 0.95 stays
    // outside it.
    solid.lathe({0, 0, top - length * 0.22}, {0, 0, -1}, {{0, radius * 0.95}, {2.4, radius * 0.9}}, s.strip, 8, 0);
}

// A city that hangs under the hub.
Solid hangingCity(const Style& s) {
    Solid solid;
    double top = -60;
    // Each tier is a share of the hub's half and a depth. The tops come out at -60, -116, -182 and
    // -248, because each tier starts 4 units above the end of the one before; the first starts
    // inside the hub's lowest slab.
    for (auto [size, depth] : {std::pair{0.9, 60.0}, {0.76, 70.0}, {0.6, 70.0}, {0.44, 70.0}}) {
        double r = HUB_HALF * size;
        solid.prism(rectangle(-r, r, -r, r, r * 0.2), top - depth, top,
                    size == 0.76 || size == 0.44 ? s.steel : s.vault, 4, 10);
        for (double side : {-1.0, 1.0}) {
            solid.box(-r * 0.5, r * 0.5, side * r - 1.4, side * r + 1.4, top - depth * 0.6, top - depth * 0.5, s.strip);
            solid.box(side * r - 1.4, side * r + 1.4, -r * 0.5, r * 0.5, top - depth * 0.6, top - depth * 0.5, s.strip);
        }
        // Built around zero and then lowered, since addWorks puts its tops 15 to 22 below zero.
        // After the shift by top + 10 they lie 5 to 12 below the tier's top. The size gives each
        // tier a seed of its own.
        Solid works;
        addWorks(works, s, r, depth, 22, int(size * 100));
        solid.join(works, {{0, 0, top + 10}});
        top -= depth - 4;
    }
    return solid;
}

// Harbours at the left and the right corner.
Solid harbours(const Style& s) {
    Solid solid;
    for (double turn : {-pi / 4, 3 * pi / 4}) {
        Solid harbour;
        // The hub's corner would be 585 from the middle if it were not cut, and the arm runs from
        // about 495 to 605, so it starts beneath the hub.
        double inner = HUB_HALF * 1.34;
        harbour.box(inner - 60, inner + 50, -14, 14, -46, -30, s.steel, 3);
        harbour.prism(polygon(8, 42, inner + 46, 0, pi / 8), -40, -20, s.rim, 3, 3);
        harbour.prism(polygon(8, 34, inner + 46, 0, pi / 8), -21, -19, s.deck);
        harbour.ring({inner + 46, 0, -18.6}, 24, 0.9, s.strip, 40, 0.5, 0, 2 * pi, 4);
        harbour.prism(polygon(8, 26, inner + 46, 0, pi / 8), -76, -38, s.vault, 3, 6);
        harbour.lathe({inner + 46, 0, -74}, {0, 0, -1}, {{0, 18}, {8, 16}, {60, 3}}, s.wall, 8, 0);
        harbour.box(inner + 8, inner + 22, -34, -22, -22, 2, s.cabin, 2);
        solid.join(harbour, Solid::Place::turned(turn));
    }
    return solid;
}

// The keel, with the great reactor.
Solid keel(const Style& s) {
    Solid solid;
    // Starts at -200, within the third tier of the hanging city, and ends at -530, where the
    // beacon peeps out of the tip.
    solid.lathe({0, 0, -200}, {0, 0, -1},
                {{0, 130}, {40, 120}, {60, 84}, {110, 76}, {130, 96}, {170, 92}, {200, 50}, {330, 12}}, s.wall, 12,
                0.2);
    // The glowing belt is 2 to 4 units wider than the body behind it, and the twelve bars below
    // cross it on the outside.
    solid.lathe({0, 0, -262}, {0, 0, -1}, {{0, 86}, {44, 80}}, s.fire, 12, 0);
    for (int i = 0; i < 12; ++i) {
        double a = i * pi / 6, c = std::cos(a), t = std::sin(a);
        solid.tube({{c * 92, t * 92, -255}, {c * 86, t * 86, -315}}, {6}, s.steel, 6, 0);
        // Every third angle lies on an axis, so the four braces start near the middles of the
        // hub's edges. The three radii belong to the three points.
        if (i % 3 == 0) {
            solid.tube(
                {{c * HUB_HALF * 0.95, t * HUB_HALF * 0.95, -70}, {c * 240, t * 240, -230}, {c * 90, t * 90, -340}},
                {15, 12, 8}, s.steel, 8, 0.2);
        }
    }
    solid.ball({0, 0, -535}, 9, s.beacon, 10, 7);
    return solid;
}

// A ring around everything.
Solid outerRing(const Style& s) {
    Solid solid;
    double radius = 672;
    solid.ring({0, 0, -120}, radius, 17, s.vault, 120, 0.9, 0, 2 * pi, 8);
    solid.ring({0, 0, -120}, radius + 16.6, 2, s.strip, 120, 0.6, 0, 2 * pi, 4);
    for (int i = 0; i < 24; ++i) {
        Solid part;
        // Blocks stand 15 degrees apart and every third is large. Of those, the ones on the axes
        // are painted and the ones on the diagonals get a spoke that runs in beneath the hub's
        // corners.
        bool large = i % 3 == 0;
        part.box(radius - (large ? 30 : 22), radius + (large ? 26 : 20), -(large ? 34 : 13), large ? 34 : 13, -146, -95,
                 i % 6 == 0 ? s.paint : s.wall, 5);
        if (large) part.box(radius - 18, radius + 14, -20, 20, -96, -78, s.cabin, 3);
        if (i % 6 == 3) part.box(HUB_HALF * 0.8, radius - 28, -6, 6, -126, -114, s.steel, 2);
        solid.join(part, Solid::Place::turned(i * pi / 12));
    }
    return solid;
}

}  // namespace

Solid platformArm(const Style& s) {
    Solid solid;
    double half = 2.5 * CELL;
    addDeck(solid, s, half, 4);
    solid.box(-half, half, -half * 0.5, half * 0.5, -23, -13, s.dark, 2);
    solid.box(-half * 0.5, half * 0.5, -half, half, -23, -13, s.dark, 2);
    addRim(solid, s, half, -half * 0.7, half * 0.7);
    return solid;
}

Solid platform(const Style& s, Lights lights) {
    Solid solid;
    double half = 7.5 * CELL;
    addDeck(solid, s, half, 9);
    // Each piece is 0.56 of the half long and starts 0.6 after the last, which leaves gaps of 5.4
    // units between the rails.
    for (double from : {-0.88, -0.28, 0.32}) addRim(solid, s, half, half * from, half * (from + 0.56));
    solid.prism(rectangle(-half + 14, half - 14, -half + 14, half - 14, 20), -38, -13, s.vault, 2.4, 2.4);
    solid.prism(rectangle(-half * 0.64, half * 0.64, -half * 0.64, half * 0.64, 20), -76, -36, s.steel, 3, 6);
    solid.prism(rectangle(-half * 0.4, half * 0.4, -half * 0.4, half * 0.4, 14), -102, -74, s.vault, 3, 5);
    bothSides([&](double side) {
        double out = side * half * 0.64;
        solid.box(-half * 0.34, half * 0.34, out - 1, out + 1, -60, -55, s.strip);
        solid.box(out - 1, out + 1, -half * 0.34, half * 0.34, -60, -55, s.strip);
    });
    // The seed differs with the lights, so the two kinds of platform don't have the same machines.
    addWorks(solid, s, half, 26, 12, lights == Lights::RING ? 2 : 1);
    addKeel(solid, s, half * 0.2, -100, 46);
    if (lights == Lights::RING) {
        solid.ring({0, 0, 0.9}, half * 0.8, 1, s.strip, 64, 0.5, 0, 2 * pi, 4);
    } else {
        // With a half of 135 the strips at -45 and 45 run right along two of the dark lot lines
        // that deckPaint draws.
        for (double side : {-1.0, 1.0})
            solid.box(-half + 26, half - 26, side * 45 - 0.5, side * 45 + 0.5, 0.4, 1, s.strip);
    }
    return solid;
}

// Makes its own deck instead of calling addDeck, so no lots or stripes are painted. With the level
// the corner posts rise by 1.6 and the underside sinks by 2; the tip below must use the same term
// to stay attached.
Solid pylonBase(const Style& s, int level) {
    Solid solid;
    double half = 2.3 * CELL;
    solid.prism(rectangle(-half, half, -half, half, 13), -12, 0, s.rim, 2, 2);
    solid.prism(rectangle(-half + 6, half - 6, -half + 6, half - 6, 11), -0.4, 0.6, s.deck);
    storey(solid, s, 29, 0, 4.5, s.steel, 0.9);
    solid.ring({0, 0, 4.2}, 26.5, 0.9, s.strip, 32, 0.6, 0, 2 * pi, 4);
    for (int i = 0; i < 4; ++i) {
        double a = i * pi / 2 + pi / 4, x = std::cos(a), y = std::sin(a);
        solid.box(x * 40 - 4, x * 40 + 4, y * 40 - 4, y * 40 + 4, -14, 3 + level * 1.6, s.paint, 1.2);
    }
    solid.prism(polygon(8, 26, 0, 0, pi / 8), -32 - level * 2, -11, s.vault, 2, 5);
    solid.lathe({0, 0, -31.0 - level * 2}, {0, 0, -1}, {{0, 14}, {6, 12}, {26, 3}}, s.wall, 8, 0);
    return solid;
}

Solid destroyedPylon(const Style& s, int level) {
    Solid solid = pylonBase(s, level);
    // Gives harm something to leave standing. For size 40 its stumps end at 24.5 at most, just
    // under this storey's top of 26. The level serves as the seed.
    storey(solid, s, 24, 4, 26, s.wall, 0.9);
    harm(solid, Harm::Destroyed, 40, level);
    return solid;
}

Solid hub(const Style& s) {
    Solid solid;
    double half = HUB_HALF;
    addDeck(solid, s, half, 26);
    // Makes six pieces, the last from 0.625. The next would start at 0.93, so small rounding
    // errors in the sum can't change the count.
    for (double from = -0.9; from < 0.8; from += 0.305) addRim(solid, s, half, half * from, half * (from + 0.27));
    solid.prism(rectangle(-half + 12, half - 12, -half + 12, half - 12, 34), -46, -13, s.vault, 3, 3);
    solid.prism(rectangle(-half + 30, half - 30, -half + 30, half - 30, 40), -72, -44, s.steel, 3, 6);
    addWorks(solid, s, half, 44, 64, 3);
    for (int i = 0; i < 7; ++i) {  // buttresses under the front edges
        double at = -half * 0.78 + i * half * 0.26;
        solid.stack(
            {{{half - 26, at - 7, -14}, {half - 26, at + 7, -14}, {half - 3, at + 7, -14}, {half - 3, at - 7, -14}},
             {{half - 34, at - 4, -88}, {half - 34, at + 4, -88}, {half - 27, at + 4, -88}, {half - 27, at - 4, -88}}},
            s.wall);
        solid.stack(
            {{{at - 7, half - 26, -14}, {at + 7, half - 26, -14}, {at + 7, half - 3, -14}, {at - 7, half - 3, -14}},
             {{at - 4, half - 34, -88}, {at + 4, half - 34, -88}, {at + 4, half - 27, -88}, {at - 4, half - 27, -88}}},
            s.wall);
    }
    // Streets of light that lead to the middle, where the command center stands.
    solid.ring({0, 0, 0.9}, 170, 1.3, s.strip, 96, 0.5, 0, 2 * pi, 4);
    for (int i = 0; i < 4; ++i) {
        Solid street;
        for (double side : {-1.0, 1.0}) street.box(176, half - 20, side * 9 - 0.7, side * 9 + 0.7, 0.4, 1.1, s.strip);
        solid.join(street, Solid::Place::turned(i * pi / 2));
    }
    return solid;
}

Solid hubExtension(const Style& s, int number) {
    // The number is used as an index without a check, so it must be 0 to 3. The order matters, as
    // the keel starts inside the hanging city.
    constexpr Solid (*EXTENSIONS[])(const Style&) = {hangingCity, harbours, keel, outerRing};
    return EXTENSIONS[number](s);
}

Solid hubCorner(const Style& s) {
    Solid solid;
    double x = -27.5 * CELL, y = -21.5 * CELL;  // the cell by which the client sorts this sprite
    solid.prism(rectangle(x - 44, x + 44, y - 44, y + 44, 12), -62, -46, s.rim, 2, 4);
    solid.prism(rectangle(x - 36, x + 36, y - 36, y + 36, 10), -46.4, -45.4, s.deck);
    // The bridge ends at x = -405, a little beneath the hub, whose edge is at -414.
    solid.box(x + 30, x + 90, y - 9, y + 9, -60, -50, s.steel, 2);
    for (double side : {-1.0, 1.0}) {
        solid.lathe({x - 16, y + side * 17, -45.4}, {0, 0, 1}, {{0, 12}, {3, 13}, {22, 13}, {28, 8}}, s.wall, 14, 0.4);
        solid.lathe({x - 16, y + side * 17, -34}, {0, 0, 1}, {{0, 13.4}, {3, 13.4}}, s.strip, 14, 0.4);
        solid.box(x + 10, x + 30, y + side * 18 - 9, y + side * 18 + 9, -45.6, -26, s.cabin, 2);
    }
    solid.lathe({x, y, -62}, {0, 0, -1}, {{0, 30}, {14, 26}, {50, 4}}, s.steel, 8, 0);
    return solid;
}
