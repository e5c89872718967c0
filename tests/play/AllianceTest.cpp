/*
 * Plays two captains in two processes that share one server. The first founds an alliance, invites
 * the second, changes his rank and dismisses him; the skipped test at the end is the second
 * captain's side. They keep in step by short messages: each tell() on one side has a hear() with
 * the same words on the other, in the same order, so a change to one test usually needs one in the
 * other.
 */
#include <doctest/doctest.h>

#include "enum/server/AllianceRankEnum.h"
#include "event/StateEvent.h"
#include "model/player/CurrentUser.h"
#include "tests/play/Partner.h"
#include "tests/play/Session.h"
#include "ui/modal/alliances/AllianceEditInfoView.h"
#include "ui/modal/alliances/AllianceView.h"

TEST_CASE("alliance: a second captain sees that he is invited, promoted, demoted and dismissed") {
    Session session;
    session.clearDesk();
    session.open(Session::ALLIANCE);
    session.click("CREATE");
    session.click("Alliance name");
    session.type("Iron Star");
    session.click("What is your alliance about?");
    session.type("We hold the gate.");
    session.look("alliance-founding");
    session.click("CREATE");
    // The server's answer is awaited here: the alliance's id is made from its name, in lower case
    // and with an underscore for the space.
    session.await([] { return currentUser().alliance == "alliance.iron_star"; });
    session.pass(700);
    session.open(Session::ALLIANCE);
    session.choose("Open to everybody");
    session.await([] { return !currentUser().isAllianceOpen; });
    session.clearDesk();

    // The text is the name of the skipped test below, and has to change with it.
    Partner second(*session.server, "partner process: the captain who is invited to an alliance");
    second.hear(session, "arrived");
    session.open(Session::LEADERBOARD);
    session.await([&] { return session.sees("Benedikt"); });
    session.look("alliance-leaderboard");
    session.click("Benedikt");
    session.choose("MESSAGE");
    session.pass(700);
    // Typed without a click, so the subject must have the focus when the window opens. The partner
    // later finds the letter by these words.
    session.type("Come aboard");
    session.click("Type your message");
    session.type("There is room for you.");
    session.look("alliance-mail");
    session.click("SEND");
    session.await([&] { return session.sees("INVITE"); });
    session.pass(700);
    session.look("alliance-invitation");
    session.click("INVITE");
    session.clearDesk();

    session.open(Session::ALLIANCE);
    session.choose("INFORMATION");  // waits for the alliance window, since the chat has a tab MEMBERS, too
    session.click("MEMBERS");
    second.hear(session, "joined");
    session.await([&] { return session.sees("Benedikt"); });
    // Clicks a button in Benedikt's row: x counts from the left of the alliance window, 584, 608
    // or 632 for buttons 0 to 2, and y is that of his name. Button 0 promotes, 1 demotes, and 2
    // asks whether to remove him.
    auto act = [&](int button) {
        auto view = session.context.get<ViewController>().getView<AllianceView>();
        session.click(Point{view->toGlobal({584.0 + 24 * button, 0}).x, session.find("Benedikt")->y});
    };
    session.look("alliance-recruit");
    act(0);
    session.await([&] { return session.sees("Member"); });
    session.look("alliance-member");
    // The partner must have seen the rank of Member before the next promotion, or he would wait
    // for it in vain.
    second.hear(session, "promoted");
    act(0);
    // The demotion has to wait until the partner has the editor open, because he is to be refused
    // while sending a text he began as an officer.
    second.hear(session, "writes as an officer");
    act(1);
    second.hear(session, "was refused");
    act(2);
    session.choose("REMOVE");
    session.await([&] { return !session.sees("Benedikt"); });
    session.look("alliance-alone");
    CHECK(!currentUser().isAllianceOpen);  // later messages from the server haven't opened it again
    second.hear(session, "has read his mail");
    session.clearDesk();
    // By now he belongs to no alliance, so he can be invited once more, this time from the
    // leaderboard.
    session.open(Session::LEADERBOARD);
    session.choose("Benedikt");
    session.choose("INVITE");
    second.tell("invited again");
    CHECK(second.succeeds(session));
}

// Skipped in a normal run, since it can't get anywhere without the first captain's process.
TEST_CASE("partner process: the captain who is invited to an alliance" * doctest::skip()) {
    Partner first;
    // Held by a pointer so that this client can be closed before the end of the test.
    auto player = std::make_unique<Session>(first.page);
    Session& session = *player;
    session.becomeCaptain("VUR", "OBERAN", "Benedikt");
    session.clearDesk();
    session.open(Session::ALLIANCE);
    // This list stays open, so the invitation has to appear in it without being asked for again.
    session.click("INVITATIONS");
    CHECK(!session.sees("Iron Star"));
    first.tell("arrived");
    session.await([&] { return session.sees("Iron Star"); });
    session.look("alliance-second-invited");
    session.click("ACCEPT");
    session.await([] { return currentUser().allianceRank == AllianceRankEnum::RECRUIT; });
    session.pass(700);
    session.open(Session::ALLIANCE);
    session.await([&] { return session.sees("Your rank: Recruit"); });
    CHECK(session.sees("We hold the gate."));
    session.look("alliance-second-recruit");
    first.tell("joined");
    session.await([&] { return session.sees("Your rank: Member"); });
    session.look("alliance-second-member");
    first.tell("promoted");
    session.await([&] { return session.sees("Your rank: Officer"); });
    const auto view = session.context.get<ViewController>().getView<AllianceView>();
    session.click(Point{view->toGlobal({684, 0}).x, session.find("MESSAGE OF THE DAY")->y});
    session.pass(700);
    session.type("Meet at the gate!");
    first.tell("writes as an officer");
    // The text is typed but not yet sent. ACCEPT comes only after the demotion, so that the server
    // has to refuse it.
    session.await([] { return currentUser().allianceRank == AllianceRankEnum::MEMBER; });
    session.click("ACCEPT");
    session.await([&] { return session.sees("Your rank doesn't allow this."); });
    session.look("alliance-second-refused");
    CHECK(session.sees("Meet at the gate!"));
    first.tell("was refused");
    session.await([] { return currentUser().alliance.empty(); });
    session.await([&] { return !session.sees("IRON STAR"); });
    session.pass(700);
    session.look("alliance-second-dismissed");
    // Neither the refusal nor the dismissal may close the editor or lose the text.
    CHECK(session.sees("Meet at the gate!"));
    session.click(session.context.get<ViewController>().getView<AllianceEditInfoView>()->toGlobal({455, 21}));
    session.pass(700);
    session.open(Session::MAIL);
    session.choose("Come aboard");
    session.await([&] { return session.sees("There is room for you."); });
    session.look("alliance-second-mail");

    first.tell("has read his mail");
    // Has to come before the old client is closed, as it needs a running session.
    first.hear(session, "invited again");
    // From here on `session` refers to a destroyed object; only `later` may be used.
    player = nullptr;
    Session later(first.page);  // a new client: it knows of the invitation only from the letter
    later.arrive(StateEvent::GAME_STARBASE);
    later.clearDesk();
    later.open(Session::ALLIANCE);
    later.click("INVITATIONS");
    later.await([&] { return later.sees("1 / 100"); });
    later.look("alliance-second-found");
}
