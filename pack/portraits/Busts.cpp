/*
 * Builds the solids of helmeted busts for portraits. For a race, bust looks up its entry in RACES,
 * turns a row of colours into a Suit of materials, adds body and chest, and calls the race's own
 * builder for the helmet; Zido and Reruda have fixed colours and bypass the table. All parts go
 * into one Solid and share its coordinates: x points forward, y to the side and z up. The variant
 * selects the colours and the extras, while lightOf and rimOf give the light and rim values that
 * belong to the same names.
 */
#include "pack/portraits/Busts.h"

#include <map>
#include <stdexcept>
#include <vector>

namespace {

constexpr double PI = 3.141592653589793;
constexpr Vec UP{0, 0, 1};
// The plates and balls of the helmets are placed around this point, but ear cups, antennas, horns
// and boxes use absolute coordinates. Moving it would pull the helmets away from those parts.
constexpr Vec HEAD_MIDDLE{0, 0, 40};

struct Range {
    double from;
    double to;
};

struct Suit {
    Material shell, dark, paint, trim, pane, lamp;
};

// The first four colours come in the order of a Dye. The pane has no parameter, as its colour is
// the same for every suit, and the light colours only the lamp.
Suit suit(int shell, int dark, int paint, int trim, int light) {
    Suit made{plated(shell, 0.55, 26, 26, 0.6), plated(dark, 0.5, 24, 14, 0.7),  plated(paint, 0.6, 26, 26, 0.4),
              plated(trim, 0.9, 26, 20, 0.3),   plated(0x06121C, 2.2, 70, 9, 0), lamp(light, 2.2)};
    made.pane.edges = 0.3f;
    return made;
}

// A piece of a shell around a centre. Azimuth and height are angles in radians; 0 is straight ahead.
void shell(Solid& s, Vec center, double radius, Range azimuth, Range height, const Material& material, double thick,
           Vec scale, int columns = 16, int rows = 7) {
    // One ring is the closed outline of the plate at one azimuth. Stacking the rings from
    // azimuth.from to azimuth.to gives a plate with real thickness.
    std::vector<Solid::Ring> rings;
    for (int i = 0; i < columns; ++i) {
        // Both ends of the range are included, hence the division by columns - 1. Columns and rows
        // must therefore be at least 2; with 1 the division is zero by zero and the points are not
        // numbers.
        double a = azimuth.from + (azimuth.to - azimuth.from) * i / (columns - 1);
        Solid::Ring outer, inner;
        for (int k = 0; k < rows; ++k) {
            double e = height.from + (height.to - height.from) * k / (rows - 1);
            // The scale stretches each axis, and so the thickness too. With radius 20.3, thickness
            // 0.9 and a scale of 1.06 by 0.88, the outer surface lies 21.2 * 1.06 = 22.5 units
            // ahead of the centre but only 18.7 to its side.
            Vec out = Vec{std::cos(e) * std::cos(a), std::cos(e) * std::sin(a), std::sin(e)} * scale;
            outer.push_back(center + out * float(radius + thick));
            // The inner surface lies one unit below the given radius, before scaling, so a plate
            // sinks a little into what it covers instead of floating above it.
            inner.push_back(center + out * float(radius - 1));
        }
        // The inner points go in backwards, so that the outline runs up the outside and down the
        // inside. In the same order as the outer ones they would make it cross itself. Seven rows
        // give 14 points.
        outer.insert(outer.end(), inner.rbegin(), inner.rend());
        rings.push_back(outer);
    }
    s.stack(rings, material, 0.5);
}

// An upright body with an oval cross-section.
void column(Solid& s, Vec foot, const Solid::Profile& profile, double depth, const Material& material) {
    std::vector<Solid::Ring> rings;
    for (auto [z, radius] : profile) {
        Solid::Ring ring;
        // 32 steps of a sixteenth of PI make one full turn, and the first point isn't repeated at
        // the end. The depth narrows the body from front to back only.
        for (int i = 0; i < 32; ++i) {
            double angle = i * PI / 16;
            ring.push_back(foot + Vec{std::cos(angle) * radius * depth, std::sin(angle) * radius, z});
        }
        rings.push_back(ring);
    }
    s.stack(rings, material, 0.3);
}

void body(Solid& s, const Suit& suit) {
    s.lathe({-2, 0, 6}, UP, {{0, 15}, {9, 12.4}, {18, 12}}, suit.dark, 20, 0.4);
    s.ring({0, 0, 18.6}, 15.2, 2.0, suit.shell, 34);
    s.ring({0, 0, 15.4}, 16.2, 2.0, suit.dark, 34);
    s.ring({0, 0, 12.2}, 17.2, 2.0, suit.shell, 34);
    // The foot is at -46 and the profile is 55 high, so the body ends at a height of 9. The neck
    // above starts at 6, and this overlap leaves no gap between them.
    column(s, {-3, 0, -46}, {{0, 31}, {16, 35}, {32, 34.5}, {43, 28}, {50, 19}, {55, 14}}, 0.60, suit.dark);
}

void chest(Solid& s, Material plate, Material stripe) {
    // Both materials are passed by value, so the change stays in these plates and the suit keeps
    // its shine for the other parts.
    plate.shine = stripe.shine = 0.1f;  // less shine: these plates lie flat under the lamp
    Vec middle{-3, 0, -12}, size{21.5, 33, 27};
    // The radius is 1 and the size does the scaling. The inner radius is thus 0 and all inner
    // points fall on the middle, so the chest is a filled wedge, not a thin plate.
    shell(s, middle, 1, {-0.75, 0.75}, {-1.0, 0.72}, plate, 0.05, size, 18, 11);
    // The stripe has twice the plate's thickness, which puts it (0.10 - 0.05) * 21.5, or about 1.1
    // units, in front of the plate.
    shell(s, middle, 1, {-0.06, 0.06}, {-1.0, 0.66}, stripe, 0.10, size, 3, 11);
}

void layeredShoulders(Solid& s, const Material& low, const Material& middle, const Material& top,
                      const Material& lamp) {
    for (double side : {1.0, -1.0}) {
        const Material* layers[] = {&low, &middle, &top};
        const double radius[] = {17, 16.6, 15}, height[] = {-13, -7.5, -1.5};
        for (int i = 0; i < 3; ++i) {
            // Each layer sits higher and nearer the neck than the last: the distances to the side
            // are 30.5, 28.9 and 27.3. The radii shrink too, so the edge of the lower layer stays
            // visible.
            Vec place{-4, side * (30.5 - i * 1.6), height[i]};
            s.ball(place, radius[i], *layers[i], 26, 12, 0.72, 0.02);
            s.ring(place, radius[i] + 0.2, 1.2, low, 30);
        }
        // The side multiplies only the middle of the lamp, so the lower bound comes first on both
        // sides: 10.6 to 17.4 and -17.4 to -10.6.
        s.box(16.4, 19.5, side * 14 - 3.4, side * 14 + 3.4, -9, -7, lamp);
    }
}

// The distance y has to suit the width of the helmet, so narrower and wider helmets than the
// default pass their own.
void earCups(Solid& s, const Suit& suit, double y = 16.5) {
    for (double side : {1.0, -1.0}) {
        Vec out{0, side, 0};
        s.lathe({-1, side * y, 38}, out, {{0, 8.5}, {3, 8.5}, {4.4, 6.4}, {4.4, 4}}, suit.dark, 16, 0.3);
        // The lamp starts 4.1 out, just inside the cup's end at 4.4, and its radius of 3.6 fits
        // the opening of 4.
        s.lathe({-1, side * (y + 4.1), 38}, out, {{0, 3.6}, {0.8, 3.6}}, suit.lamp, 12, 0);
    }
}

void antenna(Solid& s, const Suit& suit, double side) {
    s.lathe({-4, side * 20, 42}, {-0.25, side * 0.2, 1}, {{0, 1.6}, {6, 1.2}, {26, 0.5}}, suit.dark, 6, 0);
    // The position of the tip is worked out by hand from the rod's start, direction and length.
    // Whoever changes the rod must move the ball as well.
    s.ball({-10.6, side * 25.2, 67}, 1.6, suit.lamp, 8, 5);
}

// The navy of the VUR: smooth helmets with wide panes.
void terran(Solid& s, const Suit& suit, int variant) {
    // All plates share this scale, so they follow one oval, and its height matches the 1.12 given
    // to the ball beneath.
    Vec size{1.06, 0.88, 1.12};
    s.ball(HEAD_MIDDLE, 20, suit.shell, 30, 22, 1.12);
    shell(s, HEAD_MIDDLE, 20.3, {-1.25, 1.25}, {-0.30, 0.42}, suit.pane, 0.9, size, 22, 9);
    // The bands meet edge to edge: the pane ends at 0.42, the lamp runs from there to 0.50 and the
    // dark brow goes on from 0.50. Moving one limit means moving its neighbour's.
    shell(s, HEAD_MIDDLE, 20.6, {-1.3, 1.3}, {0.42, 0.50}, suit.lamp, 0.9, size, 22, 3);
    shell(s, HEAD_MIDDLE, 20.5, {-1.35, 1.35}, {0.50, 0.74}, suit.dark, 1.6, size, 20, 4);
    shell(s, HEAD_MIDDLE, 20.6, {-0.95, 0.95}, {-1.1, -0.36}, suit.dark, 2.0, size, 16, 6);
    shell(s, HEAD_MIDDLE, 22.4, {-0.34, 0.34}, {-0.95, -0.42}, suit.shell, 1.2, size, 6, 5);
    for (double at : {-0.2, 0.0, 0.2})
        shell(s, HEAD_MIDDLE, 23.4, {at - 0.035, at + 0.035}, {-0.85, -0.5}, suit.pane, 0.7, size, 3, 4);
    // Heights beyond PI / 2, about 1.57, pass over the crown and down the back of the head,
    // because the cosine turns negative. This strip ends 0.73 radians, or 42 degrees, behind the
    // top.
    shell(s, HEAD_MIDDLE, 20.8, {-0.16, 0.16}, {0.72, 2.3}, suit.paint, 1.7, size, 6, 14);
    earCups(s, suit);
    if (variant % 2) antenna(s, suit, 1);
}

void oberan(Solid& s, const Suit& suit, int variant) {
    Vec size{1.0, 0.97, 1.26};
    s.ball(HEAD_MIDDLE, 20, suit.shell, 30, 22, 1.26);
    shell(s, HEAD_MIDDLE, 20.4, {-1.1, 1.1}, {-0.16, 0.20}, suit.pane, 1.0, size, 26, 6);
    shell(s, HEAD_MIDDLE, 20.6, {-1.1, 1.1}, {0.20, 0.25}, suit.lamp, 1.0, size, 22, 3);
    shell(s, HEAD_MIDDLE, 20.4, {-0.55, 0.55}, {-1.15, -0.22}, suit.paint, 1.8, size, 12, 8);
    shell(s, HEAD_MIDDLE, 20.4, {0.62, 1.1}, {-0.95, -0.24}, suit.dark, 1.5, size, 8, 6);
    // The mirrored range has its ends swapped as well as negated, so that azimuths rise here as
    // they do on the other side.
    shell(s, HEAD_MIDDLE, 20.4, {-1.1, -0.62}, {-0.95, -0.24}, suit.dark, 1.5, size, 8, 6);
    // The crest runs over the crown to 2.5 and needs 18 rows to look round. Odd variants have the
    // taller one.
    shell(s, HEAD_MIDDLE, 20.4, {-0.045, 0.045}, {0.34, 2.5}, suit.paint, variant % 2 ? 5.5 : 3.4, size, 3, 18);
    earCups(s, suit, 15.4);
    // Variants 2, 3, 6 and 7 have the antenna. This differs from the test for the crest, so four
    // consecutive variants show every combination of the two.
    if (variant % 4 > 1) antenna(s, suit, -1);
}

void thanerian(Solid& s, const Suit& suit, int variant) {
    Vec size{1.08, 0.94, 1.08};
    s.ball(HEAD_MIDDLE, 20, suit.shell, 30, 22, 1.08);
    shell(s, HEAD_MIDDLE, 20.2, {-1.15, 1.15}, {0.02, 0.36}, suit.pane, 0.9, size, 22, 6);
    // This slit ends at 0.015, right under the pane that starts at 0.02, and the two together form
    // a T. The cheeks start at 0.22 and leave its edge at 0.17 free.
    shell(s, HEAD_MIDDLE, 20.2, {-0.17, 0.17}, {-1.0, 0.015}, suit.pane, 0.9, size, 5, 8);
    for (double side : {1.0, -1.0}) {
        Range cheek = side > 0 ? Range{0.22, 1.25} : Range{-1.25, -0.22};
        shell(s, HEAD_MIDDLE, 20.4, cheek, {-1.05, -0.04}, suit.paint, 2.2, size, 12, 8);
        Range lit = side > 0 ? Range{0.42, 1.0} : Range{-1.0, -0.42};
        // The cheek's surface is at 20.4 + 2.2 = 22.6. The strip reaches from 21.8 to 23.5 before
        // scaling, so it is rooted in the cheek and stands out by 0.9.
        shell(s, HEAD_MIDDLE, 22.8, lit, {-0.42, -0.36}, suit.lamp, 0.7, size, 8, 3);
    }
    shell(s, HEAD_MIDDLE, 20.4, {-1.3, 1.3}, {0.38, 0.72}, suit.dark, 2.4, size, 20, 5);
    if (variant % 2) shell(s, HEAD_MIDDLE, 20.6, {-0.3, 0.3}, {0.8, 1.9}, suit.paint, 1.4, size, 8, 9);
    earCups(s, suit, 17.6);
}

// The Zavovovudiv: grown shells, horns and a light behind the mask.
void collar(Solid& s, const Suit& suit) {
    for (double side : {1.0, -1.0}) {
        for (int i = 0; i < 4; ++i) {
            // The horns get shorter towards the shoulder: y goes from 17 to 36.5 while reach falls
            // from 30 to 15. The four radii belong to the four points and taper to a tip.
            double y = 17.0 + i * 6.5, reach = 30.0 - i * 5;
            s.tube({{-14, side * y, -4},
                    {-20, side * (y + 5), 12},
                    {-17, side * (y + 6), reach},
                    {-8, side * (y + 3), reach + 9}},
                   {4.4, 3.8, 2.4, 0.5}, i % 2 ? suit.trim : suit.shell, 8, 0.3, 0.6);
        }
    }
}

void malus(Solid& s, const Suit& suit, int variant) {
    Vec size{1.0, 0.86, 1.2};
    s.ball(HEAD_MIDDLE, 20, suit.dark, 30, 22, 1.2);
    shell(s, HEAD_MIDDLE, 20.2, {-0.95, 0.95}, {-1.2, 0.85}, suit.trim, 1.6, size, 20, 14);
    for (double side : {1.0, -1.0}) {
        Range eye = side > 0 ? Range{0.14, 0.62} : Range{-0.62, -0.14};
        // The mask's surface is at 20.2 + 1.6 = 21.8 and the eye's at 22.4, so the eyes stay
        // visible. A thicker mask would swallow them.
        shell(s, HEAD_MIDDLE, 21.6, eye, {0.04, 0.16}, suit.lamp, 0.8, size, 7, 4);
        s.tube({{2, side * 13, 56}, {0, side * 22, 64}, {8, side * 27, 74}, {20, side * 25, 80}}, {4.2, 3.6, 2.4, 0.4},
               suit.shell, 9);
        // Odd variants have a second, thinner pair of horns behind the first.
        if (variant % 2)
            s.tube({{-6, side * 12, 57}, {-14, side * 18, 68}, {-14, side * 20, 80}}, {3, 2.2, 0.4}, suit.trim, 8);
    }
    shell(s, HEAD_MIDDLE, 21.7, {-0.04, 0.04}, {-0.9, -0.12}, suit.dark, 0.8, size, 3, 6);
    shell(s, HEAD_MIDDLE, 21.7, {-0.05, 0.05}, {0.3, 0.9}, suit.lamp, 0.8, size, 3, 6);
    collar(s, suit);
}

void veil(Solid& s, const Suit& suit, int variant) {
    s.ball(HEAD_MIDDLE, 17.5, suit.pane, 26, 18, 1.16);
    Vec hood{1.12, 1.0, 1.26};
    // The hood goes round the back from 0.62 to 5.66, which is 2 * PI - 0.62, and so leaves an
    // opening in front. The next piece closes that opening above a height of 0.66 and overlaps the
    // hood by 0.04 on both sides.
    shell(s, HEAD_MIDDLE + Vec{-2, 0, 1}, 21.5, {0.62, 5.66}, {-1.2, 1.5}, suit.shell, 1.6, hood, 36, 18);
    shell(s, HEAD_MIDDLE + Vec{-2, 0, 1}, 21.8, {-0.66, 0.66}, {0.66, 1.5}, suit.shell, 1.4, hood, 14, 9);
    shell(s, HEAD_MIDDLE + Vec{-2, 0, 1}, 22.6, {-0.7, 0.7}, {0.60, 0.72}, suit.trim, 1.6, hood, 16, 3);
    for (double at : {-0.34, 0.0, 0.34}) {
        // The middle strip reaches lower than its neighbours. The values come straight from
        // literals, so the comparison with 0 is exact.
        double foot = at == 0 ? -0.75 : -0.5;
        shell(s, HEAD_MIDDLE, 18.2, {at - 0.03, at + 0.03}, {foot, variant % 2 ? 0.30 : 0.5}, suit.lamp, 0.5,
              {1, 1, 1.16}, 3, 10);
    }
    collar(s, suit);
}

void sototh(Solid& s, const Suit& suit, int variant) {
    Vec size{1.0, 0.84, 1.1};
    s.ball(HEAD_MIDDLE, 19.5, suit.shell, 30, 20, 1.1);
    std::vector<Solid::Oval> crest{
        {8, 9, 58, 3, 6}, {-4, 13, 62, 7, 12}, {-20, 12, 68, 8, 12}, {-36, 7, 74, 6, 8}, {-46, 1, 79, 1, 1}};
    s.oval(crest, suit.paint, 18);
    shell(s, HEAD_MIDDLE, 20, {-1.2, 1.2}, {-0.25, 0.62}, suit.trim, 1.4, size, 20, 8);
    struct Eye {
        double azimuth, height;
    };
    std::vector<Eye> eyes{{-0.34, 0.12}, {0.34, 0.12}, {0, 0.40}};
    // The fourth eye spans heights from -0.17 to -0.03. That keeps it on the mask, which starts at
    // -0.25, and above the dark stripes, which end at -0.35.
    if (variant % 2) eyes.push_back({0, -0.10});
    for (auto [azimuth, height] : eyes)
        shell(s, HEAD_MIDDLE, 21.3, {azimuth - 0.08, azimuth + 0.08}, {height - 0.07, height + 0.07}, suit.lamp, 0.7,
              size, 6, 5);
    for (double at : {-0.5, -0.25, 0.0, 0.25, 0.5})
        shell(s, HEAD_MIDDLE, 20, {at - 0.07, at + 0.07}, {-1.15, -0.35}, suit.dark, 1.6, size, 4, 8);
    collar(s, suit);
}

// The Ziriraza: welders' masks, rivets and filters.
void slabs(Solid& s, const Suit& suit) {
    for (double side : {1.0, -1.0}) {
        // Box bounds go from low to high, so the left side needs its own pair, -46 to -20, and not
        // the right one times -1. The upper slab starts at 2, inside this one, which ends at 3.
        s.box(-20, 12, side > 0 ? 20 : -46, side > 0 ? 46 : -20, -12, 3, suit.shell, 4);
        s.box(-17, 9, side > 0 ? 24 : -42, side > 0 ? 42 : -24, 2, 9, suit.paint, 3);
        // The rivets start at 8.6, slightly below the slab's top at 9, so that they don't hover
        // over it.
        for (double x : {-12.0, 4.0})
            for (double y : {28.0, 38.0}) s.lathe({x, side * y, 8.6}, UP, {{0, 2}, {1.4, 1.6}}, suit.trim, 6, 0);
    }
}

void aresMagna(Solid& s, const Suit& suit, int variant) {
    s.ball(HEAD_MIDDLE + Vec{-3, 0, 2}, 19.5, suit.dark, 26, 18, 1.1);
    // Both outlines list their six corners in the same order, the rear one first. Corners with the
    // same index belong together, so reordering one outline alone would twist the mask.
    s.stack({{{4, -17, 58}, {4, 17, 58}, {4, 19, 40}, {4, 14, 19}, {4, -14, 19}, {4, -19, 40}},
             {{19, -13, 55}, {19, 13, 55}, {22, 14.5, 40}, {18, 9, 21}, {18, -9, 21}, {22, -14.5, 40}}},
            suit.shell);
    s.box(20.4, 22.6, -11, 11, 41.5, 47.5, suit.pane, 0.6);
    // The lamp lies within the pane's outline and reaches 0.4 further forward, to 23 against 22.6,
    // which keeps it visible.
    s.box(21.6, 23, -9, 9, 43.4, 45.4, suit.lamp);
    for (double z : {25.0, 29.0, 33.0}) s.box(19, 21.4, -6.4, 6.4, z, z + 2, suit.dark);
    s.box(-16, 13, -16, 16, 55, 65, suit.paint, 5);
    if (variant % 2) s.box(-12, 8, -3, 3, 63, 70, suit.trim, 1.6);
    for (double y : {-15.0, 15.0}) s.lathe({19.4, y * 0.8, 51}, {1, 0, 0}, {{0, 1.8}, {1.8, 1.4}}, suit.trim, 6, 0);
    slabs(s, suit);
}

void lacerta(Solid& s, const Suit& suit, int variant) {
    Vec size{1.02, 0.9, 1.06};
    s.ball(HEAD_MIDDLE, 19.5, suit.shell, 28, 20, 1.06);
    for (double side : {1.0, -1.0}) {
        Range pane = side > 0 ? Range{0.10, 0.95} : Range{-0.95, -0.10};
        shell(s, HEAD_MIDDLE, 20, pane, {0.02, 0.40}, suit.pane, 1.6, size, 10, 6);
        Range lit = side > 0 ? Range{0.22, 0.78} : Range{-0.78, -0.22};
        shell(s, HEAD_MIDDLE, 21.4, lit, {0.16, 0.21}, suit.lamp, 0.8, size, 8, 3);
        s.lathe({15, side * 10, 27}, {0.75, side * 0.5, -0.45}, {{0, 5}, {9, 5.6}, {12, 5.6}, {12, 4}}, suit.trim, 12,
                0.2);
        s.tube({{10, side * 14, 22}, {6, side * 24, 14}, {-6, side * 27, 4}}, {2.6}, suit.dark, 8);
    }
    s.stack({{{12, -9, 38}, {12, 9, 38}, {12, 11, 22}, {12, -11, 22}},
             {{28, -5, 34}, {28, 5, 34}, {27, 6, 25}, {27, -6, 25}}},
            suit.paint);
    for (int i = 0; i < (variant % 2 ? 5 : 4); ++i) {
        // Fins are 0.24 long and start 0.36 apart, which leaves gaps of 0.12. The first starts at
        // 0.75; the fifth, for odd variants, ends at 2.43 behind the crown. They get thinner on
        // the way, from 5.2 down to 2.8.
        double at = 0.75 + i * 0.36;
        shell(s, HEAD_MIDDLE, 19.8, {-0.1, 0.1}, {at, at + 0.24}, suit.paint, 5.2 - i * 0.6, size, 3, 5);
    }
    slabs(s, suit);
}

void regula(Solid& s, const Suit& suit, int variant) {
    Vec size{1.04, 0.88, 1.12};
    s.ball(HEAD_MIDDLE, 19.5, suit.shell, 28, 20, 1.12);
    shell(s, HEAD_MIDDLE, 19.8, {-0.62, 0.62}, {-0.62, 0.34}, suit.pane, 1.2, size, 16, 9);
    for (int i = -2; i <= 2; ++i) {
        double at = i * 0.22;
        // The five bars get shorter to the sides: their tops are at 0.26 in the middle, then 0.21
        // and 0.16. Their surface at 21.4 is above the pane's at 21.0.
        shell(s, HEAD_MIDDLE, 20.8, {at - 0.045, at + 0.045}, {-0.50, 0.26 - std::abs(i) * 0.05}, suit.lamp, 0.6, size,
              3, 8);
    }
    shell(s, HEAD_MIDDLE, 19.8, {-1.15, 1.15}, {0.34, 0.56}, suit.paint, 3.4, size, 18, 4);
    shell(s, HEAD_MIDDLE, 19.8, {-0.42, 0.42}, {-1.25, -0.62}, suit.trim, 2.6, size, 10, 6);
    for (double side : {1.0, -1.0}) {
        Range cheek = side > 0 ? Range{0.62, 1.25} : Range{-1.25, -0.62};
        shell(s, HEAD_MIDDLE, 19.8, cheek, {-0.95, 0.30}, suit.paint, 2.0, size, 8, 9);
        s.lathe({0, side * 18, 38}, {0, side, 0}, {{0, 6}, {3, 6}, {4, 4.4}}, suit.trim, 6, 0);
    }
    s.lathe({0, 0, 51}, UP, {{0, 17.4}, {5, 17}, {6, 15}}, suit.trim, 24, 0.3);
    int points = variant % 2 ? 9 : 7;
    for (int i = 0; i < points; ++i) {
        // Subtracting half of points - 1 centres the crown on the front. Seven points are 0.37
        // apart and go from -1.11 to 1.11, so the back stays bare.
        double angle = (i - (points - 1) / 2.0) * 2.6 / points;
        // The middle point is 12 high, and the outermost of seven about 8.
        double height = 5 + 7 * std::cos(angle);
        Solid point;
        point.stack({{{-1.2, -3.6, 0}, {1.2, -3.6, 0}, {1.2, 3.6, 0}, {-1.2, 3.6, 0}},
                     {{0.4, -1.0, height}, {1.8, -1.0, height}, {1.8, 1.0, height}, {0.4, 1.0, height}}},
                    suit.trim);
        // The point is built at the origin, facing forward, and only then turned and moved to a
        // circle of radius 15.4. That is why it needs a Solid of its own first. Its base at 54 is
        // sunk into the band around the head.
        s.join(point, Solid::Place::turned(angle, {std::cos(angle) * 15.4, std::sin(angle) * 15.4, 54}));
    }
    slabs(s, suit);
}

// The machines that the empire left behind.
void castovar(Solid& s, const Suit& worn, int) {
    Suit suit = worn;  // dull: the armour of Castovar's machines reflects little
    suit.shell.shine = suit.dark.shine = 0.03f;
    s.lathe({-2, 0, 18}, UP, {{0, 12}, {6, 19}, {26, 21}, {40, 15}, {46, 8}}, suit.shell, 8, 0);
    s.stack({{{12, -10, 57}, {12, 10, 57}, {12, 14, 40}, {12, 7, 20}, {12, -7, 20}, {12, -14, 40}},
             {{22, -6, 53}, {22, 6, 53}, {23, 9, 40}, {21, 4, 24}, {21, -4, 24}, {23, -9, 40}}},
            suit.dark);
    s.box(21.4, 24, -8, 8, 41, 43, suit.lamp);
    s.box(21.4, 23.6, -0.8, 0.8, 26, 38, suit.lamp);
    for (double side : {1.0, -1.0}) {
        for (int i = 0; i < 3; ++i) {
            // The plates step down and outwards: y is 22, 30 and 38 while the top falls from 6 to
            // 0 and -6. Each is 8 to 9 wide, so it reaches the start of the next.
            double y = 22 + i * 8, top = 6 - i * 6;
            s.stack({{{-16, side * y, top - 12}, {12, side * y, top - 12}, {8, side * y, top}, {-12, side * y, top}},
                     {{-14, side * (y + 9), top - 16},
                      {10, side * (y + 9), top - 16},
                      {6, side * (y + 8), top - 4},
                      {-11, side * (y + 8), top - 4}}},
                    i % 2 ? suit.dark : suit.shell);
            s.box(8, 11, side * (y + 4) - 3, side * (y + 4) + 3, top - 9, top - 7.6, suit.lamp);
        }
        s.tube({{-8, side * 14, 50}, {-14, side * 22, 60}, {-12, side * 24, 74}}, {2.6, 2, 0.6}, suit.dark, 5, 0);
    }
}

// Zido, the adjutant: a screen on a collar, which shows his moods.
void zido(Solid& s, const Suit& suit, const std::string& mood) {
    s.hull({{-20, 18, 24, 58, 0.5}, {-12, 23, 20, 62, 0.4}, {10, 23, 20, 62, 0.4}, {17, 20, 23, 59, 0.4}}, suit.shell);
    s.hull({{15, 18.5, 25, 57, 0.4}, {19, 17.5, 26, 56, 0.4}}, suit.pane);
    auto bar = [&](double y, double z, double width, double height) {
        s.box(18.6, 19.8, y - width / 2, y + width / 2, z - height / 2, z + height / 2, suit.lamp);
    };
    // Draws a half wave between two ends at height z. The middle is off by the rise, so a positive
    // rise gives a raised brow or a laughing eye, and a negative one a smiling mouth.
    auto arch = [&](double y, double z, double width, double rise) {
        std::vector<Vec> points;
        for (int i = 0; i <= 10; ++i) {
            double angle = i * PI / 10;
            points.push_back({19.4, y - std::cos(angle) * width / 2, z + std::sin(angle) * rise});
        }
        s.tube(points, {1.3}, suit.lamp, 6, 0.3);
    };
    if (mood == "Smile") {
        for (double y : {-8.0, 8.0}) arch(y, 42, 8, 4.6);
        arch(0, 34, 13, -4.6);
    } else if (mood == "Flirty") {
        arch(-8, 42, 8, 4.6);
        bar(8, 43, 8.6, 2.4);
        arch(2, 34, 9, -3.6);
    } else if (mood == "Surprised") {
        // Two arches with opposite rise share their ends and close into a ring, for the eyes and
        // for the open mouth.
        for (double y : {-8.0, 8.0}) {
            arch(y, 43, 7, 4.6);
            arch(y, 43, 7, -4.6);
        }
        arch(0, 32.6, 5, 3);
        arch(0, 32.6, 5, -3);
    } else {
        // Every other mood, including an unknown one, gets this calm face and raises no error.
        for (double y : {-8.0, 8.0}) bar(y, 43, 3.4, 8.4);
        arch(0, 34, 9, -2.4);
    }
    for (double side : {1.0, -1.0}) {
        Vec out{0, side, 0};
        s.lathe({-3, side * 22, 41}, out, {{0, 10}, {4, 10}, {6, 8}, {6, 5}}, suit.paint, 20, 0.3);
        s.lathe({-3, side * 27.6, 41}, out, {{0, 4.6}, {1, 4.6}}, suit.lamp, 14, 0);
    }
    s.lathe({-6, 10, 60}, {-0.1, 0.2, 1}, {{0, 2.4}, {5, 1.2}, {16, 0.8}}, suit.dark, 8, 0);
    s.ball({-7.6, 13.2, 77}, 2.6, suit.lamp, 10, 7);
}

// Reruda, the quartermaster, with a lens for weighing crystals.
void reruda(Solid& s, const Suit& suit) {
    Vec size{1.04, 0.88, 1.14};
    s.ball(HEAD_MIDDLE, 20, suit.paint, 30, 22, 1.14);
    shell(s, HEAD_MIDDLE, 20.3, {-1.2, 1.2}, {-0.34, 0.36}, suit.pane, 0.9, size, 22, 9);
    shell(s, HEAD_MIDDLE, 20.6, {-1.25, 1.25}, {0.36, 0.46}, suit.trim, 1.6, size, 22, 3);
    shell(s, HEAD_MIDDLE, 20.6, {-0.9, 0.9}, {-1.1, -0.40}, suit.shell, 2.0, size, 16, 6);
    shell(s, HEAD_MIDDLE, 22.6, {-0.42, 0.42}, {-0.60, -0.54}, suit.lamp, 0.7, size, 8, 3);
    for (double at : {-0.5, 0.0, 0.5})
        shell(s, HEAD_MIDDLE, 20.6, {at - 0.05, at + 0.05}, {0.5, 1.5}, suit.trim, 1.4, size, 3, 10);
    // The direction has length 1, so the factors below are distances: the lens sits 21 from the
    // middle of the head, and the same vector serves as its axis.
    Vec eye = unit(Vec{0.88, 0.42, 0.10});
    Vec lens = HEAD_MIDDLE + eye * 21;
    s.lathe(lens, eye, {{0, 6.4}, {5, 6.4}, {5, 4.8}, {3.4, 4.4}}, suit.trim, 18, 0.3);
    // The glass lies between 3 and 3.8 along the axis, recessed behind the rim at 5.
    s.lathe(lens, eye, {{3, 4.6}, {3.8, 4.2}}, suit.lamp, 16, 0.3);
    s.tube({lens + eye * 2.0f + Vec{0, 4, 4}, HEAD_MIDDLE + Vec{6, 19, 12}, HEAD_MIDDLE + Vec{-4, 19, 6}}, {1.4},
           suit.trim, 6);
    earCups(s, suit);
    s.ring({-1, 0, 10}, 21, 5.2, suit.trim, 36, 0.8);
    for (double side : {1.0, -1.0}) {
        s.ball({-4, side * 30, -8}, 17, suit.paint, 26, 12, 0.8, 0.02);
        for (int i = 0; i < 9; ++i) {
            // The fringe goes from -0.2 to 2.68 radians around the outer half of the shoulder.
            // Multiplying the angle by the side mirrors it, as that flips the sine but not the
            // cosine.
            double angle = side * (i * 0.36 - 0.2);
            s.lathe({-4 + 16.4 * std::cos(angle), side * 30 + 16.4 * std::sin(angle), -8}, {0, 0, -1},
                    {{0, 1.7}, {8, 1.3}}, suit.trim, 6, 0);
        }
    }
    s.box(17, 20, 6, 12, -24, -14, suit.trim, 1);
}

// The values are indices into LIGHTS and RIMS. A new people needs an entry in both, at the same
// position.
enum People { VUR, ZAVOVOVUDIV, ZIRIRAZA, CASTOVAR };

// Half of each race's portraits have a mane on the helmet: a braid of cables, ribbons, or chains.
void mane(Solid& s, const Suit& suit, People people) {
    if (people == VUR) {
        // This braid hangs on one side only and returns before the loop over both sides.
        for (int i = 0; i < 3; ++i) {
            double y = 9.0 + i * 4;
            s.tube({{-12, y, 54}, {-20, y + 8, 50}, {-17, y + 16, 34}, {-8, y + 17, 16}, {2, y + 15, 4}},
                   {2.4, 3.2, 3.0, 2.6, 1.4}, i == 1 ? suit.paint : suit.dark, 8);
        }
        s.ring({-8, 30, 16}, 6.4, 1.6, suit.trim, 20);
        return;
    }
    for (double side : {1.0, -1.0}) {
        if (people == ZAVOVOVUDIV) {
            s.tube({{8, side * 15, 54}, {14, side * 21, 38}, {16, side * 23, 16}, {22, side * 20, -8}},
                   {2.2, 2.6, 2.4, 0.8}, suit.trim, 8, 0.3, 0.4);
            continue;
        }
        // Any people but the first two would get these chains; bust keeps CASTOVAR out. Links are
        // 4.4 long and hang 4.6 apart in height, so they stay separate, and links 0, 3 and 6 have
        // the paint's colour.
        for (int i = 0; i < 8; ++i) {
            Vec link{10 + i * 1.3, side * (19 + std::sin(i * 0.9) * 0.8), 34 - i * 4.6};
            s.lathe(link, {0.2, 0.1 * side, -1}, {{0, 1.2}, {1.2, 2.3}, {3.4, 2.3}, {4.4, 1.2}},
                    i % 3 ? suit.trim : suit.paint, 8, 0.2);
        }
    }
}

constexpr int LIGHTS[] = {0x6BD7FF, 0xC96BFF, 0xFF7D4F, 0x38F050};
constexpr float RIMS[] = {1.7f, 1.3f, 0.8f, 0.8f};

// The order matters: RACES fills these fields by position and bust unpacks them by position. All
// are int, so swapped fields would compile and only mix up the colours.
struct Dye {
    int shell, dark, paint, trim;
};
struct Race {
    People people;
    // All builders share this signature, so a builder takes the variant even if it makes no use of
    // it.
    void (*build)(Solid&, const Suit&, int);
    // The index is the variant modulo 4. Rows left out would be zero, which is black, so a race
    // with one set of colours repeats it four times.
    Dye dyes[4];
};

const std::map<std::string, Race> RACES = {
    {"Terran",
     {VUR,
      terran,
      {{0x93A4B4, 0x2A3644, 0x1F78AC, 0xC08A34},
       {0xB4BEC8, 0x303A46, 0x8E2F2A, 0xC08A34},
       {0x6E8094, 0x1E2833, 0x2F8A7A, 0xC08A34},
       {0x3E5470, 0x18222E, 0xC8CED4, 0xC08A34}}}},
    {"Oberan",
     {VUR,
      oberan,
      {{0xA8B4BE, 0x2E3A48, 0x24588A, 0xC08A34},
       {0x5C7890, 0x1C2834, 0xD0D6DC, 0xC08A34},
       {0xC4C8C8, 0x34404C, 0xB07A26, 0xC08A34},
       {0x4C6A80, 0x18242F, 0x2FA0A8, 0xC08A34}}}},
    {"Thanerian",
     {VUR,
      thanerian,
      {{0x7C90A4, 0x222E3A, 0x2A6FA8, 0xC08A34},
       {0xA0A8B0, 0x2A323C, 0x4A5A3A, 0xC08A34},
       {0x506478, 0x18222C, 0xA04030, 0xC08A34},
       {0xB8C0C8, 0x303844, 0x355E9A, 0xC08A34}}}},
    {"Malus",
     {ZAVOVOVUDIV,
      malus,
      {{0xCDB998, 0x2C2744, 0x534A78, 0xA07E58},
       {0xB8A0C0, 0x241C3C, 0x6A3A6A, 0x8A6A9A},
       {0xD8C8B0, 0x1E2444, 0x3A4A80, 0x7A8098},
       {0xB89070, 0x341C30, 0x743A4A, 0xB07850}}}},
    {"Veil",
     {ZAVOVOVUDIV,
      veil,
      {{0x534A78, 0x19132A, 0x2C2744, 0xA07E58},
       {0x6A3F66, 0x1C1024, 0x40203C, 0xB89060},
       {0x3A4C7C, 0x10162A, 0x243052, 0xA8A0B0},
       {0x4A4458, 0x14121C, 0x2A2634, 0xC09A60}}}},
    {"Sototh",
     {ZAVOVOVUDIV,
      sototh,
      {{0x5C4C88, 0x19132A, 0x3A2E60, 0xA07E58},
       {0x7A5478, 0x20142C, 0x54305A, 0xB08A68},
       {0x465A8C, 0x121A30, 0x2C3A66, 0x9A94A8},
       {0x6A5A60, 0x1C161C, 0x44363E, 0xB08850}}}},
    {"AresMagna",
     {ZIRIRAZA,
      aresMagna,
      {{0x7A6656, 0x26211E, 0x9C3A1C, 0xB98A3A},
       {0x5C5450, 0x1C1A1A, 0xB98A3A, 0xA03A24},
       {0x8A7A6A, 0x2C2624, 0x40505C, 0xB98A3A},
       {0x6A4A3A, 0x221A16, 0xB86A2A, 0xC0A060}}}},
    {"Lacerta",
     {ZIRIRAZA,
      lacerta,
      {{0x6C6A54, 0x23221C, 0x9C3A1C, 0xB98A3A},
       {0x7A5A46, 0x26201C, 0x5A6A3A, 0xB98A3A},
       {0x5A6058, 0x1C201E, 0xB87A2A, 0x8A7A6A},
       {0x8A6A50, 0x2A201A, 0x7A2A20, 0xC0A060}}}},
    {"Regula",
     {ZIRIRAZA,
      regula,
      {{0x8A7258, 0x26211E, 0x9C3A1C, 0xB98A3A},
       {0x605A56, 0x1E1C1C, 0x7A2A20, 0xC8A048},
       {0x9A8468, 0x2C2622, 0x4A3A30, 0xB98A3A},
       {0x6A5A48, 0x201C18, 0xB06A28, 0xD0B070}}}},
    {"Castovar",
     {CASTOVAR,
      castovar,
      {{0x33443A, 0x0E1411, 0x1D2822, 0x7A6A3E},
       {0x33443A, 0x0E1411, 0x1D2822, 0x7A6A3E},
       {0x33443A, 0x0E1411, 0x1D2822, 0x7A6A3E},
       {0x33443A, 0x0E1411, 0x1D2822, 0x7A6A3E}}}},
};

const Race& raceOf(const std::string& name) {
    auto found = RACES.find(name);
    if (found == RACES.end()) throw std::invalid_argument("No such race: " + name);
    return found->second;
}

}  // namespace

Solid bust(const Bust& who) {
    Solid s;
    // Zido and Reruda have to be handled before raceOf, which throws for names that aren't in the
    // table. They return early and so get neither a mane nor a chain of office, whatever the
    // variant.
    if (who.race == "Zido") {
        Suit worn = suit(0xC4CCD4, 0x2A3644, 0xE08A2C, 0xC08A34, 0x7CE8FF);
        body(s, worn);
        chest(s, worn.shell, worn.paint);
        layeredShoulders(s, worn.dark, worn.shell, worn.paint, worn.lamp);
        zido(s, worn, who.mood);
        return s;
    }
    if (who.race == "Reruda") {
        Suit worn = suit(0x8A94A0, 0x2A2430, 0x6A2A3A, 0xD0A040, 0xFFC860);
        body(s, worn);
        chest(s, worn.paint, worn.trim);
        reruda(s, worn);
        return s;
    }
    const Race& race = raceOf(who.race);
    // The variant must not be negative. Variant 6, for example, takes row 2 of the dyes, has a
    // mane because 6 % 4 is above 1, wears the chain because it is at least 4, and lacks the
    // extras of odd variants.
    auto [shell, dark, paint, trim] = race.dyes[who.variant % 4];
    Suit worn = suit(shell, dark, paint, trim, LIGHTS[race.people]);
    body(s, worn);
    chest(s, race.people == ZIRIRAZA ? worn.dark : worn.shell, race.people == ZAVOVOVUDIV ? worn.lamp : worn.paint);
    // Only two peoples get layered shoulders here. The builders of ZIRIRAZA and CASTOVAR add their
    // own plates.
    if (race.people == VUR) layeredShoulders(s, worn.dark, worn.shell, worn.paint, worn.lamp);
    if (race.people == ZAVOVOVUDIV) layeredShoulders(s, worn.dark, worn.paint, worn.trim, worn.lamp);
    race.build(s, worn, who.variant);
    if (who.variant % 4 > 1 && race.people != CASTOVAR) mane(s, worn, race.people);
    if (who.variant >= 4) {  // a chain of office
        std::vector<Vec> chain;
        for (int i = 0; i <= 16; ++i) {
            // The 17 points go from -1.6 to 1.6 radians, from one shoulder across the chest to the
            // other. The lowest is in the middle, at x 19.6 and height -3, and the medal hangs
            // just below it.
            double angle = (i - 8) * 0.2;
            chain.push_back({-3 + 22.6 * std::cos(angle), 26 * std::sin(angle), 6 - 9 * std::cos(angle)});
        }
        s.tube(chain, {1.3}, worn.trim, 8);
        s.lathe({19, 0, -6}, {1, 0, 0.3}, {{0, 6}, {2, 5.4}}, worn.trim, 6, 0);
        s.lathe({20.6, 0, -5.4}, {1, 0, 0.3}, {{0, 3}, {1.4, 2.4}}, worn.lamp, 6, 0);
    }
    return s;
}

// Zido and Reruda aren't in the table, so this is false for them although bust accepts both.
bool isRace(const std::string& name) {
    return RACES.count(name) > 0;
}

// The two fixed colours repeat the last argument that bust passes to suit for the same names.
// Change them together, or the light no longer matches the lamps. Other names must be in RACES, or
// raceOf throws.
int lightOf(const std::string& race) {
    if (race == "Zido") return 0x7CE8FF;
    if (race == "Reruda") return 0xFFC860;
    return LIGHTS[raceOf(race).people];
}

// Follows the same path as lightOf: fixed values for the two characters, then one value for each
// people, and an exception for an unknown name.
float rimOf(const std::string& race) {
    if (race == "Zido") return 1.4f;
    if (race == "Reruda") return 0.7f;
    return RIMS[raceOf(race).people];
}
