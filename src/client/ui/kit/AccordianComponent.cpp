/*
 * Shows groups of items as drawers below their headers, with one open at a time. A click goes
 * through `show`, which marks the drawer to open, and then to the caller's callback; `slide` then
 * runs on each frame until all drawers have reached their height.
 */
#include "ui/kit/AccordianComponent.h"

#include <algorithm>

#include "platform/Image.h"
#include "platform/Stage.h"

AccordianComponent::AccordianComponent(const Rectangle& header, const std::vector<Group>& groups, Chosen chosen,
                                       double itemHeight)
    : _header(header) {
    // Indexed by an item's mark, so the order must match its values. A mark of 0 shows no icon.
    constexpr const char* MARKS[] = {"", "IconLockMiniBMD", "BtnCheckBoxUpBMD", "BtnCheckBoxSelectedBMD"};
    constexpr double SIGN = 12;
    move(header.x, header.y);
    // A header passes an empty item, so the callback must expect one.
    auto choose = [this, chosen = std::move(chosen)](const std::string& group, const std::string& item) {
        return [=, this] {
            show(group, item);
            chosen(group, item);
        };
    };
    for (const Group& group : groups) {
        Drawer drawer;
        drawer.id = group.id;
        drawer.items = addChild(make<Widget>());
        for (const Item& item : group.items) {
            auto button =
                drawer.items->button(ButtonEnum::ACCORDIAN_SUBITEM, {0, drawer.height, header.width, itemHeight},
                                     item.name, choose(group.id, item.id));
            if (item.mark) {
                auto mark = button->image(MARKS[item.mark], {});
                mark->move(SIGN, std::round((itemHeight - mark->height()) / 2));
                button->leaveRoom(2 * SIGN + 12);
            }
            button->setEnabled(item.mark != LOCKED);
            drawer.buttons.emplace_back(item.id, button);
            drawer.height += itemHeight;
        }
        // The height of this rectangle is the visible part of the drawer. It starts at 0, closed,
        // and `slide` reads it back as its only record of progress.
        drawer.items->setScrollRect(Rectangle{0, 0, header.width, 0});
        drawer.header =
            button(ButtonEnum::HEADER, {0, 0, header.width, header.height}, group.name, choose(group.id, ""));
        _drawers.push_back(std::move(drawer));
    }
    slide();
}

// Opens this group and closes the others; an unknown id closes all.
void AccordianComponent::show(const std::string& group, const std::string& item) {
    for (Drawer& drawer : _drawers) {
        drawer.open = drawer.id == group;
        drawer.header->setSelected(drawer.open);
        // A click on a header passes no item, and the opened drawer then keeps its selection.
        // Closed drawers lose theirs.
        if (!item.empty() || !drawer.open)
            for (auto& [id, button] : drawer.buttons) button->setSelected(drawer.open && id == item);
    }
    stage().frame.add(on<&AccordianComponent::slide>(this));
}

void AccordianComponent::slide() {
    constexpr double STEP = 15;
    bool moving = false;
    double y = 0;
    for (Drawer& drawer : _drawers) {
        double shown = drawer.items->scrollRect()->height;
        // The bounds make the last step shorter: a drawer 80 high opens through 15, 30, 45, 60 and
        // 75 to 80.
        double next = std::clamp(shown + (drawer.open ? STEP : -STEP), 0.0, drawer.height);
        moving |= next != shown;
        drawer.items->setScrollRect(Rectangle{0, 0, _header.width, next});
        drawer.header->setY(y);
        drawer.items->setY(y + _header.height);
        y += _header.height + next + 1;
    }
    // Stops once a whole pass has changed no height, so an idle component costs nothing per frame.
    if (!moving) stage().frame.remove(on<&AccordianComponent::slide>(this));
}
