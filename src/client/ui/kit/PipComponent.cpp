/*
 * Draws the arrows and dots anew on each show(): each button holds a copy of the flags with its
 * own target page, and a click marks that page as read, shows it and then tells the listener.
 */
#include "ui/kit/PipComponent.h"

#include <cmath>

#include "platform/Image.h"

PipComponent::PipComponent(Point place, Turned turned) : _turned(std::move(turned)) {
    move(place);
}

void PipComponent::show(const std::vector<bool>& read, int page) {
    constexpr double GAP = 4;
    int pages = int(read.size());
    // Comes before the check below, so that going down to one page clears an old row.
    removeChildren();
    if (pages < 2) return;
    auto turn = [this, read](int to) {
        return [=, this] {
            auto all = read;
            all[std::size_t(to)] = true;
            show(all, to);
            _turned(to);
        };
    };
    auto back = button(ButtonEnum::BACK_ARROW, {}, "", turn(std::max(0, page - 1)));
    back->setEnabled(page > 0);
    double x = back->width() + GAP;
    for (int i = 0; i < pages; ++i) {
        auto pip = button("MotDPip", {x, 0, 0, 0}, "", turn(i));
        pip->setY(std::round((back->height() - pip->height()) / 2));
        pip->setSelected(i == page);
        // The current page keeps the normal picture even if its flag is false.
        if (!read[std::size_t(i)] && i != page) pip->image("MotDPipNewBMD", {});
        x += pip->width() + GAP;
    }
    button(ButtonEnum::FORWARD_ARROW, {x, 0, 0, 0}, "", turn(std::min(pages - 1, page + 1)))
        ->setEnabled(page < pages - 1);
}
