/*
 * Lists battles in rows, in the presenter's order, and shows the list anew whenever the presenter
 * reports an update. refresh() also shows or hides the text for an empty list, and row() sets the
 * two sides of a battle against each other.
 */
#include "ui/modal/warfront/WarfrontView.h"

#include "service/server/incoming/data/SocialRecords.h"
#include "ui/kit/Participant.h"

void WarfrontView::init() {
    window("CodeString.Warfront.Title", 722, 420);
    _empty = label(Look::H4.of(24), {31, 64, 682, 386}, "CodeString.Warfront.Empty");
    _list = addChild(make<ScrollList>(Rectangle{31, 64, 690, 386}, 102));
    _presenter->addUpdateListener(on<&WarfrontView::refresh>(this));
    refresh();
}

void WarfrontView::refresh() {
    auto battles = _presenter->battles();
    _empty->setVisible(battles.empty());
    // The rows are built from a copy of the list, so an index keeps its battle if the presenter's
    // list changes.
    _list->show(int(battles.size()), [=, this](int i) { return row(battles[std::size_t(i)]); });
}

std::shared_ptr<Widget> WarfrontView::row(const std::shared_ptr<WarfrontData>& battle) {
    auto row = make<Widget>();
    row->image("BattleLogContainerBMD", {});
    row->clickable([=, this] { _presenter->watchBattle(*battle); });
    row->label(Look::TITLE.middle().of(34), {303, 24, 70, 48}, "CodeString.Warfront.Vs");
    showSide(*row, {8, 6, 292, 84}, Side::LEFT,
             {.name = battle->attackerName, .race = battle->attackerRace, .rating = battle->attackerFleetRating});
    // A defender without a fleet rating is shown with his base: a fleet rating of 0 and a base
    // rating of 350 show 350.
    bool withBase = battle->defenderFleetRating <= 0;
    showSide(*row, {376, 6, 292, 84}, Side::RIGHT,
             {.name = battle->defenderName,
              .race = battle->defenderRace,
              .rating = withBase ? battle->defenderBaseRating : battle->defenderFleetRating,
              .withBase = withBase});
    return row;
}
