/*
 * Paints the frames, buttons, rows and signs of the client's controls, in looks that follow the
 * ButtonState. buttonDrawings() hands out the functions by name; they share one signature, take
 * what they need from the order, and paint from back to front, since later layers cover earlier
 * ones. Several of them share the colours of paint() or rowLook(), so a change there reaches many
 * pictures. No call leaves anything behind for the next one.
 */
#include <cmath>
#include <numbers>

#include "pack/kit/Glass.h"
#include "pack/kit/Signs.h"

namespace {

// OVER and SELECTED both reach the last line and go 60 % of the way to white. DOWN goes halfway to
// the button's lower colour, so that the sign sinks into it. DISABLED ignores the paint.
std::uint32_t signColor(const Paint& paint, ButtonState state) {
    if (state == ButtonState::DISABLED) return 0x48637A;
    if (state == ButtonState::DOWN) return mix(paint.sign, paint.bottom, 0.5);
    return state == ButtonState::UP ? paint.sign : mix(paint.sign, WHITE, 0.6);
}

void button(Canvas& canvas, const PictureOrder& order) {
    // Only a wide and low button gets the smaller cut: 60 x 24 takes 5, but 40 x 24 and 60 x 30
    // take 7.
    double cut = order.width > 40 && order.height < 30 ? 5 : 7;
    press(canvas, canvas.whole(), {cut, 0, cut, 0}, paint(order.word(0)), order.state);
}

void frame(Canvas& canvas, const PictureOrder& order) {
    pane(canvas, canvas.whole(), {6, 0, 6, 0}, paint(order.word(0)), order.state);
}

// The client lays this frame over the portrait.
void portraitFrame(Canvas& canvas, const PictureOrder& order) {
    auto [top, bottom, line, sign] = paint("blue");
    Cuts cuts{6, 0, 6, 0};
    // UP keeps the paint's line. The glow and the stroke below both derive from the colour chosen
    // here.
    if (order.state != ButtonState::UP) line = order.state == ButtonState::DISABLED ? 0x2C3E4E : mix(line, WHITE, 0.4);
    innerGlow(canvas, canvas.whole(), cuts, line, order.state == ButtonState::DISABLED ? 0.2 : 0.5);
    canvas.box(canvas.whole().line(), cuts).stroke(1.4, {mix(line, WHITE, 0.2)});
}

// The head of a panel, a tab, or a group of a list. A notched head has a cut upper left corner; the client mirrors it
// for panels with tabs.
void header(Canvas& canvas, const PictureOrder& order) {
    bool notched = order.told("notched");
    Cuts cuts{notched ? 8.0 : 0.0, 0, 0, 0};
    std::uint32_t lit = 0x24587C, dark = 0x0F2A40, line = FRAME;
    if (order.state == ButtonState::OVER || order.state == ButtonState::SELECTED) {
        lit = 0x3584B0;
        dark = 0x1A4968;
        line = 0x8FD4F5;
    } else if (order.state == ButtonState::DOWN) {
        lit = 0x123048;
        dark = 0x0A1C2C;
    } else if (order.state == ButtonState::DISABLED) {
        lit = 0x16222E;
        dark = 0x0E1720;
        line = 0x2C3E4E;
    }
    double width = order.width, height = order.height;
    // The gradient lies within the four columns that are stretched.
    double from = notched ? 12.5 : 9.5, to = notched ? 9.5 : 12.5;
    canvas.box(canvas.whole().line(), cuts);
    // Beyond its ends a gradient keeps its end colours. A plain head is lit up to x = 9.5 and dark
    // from 12.5; a notched one has the ends swapped, which puts the lit side on the right, next to
    // its bar.
    canvas.fill(Gradient::across(from, to, {{0, {lit, 0.95}}, {1, {dark, 0.95}}}));
    // The bands span the full width, so without the clip they would fill the cut corner.
    canvas.within([&] {
        canvas.box({0, 0, width, 9}).fill(Gradient::down(0, 9, {{0, {WHITE, 0.09}}, {1, {WHITE, 0}}}));
        canvas.box({0, height - 9, width, 9}).fill(Gradient::down(height - 9, height, {{0, {0, 0}}, {1, {0, 0.22}}}));
        canvas.box({0, 1, width, 1}).fill({0xBFE8FF, 0.30});
        bool bar = order.state != ButtonState::DISABLED && order.state != ButtonState::DOWN;
        if (bar) canvas.box({notched ? width - 4 : 1, 1, 3, height - 2}).fill({GLOW});
        if (order.state == ButtonState::SELECTED) canvas.box({0, height - 3, width, 2}).fill({mix(GLOW, WHITE, 0.4)});
    });
    // Comes after the bands and outside the clip. The clip runs along the middle of this line and
    // would take away its outer half.
    canvas.box(canvas.whole().line(), cuts).stroke(1, {line, 0.9});
}

struct Row {
    std::uint32_t fill;
    std::uint32_t line;
};

// DISABLED leaves the switch by break, so the final return serves it and also a value that matches
// no case.
Row rowLook(ButtonState state) {
    switch (state) {
        case ButtonState::UP:
            return {0x0C1E2E, 0x1C3A50};
        case ButtonState::OVER:
            return {0x1C4A68, FRAME};
        case ButtonState::DOWN:
            return {0x08141F, 0x1C3A50};
        case ButtonState::SELECTED:
            return {0x2A6F98, 0x8FD4F5};
        case ButtonState::DISABLED:
            break;
    }
    return {0x0A121A, 0x16242F};
}

// The client stretches the first column of pixels over the whole row.
void accordionRow(Canvas& canvas, const PictureOrder& order) {
    auto [fill, line] = rowLook(order.state);
    double width = order.width, height = order.height;
    canvas.box(canvas.whole());
    // The first tenth keeps the plain fill, so the stretched column holds no part of the fade. The
    // lines above and below cross that column and run on along the row; a line on the left would
    // be smeared over all of it.
    canvas.fill(Gradient::across(0, width, {{0, {fill, 0.9}}, {0.1, {fill, 0.9}}, {1, {mix(fill, WELL, 0.45), 0.9}}}));
    canvas.box({0, 0, width, 1}).fill({line});
    canvas.box({0, height - 1, width, 1}).fill({line});
    canvas.box({width - 1, 0, 1, height}).fill({line});
    if (order.state == ButtonState::SELECTED) canvas.box({width - 4, 1, 3, height - 2}).fill({GLOW});
}

void listRow(Canvas& canvas, const PictureOrder& order) {
    auto [fill, line] = rowLook(order.state);
    canvas.box(canvas.whole().line(), {0, 0, 6, 0});
    canvas.fill(Gradient::across(0, order.width, {{0, {fill, 0.95}}, {1, {mix(fill, WELL, 0.55), 0.9}}}));
    canvas.stroke(1, {line});
    if (order.state == ButtonState::SELECTED) canvas.box({1, 1, 3, order.height - 2.0}).fill({GLOW});
}

void card(Canvas& canvas, const PictureOrder& order) {
    auto [fill, line] = rowLook(order.state);
    canvas.box(canvas.whole().line(), {0, 0, 8, 0});
    // The lighter head fades out over the upper 34 %, and the rest is even.
    canvas.fill(Gradient::down(0, order.height,
                               {{0, {mix(fill, WHITE, 0.05), 0.92}}, {0.34, {fill, 0.92}}, {1, {fill, 0.92}}}));
    canvas.stroke(1, {mix(line, FRAME, 0.5)});
}

// Has a field for the item's picture at 8, 8 (100 x 100) and one for the price at 286, 72 (116 x 36).
void storeItem(Canvas& canvas, const PictureOrder& order) {
    // The fields have fixed places. The price ends at 286 + 116 = 402 and 72 + 36 = 108, so the
    // picture must be at least 402 x 108.
    auto [fill, line] = rowLook(order.state);
    Cuts cuts{8, 0, 12, 0};
    canvas.box(canvas.whole().line(), cuts);
    canvas.fill(
        Gradient::down(0, order.height, {{0, {mix(fill, 0x2F7CA8, 0.25), 0.95}}, {1, {mix(fill, WELL, 0.4), 0.95}}}));
    canvas.stroke(1, {mix(line, FRAME, 0.6)});
    pane(canvas, {8, 8, 100, 100}, {6, 0, 6, 0}, paint("icon"), order.state);
    press(canvas, {286, 72, 116, 36}, {7, 0, 7, 0}, paint("gold"),
          order.state == ButtonState::SELECTED ? ButtonState::DOWN : order.state);
}

void dropTab(Canvas& canvas, const PictureOrder& order) {
    Cuts cuts{0, 0, 11, 11};
    // Begins one pixel above the picture, so that the upper line falls outside and the tab is open
    // at the top. The extra height keeps the lower edge at the picture's bottom.
    Box box{0, -1, double(order.width), order.height + 1.0};
    bool lit = order.state == ButtonState::OVER || order.state == ButtonState::SELECTED;
    canvas.box(box.line(), cuts);
    // The u makes the whole choice unsigned. An int chosen at run time would be a narrowing
    // conversion, which braces forbid.
    canvas.fill(
        Gradient::down(0, order.height, {{0, {lit ? 0x2F7CA8 : 0x1A4662u}}, {1, {lit ? 0x174362 : 0x0C2234u}}}));
    canvas.stroke(1, {lit ? 0x8FD4F5 : BRIGHT, 0.9});
}

void key(Canvas& canvas, const PictureOrder& order) {
    // Word 0 is the sign and word 1 the paint, unlike button() and frame(), where word 0 is the
    // paint.
    const Paint colors = paint(order.word(1));
    double cut = order.width < 28 ? 4 : 6;
    press(canvas, canvas.whole(), {cut, 0, cut, 0}, colors, order.state);
    Point center = canvas.whole().center();
    if (order.state == ButtonState::DOWN) center.y += 1;
    drawRaisedSign(canvas, order.word(0), center, std::min(order.width, order.height) * 0.56,
                   signColor(colors, order.state));
}

// A sign without a button around it. It lights up under the pointer.
void sign(Canvas& canvas, const PictureOrder& order) {
    const Paint colors = paint("blue");
    Point center = canvas.whole().center();
    double size = std::min(order.width * 0.86, order.height * 0.92);
    bool lit = order.state == ButtonState::OVER || order.state == ButtonState::SELECTED;
    // The light is laid before the sign, or it would wash over it. DOWN gets none and only changes
    // its colour.
    if (lit) {
        double reach = std::min(order.width, order.height) * 0.5;
        canvas.light(center, reach, {GLOW, 0.7});
    }
    std::uint32_t color = order.state == ButtonState::UP ? 0xACD1FF : signColor(colors, order.state);
    drawRaisedSign(canvas, order.word(0), center, size, color);
}

void round(Canvas& canvas, const PictureOrder& order) {
    Point center = canvas.whole().center();
    // The margin holds the outer half of the outline. Width alone sets the radius: 48 gives 22.5
    // and the thick line, 40 gives 18.5 and the thin one.
    double radius = order.width / 2.0 - 1.5;
    bool lit = order.state == ButtonState::OVER || order.state == ButtonState::SELECTED;
    std::uint32_t top = lit ? 0x4C9CC6 : 0x2F7CA8, line = lit ? 0xBFE8FF : BRIGHT;
    if (order.state == ButtonState::DOWN) top = 0x123A56;
    canvas.circle(center, radius);
    canvas.fill(Gradient::down(0, order.height, {{0, {top, 0.95}}, {1, {0x0E2C44, 0.95}}}));
    canvas.stroke(radius > 20 ? 2 : 1.2, {line});
    Point middle{center.x, center.y + (order.state == ButtonState::DOWN ? 1 : 0)};
    drawRaisedSign(canvas, order.word(0), middle, radius * 1.05, signColor(paint("blue"), order.state));
}

// The window shows this at four times its size, over the cross on its close tab: only soft light still looks good then.
void closeGlow(Canvas& canvas, const PictureOrder& order) {
    Point center{6.5, 20.4};
    // Other states leave the picture blank. At four times the size, the centre lies at (26, 81.6)
    // and the radius is 24.
    if (order.state == ButtonState::OVER) canvas.light(center, 6, {GLOW, 0.60});
    if (order.state == ButtonState::DOWN) canvas.light(center, 6, {GLOW, 0.25});
}

void sliderHandle(Canvas& canvas, const PictureOrder& order) {
    press(canvas, canvas.whole(), {6, 6, 6, 6}, paint("blue"), order.state);
    // Each groove is a dark line with a light one to its right, which makes it look carved. With 9
    // pixels free above and below, the handle must be higher than 18.
    for (double x : {-4.0, 0.0, 4.0}) {
        canvas.box({order.width / 2.0 + x - 0.5, 9, 1, order.height - 18.0}).fill({NIGHT, 0.7});
        canvas.box({order.width / 2.0 + x + 0.5, 9, 1, order.height - 18.0}).fill({WHITE, 0.25});
    }
}

void checkBox(Canvas& canvas, const PictureOrder& order) {
    bool dash = order.told("dash"), ticked = order.state == ButtonState::SELECTED;
    std::uint32_t line = order.state == ButtonState::UP ? 0x4C8DB4 : 0x8FD4F5;
    if (order.state == ButtonState::DISABLED) line = 0x2C3E4E;
    Cuts cuts{3, 0, 3, 0};
    canvas.box(canvas.whole().line(), cuts);
    canvas.fill(Gradient::down(0, order.height, {{0, {0x040A12, 0.95}}, {1, {0x0C2234, 0.95}}})).stroke(1, {line});
    Point center = canvas.whole().center();
    double size = order.width * 0.66;
    if (ticked) {
        innerGlow(canvas, canvas.whole(), cuts, GLOW, 0.4);
        drawRaisedSign(canvas, "tick", center, size, 0x9BE8FF);
    }
    // The dash depends on the order's word and not on the state, so it can appear in any state.
    if (dash) drawRaisedSign(canvas, "minus", center, size, 0x9BE8FF);
}

void pip(Canvas& canvas, const PictureOrder& order) {
    Point center = canvas.whole().center();
    // A new pip is lit in any state, even DISABLED. Its fill is replaced before the light and the
    // rim are derived from it.
    bool fresh = order.told("new"),
         lit = fresh || (order.state != ButtonState::UP && order.state != ButtonState::DISABLED);
    std::uint32_t fill = lit ? 0x9BE8FF : 0x123A56;
    if (fresh) fill = 0xF0B858;
    if (lit) canvas.light(center, 7, {fill, 0.9});
    canvas.circle(center, 4).fill({fill}).stroke(1, {lit ? mix(fill, WHITE, 0.5) : BRIGHT});
}

// An empty slot shows a faint sign of the module class that fits. The client adds the colours of rarity.
void moduleSlot(Canvas& canvas, const PictureOrder& order) {
    // at() below throws std::out_of_range for a class that is not listed, so a new class needs an
    // entry here. The order must carry at least one choice.
    static const std::map<std::string, std::string> waits = {
        {"Weapon", "target"}, {"Special", "star"}, {"Shield", "shield"}, {"Tech", "settings"}, {"Structure", "plates"}};
    pane(canvas, canvas.whole(), {6, 0, 6, 0}, paint("icon"), order.state);
    drawSign(canvas, waits.at(order.choices[0]), canvas.whole().center(), 26,
             {0x6FB4DC, order.state == ButtonState::UP ? 0.35 : 0.6});
}

// Corners run clockwise from the upper left. A box of 100 x 80 at the origin gives (25, 0), (75,
// 0), (100, 40), (75, 80), (25, 80) and (0, 40). The sides are equal only if the height is about
// 0.866 of the width.
std::vector<Point> hexagonIn(Box box) {
    double quarter = box.width / 4, middle = box.center().y;
    return {{box.x + quarter, box.y},        {box.right() - quarter, box.y},
            {box.right(), middle},           {box.right() - quarter, box.bottom()},
            {box.x + quarter, box.bottom()}, {box.x, middle}};
}

void hexagon(Canvas& canvas, const PictureOrder& order) {
    auto [fill, line] = rowLook(order.state);
    Box box = canvas.whole().inset(1);
    Point center = box.center();
    canvas.shape(hexagonIn(box));
    canvas.fill(
        Gradient::round(center, 4, 70, {{0, {mix(fill, 0x2F7CA8, 0.35), 0.92}}, {1, {mix(fill, WELL, 0.5), 0.92}}}));
    // Seven outlines, each a pixel further in, fade from 0.42 to about 0.024 and together look
    // like a glow from the edge. The clip keeps it from shining outwards.
    canvas.within([&] {
        for (int i = 0; i < 7; ++i)
            canvas.shape(hexagonIn(box.inset(i))).stroke(1.5, {mix(line, GLOW, 0.4), 0.42 * std::pow(0.62, i)});
    });
    canvas.shape(hexagonIn(box)).stroke(1.2, {mix(line, BRIGHT, 0.6)});
    if (order.state == ButtonState::SELECTED) canvas.shape(hexagonIn(box.inset(2.5))).stroke(1.4, {0xBFE8FF});
}

// White covers what the shape holds and the rest stays transparent. Unlike hexagon(), it fills the
// whole picture without an inset.
void hexagonMask(Canvas& canvas, const PictureOrder&) {
    canvas.shape(hexagonIn(canvas.whole())).fill({WHITE});
}

// The cuts are those of frame() and portraitFrame(), so they should change together.
void frameMask(Canvas& canvas, const PictureOrder&) {
    canvas.box(canvas.whole().inset(1), {6, 0, 6, 0}).fill({WHITE});
}

}  // namespace

// The functions above are local to this source, so a drawing can be reached only through its entry
// here.
Drawings buttonDrawings() {
    return {{"button", button},
            {"frame", frame},
            {"portraitFrame", portraitFrame},
            {"header", header},
            {"accordionRow", accordionRow},
            {"listRow", listRow},
            {"card", card},
            {"storeItem", storeItem},
            {"dropTab", dropTab},
            {"key", key},
            {"sign", sign},
            {"round", round},
            {"closeGlow", closeGlow},
            {"sliderHandle", sliderHandle},
            {"checkBox", checkBox},
            {"pip", pip},
            {"moduleSlot", moduleSlot},
            {"hexagon", hexagon},
            {"hexagonMask", hexagonMask},
            {"frameMask", frameMask}};
}
