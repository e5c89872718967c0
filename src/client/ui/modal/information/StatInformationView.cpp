/*
 * Shows the stats of one item in a scrollable column; setUp() has to supply the item before init()
 * runs, because init() dereferences it.
 */
#include "ui/modal/information/StatInformationView.h"

#include "ui/kit/StatBar.h"

void StatInformationView::init() {
    constexpr double WIDTH = 390;
    dialog("StatWindowBGMC", "CodeString.Shared.Stats");
    auto area = addChild(make<ScrollArea>(Rectangle{25, 60, WIDTH - 45, 290}, 18));
    auto stats = area->content().addChild(make<StatColumns>(Rectangle{0, 0, WIDTH - 60, 290}, 1, *_item));
    area->setHeight(stats->height());
    button("MiddleBtn", {(WIDTH - 140) / 2, 364, 0, 0}, "CodeString.Shared.OkBtn", [this] { destroy(); });
}
