/*
 * Keeps the chosen tab, the text colours and one blinking tab in step. A click runs show() before
 * the listener, so that the listener finds the tab current. alert() starts the timer that drives
 * blink(), and show() stops it and forgets the alerted tab; both must happen together, since
 * blink() uses _alerted as an index without a check.
 */
#include "ui/kit/TabComponent.h"

#include "base/Loop.h"
#include "platform/Image.h"

namespace {

constexpr std::uint32_t CHOSEN = 0xFFFFFF, OTHER = 0xACCBE2;

}  // namespace

TabComponent::TabComponent(const Rectangle& box, const std::vector<Tab>& tabs, ChoiceList::Chosen chosen) {
    constexpr auto BLINK = 500ms;
    _blinking = make<Timer>(BLINK);
    _blinking->tick.add(on<&TabComponent::blink>(this));
    move(box.x, box.y);
    _body = image(PanelEnum::CONTAINER_DOUBLE_NOTCHED_ARROWS, {0, HEAD, box.width, box.height - HEAD});
    _head = image(PanelEnum::HEADER_NOTCHED, {0, 0, box.width - 20, HEAD});
    _head->setScaleX(-1);  // mirrored: its cut corner must be on the right
    _choice = addChild(make<ChoiceList>([this, chosen = std::move(chosen)](int tab) {
        show(tab);
        chosen(tab);
    }));
    double x = 0;
    for (const Tab& tab : tabs) {
        // The first tab is a little wider: its bright right edge lies beneath the next tab, which has an edge of its
        // own.
        bool first = _tabs.empty();
        _tabs.push_back(_choice->add(first ? ButtonEnum::HEADER_NOTCHED : ButtonEnum::HEADER,
                                     {x, 0, tab.width + (first ? 4 : 0), HEAD}));
        _words.push_back(_tabs.back()->label(Look::BUTTON, {6, 0, tab.width - 10, HEAD - 1}, tab.key));
        x += tab.width + 1;
    }
    setSize(box.width, box.height);
    show(0);
}

void TabComponent::show(int tab) {
    _shown = tab;
    _alerted = -1;
    _blinking->stop();
    _choice->show(tab);
    for (int i = 0; i < int(_words.size()); ++i) _words[std::size_t(i)]->setTextColor(i == tab ? CHOSEN : OTHER);
}

void TabComponent::alert(int tab) {
    if (tab == _shown || tab == _alerted) return;
    // Only one tab blinks at a time: an earlier one gets its normal colour back.
    if (_alerted >= 0) _words[std::size_t(_alerted)]->setTextColor(OTHER);
    _alerted = tab;
    _blinking->reset();
    _blinking->start();
    // Colours the text at once, without waiting 500 ms for the first tick.
    blink();
}

void TabComponent::blink() {
    _words[std::size_t(_alerted)]->setTextColor(_blinking->currentCount() % 2 ? OTHER : 0xFFF2DD);
}

void TabComponent::setSize(double width, double height) {
    _body->setGridSize(width, height - HEAD);
    _head->setGridSize(width - 20, HEAD);
    // The mirrored header extends to the left of its position: for a width of 300, it covers 20 to
    // 300.
    _head->setX(width);
}
