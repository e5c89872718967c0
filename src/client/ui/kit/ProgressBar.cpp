/*
 * Shows a part between 0 and 1 by cutting the fill picture with a scroll rectangle, not by
 * stretching it. The target is kept in _part, while lay() records in _shown what is drawn at the
 * moment, so that a new animation goes on from there.
 */
#include "ui/kit/ProgressBar.h"

#include <algorithm>
#include <cmath>

#include "platform/Tween.h"
#include "ui/kit/UIFactory.h"

ProgressBar::ProgressBar(const Rectangle& box, const std::string& picture, std::uint32_t color) {
    move(box.x, box.y);
    addChild(UIFactory::getPanel(PanelEnum::STATBAR_CONTAINER, {0, 0, box.width, box.height}));
    _fill = addChild(UIFactory::getPanel(picture, {2, 2, box.width - 4, box.height - 4}));
    _fill->setTint(color);
    lay(0);
}

void ProgressBar::setAmount(double part) {
    constexpr double GREAT = 0.15, SECONDS = 0.5;
    part = std::clamp(part, 0.0, 1.0);
    // _part is -1 until the first amount, which therefore jumps, as do changes of up to 0.15.
    if (_part < 0 || std::abs(part - _part) <= GREAT) return jumpTo(part);
    _part = part;
    Tween::stop(*this);
    Tween::number(*this, SECONDS, _shown, part, [this](double now) { lay(now); });
}

void ProgressBar::jumpTo(double part) {
    _part = std::clamp(part, 0.0, 1.0);
    Tween::stop(*this);
    lay(_part);
}

void ProgressBar::lay(double part) {
    _shown = part;
    Rectangle all = _fill->extent();
    if (all.height <= all.width) return _fill->setScrollRect(Rectangle{0, 0, std::round(all.width * part), all.height});
    // An upright bar is cut from the top and moved down: of a fill 100 high, 0.25 leaves the 25
    // from y = 75 on, drawn at 77 because of the border of 2.
    double height = std::round(all.height * part);
    _fill->setScrollRect(Rectangle{0, all.height - height, all.width, height});
    _fill->setY(2 + all.height - height);
}

std::uint32_t colorOfPart(double part) {
    constexpr std::uint32_t GREEN = 0x3CF219, YELLOW = 0xFBE81A, ORANGE = 0xFA7D0E, RED = 0xF81919;
    // A limit belongs to the higher colour: exactly 0.5 is yellow.
    if (part >= 0.75) return GREEN;
    if (part >= 0.5) return YELLOW;
    return part >= 0.25 ? ORANGE : RED;
}
