#include <doctest/doctest.h>

#include "event/StateEvent.h"
#include "game/entity/components/sector/Transgate.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/nodes/shared/SharedNodes.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "orv/Game.h"
#include "pavrel/View.h"
#include "presenter/sector/ISectorPresenter.h"
#include "tests/play/Session.h"
#include "ui/modal/fleet/DockView.h"

TEST_CASE("transgate: the fleet takes orders in the next sector; one launched later is selected at home") {
    constexpr Point FIRST_OUT{1170, 522};                 // first entry in the list of launched fleets
    constexpr Rectangle SIGHT{200, 150, 800, 450};        // part of the stage that no panel covers
    constexpr Rectangle COORDINATES{1066, 203, 158, 18};  // text beneath the map
    constexpr double NEXT = 50;
    Session session;
    session.clearDesk();
    auto fleet = session.sendOut();

    std::string gate;
    for (GridNode& node : *session.context.get<Game>().getNodeList<GridNode>())
        if (gate.empty() && node.entity->has<Transgate>()) gate = node.entity->id;
    const Point middle = SIGHT.center();
    for (Point at = session.place(gate); !SIGHT.contains(at); at = session.place(gate)) {
        constexpr double THROWN = 11;  // the view moves this many times as far as the pointer
        session.drag(middle, {middle.x - (at.x - middle.x) / THROWN, middle.y - (at.y - middle.y) / THROWN});
        session.pass(2500);
    }
    const std::string home = fleet->sector();
    session.click(session.place(gate));
    session.choose("HALCYON I");
    session.look("to the gate");
    session.await([&] { return fleet->sector() != home; });
    session.click(FIRST_OUT);
    session.await([&] { return session.at(StateEvent::GAME_SECTOR) && session.entity(fleet->id); });
    session.pass(500);
    session.look("behind the gate");
    // no coordinates of the old sector are left
    for (Point word : session.words()) CHECK_FALSE(COORDINATES.contains(word));
    auto isFree = [&](Point at) {  // no object of the sector is near this point
        constexpr double NEAR = 90;
        for (GridNode& node : *session.context.get<Game>().getNodeList<GridNode>())
            if (distance(session.place(node.entity->id), at) < NEAR) return false;
        return true;
    };
    Point space{SIGHT.right(), 250};
    while (!isFree(space) && space.x > SIGHT.x) space.x -= NEXT;
    session.click(space);
    session.look("sent on");
    session.await([&] { return session.entity(fleet->id)->get<Move>()->moving; });

    // Launching another fleet leads back to the home sector, where the new fleet is selected.
    constexpr int GUARD = 3;
    const auto guard = session.context.get<FleetModel>().fleets()[GUARD];
    session.openDock();
    session.await([&] { return session.sees("FLEET STATS"); });
    session.pass(600);
    session.click(ViewController::instance().getView<DockView>()->toGlobal({60 + 90.0 * GUARD, 97}));
    session.pass(600);
    session.choose("LAUNCH FLEET");
    session.await([&] { return session.at(StateEvent::GAME_SECTOR) && session.entity(guard->id); });
    session.pass(1500);
    session.look("another one at home");
    CHECK(session.context.presenter<ISectorPresenter>()->selectedEntity() == session.entity(guard->id));
}
