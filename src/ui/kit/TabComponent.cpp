/*
 * Puts a row of tabs over a panel. A click passes through show, which marks the tab and colours
 * its words, before the caller hears of it.
 */
#include "ui/kit/TabComponent.h"

#include "platform/Image.h"

TabComponent::TabComponent(const Rectangle& box, const std::vector<Tab>& tabs, ChoiceList::Chosen chosen) {
    move(box.x, box.y);
    _body = image(PanelEnum::CONTAINER_DOUBLE_NOTCHED_ARROWS, {0, HEAD, box.width, box.height - HEAD});
    _head = image(PanelEnum::HEADER_NOTCHED, {0, 0, box.width - 20, HEAD});
    _head->setScaleX(-1);  // its cut corner belongs to the right
    _choice = addChild(make<ChoiceList>([this, chosen = std::move(chosen)](int tab) {
        show(tab);
        chosen(tab);
    }));
    double x = 0;
    for (const Tab& tab : tabs) {
        // The first one's bright edge lies under the next tab, which has its own.
        bool first = _tabs.empty();
        _tabs.push_back(_choice->add(first ? ButtonEnum::HEADER_NOTCHED : ButtonEnum::HEADER,
                                     {x, 0, tab.width + (first ? 4 : 0), HEAD}));
        _words.push_back(_tabs.back()->label(Look::BUTTON, {6, 0, tab.width - 10, HEAD - 1}, tab.key));
        // Tabs of 100 and 80 start at 0 and 101. The first is drawn 104 wide, so 3 of it lie under
        // the second.
        x += tab.width + 1;
    }
    setSize(box.width, box.height);
    show(0);
}

void TabComponent::show(int tab) {
    _choice->show(tab);
    for (int i = 0; i < int(_words.size()); ++i) _words[std::size_t(i)]->setTextColor(i == tab ? 0xFFFFFF : 0xACCBE2);
}

void TabComponent::setSize(double width, double height) {
    _body->setGridSize(width, height - HEAD);
    _head->setGridSize(width - 20, HEAD);
    // Mirrored, the head reaches to the left from its x: at a width of 500 it covers 20 to 500.
    _head->setX(width);
}
