/*
 * Draws window frames and their parts, along with dialogs, cards, list frames and notices.
 * windowDrawings hands the functions out by name to drawSkin. Most build up in the same order: a
 * dark glass plate with cut corners, bands or lights clipped to it, the border, and bright lines
 * along the corners last. The canvas keeps one current path that fill, stroke, neon and within act
 * on, so an outline is set again once other shapes have been drawn. Cuts, borders and corner lines
 * share sizes and have to be changed together.
 */
#include <cmath>

#include "pack/kit/Glass.h"

namespace {

// Also serves as the tab's slant in windowHeader, which makes its right edge run at 45 degrees.
constexpr double HEAD_HEIGHT = 44;

// The gradient counts from the canvas's top edge, so it suits plates that begin there.
Gradient windowGlass(double height) {
    return Gradient::down(0, height, {{0, {0x0D1F33, 0.955}}, {0.5, {0x091626, 0.955}}, {1, {0x060E19, 0.965}}});
}

Gradient tabGlass(double from, double to) {
    return Gradient::down(from, to, {{0, {0x2F7CA8}}, {0.1, {0x235F86}}, {0.55, {0x174362}}, {1, {0x0E2C44}}});
}

// A bright line in the lower right corner of a window.
void litCorner(Canvas& canvas, Box box, double cut, double arm) {
    // The cut must equal that of the box, or the line leaves the border. For a box of 400 by 300
    // with cut 22 and arm 46 it runs from (331.5, 299.5) over (377.5, 299.5) and (399.5, 277.5) to
    // (399.5, 231.5).
    double right = box.right() - 0.5, foot = box.bottom() - 0.5;
    canvas.line({{right - cut - arm, foot}, {right - cut, foot}, {right, foot - cut}, {right, foot - cut - arm}});
    canvas.neon(1.6, GLOW);
}

void body(Canvas& canvas, Box box, double cut) {
    canvas.box(box.line(), {0, 0, cut, 0}).fill(windowGlass(box.bottom())).stroke(1, {FRAME, 0.95});
    // The inner line takes a smaller cut to keep its distance even. With the full cut the gap from
    // the box's edge would grow from 4.5 at the sides to about 6.4 at the slant; 3 less brings it
    // to about 4.2.
    canvas.box(box.inset(4.5), {0, 0, cut - 3, 0}).stroke(1, {QUIET, 0.8});
}

void window(Canvas& canvas, const PictureOrder&) {
    body(canvas, canvas.whole(), 22);
    litCorner(canvas, canvas.whole(), 22, 46);
}

// Fills a leaning band with parallel lines. The slant equals the height, so they run at 45 degrees
// like the band's own sides. The loop starts and ends one slant outside, and within trims what
// falls beyond.
void stripes(Canvas& canvas, double from, double to, double top, double foot) {
    double slant = foot - top;
    canvas.shape({{from, top}, {to, top}, {to + slant, foot}, {from + slant, foot}}).within([&] {
        for (double x = from - slant; x < to + slant; x += 9)
            canvas.line({{x, top}, {x + slant, foot}}).stroke(3, {GLOW, 0.16});
    });
}

// The head of a window, a tab with its title. The window stretches the tab's left part, so that the tab ends behind the
// title. A fading line follows.
void windowHeader(Canvas& canvas, const PictureOrder& order) {
    double end = 66, slant = HEAD_HEIGHT, width = order.width;
    // The line starts 4 pixels before the tab's foot, at 106, and is drawn first, so the tab
    // covers its beginning and no gap shows.
    canvas.box({end + slant - 4, HEAD_HEIGHT - 2, width - end - slant + 4, 2});
    canvas.fill(Gradient::across(end + slant, width, {{0, {GLOW, 0.9}}, {1, {GLOW, 0}}}));
    std::vector<Point> tab{{0.5, 10}, {10, 0.5}, {end, 0.5}, {end + slant, HEAD_HEIGHT}, {0.5, HEAD_HEIGHT}};
    canvas.shape(tab).fill(tabGlass(0, HEAD_HEIGHT));
    stripes(canvas, end - 30, end, 0, HEAD_HEIGHT);
    // The stripes have replaced the path, so the tab is set again. Its border comes after them to
    // stay unbroken.
    canvas.shape(tab).stroke(1, {BRIGHT, 0.9});
    canvas.line({{0.8, 10.4}, {10.4, 0.8}, {end, 0.8}}).neon(1.6, GLOW);
}

void windowSide(Canvas& canvas, const PictureOrder& order) {
    double height = order.height;
    // The left side ends 12 higher than the right over a width of 12, which slants the foot at 45
    // degrees.
    canvas.shape({{0.5, 0}, {12.5, 0}, {12.5, height - 1}, {0.5, height - 13}});
    canvas.fill(Gradient::across(0, 12, {{0, {0x2F7CA8}}, {1, {0x123A56}}})).stroke(1, {BRIGHT, 0.8});
    // Five lights, 11 apart, that grow weaker downward: alpha falls from 1 to 0.32.
    for (int i = 0; i < 5; ++i) canvas.box({4, 12.0 + i * 11, 4, 6}).fill({GLOW, 1 - 0.17 * i});
}

// The close tab, with its cross: the button over it only adds light.
void windowClose(Canvas& canvas, const PictureOrder& order) {
    double right = order.width - 0.5, foot = order.height - 0.5;
    std::vector<Point> tab{{0.5, foot}, {28, 0.5}, {right - 8, 0.5}, {right, 8.5}, {right, foot}};
    canvas.shape(tab).fill(Gradient::down(0, foot, {{0, {0x235F86}}, {1, {0x0E2C44}}})).stroke(1, {BRIGHT, 0.9});
    canvas.line({{1.5, foot - 1}, {28.5, 1}, {right - 8, 1}}).neon(1.3, GLOW);
    // The cross has a fixed place and does not follow the order's width.
    Point center{86, 19};
    // A side of 1 gives the falling stroke and -1 the rising one. Both faint, wide strokes come
    // before both bright ones; in a single loop the second glow would lie over the first bright
    // stroke.
    for (double side : {1.0, -1.0})
        canvas.line({{center.x - 8, center.y - 8 * side}, {center.x + 8, center.y + 8 * side}}).stroke(9, {GLOW, 0.12});
    for (double side : {1.0, -1.0})
        canvas.line({{center.x - 8, center.y - 8 * side}, {center.x + 8, center.y + 8 * side}}).stroke(4.2, {0xE6F4FF});
}

// A whole window in one picture, with a band for the title along the top and room for the close button at the band's
// right end.
void dialog(Canvas& canvas, const PictureOrder& order) {
    // The title tab takes 55 percent of the width up to 340: a width of 500 gives 275, while 700
    // would give 385 and is held at 340.
    double width = order.width, head = 42, end = std::min(width * 0.55, 340.0), slant = 24;
    body(canvas, canvas.whole(), 20);
    canvas.shape({{1, 1}, {width - 1, 1}, {width - 1, head}, {1, head}});
    canvas.fill(Gradient::down(0, head, {{0, {0x123A56, 0.75}}, {1, {0x0C2032, 0.75}}}));
    std::vector<Point> tab{{1, 1}, {end, 1}, {end - slant, head}, {1, head}};
    canvas.shape(tab);
    canvas.fill(Gradient::across(0, end, {{0, {0x2A6F98, 0.95}}, {0.7, {0x174362, 0.95}}, {1, {0x123A56, 0.95}}}));
    // The stripes start beyond the tab's right end on purpose, since they lean left and the tab's
    // outline clips them.
    canvas.within([&] {
        for (double x = end - 70; x < end + 20; x += 9)
            canvas.line({{x, 0}, {x - slant, head}}).stroke(3, {GLOW, 0.10});
    });
    canvas.box({1, 1, 4, head - 1}).fill({GLOW});
    canvas.line({{1, head + 0.5}, {end - slant, head + 0.5}, {end, 0.5}}).stroke(1.4, {BRIGHT, 0.95});
    canvas.box({end - slant, head, width - end + slant - 1, 1}).fill({FRAME, 0.7});
    canvas.box({1, 1, width - 2, 1}).fill({0xBFE8FF, 0.35});
    // body has drawn this border already, but the bands since then lie against it, so it is
    // stroked once more with the same cut of 20.
    canvas.box(canvas.whole().line(), {0, 0, 20, 0}).stroke(1, {FRAME});
    litCorner(canvas, canvas.whole(), 20, 40);
}

// A dialog with a place for a portrait at the left.
void greeting(Canvas& canvas, const PictureOrder& order) {
    dialog(canvas, order);
    // A margin of 12 at the left, below the head of 42, and at the foot.
    canvas.box({12, 54, 120, order.height - 66.0}).fill({WELL, 0.5}).stroke(1, {QUIET});
}

void countdown(Canvas& canvas, const PictureOrder& order) {
    double width = order.width, height = order.height;
    Cuts cuts{16, 16, 16, 16};
    canvas.box(canvas.whole().line(), cuts).fill(windowGlass(height));
    // Glow and stripes reach past the cut corners and are clipped to the plate.
    canvas.within([&] {
        canvas.box(canvas.whole());
        canvas.fill(
            Gradient::round({width / 2, height * 0.66}, 0, width * 0.45, {{0, {0xA83A34, 0.45}}, {1, {0xA83A34, 0}}}));
        // Short slanted marks along the top edge, starting from both upper corners. Each run is
        // twice the height long and centred on its corner, so half of it falls outside: at height
        // 100 the marks reach about 100 pixels inward.
        for (double x : {-height, width - height})
            for (double step = 0; step < height * 2; step += 22)
                canvas.line({{x + step, 0}, {x + step - 12, 12}}).stroke(8, {0xF0B858, 0.10});
    });
    canvas.box(canvas.whole().line(), cuts).stroke(1, {0xF07A70, 0.9});
    canvas.box({width / 2 - 116, height * 0.42, 232, height * 0.44}, {8, 0, 8, 0})
        .fill({WELL, 0.8})
        .stroke(1, {0x7A3030});
    for (double x : {0.5, width - 0.5}) {
        // Mirrors the line: the left edge at 0.5 counts inward to the right, the right edge to the
        // left.
        double inward = x < 1 ? 1 : -1;
        canvas.line({{x, 46}, {x, 16}, {x + 16 * inward, 0.5}, {x + 60 * inward, 0.5}}).neon(1.6, 0xFF7D6F);
    }
}

// A place for a trade contract: the corporation's name in the band above, its agent's picture at the foot. A place
// without a contract is plain.
void tradeSlot(Canvas& canvas, const PictureOrder& order) {
    double width = order.width, height = order.height, band = 66;
    Cuts cuts{12, 0, 12, 0};
    canvas.box(canvas.whole().line(), cuts);
    canvas.fill(Gradient::down(0, height, {{0, {0x12304A, 0.9}}, {0.3, {0x0B1C2E, 0.9}}, {1, {0x07121F, 0.9}}}));
    canvas.stroke(1, {0x2B5878});
    // The band and the picture's field appear only when the order tells of an agent; the corner
    // line below is drawn either way.
    if (order.told("agent")) {
        canvas.box({1, 1, width - 2, band - 1}, {12, 0, 0, 0});
        canvas.fill(Gradient::across(0, width, {{0, {0x24587C, 0.6}}, {1, {0x0F2A40, 0.6}}}));
        canvas.box({1, band, width - 2, 1}).fill({FRAME, 0.8});
        // The field is 110 high and ends 8 above the foot, in step with its side margins.
        canvas.box({8, height - 118, width - 16, 110}, {0, 0, 8, 0}).fill({WELL, 0.7}).stroke(1, {QUIET});
    }
    canvas.line({{0.8, 46}, {0.8, 12}, {12, 0.8}, {60, 0.8}}).neon(1.4, GLOW);
}

// The head above a list of ships: room for the title, and below it a field for the row of ship classes.
void listHeader(Canvas& canvas, const PictureOrder& order) {
    double width = order.width, height = order.height;
    canvas.box(canvas.whole().line(), {14, 0, 0, 0});
    canvas.fill(Gradient::down(0, height, {{0, {0x1A4662, 0.97}}, {0.3, {0x0E2C44, 0.97}}, {1, {0x091626, 0.97}}}));
    canvas.stroke(1, {FRAME});
    // The highlight begins at 14, where the cut corner ends.
    canvas.box({14, 1, width - 15, 1}).fill({0xBFE8FF, 0.35});
    canvas.box({12, 30, width - 24, height - 38}, {0, 0, 10, 0}).fill({WELL, 0.55}).stroke(1, {QUIET});
    canvas.line({{0.8, 60}, {0.8, 14}, {14, 0.8}, {90, 0.8}}).neon(1.6, GLOW);
}

void listFrame(Canvas& canvas, const PictureOrder&) {
    canvas.box(canvas.whole().line(), {0, 0, 18, 0}).fill({0x081422, 0.96}).stroke(1, {FRAME});
    // The same double border as in body, with the inner cut again 3 smaller.
    canvas.box(canvas.whole().inset(4.5), {0, 0, 15, 0}).stroke(1, {QUIET, 0.8});
    litCorner(canvas, canvas.whole(), 18, 14);
}

// One of the three cards of the character screen.
void raceCard(Canvas& canvas, const PictureOrder& order) {
    double width = order.width, height = order.height;
    Cuts cuts{16, 0, 16, 0};
    canvas.box(canvas.whole().line(), cuts).fill(windowGlass(height)).stroke(1, {FRAME});
    // The title band is a plain box and would fill the cut upper left corner if it were not
    // clipped.
    canvas.within([&] {
        canvas.box({0, 0, width, 46}).fill(Gradient::down(0, 46, {{0, {0x24587C, 0.9}}, {1, {0x0F2A40, 0.9}}}));
        canvas.box({0, 46, width, 1}).fill({BRIGHT, 0.8});
        // The light's radius of 190 around a height of 200 would reach up to 10, so its box starts
        // at 47 to keep it off the band.
        canvas.box({0, 47, width, height - 47});
        canvas.fill(Gradient::round({width / 2, 200}, 10, 190, {{0, {0x2A6F98, 0.6}}, {1, {0x2A6F98, 0}}}));
    });
    canvas.line({{0.8, 60}, {0.8, 16}, {16, 0.8}, {90, 0.8}}).neon(1.6, GLOW);
    litCorner(canvas, canvas.whole(), 16, 40);
}

// resourceToast also draws on this plate, so changes here show in both notices.
void toast(Canvas& canvas, const PictureOrder& order) {
    double width = order.width, height = order.height, middle = width / 2;
    Cuts cuts{14, 14, 14, 14};
    canvas.box(canvas.whole().line(), cuts).fill(windowGlass(height));
    canvas.within([&] {
        canvas.box(canvas.whole());
        canvas.fill(Gradient::round({middle, 0}, 0, width * 0.5, {{0, {0x2F7CA8, 0.55}}, {1, {0x2F7CA8, 0}}}));
    });
    canvas.box(canvas.whole().line(), cuts).stroke(1, {FRAME, 0.95});
    // The line is 180 wide and needs a width of at least 208 to stay between the two cuts of 14.
    canvas.line({{middle - 90, 1}, {middle + 90, 1}}).neon(2, GLOW);
    canvas.line({{middle - 50, height - 1}, {middle + 50, height - 1}}).neon(1.4, GLOW, 0.8);
}

}  // namespace

// The keys are the names orders use. "toast" is also asked for by resourceToast, where drawSkin
// would throw if it were renamed here alone.
Drawings windowDrawings() {
    return {{"window", window},         {"windowHeader", windowHeader},
            {"windowSide", windowSide}, {"windowClose", windowClose},
            {"dialog", dialog},         {"greeting", greeting},
            {"countdown", countdown},   {"listHeader", listHeader},
            {"listFrame", listFrame},   {"raceCard", raceCard},
            {"toast", toast},           {"tradeSlot", tradeSlot}};
}
