/*
 * Holds those methods of the interface's presenter that do more than pass a call on: the test for
 * a fight, the new bookmark and the bubble's remaining time.
 */
#include "presenter/shared/UIPresenter.h"

#include <algorithm>

#include "Place.h"
#include "model/player/CurrentUser.h"
#include "model/starbase/BaseVO.h"
#include "service/language/Localization.h"

namespace {

PerClient<int> bookmarks;  // number of bookmarks that have been named so far

}  // namespace

// A replay, a finished battle and one in which the user isn't a participant all give false.
bool UIPresenter::fights() const {
    return isInBattle() && !_battleModel->finished && !_battleModel->isReplay &&
           std::ranges::count(_battleModel->participants, currentUser().id);
}

void UIPresenter::addBookmark(int x, int y) {
    CurrentUser& user = currentUser();
    // Starts from the bookmarks already there: with four of them, the next is number 5.
    if (!*bookmarks) *bookmarks = int(user.bookmarks().size());
    const SectorVO& sector = _sectorModel->currentSectorVO();
    auto bookmark = std::make_shared<BookmarkVO>();
    // Copies just the part that a sector and a bookmark have in common.
    static_cast<SectorPrototypes&>(*bookmark) = sector;
    bookmark->name = Localization::translate("Bookmark") + " " + std::to_string(++*bookmarks);
    bookmark->sector = sector.id;
    bookmark->x = x;
    bookmark->y = y;
    bookmark->index = user.nextBookmarkIndex();
    user.addBookmark(bookmark);
    _playerController->bookmarkSave(*bookmark);
}

double UIPresenter::bubbleTimeRemaining() const {
    const auto& base = _starbaseModel->currentBase();
    return base ? base->bubbleTimeRemaining() : 0;
}
