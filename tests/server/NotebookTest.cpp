/*
 * Checks that bookmarks, letters and settings outlast a save and a restart, and that too much text
 * doesn't lock a player out. A TestPlayer sends the requests and reads the baselines that the
 * server answers with; after save() and start() the same player signs in again by guestID.
 */
#include <doctest/doctest.h>

#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/MailResponses.h"
#include "tests/server/Commander.h"

TEST_CASE("bookmarks: each keeps its number when others are deleted, and after a restart") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    player->enter("Fay");
    // Passes over baselines until one shows exactly these bookmarks, each as its name and number.
    auto hear = [&](const std::vector<std::string>& expected) {
        std::vector<std::string> names;
        while (names != expected) {
            auto baseline = player->next<StarbaseBaselineResponse>();
            names.clear();
            for (auto& player : baseline->players)
                for (auto& bookmark : player->bookmarks->bookmarks)
                    names.push_back(bookmark.name + std::to_string(bookmark.index));
        }
    };
    auto add = [&](const char* name) {
        StarbaseBookmarkSaveRequest request;
        request.bookmark.name = name;
        player->send(request);
    };
    auto forget = [&](int index) {
        StarbaseBookmarkDeleteRequest request;
        request.index = index;
        player->send(request);
    };
    forget(0);  // the bookmark on the captain's own base
    for (const char* name : {"a", "b", "c"}) add(name);
    hear({"a0", "b1", "c2"});
    forget(0);
    forget(0);  // no bookmark has that number now
    StarbaseBookmarkUpdateRequest change;
    change.index = 1;
    change.bookmark.name = "B";
    player->send(change);
    hear({"B1", "c2"});

    practice.server->save();
    practice.start();
    player->enter("", player->guestID);
    hear({"B1", "c2"});
    forget(1);
    add("d");
    // The new number is one above the highest left: with only c2 there, d becomes 3, although 0
    // and 1 are free.
    hear({"c2", "d3"});
}

TEST_CASE("requests: after texts that are too long the player can still sign in again") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    player->enter("Fay");
    player->next<WarfrontUpdateResponse>();
    StarbaseBookmarkSaveRequest bookmark;
    bookmark.bookmark.name = std::string(8000, '"');
    // Together these are 160000 characters. Of the 20 bookmarks some must be there later, but not
    // all.
    for (int i = 0; i < 20; ++i) player->send(bookmark);
    MailSendMailRequest mail;
    mail.recipient = "Fay";
    mail.body = std::string(8000, 'x');
    player->send(mail);
    while (player->next<MailUnreadResponse>()->unread == 0) {
    }
    StarbaseSetClientSettingsRequest settings;
    settings.settings = std::string(61500, 'x');
    player->send(settings);
    // The long settings cost the player the connection; saving only after that tests what such a
    // request leaves behind.
    runUntil([&] { return !player->connected(); });
    practice.server->save();
    practice.start();
    player->enter("", player->guestID);
    auto baseline = player->next<StarbaseBaselineResponse>();
    std::size_t kept = baseline->players[0]->bookmarks->bookmarks.size();
    CHECK(kept > 0);
    CHECK(kept < 20);
    CHECK(baseline->settings[0]->settings.size() < 61500);
}
