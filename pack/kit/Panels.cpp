/*
 * Draws the larger surfaces of windows: panel bodies, frames, fields, bars, table rows and
 * backgrounds. A drawing gets a canvas and an order, and may take its look from the order's words,
 * state, size or grid. Where there is a body, inner light and a line, they are drawn in that
 * order, and the outline is set again for the line because the light has replaced it. Named
 * paints, hex colours and the inner glow come from Glass.h. panelDrawings() hands the functions
 * out by name.
 */
#include <cmath>
#include <numbers>

#include "pack/kit/Glass.h"

namespace {

Gradient bodyGlass(double height, double alpha = 0.86) {
    return Gradient::down(0, height, {{0, {0x0D1F32, alpha}}, {1, {0x08131F, alpha}}});
}

// The body of a panel, below its head: open at the top, with its lower corners cut.
void container(Canvas& canvas, const PictureOrder& order) {
    bool left = order.told("left") || order.told("both"), right = order.told("right") || order.told("both");
    // The last two cuts are the lower right and the lower left corner. With none of the words
    // "left", "right" and "both", the two stay square.
    Cuts cuts{0, 0, right ? 12.0 : 0, left ? 12.0 : 0};
    Box box = canvas.whole().line();
    canvas.box(box, cuts).fill({order.told("dark") ? 0x07111Du : 0x0A1826u, order.told("dark") ? 0.80 : 0.96});
    canvas.stroke(1, {order.told("dark") ? QUIET : 0x2B5878, 0.95});
    Shade lit{BRIGHT, 0.9};
    double foot = box.bottom();
    // The highlights retrace the cuts, so their 12 must match the 12 above.
    if (right) canvas.line({{box.right() - 12, foot}, {box.right(), foot - 12}}).stroke(1.6, lit);
    if (left) canvas.line({{box.x, foot - 12}, {box.x + 12, foot}}).stroke(1.6, lit);
}

// A plain box with a border of one pixel. The black box has no border, as the client stretches its first pixels.
void inset(Canvas& canvas, const PictureOrder& order) {
    if (order.told("black")) {
        canvas.box(canvas.whole()).fill({NIGHT, 0.95});
        return;
    }
    bool dark = order.told("dark");
    canvas.box(canvas.whole().line())
        .fill(dark ? Shade{WELL, 0.72} : Shade{0x0A1826, 0.80})
        .stroke(1, {dark ? QUIET : PANEL});
}

void hud(Canvas& canvas, const PictureOrder& order) {
    Cuts cuts{0, 0, order.told("right") ? 10.0 : 0, order.told("left") ? 10.0 : 0};
    // The order must have a grid. The inner stops lie in the middle of its first and last row,
    // between which the picture is stretched: for a grid from 10 to 30 in a height of 40 they are
    // 0.2625 and 0.7375.
    double from = (order.grid->y + 0.5) / order.height, to = (order.grid->bottom() - 0.5) / order.height;
    canvas.box(canvas.whole().line(), cuts);
    canvas.fill(Gradient::down(
        0, order.height,
        {{0, {0x143450, 0.86}}, {from, {0x112C44, 0.86}}, {to, {0x0A1A2A, 0.86}}, {1, {0x07121F, 0.86}}}));
    canvas.stroke(1, {FRAME, 0.9});
}

void inputBox(Canvas& canvas, const PictureOrder& order) {
    // Word 0 names a paint; paint() throws for a name it does not know.
    const Paint& colors = paint(order.word(0));
    // A height of 20 still gets the small cut, 21 the large one.
    double cut = order.height > 20 ? 6 : 3;
    Cuts cuts{0, 0, cut, 0};
    canvas.box(canvas.whole().line(), cuts).fill({WELL, 0.88});
    // The shade above and the light below are square boxes, so the outline has to hold them in at
    // the cut corner.
    canvas.within([&] {
        canvas.box({0, 0, double(order.width), 5}).fill(Gradient::down(0, 5, {{0, {0, 0.6}}, {1, {0, 0}}}));
        double foot = order.height;
        canvas.box({0, foot - 5, double(order.width), 5})
            .fill(Gradient::down(foot - 5, foot, {{0, {colors.line, 0}}, {1, {colors.line, 0.28}}}));
    });
    canvas.box(canvas.whole().line(), cuts).stroke(1, {mix(colors.line, colors.bottom, 0.35)});
}

void goldGlow(Canvas& canvas, const PictureOrder&) {
    innerGlow(canvas, canvas.whole(), {}, 0xF0B858, 0.8);
    canvas.box(canvas.whole().line()).stroke(1, {0xFFE3B1});
}

void numberBox(Canvas& canvas, const PictureOrder&) {
    Cuts cuts{5, 0, 5, 0};
    canvas.box(canvas.whole().line(), cuts).fill({WELL, 0.9});
    innerGlow(canvas, canvas.whole(), cuts, BRIGHT, 0.3);
    canvas.box(canvas.whole().line(), cuts).stroke(1, {BRIGHT, 0.9});
}

void stripe(Canvas& canvas, const PictureOrder&) {
    canvas.box(canvas.whole()).fill({0x2F7CA8, 0.16});
}

void rowGlow(Canvas& canvas, const PictureOrder&) {
    canvas.box(canvas.whole()).fill({0x2F7CA8, 0.34});
    innerGlow(canvas, canvas.whole(), {}, GLOW, 0.6);
    canvas.box(canvas.whole().line()).stroke(1, {0x8FD4F5});
}

// An entry of the help window that opens downwards: the client stretches everything below its first seven rows.
void faqSubject(Canvas& canvas, const PictureOrder& order) {
    canvas.box(canvas.whole().line(), {0, 0, 6, 0});
    // Colours change only from left to right, so stretching the entry downwards shows no bands.
    // The light line in row 1 stays among the rows that keep their height.
    canvas.fill(
        Gradient::across(0, order.width, {{0, {0x143650, 0.92}}, {0.6, {0x0C1E2E, 0.92}}, {1, {0x0A1826, 0.92}}}));
    canvas.stroke(1, {PANEL});
    canvas.box({1, 1, order.width - 2.0, 1}).fill({0xBFE8FF, 0.25});
    canvas.box({1, 1, 3, order.height - 2.0}).fill({GLOW, 0.9});
}

void glass(Canvas& canvas, const PictureOrder& order) {
    Cuts cuts{0, 0, 14, 0};
    canvas.box(canvas.whole().line(), cuts).fill(bodyGlass(order.height, 0.93)).stroke(1, {FRAME, 0.9});
    canvas.box(canvas.whole().line().inset(3), cuts).stroke(1, {QUIET, 0.8});
    double right = order.width - 0.5, foot = order.height - 0.5;
    // Lies on the corner's cut, so the 14 must match cuts.
    canvas.line({{right - 14, foot}, {right, foot - 14}}).neon(1.4, GLOW);
}

void pulldown(Canvas& canvas, const PictureOrder& order) {
    canvas.box(canvas.whole().line());
    canvas.fill(Gradient::down(0, order.height, {{0, {0x1C4A68}}, {1, {0x0C2032}}})).stroke(1, {FRAME});
}

void bar(Canvas& canvas, const PictureOrder& order) {
    // Word 0 is the colour in hex. Between 0.45 and 0.5 of the height it drops quickly towards
    // black, which makes the upper half look glossy.
    std::uint32_t fill = color(order.word(0));
    double width = order.width, height = order.height;
    canvas.box(canvas.whole());
    canvas.fill(Gradient::down(
        0, height,
        {{0, {mix(fill, WHITE, 0.38)}}, {0.45, {fill}}, {0.5, {mix(fill, 0, 0.16)}}, {1, {mix(fill, 0, 0.42)}}}));
    canvas.box({2, 0, width - 2, height}).fill(Gradient::across(2, width, {{0, {WHITE, 0}}, {1, {WHITE, 0.4}}}));
}

// Listed as "well" in the table below. Its line has the default colour that Glass.h gives to
// well().
void groove(Canvas& canvas, const PictureOrder&) {
    well(canvas, canvas.whole());
}

void scrollHandle(Canvas& canvas, const PictureOrder& order) {
    // Only OVER lights the handle; all other states look alike.
    bool lit = order.state == ButtonState::OVER;
    canvas.box(canvas.whole());
    canvas.fill(
        Gradient::across(0, order.width, {{0, {lit ? 0xBFE8FFu : 0x7CC4EAu}}, {1, {lit ? 0x4C9CC6u : 0x2F7CA8u}}}));
    for (double y : {5.0, 8.0, 11.0}) canvas.box({1.5, y, 4, 1}).fill({0x0B2234, 0.8});
}

void scrollTrack(Canvas& canvas, const PictureOrder& order) {
    canvas.box(canvas.whole()).fill({WELL, 0.9});
    canvas.box({3, 0, 1, double(order.height)}).fill({PANEL});
}

void row(Canvas& canvas, const PictureOrder& order) {
    bool lit = order.told("glow");
    canvas.box(canvas.whole().line(), {0, 0, 8, 0});
    // The glow has light and a line but no body, so a row beneath it stays visible. Its cut of 8
    // must match the row's.
    if (lit) {
        innerGlow(canvas, canvas.whole(), {0, 0, 8, 0}, GLOW, 0.7);
        canvas.box(canvas.whole().line(), {0, 0, 8, 0}).stroke(1, {0xBFE8FF});
        return;
    }
    canvas.fill(
        Gradient::across(0, order.width, {{0, {0x17405C, 0.92}}, {0.5, {0x0E2638, 0.92}}, {1, {0x0A1A29, 0.92}}}));
    canvas.stroke(1, {0x2B5878});
    canvas.box({1, 1, 3, order.height - 2.0}).fill({BRIGHT, 0.8});
}

void strip(Canvas& canvas, const PictureOrder& order) {
    canvas.box(canvas.whole().line(), {0, 8, 0, 0});
    canvas.fill(
        Gradient::across(0, order.width, {{0, {0x24587C, 0.95}}, {0.55, {0x143650, 0.95}}, {1, {0x0F2A40, 0.95}}}));
    canvas.stroke(1, {FRAME, 0.9});
    // Ends at width - 8, where the upper right cut begins.
    canvas.box({1, 1, order.width - 9.0, 1}).fill({0xBFE8FF, 0.35});
    canvas.box({1, 1, 3, order.height - 2.0}).fill({GLOW});
}

// A table's background. The order's words are the widths of its columns; rows are 40 apart.
void grid(Canvas& canvas, const PictureOrder& order) {
    double width = order.width, height = order.height, x = 0;
    canvas.box(canvas.whole()).fill({WELL, 0.55});
    // A height of 120 gives lines at 0, 40 and 80, and none at the foot.
    for (double y = 0; y < height; y += 40) canvas.box({0, y, width, 1}).fill({QUIET});
    for (const std::string& column : order.words) {
        // x adds up the widths, and each line takes the last pixel of its column: 100, 60 and 80
        // give lines at 99, 159 and 239. std::stod throws for a word that is not a number.
        x += std::stod(column);
        canvas.box({x - 1, 0, 1, height}).fill({QUIET});
    }
    if (order.words.size() > 1) canvas.box({0, 0, 1, height}).fill({QUIET});
}

// The shipyard's drawing board, on which a hull is shown from above.
void drawingBoard(Canvas& canvas, const PictureOrder& order) {
    double width = order.width, height = order.height;
    Point center = canvas.whole().center();
    Cuts cuts{0, 0, 14, 0};
    canvas.box(canvas.whole().line(), cuts);
    canvas.fill(Gradient::round(center, 10, width * 0.6, {{0, {0x1C5276, 0.85}}, {1, {0x07121F, 0.92}}}));
    canvas.within([&] {
        // Lines go outwards from the middle, so the pattern stays symmetrical at any size. Both
        // directions run to half the width, which fills the height only if the board is no higher
        // than wide.
        for (double off = 0; off < width / 2; off += 15) {
            // Every fifth line is stronger: off at 0, 75, 150. At 0 both sides fall together, so
            // the middle lines are painted twice and look brighter still.
            double light = std::fmod(off, 75) < 1 ? 0.16 : 0.06;
            for (double side : {1.0, -1.0}) {
                canvas.box({center.x + off * side - 0.5, 0, 1, height}).fill({GLOW, light});
                canvas.box({0, center.y + off * side - 0.5, width, 1}).fill({GLOW, light});
            }
        }
        // At height 200 the outer ring has a radius of 90 and the longest marks end at 96.3, just
        // inside the edge at 100.
        double reach = height * 0.45;
        for (auto [share, light] : {std::pair{1.0, 0.35}, {0.66, 0.16}, {0.33, 0.12}})
            canvas.circle(center, reach * share).stroke(1.2, {GLOW, light});
        for (int i = 0; i < 72; ++i) {
            // Marks stand 5 degrees apart, and every sixth is longer, one for each 30 degrees.
            double angle = i * std::numbers::pi / 36, outer = i % 6 ? 1.03 : 1.07;
            Point out{std::cos(angle) * reach, std::sin(angle) * reach};
            canvas.line({center + out, center + out * outer}).stroke(1.1, {GLOW, 0.45});
        }
    });
    canvas.box(canvas.whole().line(), cuts).stroke(1, {PANEL});
}

// The background of a fleet's formation: six places for small ships around the travel time.
void formation(Canvas& canvas, const PictureOrder&) {
    // Upper left corners of the places. Adding 23.3 and 21 gives their middles: 46, 0 becomes
    // 69.3, 21.
    constexpr Point PLACES[] = {{46, 0}, {0, 25}, {90, 25}, {0, 77}, {90, 77}, {45, 104}};
    Point middle{70, 72};
    for (double radius : {30.0, 62.0}) canvas.circle(middle, radius).stroke(1, {GLOW, 0.22});
    for (auto [x, y] : PLACES) {
        Point center{x + 23.3, y + 21};
        canvas.line({middle, center}).stroke(1, {GLOW, 0.16});
        canvas.circle(center, 24);
        // Fades to nothing at 24, the disc's own radius, so the disc shows no edge.
        canvas.fill(Gradient::round(center, 4, 24, {{0, {0x1C5276, 0.5}}, {1, {0x1C5276, 0}}}));
    }
    // Comes last, to cover the inner ends of the lines to the places.
    canvas.circle(middle, 29).fill({WELL, 0.75}).stroke(1, {FRAME, 0.8});
}

// A frame around a picture. The client tints the white frames.
void pictureFrame(Canvas& canvas, const PictureOrder& order) {
    bool white = order.told("white"), selected = order.state == ButtonState::SELECTED;
    std::uint32_t line = selected ? 0xFFCF4F : 0x4C9CC6;
    // White wins over the gold of a selected frame, but selection still sets glow and width: a
    // white selected frame gets 0.8 and 3.
    if (white) line = WHITE;
    double glow = white ? 0.6 : 0.45;
    if (selected) glow = 0.8;
    Cuts cuts{6, 0, 6, 0};
    if (!white) canvas.box(canvas.whole().line(), cuts).fill({0x0A1826, 0.18});
    innerGlow(canvas, canvas.whole(), cuts, line, glow);
    canvas.box(canvas.whole().line(), cuts).stroke(selected ? 3 : 1.2, {line});
}

void web(Canvas& canvas, const PictureOrder& order) {
    Point center = canvas.whole().center();
    // Spacing and radius both follow the width; the circle cuts the square pattern round.
    canvas.circle(center, order.width / 2.0).within([&] {
        for (double at = 0; at < order.width; at += 14) {
            canvas.box({at, 0, 1, double(order.height)}).fill({GLOW, 0.14});
            canvas.box({0, at, double(order.width), 1}).fill({GLOW, 0.14});
        }
    });
    for (double share : {0.28, 0.62, 0.94}) canvas.circle(center, order.width / 2.0 * share).stroke(1, {GLOW, 0.3});
}

void blueprintGlow(Canvas& canvas, const PictureOrder&) {
    Cuts cuts{6, 0, 6, 0};
    canvas.box(canvas.whole(), cuts).fill({GLOW, 0.22});
    // At strength 1 the outermost stroke has an alpha of 0.75, the most that innerGlow() gives in
    // this file.
    innerGlow(canvas, canvas.whole(), cuts, 0xBFE8FF, 1);
}

}  // namespace

Drawings panelDrawings() {
    return {{"container", container},
            {"inset", inset},
            {"hud", hud},
            {"inputBox", inputBox},
            {"goldGlow", goldGlow},
            {"numberBox", numberBox},
            {"stripe", stripe},
            {"rowGlow", rowGlow},
            {"faqSubject", faqSubject},
            {"glass", glass},
            {"pulldown", pulldown},
            {"bar", bar},
            {"well", groove},
            {"scrollHandle", scrollHandle},
            {"scrollTrack", scrollTrack},
            {"row", row},
            {"strip", strip},
            {"grid", grid},
            {"drawingBoard", drawingBoard},
            {"formation", formation},
            {"pictureFrame", pictureFrame},
            {"web", web},
            {"blueprintGlow", blueprintGlow}};
}
