/*
 * Shows the chosen item on a button and, while it is open, all items in a list below it. _list
 * alone tells whether it is open: toggle makes it, close drops it.
 */
#include "ui/kit/PullDown.h"

#include <cmath>

#include "platform/Image.h"
#include "platform/Shape.h"
#include "platform/Stage.h"

PullDown::PullDown(const Rectangle& box, Chosen chosen) : _box(box), _chosen(std::move(chosen)) {
    constexpr double ARROW = 12;
    move(box.x, box.y);
    _button = button("BtnMissionHeader", {0, 0, box.width, box.height}, "", [this] { toggle(); });
    _arrow = image("BtnFAQDownArrowUpBMD", {box.width - 2 * ARROW, std::round((box.height - ARROW) / 2), 0, 0});
    rollOut.add(on<&PullDown::close>(this));
}

void PullDown::show(std::vector<std::string> items, int number) {
    _items = std::move(items);
    // A negative number stands for no choice; any other has to be an index into the items, or at()
    // throws.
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
    parent()->addChild(shared(*this));  // above its neighbours
    _list = addChild(make<Widget>(), 0, _box.height);
    // Three items make it 78 high. The half unit puts the thin line on whole pixels.
    _list->drawing().fill(0x0B1A2A).line(1, 0x3A789E).rectangle(0.5, 0.5, _box.width - 1, ROW * double(_items.size()));
    for (std::size_t i = 0; i < _items.size(); ++i)
        _list->button(ButtonEnum::ACCORDIAN_SUBITEM, {0, ROW * double(i), _box.width, ROW}, _items[i], [this, i] {
            close();
            show(_items, int(i));
            _chosen(int(i));
        });
}
