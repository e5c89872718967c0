/*
 * Lists the player's bookmarks in rows that can be renamed, visited, used as a fleet's destination
 * or deleted. The rows work on copies taken in refresh, not on the player's own records. Before a
 * change is sent, currentRecord therefore looks up the real record that matches the copy. Renaming
 * keeps copy and record in step, while a confirmed deletion builds the list anew.
 */
#include "ui/hud/BookmarksView.h"

#include <algorithm>
#include <tuple>

#include "base/Loop.h"
#include "model/player/CurrentUser.h"
#include "platform/Stage.h"
#include "service/language/Localization.h"
#include "util/CommonFunctionUtil.h"
#include "util/PlayerText.h"

namespace {

// Finds the player's present record of a bookmark that is shown in the list; null if it was deleted. Compares name and
// place, as the index may have changed.
std::shared_ptr<BookmarkVO> currentRecord(const BookmarkVO& seen) {
    const auto& all = currentUser().bookmarks();
    // Ties references instead of copying the fields. If two bookmarks agree in name, sector and
    // coordinates, the first one is taken.
    auto place = [](const BookmarkVO& one) { return std::tie(one.name, one.sector, one.x, one.y); };
    auto found = std::ranges::find_if(all, [&](auto& one) { return place(*one) == place(seen); });
    return found == all.end() ? nullptr : *found;
}

}  // namespace

void BookmarksView::init() {
    constexpr double ROW = 31;
    // Read once: selecting another fleet while the list is open doesn't change where the fleet
    // buttons apply.
    _fleet = _presenter->selectedFleet();
    window("CodeString.Bookmarks.Title", 563, 245);
    _list = addChild(make<ScrollList>(Rectangle{30, 62, 534, 197}, ROW));
    _empty = label(Look::H4.of(20), {30, 62, 520, 190}, "CodeString.Bookmarks.Empty");
    _total = label(Look::H5, {30, 262, 520, 22});
    refresh();
}

void BookmarksView::refresh() {
    CurrentUser::Bookmarks bookmarks;  // copies, as new data from the server overwrites the player's records in place
    for (const auto& one : currentUser().bookmarks()) bookmarks.push_back(std::make_shared<BookmarkVO>(*one));
    // The callback holds the vector of copies by value, so rows can still be created by index
    // after this method has returned.
    _list->show(int(bookmarks.size()), [=, this](int i) { return row(bookmarks[std::size_t(i)]); });
    _empty->setVisible(bookmarks.empty());
    _total->setKey("CodeString.Bookmarks.TotalBookmarks", {{"[[Number.MinValue]]", std::to_string(bookmarks.size())},
                                                           {"[[Number.MaxValue]]", std::to_string(MOST)}});
}

// Creates the row of a bookmark. Its texts have the colour of the faction that holds the sector.
std::shared_ptr<Widget> BookmarksView::row(const std::shared_ptr<BookmarkVO>& bookmark) {
    auto row = make<Widget>();
    row->image("BookmarkRowBGBMD", {});
    // A bookmark without a sector prototype has no faction either, and its texts get the neutral
    // bright colour.
    const std::string faction =
        bookmark->sectorPrototype ? bookmark->sectorPrototype->getUnsafeValue("factionPrototype").text() : "";
    const Look look =
        Look::DEFAULT.left().in(faction.empty() ? Look::BRIGHT : CommonFunctionUtil::getFactionColor(faction));

    auto name = row->input({4, 4, 152, 24}, "", PlayerText::NAME, InputField::NO_DRAFT);
    name->field()->allowed = "A-Za-z0-9'_\\- ";
    name->setText(bookmark->name);
    name->field()->setTextColor(look.color);
    // The field is captured as a plain pointer because it stores this callback itself; a shared
    // pointer would make it own itself and never be freed. The bookmark's copy is shared, so it
    // lives as long as the callback.
    auto commit = [this, bookmark, name = name.get()] { rename(*bookmark, *name); };
    name->onLeave = whileAlive(this, commit);
    // Enter doesn't save anything itself. It takes the focus away, and leaving the field commits
    // the name, so both ways of finishing share one path.
    name->onEnter = whileAlive(this, [] { Loop::later([] { stage().setFocus(nullptr); }); });
    row->label(look, {164, 0, 140, 31})
        ->setKey("CodeString.Bookmarks.SectorName", {{"[[SectorName:String]]", bookmark->sectorName()},
                                                     {"[[SectorEnum:String]]", bookmark->sectorEnum()}});
    row->label(look, {308, 0, 84, 31})
        ->setKey("CodeString.Bookmarks.SectorCoords",
                 {{"[[SectorX:int]]", bookmark->displayX()}, {"[[SectorY:int]]", bookmark->displayY()}});

    auto button = [&](const char* skin, double x, const char* hint, Action action) {
        // The guard ties the action to this view, since several actions use its members or destroy
        // it.
        auto made = row->button(skin, {x, 4, 0, 0}, "", whileAlive(this, std::move(action)));
        row->tooltip(*made, [hint] { return Localization::getString(hint); });
        return made;
    };
    button("GotoBtn", 398, "CodeString.Bookmarks.GotoBookmarkTooltip", [this, bookmark] {
        _presenter->gotoCoords(bookmark->x, bookmark->y, bookmark->sector);
        destroy();
    });
    button("EditBtn", 429, "CodeString.Bookmarks.SelectAllTooltip", [name = name.get()] {
        stage().setFocus(name->field());
        name->field()->selectAll();
    });
    button(ButtonEnum::FLEET_GOTO, 458, "CodeString.Bookmarks.SelectFleetTooltip", [this, bookmark] {
        // The order goes first and destroy last, as _fleet belongs to the view that is about to
        // go.
        _presenter->fleetGotoCoords(_fleet, bookmark->x, bookmark->y, bookmark->sector);
        destroy();
    })->setEnabled(!_fleet.empty());
    button("DeleteBtn", 488, "CodeString.Bookmarks.DeleteBookmarkTooltip", [this, bookmark] { askToDelete(bookmark); });
    return row;
}

// Runs each time the field is left, so an unchanged name must end here without a message to the
// presenter. An empty name is refused by putting the old one back, and a bookmark deleted in the
// meantime is ignored.
void BookmarksView::rename(BookmarkVO& seen, InputField& name) {
    const std::string text = name.text();
    if (text == seen.name) return;
    if (text.empty()) return name.setText(seen.name);
    auto bookmark = currentRecord(seen);
    if (!bookmark) return;
    // The copy must change together with the record. If a bookmark went from A to B but the copy
    // still said A, currentRecord would no longer find it for the next renaming or deletion.
    bookmark->name = seen.name = text;
    _presenter->updateBookmark(*bookmark);
}

void BookmarksView::askToDelete(const std::shared_ptr<BookmarkVO>& seen) {
    // The row is out of date if its record is gone, so the list is rebuilt instead of asking.
    if (!currentRecord(*seen)) return refresh();
    showConfirmation("CodeString.Bookmarks.AddBookmark.Title", "CodeString.Bookmarks.AddBookmark.Body",
                     {{"CodeString.Bookmarks.AddBookmark.Remove",
                       [this, seen] {
                           // The index is looked up at the moment of confirmation, because it may
                           // have shifted while the question was open.
                           _presenter->deleteBookmark(currentRecord(*seen)->index);
                           refresh();
                       },
                       ButtonEnum::GREEN_A},
                      {"CodeString.Bookmarks.AddBookmark.NoBtn"}},
                     [seen] { return currentRecord(*seen) != nullptr; });
}
