/*
 * Builds the list of the other items when the button opens it and throws it away on closing. A
 * click on a row closes the list, stores the item's number through show() and then calls the
 * listener. Moving the pointer off the component or calling setEnabled() closes the list, too.
 */
#include "ui/kit/PullDown.h"

#include <cmath>

#include "platform/Image.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "platform/Tween.h"

PullDown::PullDown(const Rectangle& box, Chosen chosen, Way way) : _box(box), _chosen(std::move(chosen)), _way(way) {
    constexpr double ARROW = 12;
    move(box.x, box.y);
    _button = button("BtnMissionHeader", {0, 0, box.width, box.height}, "", [this] { toggle(); });
    _arrow =
        _button->image("BtnFAQDownArrowUpBMD", {box.width - 2 * ARROW, std::round((box.height - ARROW) / 2), 0, 0});
    rollOut.add(on<&PullDown::close>(this));
}

void PullDown::show(std::vector<std::string> items, int number) {
    _items = std::move(items);
    _number = number;
    // at() throws if the number is beyond the items; a negative one shows the text for no
    // selection.
    _button->setKey(number < 0 ? "CodeString.PullDown.NothingSelected" : _items.at(std::size_t(number)));
}

void PullDown::setEnabled(bool enabled) {
    _button->setEnabled(enabled);
    _arrow->setVisible(enabled);
    close();
}

void PullDown::close() {
    removeChild(_list);
    _list = nullptr;
}

void PullDown::toggle() {
    constexpr double ROW = 26;
    if (_list) return close();
    // The selected item gets no row: four items with one selected take 3 * 26 = 78 units. A lone
    // selected item leaves nothing to open.
    const double rows = ROW * double(_items.size() - (_number < 0 ? 0 : 1));
    if (rows == 0) return;
    parent()->addChild(shared(*this));      // draws the open list above its neighbours
    _list = addChildAt(make<Widget>(), 0);  // the items slide out from behind the selected one
    _list->drawing().fill(0x0B1A2A).line(1, 0x3A789E);
    _list->drawing().rectangle(0.5, (_way == DOWN ? _box.height : -rows) + 0.5, _box.width - 1, rows);
    // Upward, the first row ends at the button's top edge, so it starts at -26 and the next at
    // -52.
    double y = _way == DOWN ? _box.height : -ROW;
    for (int i = 0; i < int(_items.size()); ++i) {
        if (i == _number) continue;
        auto row =
            _list->button(ButtonEnum::ACCORDIAN_SUBITEM, {0, 0, _box.width, ROW}, _items[std::size_t(i)], [this, i] {
                close();
                show(_items, i);
                _chosen(i);
            });
        Tween::to(*row, 0.5, {.y = y});
        y += _way == DOWN ? ROW : -ROW;
    }
}
