/*
 * Answers the requests by which clients save data of their own or report on themselves. The
 * constructor registers one handler for each type of request with the desk, which then calls them.
 * The three bookmark handlers work alike: each copies the captain's list, changes the copy and
 * passes it to keepBookmarks(), where it is stored and announced to the client. The reports are
 * only written to the log and change no state.
 */
#include "server/Notebook.h"

#include <algorithm>

#include "base/Log.h"

namespace {

const Logger theLog("Client");
constexpr std::size_t LONGEST_BOOKMARKS = 60'000;  // bytes: they are sent as one text of at most 65,535

}  // namespace

Notebook::Notebook(Desk& desk, World& world) : _world(world) {
    desk.take(this, &Notebook::keepSettings);
    desk.take(this, &Notebook::addBookmark);
    desk.take(this, &Notebook::changeBookmark);
    desk.take(this, &Notebook::removeBookmark);
    desk.take(this, &Notebook::trainingStep);
    desk.take(this, &Notebook::crash);
    desk.take(this, &Notebook::loginTimes);
}

void Notebook::keepSettings(Account& captain, StarbaseSetClientSettingsRequest& request) {
    // The new text replaces the old one as a whole. Nothing here creates the entry at index 0, so
    // the captain's property must have it already.
    captain.property->settings[0]->settings = request.settings;
    _world.touch();
}

// Takes the complete new list, not a single change. The size is measured on the finished text
// before anything is stored, so a list of 60,001 bytes leaves the old list in place, while one of
// 60,000 is accepted.
void Notebook::keepBookmarks(Account& captain, std::vector<BookmarkData> bookmarks) {
    auto changed = make<BookmarksData>();
    changed->bookmarks = std::move(bookmarks);
    if (changed->text().size() <= LONGEST_BOOKMARKS) captain.player().bookmarks = changed;
    _world.touch();
    captain.stockChanged();  // also if they were refused as too long: the client has added them already
    captain.tell("bookmarks");
}

void Notebook::addBookmark(Account& captain, StarbaseBookmarkSaveRequest& request) {
    // This is a copy, so the stored list stays as it was if keepBookmarks() refuses the longer
    // one. The new number is one above that of the last entry: after 0, 1 and 4 comes 5. That is
    // unique only as long as the list stays in ascending order, so new entries must go to the end.
    auto bookmarks = captain.player().bookmarks->bookmarks;
    // Clients number their bookmarks in the same way.
    request.bookmark.index = bookmarks.empty() ? 0 : bookmarks.back().index + 1;
    bookmarks.push_back(request.bookmark);
    keepBookmarks(captain, std::move(bookmarks));
}

void Notebook::changeBookmark(Account& captain, StarbaseBookmarkUpdateRequest& request) {
    auto bookmarks = captain.player().bookmarks->bookmarks;
    auto changed = std::ranges::find(bookmarks, request.index, &BookmarkData::index);
    if (changed == bookmarks.end()) return;
    // The index of the request decides, not the one inside the bookmark sent with it. Otherwise
    // two entries could get the same number, or the ascending order that addBookmark() needs could
    // be lost.
    request.bookmark.index = request.index;
    *changed = request.bookmark;
    keepBookmarks(captain, std::move(bookmarks));
}

void Notebook::removeBookmark(Account& captain, StarbaseBookmarkDeleteRequest& request) {
    auto bookmarks = captain.player().bookmarks->bookmarks;
    // erase_if() returns how many entries it removed. With an unknown index that is 0, and nothing
    // is stored or sent.
    if (!std::erase_if(bookmarks, [&](auto& one) { return one.index == request.index; })) return;
    keepBookmarks(captain, std::move(bookmarks));
}

void Notebook::trainingStep(Account& captain, ProxyTutorialStepCompletedMessage& request) {
    theLog.info("Player {0} has done step {1} of the training", captain.key(), request.stepId);
}

void Notebook::crash(Account& captain, ProxyReportCrashRequest& request) {
    theLog.warn("Player {0} reports an error: {1}", captain.key(), request.dataStr);
}

void Notebook::loginTimes(Account& captain, ProxyReportLoginDataRequest& request) {
    theLog.info("Player {0} tells how long his start took: {1}", captain.key(), request.dataStr);
}
