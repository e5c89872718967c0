#include <doctest/doctest.h>

#include "event/StateEvent.h"
#include "tests/play/Session.h"

TEST_CASE("an evening: from home to the sector and back") {
    Session session;
    session.clearDesk();
    session.look("home");
    session.click("VIEW MAP");
    session.arrive(StateEvent::GAME_SECTOR);
    session.pass(2000);
    session.look("sector");
}
