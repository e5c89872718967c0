/*
 * Keeps one panel for each battle with an unpaid offer, and a text for the time when none of them
 * is visible. init() adds the present offers, and the listener passes later ones to the same
 * add(), which reuses the panel of a known battle.
 */
#include "ui/modal/battle/GameOfChanceListView.h"

#include <algorithm>

#include "model/battle/BattleRerollVO.h"
#include "ui/modal/battle/ChancePanel.h"

void GameOfChanceListView::init() {
    constexpr double WIDTH = 500, NOTCH = 28.25;
    window("CodeString.PendingScans.Title", WIDTH + 20, 428);
    _empty = label(Look::H4.of(24), {31, 64, WIDTH - 12, 395}, "CodeString.PendingScans.Empty");
    _area = addChild(make<ScrollArea>(Rectangle{25, 64, WIDTH, 395}, NOTCH));
    _presenter->addAvailableRerollUpdatedListener(on<&GameOfChanceListView::add>(this));
    for (const auto& offer : _presenter->getAvailableRerolls()) add(offer);
}

void GameOfChanceListView::add(const IGameOfChancePresenter::Reroll& offer) {
    if (offer->hasPaid()) return;
    constexpr double GAP = 7, STEP = ChancePanel::HEIGHT + GAP;
    auto& panel = _panels[offer->battleKey];
    if (!panel) {
        // The lookup above has already inserted the new entry, so the first panel gets (1 - 1) *
        // 201 = 0 and the second 201. Declined panels stay in the map and keep their place.
        const double y = double(_panels.size() - 1) * STEP;
        panel = _area->content().addChild(make<ChancePanel>(Rectangle{0, y, 483, 0}, _presenter));
        panel->onDeclined = [this] { updateEmptyText(); };
        _area->setHeight(y + ChancePanel::HEIGHT);
    }
    panel->show(offer);
    updateEmptyText();
}

void GameOfChanceListView::updateEmptyText() {
    _empty->setVisible(std::ranges::none_of(_panels, [](auto& one) { return one.second->visible(); }));
}
