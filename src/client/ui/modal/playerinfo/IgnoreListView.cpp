/*
 * Shows the blocked players and lets the user unblock them. init requests each blocked player,
 * onPlayer collects the answers, and refresh brings the rows in line with the presenter's list,
 * which decides who is blocked.
 */
#include "ui/modal/playerinfo/IgnoreListView.h"

#include <algorithm>

void IgnoreListView::init() {
    constexpr double STEP = 24;
    window("CodeString.IgnoreList.Title", 335, 235);
    _empty = label(Look::H4.of(20), {26, 64, 300, 200}, "CodeString.IgnoreList.Empty");
    _list = addChild(make<ScrollList>(Rectangle{26, 64, 312, 200}, STEP));
    // Added before the requests, so that no answer can come too early.
    _presenter->addOnPlayerVOAddedListener(on<&IgnoreListView::onPlayer>(this));
    for (const std::string& key : _presenter->blockedUsers()) _presenter->requestPlayer(key);
    refresh();
}

void IgnoreListView::onPlayer(PlayerVO& player) {
    const bool known = std::ranges::count(_players, player.id, &Blocked::id) > 0;
    if (known || !_presenter->isBlocked(player.id)) return;
    _players.push_back({player.id, player.name});
    refresh();
}

void IgnoreListView::refresh() {
    std::erase_if(_players, [this](auto& player) { return !_presenter->isBlocked(player.id); });
    // Asks the presenter and not _players: while names are still awaited, the list is blank but
    // not called empty.
    _empty->setVisible(_presenter->blockedUsers().empty());
    _list->show(int(_players.size()), [this](int i) { return row(_players[std::size_t(i)]); });
}

std::shared_ptr<Widget> IgnoreListView::row(const Blocked& player) {
    constexpr double WIDTH = 298, HEIGHT = 20;
    auto row = make<Widget>();
    row->image(PanelEnum::CONTAINER_INNER, {0, 0, WIDTH, HEIGHT});
    row->label(Look::VALUE.left(), {8, 0, WIDTH - 40, HEIGHT})->setPlain(player.name);
    auto unblock = [this, id = player.id] {
        // The call toggles, so without this check it could block a player again who is no longer
        // blocked.
        if (_presenter->isBlocked(id)) _presenter->blockOrUnblockPlayer(id);
        refresh();
    };
    row->button("AllianceRemove", {WIDTH - 20, 0, 0, 0}, "", whileAlive(this, unblock))->name = player.id;
    return row;
}
