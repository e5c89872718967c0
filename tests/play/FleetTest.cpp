/*
 * Plays one ship's life through the client's windows, with clicks on words and places as a player
 * makes them. The server's answers come later, so the steps wait until the screen or the fleet
 * model shows the result before the next one begins. The new ship's id is kept from the yard,
 * which proves that the ship picked by its name is the one that ends up in the second fleet.
 */
#include <doctest/doctest.h>

#include "event/StateEvent.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "pavrel/View.h"
#include "tests/play/Session.h"
#include "ui/modal/fleet/DockView.h"

TEST_CASE("ship: it can be designed, built, put into a fleet, launched, recalled and repaired") {
    // in the dock's window: tab of the second fleet, and the last place for a ship
    constexpr Point LONG_PATROL{30 + 90 + 30, 53 + 44}, LAST_SLOT{146 + 63, 391 + 57};
    Session session;
    auto& fleets = session.context.get<FleetModel>();
    auto sees = [&](const char* text) {
        session.await([&, text] { return session.sees(text); });
        session.pass(600);
    };
    // `at` is counted from the dock view's own corner, and toGlobal can turn it into a place to
    // click only once the view is open.
    auto openDock = [&](Point at) {
        session.openDock();
        sees("FLEET STATS");
        auto dock = ViewController::instance().getView<DockView>();
        session.click(dock->toGlobal(at));
        session.pass(600);
    };

    session.clearDesk();
    session.choose("SHIPYARD");
    sees("SELECT HULL");
    // Each round fills a slot, so the loop ends when no empty one is shown.
    while (session.sees("Empty slot")) {
        session.click("Empty slot");
        session.choose("ADD");
        sees("SELECT HULL");
    }
    const int ships = fleets.builtShipCount();
    session.look("designed");
    session.choose("BUILD NOW");
    // The count is checked first, because until it grows back() may still be an older ship.
    session.await([&] { return fleets.builtShipCount() == ships + 1 && fleets.ships().back()->built; });
    const std::string id = fleets.ships().back()->id;
    session.clearDesk();

    openDock(LONG_PATROL);
    auto fleet = fleets.fleets()[1];
    auto dock = ViewController::instance().getView<DockView>();
    session.click(dock->toGlobal(LAST_SLOT));
    sees("CHOOSE A SHIP");
    session.look("picker");
    session.choose("SWIFT ARROW");
    session.await([&] { return fleet->ships()[5] != nullptr; });
    session.pass(600);
    CHECK(fleet->ships()[5]->id == id);
    session.look("dock");
    session.choose("LAUNCH FLEET");
    session.arrive(StateEvent::GAME_SECTOR);
    session.clearDesk();
    CHECK_FALSE(fleet->sector().empty());

    openDock(LONG_PATROL);
    session.choose("RECALL FLEET");
    session.await([&] { return fleet->sector().empty(); });
    session.look("home again");
    session.choose("REPAIR NOW");
    sees("REFIT");  // this button appears when the server has repaired the fleet
    CHECK(fleet->currentHealth() == 1);
    session.look("repaired");
}
