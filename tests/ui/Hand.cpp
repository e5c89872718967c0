/*
 * Plays a user's eyes and hand. For the eyes it walks through the stage and gathers the texts that
 * can be seen, with the place of their letters; finding, clicking by text and the search for
 * layout faults all rest on that list. For the hand it puts SDL events into the queue and has the
 * window handle them at once, then mostly lets 20 ms pass so that the game can react.
 */
#include "tests/ui/Hand.h"

#include <SDL.h>
#include <doctest/doctest.h>

#include <algorithm>
#include <fstream>

#include "pavrel/View.h"
#include "platform/Bitmap.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "platform/Window.h"

namespace {

// The letters are only the visible part of the text. The view is the innermost one around it, or
// null outside of views.
struct SeenText {
    TextField* field;
    Rectangle letters;  // on the stage
    const DisplayObject* view;
};

// A field is often much larger than its text, so this finds the letters alone, in the coordinates
// of the field's parent. If 40 units are left over, the letters begin 0, 20 or 40 after the gutter
// for left, centred and right alignment.
Rectangle lettersOf(const TextField& text) {
    double width = text.textWidth(), room = text.extent().width - 2 * TextField::GUTTER - width;
    Align align = text.defaultFormat().align;
    double x = align == Align::RIGHT ? room : 0;
    if (align == Align::CENTER) x = room / 2;
    Matrix place{text.scaleX(), 0, 0, text.scaleY(), text.x(), text.y()};
    return place * Rectangle{TextField::GUTTER + x, TextField::GUTTER, width, text.textHeight()};
}

// Converts a rectangle from an object's coordinates to those of the stage.
Rectangle toStage(const DisplayObject& object, const Rectangle& own) {
    // Two opposite corners are converted. If a negative scale swaps them, min and abs still give a
    // rectangle with a positive size.
    Point from = object.toGlobal({own.x, own.y}), to = object.toGlobal({own.right(), own.bottom()});
    return {std::min(from.x, to.x), std::min(from.y, to.y), std::abs(to.x - from.x), std::abs(to.y - from.y)};
}

// Goes depth first in drawing order, so later texts lie on top. Each scroll area can only narrow
// the window for what is inside it, and a hidden or fully transparent container hides its whole
// content.
void findTexts(Container& in, Rectangle window, const DisplayObject* view, std::vector<SeenText>& texts) {
    if (!in.visible() || in.alpha() == 0) return;
    if (auto cut = in.scrollRect()) window = window.intersection(toStage(in, *cut));
    if (dynamic_cast<View*>(&in)) view = &in;
    for (auto& child : in.children()) {
        if (auto* text = dynamic_cast<TextField*>(child.get()); text && text->visible() && !text->text().empty()) {
            Rectangle letters = toStage(in, lettersOf(*text)), seen = letters.intersection(window);
            // A row counts only if its centre is in the window: one of height 20 that shows 8 is
            // scrolled away. A text taller than the window could fail that test while being read,
            // so any visible part of it is enough.
            const bool scrolls = letters.height > window.height;
            if (!seen.empty() && (scrolls || window.contains(letters.center()))) texts.push_back({text, seen, view});
        }
        if (auto* inner = dynamic_cast<Container*>(child.get())) findTexts(*inner, window, view, texts);
    }
}

std::vector<SeenText> seenTexts() {
    std::vector<SeenText> texts;
    constexpr double FAR = 1e5;  // includes texts off the stage
    findTexts(stage(), {-FAR, -FAR, 2 * FAR, 2 * FAR}, nullptr, texts);
    return texts;
}

// Texts of different views may cover each other, as windows do. Within a view a slight touch is
// allowed, since line boxes are higher than the letters: two lines of height 20 may share 7, but
// not 9.
bool overlap(const SeenText& one, const SeenText& other) {
    Rectangle common = one.letters.intersection(other.letters);
    return one.view == other.view && common.width > 3 &&
           common.height > 0.4 * std::min(one.letters.height, other.letters.height);
}

}  // namespace

// The whole text of a field must match, not a part of it.
std::optional<Point> Hand::find(const std::string& text) {
    std::optional<Point> found;
    for (const SeenText& seen : seenTexts())
        if (seen.field->text() == text) found = seen.letters.center();  // the last one lies on top
    return found;
}

std::vector<Point> Hand::words() {
    std::vector<Point> found;
    for (const SeenText& seen : seenTexts())
        if (stage().extent().contains(seen.letters.center())) found.push_back(seen.letters.center());
    return found;
}

std::string Hand::sight() {
    std::string all = "In sight:";
    for (const SeenText& seen : seenTexts())
        if (stage().extent().contains(seen.letters.center())) all += " | " + seen.field->text();
    return all;
}

void Hand::click(const std::string& text) {
    INFO(sight());
    auto found = find(text);
    REQUIRE_MESSAGE(found, "Nowhere to be seen: " << text);
    click(*found);
}

namespace {

void push(SDL_Event event) {
    SDL_PushEvent(&event);
    Window::current()->handleInput();
}

void button(Uint32 type, Point at, int clicks = 1) {
    SDL_Event event{};
    event.type = type;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.clicks = Uint8(clicks);
    // SDL gets pixels, the callers use window units: at a density of 2, x = 100 becomes 200.
    event.button.x = int(at.x * Window::current()->density());
    event.button.y = int(at.y * Window::current()->density());
    push(event);
}

}  // namespace

void Hand::point(Point at) {
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = int(at.x * Window::current()->density());
    event.motion.y = int(at.y * Window::current()->density());
    push(event);
}

// The step aside makes the pointer move even if it already rests on the spot. With equal points
// drag adds no second movement.
void Hand::click(Point at) {
    constexpr double AWAY = 8;  // far enough to count as a movement of the pointer
    point({at.x, at.y + AWAY});
    drag(at, at);
}

// The desktop reports a double click only if the clicks follow each other quickly.
void Hand::clickTwice(Point at, const std::function<void()>& between, double apart) {
    constexpr double QUICK = 400;
    click(at);
    pass(apart);
    if (between) between();
    // The second click follows without any movement, and no time passes after it, so the caller
    // sees its immediate effect.
    for (Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) button(type, at, apart < QUICK ? 2 : 1);
}

void Hand::drag(Point from, Point to, const std::function<void()>& between) {
    point(from);
    button(SDL_MOUSEBUTTONDOWN, from);
    if (to != from) point(to);
    if (between) between();
    button(SDL_MOUSEBUTTONUP, to);
    pass(20);
}

void Hand::wheel(Point at, int notches) {
    // The wheel event is given no position, so the pointer has to be there first.
    point(at);
    SDL_Event event{};
    event.type = SDL_MOUSEWHEEL;
    event.wheel.y = notches;
    event.wheel.preciseY = float(notches);
    push(event);
    pass(20);
}

void Hand::type(const std::string& text) {
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    // SDL's buffer takes 31 bytes and the closing zero; a longer text is cut, so it has to be
    // typed in pieces.
    SDL_strlcpy(event.text.text, text.c_str(), sizeof event.text.text);
    push(event);
    pass(20);
}

// The modifier keys are released before the key itself, as often happens in fast typing.
void Hand::press(int key, int held) {
    for (Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym = {SDL_GetScancodeFromKey(key), key, Uint16(type == SDL_KEYDOWN ? held : 0), 0};
        push(event);
    }
    pass(20);
}

std::vector<std::string> Hand::faults() {
    constexpr double SMALLEST = 10;
    std::vector<std::string> found;
    auto texts = seenTexts();
    for (std::size_t i = 0; i < texts.size(); ++i) {
        const TextField& field = *texts[i].field;
        const std::string& text = field.text();
        // A key that was never translated or a token that was never filled in.
        if (text.find("CodeString.") != text.npos || text.find("[[") != text.npos) found.push_back("no text: " + text);
        if (field.textHeight() > field.extent().height + 4 || field.textWidth() > field.extent().width - 2)
            found.push_back("cut: " + text);
        if (stage().extent().intersection(texts[i].letters) != texts[i].letters)
            found.push_back("off the stage: " + text);
        if (double size = field.defaultFormat().size; size < SMALLEST)
            found.push_back("too small, " + std::to_string(int(size)) + ": " + text);
        // Compares with earlier texts only, so each pair is reported once.
        for (std::size_t j = 0; j < i; ++j)
            if (overlap(texts[i], texts[j]))
                found.push_back("on top of each other: " + texts[j].field->text() + " / " + text);
    }
    for (auto& view : ViewController::instance().currentViews())
        for (auto& child : view->children()) {
            // Up to one unit may stick out, which allows for rounding. A child from -5 with a
            // width of 100 keeps 95 inside a frame that begins at 0 and is reported.
            Rectangle box = child->bounds(), inside = view->frame().intersection(box);
            if (child->visible() && !box.empty() && !view->frame().empty() &&
                (inside.width < box.width - 1 || inside.height < box.height - 1))
                found.push_back("sticks out: " + std::to_string(int(box.x)) + "," + std::to_string(int(box.y)) + " " +
                                std::to_string(int(box.width)) + "x" + std::to_string(int(box.height)));
        }
    return found;
}

void Hand::save(const std::string& path) {
    std::ofstream(path, std::ios::binary) << stage().picture()->png();
}
