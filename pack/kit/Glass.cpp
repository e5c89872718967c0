/*
 * Draws the glass bodies that skins share, and looks up paints by name and colours by hex text.
 * press() and pane() take a plain paint and a button state, derive the look for that state, then
 * lay down the body, the light on it and the outline, in that order. Fill and stroke act on the
 * outline set last, so the box is set again after anything else was drawn. innerGlow() is a step
 * of pane() and can also be called alone.
 */
#include "pack/kit/Glass.h"

#include <algorithm>
#include <stdexcept>

namespace {

const std::map<std::string, Paint> PAINTS = {
    {"blue", {0x2F7CA8, 0x123A56, 0x5FB4DE, 0xD1E5F7}}, {"gold", {0xB07A26, 0x50300C, 0xF0B858, 0xFFE3B1}},
    {"red", {0xA83A34, 0x4A1414, 0xF07A70, 0xFFD8D4}},  {"green", {0x3C9A4C, 0x123F1E, 0x7FE08C, 0xDDFFE0}},
    {"grey", {0x55677A, 0x222E3A, 0x8FA6BC, 0xD1DCE6}}, {"icon", {0x1C5276, 0x0A1C2C, 0x4C9CC6, 0xD1E5F7}},
};

struct Pressed {
    Paint paint;
    double lineAlpha;
    double gloss;
};

// DOWN puts the darker colour on top, so its gradient runs against that of UP and the button looks
// sunken. The sign keeps its colour in every state.
Pressed pressed(const Paint& paint, ButtonState state) {
    auto [top, bottom, line, sign] = paint;
    switch (state) {
        case ButtonState::UP:
            return {paint, 0.85, 0.16};
        case ButtonState::OVER:
            return {{mix(top, line, 0.38), mix(bottom, top, 0.60), mix(line, WHITE, 0.45), sign}, 1, 0.20};
        case ButtonState::DOWN:
            return {{mix(bottom, NIGHT, 0.55), mix(bottom, NIGHT, 0.15), mix(line, bottom, 0.5), sign}, 0.9, 0};
        case ButtonState::SELECTED:
            return {{mix(bottom, NIGHT, 0.2), mix(top, bottom, 0.15), mix(line, WHITE, 0.3), sign}, 1, 0};
        case ButtonState::DISABLED:
            break;
    }
    // DISABLED leaves the switch and ends here, with fixed dull colours whatever the paint.
    return {{0x16222E, 0x0E1720, 0x2C3E4E, sign}, 0.9, 0};
}

}  // namespace

const Paint& paint(const std::string& name) {
    auto found = PAINTS.find(name);
    if (found == PAINTS.end()) throw std::invalid_argument("No such paint: " + name);
    return found->second;
}

// Reads hex digits without a leading #, such as "FF8000". std::stoul throws std::invalid_argument
// if the text does not start with a number.
std::uint32_t color(const std::string& hex) {
    return std::uint32_t(std::stoul(hex, nullptr, 16));
}

void press(Canvas& canvas, Box box, Cuts cuts, const Paint& plain, ButtonState state) {
    auto [paint, lineAlpha, gloss] = pressed(plain, state);
    auto [top, bottom, line, sign] = paint;
    double y = box.y, foot = box.bottom(), right = box.right();
    // low buttons are stretched between their tenth and twelfth row: the middle of the gradient must lie there
    bool stretches = box.height < 26;
    // At height 22 the inner stops lie at 10.5/22 and 11.5/22, the middles of the eleventh and
    // twelfth row. From height 26 on they lie at 0.42 and 0.58.
    double head = stretches ? 10.5 : box.height * 0.42, tail = stretches ? box.height - 11.5 : box.height * 0.42;
    canvas.box(box.line(), cuts);
    canvas.fill(Gradient::down(y, foot,
                               {{0, {top, 0.96}},
                                {head / box.height, {mix(top, bottom, 0.38), 0.96}},
                                {1 - tail / box.height, {mix(top, bottom, 0.66), 0.96}},
                                {1, {bottom, 0.96}}}));
    // The bands are boxes without cuts. Drawing them within the outline keeps them out of the cut
    // corners.
    canvas.within([&] {
        if (gloss > 0) {
            canvas.box({box.x, y + 1, box.width, head - 1});
            canvas.fill(Gradient::down(y, y + head, {{0, {WHITE, gloss}}, {1, {WHITE, 0.03}}}));
        }
        if (state == ButtonState::OVER)
            canvas.box(box).fill(Gradient::down(foot - tail, foot, {{0, {line, 0}}, {1, {line, 0.38}}}));
        if (state == ButtonState::DOWN)
            canvas.box({box.x, y, box.width, 7}).fill(Gradient::down(y, y + 7, {{0, {0, 0.6}}, {1, {0, 0}}}));
        if (state == ButtonState::SELECTED) {
            canvas.box({box.x, foot - 11, box.width, 11});
            canvas.fill(Gradient::down(foot - 11, foot, {{0, {line, 0}}, {1, {line, 0.55}}}));
            canvas.box({box.x, foot - 3, box.width, 3}).fill({mix(line, WHITE, 0.5)});
        }
    });
    canvas.box(box.line(), cuts).stroke(1, {line, lineAlpha});
    if (state == ButtonState::DISABLED) return;

    Shade corner{mix(line, WHITE, 0.5), state == ButtonState::DOWN ? 0.4 : 1};
    double one = cuts.topLeft, two = cuts.bottomRight;
    // Only the upper left and lower right cuts are highlighted. With a cut of 8 and the box at 0,
    // 0 the line runs from 0.5, 8.5 to 8.5, 0.5.
    if (one > 0) canvas.line({{box.x + 0.5, y + one + 0.5}, {box.x + one + 0.5, y + 0.5}}).stroke(1.4, corner);
    if (two > 0) canvas.line({{right - two - 0.5, foot - 0.5}, {right - 0.5, foot - two - 0.5}}).stroke(1.4, corner);
}

void pane(Canvas& canvas, Box box, Cuts cuts, const Paint& paint, ButtonState state) {
    struct Light {
        double fill;
        double glow;
    };
    static const std::map<ButtonState, Light> lights = {{ButtonState::UP, {0.30, 0.35}},
                                                        {ButtonState::OVER, {0.55, 0.70}},
                                                        {ButtonState::DOWN, {0.10, 0.25}},
                                                        {ButtonState::SELECTED, {0.70, 0.85}},
                                                        {ButtonState::DISABLED, {0.00, 0.00}}};
    // at() throws std::out_of_range for a state without an entry, so a new state needs one above.
    // A fill of 0 leaves the dark base colours as they are.
    auto [fill, glow] = lights.at(state);
    std::uint32_t line = state == ButtonState::DISABLED ? 0x2C3E4E : paint.line;
    // The edge bands take 10 pixels, or a third of a low pane: 0.17 at height 60, 0.33 at height
    // 24. So the two inner stops cannot cross.
    double edge = std::min(10.0, box.height / 3) / box.height;
    canvas.box(box.line(), cuts);
    canvas.fill(Gradient::down(box.y, box.bottom(),
                               {{0, {mix(0x12304A, paint.top, fill), 0.98}},
                                {edge, {mix(0x0B1C2E, paint.top, fill * 0.7), 0.98}},
                                {1 - edge, {mix(0x0B1C2E, paint.bottom, fill * 0.7), 0.98}},
                                {1, {mix(0x07121F, paint.bottom, fill), 0.98}}}));
    innerGlow(canvas, box, cuts, line, glow);
    bool selected = state == ButtonState::SELECTED;
    canvas.box(box.line(), cuts).stroke(1, {selected ? mix(line, WHITE, 0.5) : line, 0.95});
    if (selected) canvas.box(box.line().inset(1), cuts).stroke(1, {mix(line, WHITE, 0.35), 0.9});
}

void innerGlow(Canvas& canvas, Box box, Cuts cuts, std::uint32_t color, double strength) {
    if (strength <= 0) return;
    canvas.box(box.line(), cuts).within([&] {
        Box inner = box.line();
        // Strokes of 1.4 on outlines one pixel apart overlap and leave no gaps. A strength of 0.5
        // gives the outermost an alpha of 0.375.
        for (double alpha : {0.75, 0.50, 0.32, 0.20, 0.11, 0.05}) {
            canvas.box(inner, cuts).stroke(1.4, {color, alpha * strength});
            inner = inner.inset(1);
        }
    });
}

void well(Canvas& canvas, Box box, std::uint32_t line) {
    canvas.box(box.line()).fill({WELL, 0.85}).stroke(1, {line});
    // Starts one pixel in, so the shadow does not darken the line around the well.
    canvas.box({box.x + 1, box.y + 1, box.width - 2, 3});
    canvas.fill(Gradient::down(box.y + 1, box.y + 4, {{0, {0, 0.5}}, {1, {0, 0}}}));
}
