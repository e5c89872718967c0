#include <doctest/doctest.h>

#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/MailResponses.h"
#include "tests/server/Commander.h"

TEST_CASE("who deletes a bookmark hears by which numbers the others go now") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    player->enter("Fay");
    auto hear = [&](const std::vector<std::string>& expected) {
        std::vector<std::string> names;
        while (names != expected) {
            auto baseline = player->next<StarbaseBaselineResponse>();
            names.clear();
            for (auto& player : baseline->players)
                for (auto& bookmark : player->bookmarks->bookmarks) names.push_back(bookmark.name);
        }
    };
    player->send(StarbaseBookmarkDeleteRequest());  // his home
    for (const char* name : {"a", "b", "c"}) {
        StarbaseBookmarkSaveRequest request;
        request.bookmark.name = name;
        player->send(request);
    }
    hear({"a", "b", "c"});
    player->send(StarbaseBookmarkDeleteRequest());  // the first
    hear({"b", "c"});
    player->send(StarbaseBookmarkDeleteRequest());
    hear({"c"});
}

TEST_CASE("whatever a captain has written, he and all others come back") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    player->enter("Fay");
    player->next<WarfrontUpdateResponse>();
    StarbaseBookmarkSaveRequest bookmark;
    bookmark.bookmark.name = std::string(8000, '"');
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
