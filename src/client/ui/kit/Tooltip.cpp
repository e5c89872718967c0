#include "ui/kit/Tooltip.h"

#include <algorithm>

#include "Application.h"
#include "base/Loop.h"
#include "pavrel/ViewStack.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "ui/kit/Label.h"

Tooltip::Tooltip(Interactive& target, std::function<std::string()> text)
    : _target(target.ear()), _text(std::move(text)) {
    target.rollOver.add(on<&Tooltip::wait>(this));
    target.rollOut.add(on<&Tooltip::hide>(this));
    target.mouseDown.add(on<&Tooltip::hide>(this));
    // appears again when the pointer moves on: a player who has clicked in vain looks for the reason
    target.mouseUp.add(on<&Tooltip::wait>(this));
}

void Tooltip::wait() {
    constexpr auto DELAY = 250ms;
    Loop::after(DELAY, whileAlive(this, [this, waited = ++_waits] { show(waited); }));
}

void Tooltip::show(int waited) {
    constexpr double WIDEST = 320;
    if (waited != _waits || _box) return;
    // the pointer hasn't moved since a click: the tooltip would cover what the click has opened
    if (stage().pointerRests()) return wait();
    std::string text = _text();
    // remove a line break at the end: it would count as a line
    for (std::string_view end : {"</textformat>", "\n", "<br/>"})
        if (text.ends_with(end)) text.erase(text.size() - end.size());
    if (text.empty()) return;
    _box = layer(ViewEnum::HOVER).addChild(make<Container>());
    _box->mouseEnabled = _box->mouseChildren = false;
    auto words = make<TextField>(WIDEST, 20);
    words->setDefaultFormat({.font = application->TEXT_FONT, .size = 12, .leading = 2});
    words->setTextColor(0xD1E5F7);
    words->setWordWrap(true);
    words->setAutoSize(AutoSize::LEFT);
    words->setHtml(text);
    _box->addChild(words, 8, 6);
    _box->drawing().fill(0x0B1A2A).line(1, 0x3A789E).rectangle(0.5, 0.5, words->textWidth() + 19, words->height() + 11);
    follow();
    stage().mouseMove.add(on<&Tooltip::follow>(this));
}

void Tooltip::follow() {
    constexpr double ABOVE = 10, BELOW = 24, BESIDE = 18;
    const Point at = stage().mousePosition();
    const Rectangle box = _box->drawing().extent();
    const double right = std::max(0.0, stage().width() - box.width), low = std::max(0.0, stage().height() - box.height);
    double x = at.x - box.width / 2, y = at.y - ABOVE - box.height;
    if (y < 0) y = at.y + BELOW;
    if (y > low) {  // no room above or below the pointer
        x = at.x + BESIDE > right ? at.x - BESIDE - box.width : at.x + BESIDE;
        y = at.y - box.height / 2;
    }
    _box->move(std::round(std::clamp(x, 0.0, right)), std::round(std::clamp(y, 0.0, low)));
}

void Tooltip::hide() {
    ++_waits;
    stage().mouseMove.remove(on<&Tooltip::follow>(this));
    if (_box) _box->removeFromParent();
    _box = nullptr;
}
