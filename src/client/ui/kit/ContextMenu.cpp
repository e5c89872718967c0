/*
 * Builds a menu of rows at the clicked point, each with a button and, if it has several choices,
 * arrows to switch between them. setup() only stores values, so it and the rows must be complete
 * before init() lays them out. turn() is the one place that changes a row's selection and updates
 * its button. Holding an arrow makes one step at once and then jumps by blocks on a timer until
 * the mouse is released.
 */
#include "ui/kit/ContextMenu.h"

#include <algorithm>
#include <cmath>

#include "platform/Image.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "presenter/shared/IUIPresenter.h"
#include "service/language/Localization.h"

namespace {

// The content is laid out at twice its size, as the menu is scaled by 2. So nothing is blurred.
constexpr double SCALE = 2, ROW = 25 * SCALE, BUTTON = 129 * SCALE, GAP = 3 * SCALE;
// How many choices a held arrow passes over at a time.
constexpr int BLOCK = 26;

}  // namespace

void ContextMenu::setup(const std::string& title, Point clicked, double width, const std::string& subText) {
    _name = title;
    _clicked = clicked;
    _width = width;
    _subText = subText;
}

void ContextMenu::init() {
    constexpr double TITLE = 24, MARGIN = 15;
    double top = _subText.empty() ? 33 : 49;
    // Three rows without a subtitle give 33 + 75 = 108, and a frame of 123 with the margin.
    double height = top + ROW / SCALE * double(_rows.size());
    _frame = {0, 0, _width, height + MARGIN};
    _content = addChild(make<Widget>());
    _content->setScale(1 / SCALE);
    double width = _width * SCALE;
    const double tall = _frame.height * SCALE;  // opaque: names in the world would shine through
    _content->drawing().fill(0x0B1A2A).line(1, 0x3A789E).rectangle(0.5, 0.5, width - 1, tall - 1);
    _content->image(PanelEnum::CONTAINER_INNER_DARK, {1, 1, width - 2, tall - 2});
    _content->image(PanelEnum::HEADER, {1, 1, width - 2, TITLE * SCALE + 2});
    _content->label(Look::H2, {10, 2, width - 20, TITLE * SCALE})->setMarkup(_name);
    if (!_subText.empty())
        _content->label(Look::VALUE.of(20), {6, TITLE * SCALE, width - 12, (top - TITLE - 4) * SCALE}, _subText);
    for (std::size_t i = 0; i < _rows.size(); ++i) addRow(i, top * SCALE + ROW * double(i));

    // The pointer must be inside the menu when it opens, as the menu closes when the pointer leaves it.
    double x = std::trunc(_clicked.x - _width / 2), y = std::trunc(_clicked.y - height / 2);
    // The menu appears twice as wide as `_width`, so the clicked point ends up a quarter of the
    // way in: with a width of 160 and a click at 400 it spans 320 to 640.
    setScale(SCALE);
    move(x, y);
    comeBack();
    stage().resize.add(on<&ContextMenu::comeBack>(this));
    rollOut.add(on<&ContextMenu::left>(this));
    // a press outside closes the menu; presses inside don't reach the stage
    stage().mouseDown.add(on<&View::destroy>(this));
    _holding->tick.add(on<&ContextMenu::jump>(this));
}

void ContextMenu::addRow(std::size_t number, double y) {
    const Row& row = _rows[number];
    double x = std::round((_width * SCALE - BUTTON) / 2);
    auto choice = _content->button(ButtonEnum::BLUE_A, {x, y, BUTTON, ROW - 2}, "", [this, number] { choose(number); });
    choice->setLook(Look::BUTTON.of(24));
    // Looks the choice up when the text is needed, since the arrows may have changed it. A refusal
    // replaces the hint.
    tooltip(*choice, [this, number] {
        const Row& row = _rows[number];
        const Choice& choice = row.choices[std::size_t(row.selected)];
        return Localization::getString(choice.refusal.empty() ? choice.hint : choice.refusal);
    });
    // Must come before turn(), which finds the button by the row's number.
    _buttons.push_back(choice);
    turn(number, row.selected);
    if (row.choices.size() < 2) return;
    for (int direction : {-1, 1}) {
        auto arrow = _content->button(direction < 0 ? ButtonEnum::BACK_ARROW : ButtonEnum::FORWARD_ARROW, {}, "", {});
        arrow->move(direction < 0 ? x - GAP - arrow->width() : x + BUTTON + GAP,
                    y + std::round((ROW - arrow->height()) / 2));
        arrow->mouseDown.add(on<&ContextMenu::hold>(this));
        _arrows.push_back({arrow.get(), number, direction});
    }
}

void ContextMenu::choose(std::size_t number) {
    const Row& row = _rows[number];
    Action chosen = row.choices.at(std::size_t(row.selected)).callback;
    // Runs before the menu is destroyed. A choice without a callback just closes the menu.
    if (chosen) chosen();
    destroy();
}

// Selects another choice of a row. Wraps around at the ends.
void ContextMenu::turn(std::size_t number, int to) {
    Row& row = _rows[number];
    int count = int(row.choices.size());
    // The remainder of a negative number is negative in C++, hence the added count: with 5
    // choices, -1 becomes 4 and 5 becomes 0. A row needs at least one choice, or this divides by
    // zero.
    row.selected = (to % count + count) % count;
    const Choice& choice = row.choices[std::size_t(row.selected)];
    _buttons[number]->setKey(choice.text);
    _buttons[number]->name = choice.text;
    _buttons[number]->setTextColor(choice.color);
    _buttons[number]->setEnabled(choice.refusal.empty());
}

void ContextMenu::hold(MouseEvent& event) {
    // The search always succeeds, as only buttons stored in `_arrows` get this handler.
    _held = *std::ranges::find(_arrows, event.currentTarget, &Arrow::button);
    go(_rows[_held.row].selected + _held.direction);
    _holding->start();
    // Listens on the stage, because the pointer may have left the arrow by the time it is
    // released.
    stage().mouseUp.add(on<&ContextMenu::release>(this));
}

void ContextMenu::go(int to) {
    turn(_held.row, to);
    // Reports the index after turn() has wrapped it, so the listener gets a valid one.
    if (const Row& row = _rows[_held.row]; row.onIndex) row.onIndex(row.selected);
}

void ContextMenu::jump() {
    const Row& row = _rows[_held.row];
    int blocks = int(row.choices.size() - 1) / BLOCK + 1;
    // Lands on the first choice of the next block. With 60 choices there are 3 blocks: from 30
    // forwards it goes to 52, then to 0, and from 0 backwards to 52. With a single block it goes
    // to 0.
    go((row.selected / BLOCK + _held.direction + blocks) % blocks * BLOCK);
}

void ContextMenu::release() {
    _holding->reset();
    stage().mouseUp.remove(on<&ContextMenu::release>(this));
}

// Keeps the menu within the window when that shrinks.
void ContextMenu::comeBack() {
    // The inner max() keeps the upper bound from falling below 0, which std::clamp requires. A
    // menu larger than the window stays at the top left.
    move(std::clamp(x(), 0.0, std::max(0.0, stage().width() - _frame.width * SCALE)),
         std::clamp(y(), 0.0, std::max(0.0, stage().height() - _frame.height * SCALE)));
}

void ContextMenu::left() {
    if (destroyOnRollout) destroy();
}
