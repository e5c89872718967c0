/*
 * Draws small marks: arrows, badges, stars, map symbols, the battery and the minimap's frame. A
 * drawing gets a canvas and an order, from which it may read the size, words that choose a sign or
 * colour, or a part of the picture's name. Layers go down from back to front, and fill and stroke
 * act on the outline set last, so calls cannot be reordered freely. Several drawings use fixed
 * positions that do not follow the ordered size. markDrawings() hands the functions out by name.
 */
#include <cmath>
#include <numbers>

#include "pack/kit/Glass.h"
#include "pack/kit/Signs.h"

namespace {

// Word 0 names the sign, word 1 is its colour in hex. The tighter limit wins, so the sign fits
// both ways: in 40 by 30 its size is min(36, 28.2) = 28.2.
void mark(Canvas& canvas, const PictureOrder& order) {
    drawRaisedSign(canvas, order.word(0), canvas.whole().center(), std::min(order.width * 0.9, order.height * 0.94),
                   color(order.word(1)));
}

void tick(Canvas& canvas, const PictureOrder& order) {
    drawRaisedSign(canvas, "tick", canvas.whole().center(), order.height, 0x7FE08C);
}

void bullet(Canvas& canvas, const PictureOrder& order) {
    // One pixel is left for the stroke: a width of 12 gives 5. The width alone counts, so the
    // picture must be at least as high as wide.
    double half = order.width / 2.0 - 1;
    Point center = canvas.whole().center();
    canvas.shape({{center.x, center.y - half},
                  {center.x + half, center.y},
                  {center.x, center.y + half},
                  {center.x - half, center.y}});
    canvas.fill({GLOW}).stroke(0.8, {0xBFE8FF});
}

// A disc with a sign that calls for attention.
void badge(Canvas& canvas, const PictureOrder& order) {
    std::uint32_t fill = color(order.word(1));
    Point center = canvas.whole().center();
    // At a width and height of 24 the radius is 10.5, so the shadow, one pixel lower, ends at 23.5
    // and still fits.
    double radius = order.width / 2.0 - 1.5;
    canvas.circle({center.x, center.y + 1}, radius).fill({NIGHT, 0.6});
    canvas.circle(center, radius);
    canvas.fill(
        Gradient::down(0, order.height, {{0, {mix(fill, WHITE, 0.28)}}, {0.5, {fill}}, {1, {mix(fill, 0, 0.35)}}}));
    canvas.stroke(1.2, {mix(fill, WHITE, 0.6)});
    drawSign(canvas, order.word(0), center, radius * 1.3, {WHITE});
}

void lock(Canvas& canvas, const PictureOrder& order) {
    // The lock is laid out around its middle for a height of 50; a height of 25 draws it at half
    // size.
    double scale = order.height / 50.0;
    canvas.at({order.width / 2.0, order.height / 2.0}, scale, 0, [&] {
        // Strokes on one path from wide to narrow, so a rim of each earlier one stays visible. The
        // first entry spells out its type because the bare braces after it cannot supply one.
        for (auto [width, shade] : {std::pair<double, Shade>{8.5, {NIGHT, 0.9}}, {6, {0x8FB4CE}}, {2, {0xD1E5F7}}}) {
            canvas.line({{-10, 0}, {-10, -11}, {-5.5, -19}, {5.5, -19}, {10, -11}, {10, 0}}).stroke(width, shade);
        }
        // The body begins at -4 and is drawn after the shackle, so it hides the shackle's ends at
        // 0.
        Box body{-17, -4, 34, 26};
        canvas.box(body, {5, 5, 5, 5});
        canvas.fill(Gradient::down(-4, 22, {{0, {0x3F8DB8}}, {0.5, {0x24587C}}, {1, {0x123A56}}}))
            .stroke(1.6, {0x8FD4F5});
        canvas.box({-13, -2.4, 26, 1.6}).fill({WHITE, 0.35});
        canvas.circle({0, 6}, 4).plus().shape({{-1.8, 7}, {1.8, 7}, {2.8, 15}, {-2.8, 15}}).fill({WELL});
    });
}

void continueArrow(Canvas& canvas, const PictureOrder&) {
    Point center = canvas.whole().center();
    for (double x : {-11.0, 0.0, 11.0}) {
        std::vector<Point> chevron{
            {center.x + x - 6, center.y - 13}, {center.x + x + 6, center.y}, {center.x + x - 6, center.y + 13}};
        // Strength grows to the right: 0.45, 0.725 and 1 for x at -11, 0 and 11.
        canvas.line(chevron).neon(4, GLOW, 0.45 + (x + 11) / 40);
    }
}

void nextArrow(Canvas& canvas, const PictureOrder& order) {
    bool lit = !order.named("Unlit");
    double width = order.width, height = order.height;
    std::vector<Point> chevron{{4, 5}, {width - 4, height / 2}, {4, height - 5}};
    if (lit)
        canvas.line(chevron).neon(3.4, GLOW);
    else
        canvas.line(chevron).stroke(4.4, {NIGHT, 0.8}).stroke(3, {0x2F5F80});
}

void divider(Canvas& canvas, const PictureOrder& order) {
    double height = order.height;
    canvas.box({0, 0, 3, height}).fill({NIGHT, 0.7});
    canvas.box({1, 0, 1, height});
    canvas.fill(Gradient::down(0, height, {{0, {0xD1E5F7, 0.5}}, {0.5, {0xECFFFF}}, {1, {0xD1E5F7, 0.5}}}));
}

void star(Canvas& canvas, const PictureOrder& order) {
    bool lit = !order.named("Inactive");
    Point center = canvas.whole().center();
    if (lit) {
        canvas.light(center, 15, {0xFFCF4F, 0.8});
    }
    // Shadow, body and core, in this order. The unlit core is larger, 19 against 16, which leaves
    // only a narrow rim of the body.
    drawSign(canvas, "star", {center.x, center.y + 1}, 25, {NIGHT, 0.7});
    drawSign(canvas, "star", center, 24, {lit ? 0xF0A830u : 0x1B3A52u});
    drawSign(canvas, "star", {center.x, center.y - 0.4}, lit ? 16 : 19, {lit ? 0xFFE9A8u : 0x0C1E2Eu});
}

void rankRing(Canvas& canvas, const PictureOrder& order) {
    Point center = canvas.whole().center();
    // The band is 7 wide, so its edges lie 3.5 to either side of this radius. At a width of 100
    // the radius is 42 and the band ends at 45.5, leaving 4.5 pixels for the glow.
    double radius = order.width / 2.0 - 8;
    canvas.circle(center, radius).stroke(7, {0x0E2C44, 0.95}).stroke(1, {FRAME});
    canvas.circle(center, radius + 3.5).stroke(1, {BRIGHT, 0.8});
    canvas.circle(center, radius - 3.5).stroke(1, {BRIGHT, 0.5});
    for (int i = 0; i < 20; ++i) {
        // Twenty marks in steps of 18 degrees.
        double angle = i * std::numbers::pi / 10;
        Point out{std::cos(angle), std::sin(angle)};
        canvas.line({center + out * (radius - 2), center + out * (radius + 2)}).stroke(1.6, {GLOW, 0.7});
    }
    canvas.arc(center, radius + 3.5, 0.6, 0.9).neon(1.6, GLOW);
}

void rankDot(Canvas& canvas, const PictureOrder&) {
    Point center = canvas.whole().center();
    canvas.light(center, 7, {0xFFCF4F});
    canvas.circle(center, 3.6).fill({0xFFE9A8});
}

// A band of light that sweeps across a reward.
void shine(Canvas& canvas, const PictureOrder& order) {
    double height = order.height;
    canvas.box(canvas.whole());
    // At height 100 the band spans 36 to 64 and is brightest at 50. It fades to nothing on both
    // sides, so no edge shows as it moves.
    canvas.fill(Gradient::down(0, height,
                               {{0, {WHITE, 0}},
                                {0.36, {WHITE, 0}},
                                {0.47, {0xBFE8FF, 0.35}},
                                {0.5, {WHITE, 0.75}},
                                {0.53, {0xBFE8FF, 0.35}},
                                {0.64, {WHITE, 0}},
                                {1, {WHITE, 0}}}));
}

void disc(Canvas& canvas, const PictureOrder& order) {
    Point center = canvas.whole().center();
    canvas.circle(center, order.width / 2.0 - 1);
    canvas.fill(Gradient::down(0, order.height, {{0, {0x174362, 0.97}}, {1, {0x07121F, 0.97}}}))
        .stroke(1.2, {BRIGHT, 0.9});
}

void zoomHandle(Canvas& canvas, const PictureOrder&) {
    Point center = canvas.whole().center();
    canvas.light(center, 9, {GLOW, 0.9});
    canvas.circle(center, 5).fill({0x2F7CA8}).stroke(1.6, {0xE6F4FF});
}

// A battery. The client draws its level as a bar of 11 by 15 inside, and the charging sign over it.
void battery(Canvas& canvas, const PictureOrder& order) {
    if (order.told("charging")) {
        canvas.shape({{10, 5}, {4.6, 13}, {8, 13}, {7, 20}, {12.4, 11.4}, {9, 11.4}}).fill({0xFFE3B1});
        canvas.stroke(0.8, {NIGHT, 0.6});
    } else {
        canvas.box({5, 0, 7, 3}).fill({TEXT});
        // The case measures 15 by 19, which leaves 2 pixels on every side of the client's bar of
        // 11 by 15. Changing the case would put the bar off its middle.
        canvas.box({1, 3, 15, 19}).fill({WELL, 0.9}).stroke(1.4, {TEXT});
    }
}

// Signs on the minimap, in white: the client tints them.
void dot(Canvas& canvas, const PictureOrder& order) {
    const std::string& what = order.word(0);
    Point c = canvas.whole().center();
    // A word that matches none of the tests leaves the picture empty. At a width of 12, r is 5 and
    // the notch in the fleet's arrow lies 2 below the middle.
    double r = order.width / 2.0 - 1;
    if (what == "fleet")
        canvas.shape({{c.x, c.y - r}, {c.x + r, c.y + r}, {c.x, c.y + r * 0.4}, {c.x - r, c.y + r}}).fill({WHITE});
    if (what == "cargo")
        canvas.shape({{c.x, c.y - r}, {c.x + r, c.y}, {c.x, c.y + r}, {c.x - r, c.y}}).stroke(1.6, {WHITE});
    if (what == "base") canvas.box({c.x - r + 0.5, c.y - r + 0.5, 2 * r - 1, 2 * r - 1}, {2, 2, 2, 2}).fill({WHITE});
    if (what == "gate") canvas.circle(c, r - 0.5).stroke(2, {WHITE}).circle(c, 1.6).fill({WHITE});
}

void mapDish(Canvas& canvas, const PictureOrder& order) {
    Point center = canvas.whole().center();
    double size = order.width;
    canvas.box(canvas.whole());
    canvas.fill(Gradient::round(center, 8, size * 0.55, {{0, {0x0F2C44, 0.95}}, {1, {0x050C16, 0.95}}}));
    // Lines at -60, -30, 0, 30 and 60 from the middle, so the rings of 30 and 60 below touch them.
    for (double at = -60; at <= 60; at += 30) {
        canvas.box({center.x + at - 0.5, 0, 1, size}).fill({0x2B5878, 0.35});
        canvas.box({0, center.y + at - 0.5, size, 1}).fill({0x2B5878, 0.35});
    }
    for (double radius : {30.0, 60.0}) canvas.circle(center, radius).stroke(1, {GLOW, 0.22});
}

void mapMask(Canvas& canvas, const PictureOrder& order) {
    // Reaches the picture's edge: without a stroke, no margin is needed.
    canvas.circle(canvas.whole().center(), order.width / 2.0).fill({WHITE});
}

// The frame of the minimap: a strip for the clock above, a ring around the map (middle at 84, 106), the place's name at
// the foot.
void minimap(Canvas& canvas, const PictureOrder& order) {
    Cuts cuts{14, 0, 14, 0};
    // Fixed, like the radius of 80: the ring's middle line spans 4 to 164 across and 26 to 186
    // down, whatever size is ordered.
    Point center{84, 106};
    canvas.box(canvas.whole().line(), cuts);
    canvas.fill(
        Gradient::down(0, order.height, {{0, {0x12304A, 0.95}}, {0.3, {0x0B1C2E, 0.95}}, {1, {0x07121F, 0.95}}}));
    canvas.stroke(1, {FRAME, 0.9});
    canvas.circle(center, 80).fill({WELL, 0.9}).stroke(4, {0x174362}).stroke(1, {BRIGHT, 0.7});
    for (int i = 0; i <= 18; ++i) {
        // Marks from 45 to 135 degrees. As y grows downwards they lie along the foot of the ring:
        // i = 9 gives 90 degrees, straight below the middle. Every third mark is longer and starts
        // at 77.5.
        double angle = (45 + i * 5) * std::numbers::pi / 180;
        Point out{std::cos(angle), std::sin(angle)};
        double inner = i % 3 ? 79 : 77.5;
        canvas.line({center + out * inner, center + out * 82}).stroke(1, {GLOW, 0.8});
    }
    canvas.arc(center, 81.5, 0.55, 0.7).neon(1.4, GLOW);
    // Follows the frame's edge around its upper left corner, so the 14 here must match the cut.
    canvas.line({{0.8, 50}, {0.8, 14}, {14, 0.8}, {60, 0.8}}).neon(1.4, GLOW);
}

void flagship(Canvas& canvas, const PictureOrder&) {
    canvas.shape({{2, 1}, {42, 1}, {34, 19}, {10, 19}});
    canvas.fill(Gradient::down(0, 20, {{0, {0xB07A26}}, {1, {0x50300C}}})).stroke(1.2, {0xF0B858});
    drawSign(canvas, "star", {22, 9.6}, 14, {0xFFE9A8});
}

void repairCircle(Canvas& canvas, const PictureOrder&) {
    Point center = canvas.whole().center();
    canvas.circle(center, 15).fill({WELL, 0.75});
    // Arcs are measured in shares of a turn: 0.02 to 0.38 and 0.52 to 0.88 lie opposite each
    // other, with gaps of 0.14.
    for (double from : {0.02, 0.52}) canvas.arc(center, 13.5, from, from + 0.36).neon(2.2, 0xF0B858);
}

// Signs for the three kinds of damage, as on stat bars: force, explosion, energy.
void legend(Canvas& canvas, const PictureOrder& order) {
    // Any word but "weapon" gives the shield.
    const std::string sign = order.word(0) == "weapon" ? "target" : "shield";
    double x = 4;
    for (std::uint32_t tint : {0xE8C040u, 0xF08050u, 0x4FB4E8u}) {
        // The boxes start at 4, 104 and 204, so the last one ends at 296 and the picture must be
        // wider than that.
        canvas.box({x, 3, 92, 20}, {5, 0, 5, 0}).fill({WELL, 0.7}).stroke(1, {mix(tint, WELL, 0.5)});
        drawSign(canvas, sign, {x + 13, 13}, 13, {tint});
        canvas.box({x + 26, 9, 58, 8})
            .fill(Gradient::down(9, 17, {{0, {mix(tint, WHITE, 0.35)}}, {1, {mix(tint, 0, 0.35)}}}));
        x += 100;
    }
}

// The tutorial's arrow. It turns about its tip.
void pointer(Canvas& canvas, const PictureOrder& order) {
    double width = order.width, middle = order.height / 2.0;
    // The tip lies on the middle row, 5 pixels from the right edge. symbolOf() in Kit.cpp places
    // the arrow by its right edge and half its height, so moving the tip here shifts it against
    // the target.
    std::vector<Point> arrow{
        {width - 5, middle}, {width - 25, middle - 17}, {width - 25, middle - 7}, {6, middle - 7},
        {12, middle},        {6, middle + 7},           {width - 25, middle + 7}, {width - 25, middle + 17}};
    // The faint strokes go first: the fill then covers their inner halves, and only the glow
    // outside remains.
    canvas.shape(arrow).stroke(9, {0xF0B858, 0.18}).stroke(5, {0xF0B858, 0.3});
    canvas.fill(Gradient::down(middle - 17, middle + 17,
                               {{0, {0xFFE3A0}}, {0.48, {0xF0B040}}, {0.52, {0xD08A20}}, {1, {0x9A5A10}}}));
    canvas.stroke(1.6, {0xFFF2DD});
}

}  // namespace

// The functions are local to this file, so a drawing can be reached only through its entry here.
Drawings markDrawings() {
    return {{"mark", mark},
            {"tick", tick},
            {"bullet", bullet},
            {"badge", badge},
            {"lock", lock},
            {"continueArrow", continueArrow},
            {"nextArrow", nextArrow},
            {"divider", divider},
            {"star", star},
            {"rankRing", rankRing},
            {"rankDot", rankDot},
            {"shine", shine},
            {"disc", disc},
            {"zoomHandle", zoomHandle},
            {"battery", battery},
            {"dot", dot},
            {"mapDish", mapDish},
            {"mapMask", mapMask},
            {"minimap", minimap},
            {"flagship", flagship},
            {"repairCircle", repairCircle},
            {"legend", legend},
            {"pointer", pointer}};
}
