/*
 * Plays a captain's dealings outside his base in one session: an award, a move next to another
 * player, a new name and a visit to a base from a battle log. Each part ends with clearDesk() or
 * the end of the test, so that no window covers what the next part clicks.
 */
#include <doctest/doctest.h>

#include "event/StateEvent.h"
#include "model/player/CurrentUser.h"
#include "tests/play/Session.h"

TEST_CASE("captain: he can claim an award, move his base, rename himself and find a base from a battle log") {
    constexpr Point AWARDS{45, 410}, OWN_FACE{70, 70};
    Session session;
    session.clearDesk();
    const unsigned palladium = currentUser().wallet.premium();
    session.click(AWARDS);
    session.choose("CLAIM");
    // Compares with the balance before the claim, so the test doesn't depend on the size of the
    // award.
    session.await([&] { return currentUser().wallet.premium() > palladium; });
    session.look("neighbours-awards");
    session.clearDesk();

    session.open(Session::LEADERBOARD);
    session.choose("Maren Ashford");
    session.choose("MOVE BASE HERE");
    session.choose("ACCEPT");
    session.await([&] { return session.sees("BASE MOVED"); });
    session.look("neighbours-moved");
    session.clearDesk();

    session.click(OWN_FACE);
    session.choose("RENAME");
    session.pass(700);
    session.type("Nova Prime");
    session.click("ACCEPT");
    // The name was typed in mixed case, but the screen shows it in capitals.
    session.await([&] { return session.sees("NOVA PRIME"); });
    session.look("neighbours-renamed");
    session.clearDesk();

    session.open(Session::BATTLE_LOGS);
    session.choose("VICTORY");
    session.choose("VIEW BASE");
    session.arrive(StateEvent::GAME_SECTOR);
    session.pass(1000);
    session.look("neighbours-visited");
}
