/*
 * Draws a bar in a frame, two units wide all round, and shows a part of it by cutting the fill,
 * not by stretching it.
 */
#include "ui/kit/ProgressBar.h"

#include <algorithm>
#include <cmath>

#include "ui/kit/UIFactory.h"

ProgressBar::ProgressBar(const Rectangle& box, const std::string& picture, std::uint32_t color) {
    move(box.x, box.y);
    addChild(UIFactory::getPanel(PanelEnum::STATBAR_CONTAINER, {0, 0, box.width, box.height}));
    _fill = addChild(UIFactory::getPanel(picture, {2, 2, box.width - 4, box.height - 4}));
    _fill->setTint(color);
    setAmount(0);
}

void ProgressBar::setAmount(double part) {
    // At 0.5, a fill 100 wide shows its left 50.
    Rectangle all = _fill->extent();
    _fill->setScrollRect(Rectangle{0, 0, std::round(all.width * std::clamp(part, 0.0, 1.0)), all.height});
}
