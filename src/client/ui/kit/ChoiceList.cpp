/*
 * Keeps one number as the selection and marks the button that has it; clicks change it and tell
 * the listener.
 */
#include "ui/kit/ChoiceList.h"

#include "platform/Shape.h"

std::shared_ptr<BitmapButton> ChoiceList::add(const std::string& skin, const Rectangle& box, const std::string& key) {
    int number = int(_buttons.size());
    _buttons.push_back(button(skin, box, key, [=, this] {
        if (number == _number && !canBeNone) return;
        // The selection is updated before the listener is called, which gets -1 after a
        // deselection.
        show(number == _number ? -1 : number);
        _chosen(_number);
    }));
    return _buttons.back();
}

std::shared_ptr<BitmapButton> ChoiceList::addBox(const Look& look, const Rectangle& box, const std::string& key) {
    auto words = addChild(make<Widget>(), box.x, box.y);
    // An invisible area, so that clicks between the letters count too.
    words->drawing().fill(0, 0).rectangle(0, 0, box.width, box.height);
    words->label(look, {26, 0, box.width - 26, box.height}, key);
    // Centres a tick 18 high: in a box of 30 it starts 6 lower.
    auto tick = add(ButtonEnum::CHECKBOX, {box.x, box.y + (box.height - 18) / 2, 0, 0});
    tick->reach(*words);
    return tick;
}

void ChoiceList::show(int number) {
    _number = number;
    for (int i = 0; i < int(_buttons.size()); ++i) _buttons[std::size_t(i)]->setSelected(i == number);
}
