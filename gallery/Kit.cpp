/*
 * Makes the parts that the pages share: texts, panels, buttons, ship pictures and a skin for
 * frames. Outlines come from cutBox() and shades from mix(). A Button keeps three flags; a change
 * of one calls show(), which draws the button anew from all three. blueShip(), redShip() and
 * skin() draw once and hand the same Bitmap to every caller, so a change to it would show wherever
 * it is used.
 */
#include "gallery/Kit.h"

namespace kit {

namespace {

// Goes from one colour to the other by part, from 0 to 1, channel by channel. Adding 0.5 rounds to
// the nearest: 0x2F towards 0xFF by 0.22 gives 93.26 and so 93. The result has only the lower 24
// bits, so an alpha in the input is lost.
std::uint32_t mix(std::uint32_t one, std::uint32_t other, double part) {
    auto channel = [&](int shift) {
        double from = one >> shift & 255;
        double to = other >> shift & 255;
        return std::uint32_t(from + (to - from) * part + 0.5) << shift;
    };
    return channel(16) | channel(8) | channel(0);
}

// Returns the outline of a box whose corners are cut at 45 degrees. The last three parameters are the sizes of the
// cuts.
std::vector<Point> cutBox(double width, double height, double topLeft, double topRight, double bottomRight) {
    // The half units put a line one unit wide onto whole pixels. A cut of 0 gives the same point
    // twice, which leaves a square corner; the lower left one is always square.
    return {{topLeft + 0.5, 0.5},
            {width - topRight - 0.5, 0.5},
            {width - 0.5, topRight + 0.5},
            {width - 0.5, height - bottomRight - 0.5},
            {width - bottomRight - 0.5, height - 0.5},
            {0.5, height - 0.5},
            {0.5, topLeft + 0.5}};
}

}  // namespace

std::shared_ptr<TextField> text(const std::string& text, double size, std::uint32_t color, double width) {
    auto field = make<TextField>(width, 20);
    field->setDefaultFormat({.size = size});
    field->setTextColor(color);
    // Width 0 means a line that grows with its text; a greater width wraps.
    field->setWordWrap(width > 0);
    field->setAutoSize(AutoSize::LEFT);
    // Markup in the text takes effect here, while capitals() shows its text as it is.
    field->setHtml(text);
    field->mouseEnabled = false;
    return field;
}

std::shared_ptr<TextField> capitals(const std::string& text, double size, std::uint32_t color) {
    auto field = make<TextField>();
    field->setDefaultFormat({.font = "Roboto Condensed Medium", .size = size, .letterSpacing = 0.6});
    field->setTextColor(color);
    field->setShadow(0.55);
    field->setAutoSize(AutoSize::LEFT);
    field->setText(text);
    field->mouseEnabled = false;
    return field;
}

void caption(Container& parent, const std::string& words, double x, double y, double width) {
    parent.addChild(text(words, 11, QUIET, width), x, y);
}

Panel::Panel(const std::string& title, double width, double height) {
    drawing()
        .gradient({0, 0}, {0, height}, {{0, 0x0B1A2A, 0.92}, {1, 0x07111D, 0.92}})
        .line(1, LINE)
        .polygon(cutBox(width, height, 0, 9, 14));
    drawing()
        .gradient({0, 0}, {width, 0}, {{0, 0x24587C}, {1, 0x0F2A40}})
        .line(1, 0x3A789E)
        .polygon(cutBox(width, HEAD, 0, 9, 0));
    drawing().fill(LIGHT).rectangle(0, 0, 3, HEAD);
    addChild(capitals(title), 10, 2);
}

Button::Button(const std::string& label, double width, double height, Kind kind)
    : _kind(kind), _width(width), _height(height) {
    mouseChildren = false;
    handCursor = true;
    _label = addChild(capitals(label, 16));
    show();
    rollOver.add(on<&Button::onOver>(this));
    rollOut.add(on<&Button::onOut>(this));
    mouseDown.add(on<&Button::onDown>(this));
    mouseUp.add(on<&Button::onUp>(this));
    // A press may end outside the button; without this it would go on looking pressed.
    releaseOutside.add(on<&Button::onUp>(this));
    click.add(on<&Button::onClick>(this));
}

void Button::show() {
    // The rows follow the order of Kind, so a new kind needs a row here at the same place. A row
    // holds the top, the bottom and the line.
    constexpr std::uint32_t COLORS[4][3] = {{0x2F7CA8, 0x123A56, 0x5FB4DE},
                                            {0xB07A26, 0x50300C, 0xF0B858},
                                            {0xA83A34, 0x4A1414, 0xF07A70},
                                            {0x3C9A4C, 0x123F1E, 0x7FE08C}};
    std::uint32_t top = COLORS[_kind][0];
    std::uint32_t bottom = COLORS[_kind][1];
    std::uint32_t line = COLORS[_kind][2];
    bool over = _isOver && !_isDown;
    if (over) top = mix(top, 0xFFFFFF, 0.22);
    if (over) line = mix(line, 0xFFFFFF, 0.45);
    if (_isDown || _selected) {
        // top is taken from bottom, so it has to come before bottom itself is darkened. With the
        // darker shade above, the button looks pressed in.
        top = mix(bottom, 0x000000, 0.45);
        bottom = mix(bottom, 0x000000, 0.1);
    }
    drawing()
        .clear()
        .gradient({0, 0}, {0, _height}, {{0, top}, {1, bottom}})
        .line(1, line)
        .polygon(cutBox(_width, _height, 7, 0, 7));
    if (!_isDown && !_selected)
        drawing()
            .fill(0xFFFFFF, 0.12)
            .polygon({{8, 1}, {_width - 1, 1}, {_width - 1, _height * 0.42}, {1, _height * 0.42}, {1, 8}});
    if (_selected) drawing().fill(mix(line, 0xFFFFFF, 0.35)).rectangle(1, _height - 3, _width - 8, 2);
    _label->setTextColor(_isDown ? PLAIN : BRIGHT);
    // Rounded so that the letters stand on whole pixels, and one unit lower while pressed.
    _label->move(std::round((_width - _label->width()) / 2),
                 std::round((_height - _label->height()) / 2) + (_isDown ? 1 : 0));
}

void Button::setSelected(bool selected) {
    _selected = selected;
    show();
}

void Button::onOver() {
    _isOver = true;
    show();
}

void Button::onOut() {
    _isOver = false;
    show();
}

void Button::onDown() {
    _isDown = true;
    show();
}

void Button::onUp() {
    _isDown = false;
    show();
}

void Button::onClick() {
    // Passes the button along, so that one listener can serve many buttons, as Gallery::press()
    // does.
    onPress.dispatch(*this);
}

std::shared_ptr<Bitmap> ship(std::uint32_t paint, std::uint32_t light) {
    auto hull = make<Shape>();
    // The order is from back to front: the hull, drawn fourth, covers the roots of the wings and
    // half of the glow at the stern.
    hull->radial({10, 32}, 10, {{0, light}, {0.4, light, 0.5}, {1, light, 0}}).circle(10, 32, 10);
    hull->gradient({0, 8}, {0, 32}, {{0, 0xC7D4DE}, {1, paint}}).polygon({{30, 26}, {20, 8}, {30, 8}, {44, 24}});
    hull->gradient({0, 32}, {0, 56}, {{0, mix(paint, 0, 0.35)}, {1, mix(paint, 0, 0.7)}})
        .polygon({{30, 38}, {20, 56}, {30, 56}, {44, 40}});
    hull->gradient({0, 22}, {0, 42}, {{0, 0xE4EDF4}, {0.45, 0x8496A8}, {0.55, 0x4E6174}, {1, 0x232D39}})
        .polygon({{10, 26}, {16, 23}, {44, 24}, {62, 31}, {62, 33}, {44, 40}, {16, 41}, {10, 38}});
    hull->fill(paint).polygon({{18, 28}, {40, 28}, {46, 31}, {18, 31}});
    hull->fill(light).polygon({{46, 30}, {52, 31}, {52, 32}, {46, 32}});
    hull->fill(0x0A1622).rectangle(9, 28, 3, 8);
    hull->fill(light).rectangle(9, 30, 2, 4);
    auto picture = make<Bitmap>(64, 64);
    picture->draw(*hull);
    return picture;
}

std::shared_ptr<Bitmap> blueShip() {
    static const auto picture = ship(0x1F78AC, 0x6BD7FF);
    return picture;
}

std::shared_ptr<Bitmap> redShip() {
    static const auto picture = ship(0x9C3A1C, 0xFF7D4F);
    return picture;
}

std::shared_ptr<Bitmap> skin() {
    // The lambda runs at the first call only. Pages that stretch the skin rely on its cuts of 9
    // and on the band that ends at 12.
    static const auto picture = [] {
        auto shape = make<Shape>();
        shape->gradient({0, 0}, {0, 32}, {{0, 0x2F7CA8}, {1, 0x123A56}})
            .line(1, 0x5FB4DE)
            .polygon(cutBox(32, 32, 9, 0, 9));
        shape->fill(0xFFFFFF, 0.12).polygon({{10, 1}, {31, 1}, {31, 12}, {1, 12}, {1, 10}});
        auto made = make<Bitmap>(32, 32);
        made->draw(*shape);
        return made;
    }();
    return picture;
}

}  // namespace kit
