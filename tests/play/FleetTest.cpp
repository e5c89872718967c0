#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include "Application.h"
#include "event/StateEvent.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "pavrel/View.h"
#include "tests/play/Session.h"
#include "ui/modal/fleet/DockView.h"
#include "ui/start/TransitionView.h"

TEST_CASE("a ship's first journey: designed, built, put into a fleet, sent out, recalled and repaired") {
    constexpr Point LONG_PATROL{30 + 90 + 30, 53 + 44}, LAST_SLOT{146 + 63, 391 + 57};  // in the dock's window
    constexpr Point FLEETS{960, 24};                                                    // in the bar at the top
    Session session;
    auto& fleets = session.context.get<FleetModel>();
    auto sees = [&](const char* text) {
        session.await([&, text] { return session.sees(text); });
        session.pass(600);
    };
    auto press = [&](const char* text) {
        sees(text);
        session.click(text);
    };
    auto openDock = [&](Point at) {
        session.click(FLEETS);
        sees("FLEET STATS");
        auto dock = ViewController::instance().getView<DockView>();
        session.click(dock->toGlobal(at));
        session.pass(600);
    };

    auto closeWindows = [&] {  // also greetings and offers that nobody asked for
        session.pass(2000);
        while (ViewController::instance().modalHasFocus()) {
            session.press(SDLK_ESCAPE);
            session.pass(600);
        }
    };

    closeWindows();
    press("SHIPYARD");
    sees("SELECT HULL");
    while (session.sees("Empty slot")) {
        session.click("Empty slot");
        press("ADD");
        sees("SELECT HULL");
    }
    const int ships = fleets.builtShipCount();
    session.look("designed");
    press("BUILD NOW");
    session.await([&] { return fleets.builtShipCount() == ships + 1 && fleets.ships().back()->built; });
    const std::string id = fleets.ships().back()->id;
    closeWindows();

    openDock(LONG_PATROL);
    auto fleet = fleets.fleets()[1];
    auto dock = ViewController::instance().getView<DockView>();
    session.click(dock->toGlobal(LAST_SLOT));
    sees("CHOOSE A SHIP");
    session.look("picker");
    press("SWIFT ARROW");
    session.await([&] { return fleet->ships()[5] != nullptr; });
    session.pass(600);
    CHECK(fleet->ships()[5]->id == id);
    session.look("dock");
    press("LAUNCH FLEET");
    session.await([] { return application->STATE == StateEvent::GAME_SECTOR; });
    session.await([] { return !ViewController::instance().getView<TransitionView>(); });
    closeWindows();
    CHECK_FALSE(fleet->sector().empty());

    openDock(LONG_PATROL);
    press("RECALL FLEET");
    session.await([&] { return fleet->sector().empty(); });
    session.look("home again");
    press("REPAIR NOW");
    sees("REFIT");  // the server has done it
    CHECK(fleet->currentHealth() == 1);
    session.look("repaired");
}
