/*
 * Clicks VIEW MAP at the base and waits until the game has reached the sector's state.
 */
#include <doctest/doctest.h>

#include "event/StateEvent.h"
#include "tests/play/Session.h"

TEST_CASE("navigation: VIEW MAP leads from the base to its sector") {
    Session session;
    session.clearDesk();
    session.look("home");
    session.click("VIEW MAP");
    session.arrive(StateEvent::GAME_SECTOR);
    session.pass(2000);
    session.look("sector");
}
