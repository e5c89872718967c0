/*
 * Plays the first steps of new captains. Two factions are only checked for a base owner with the
 * right faction and a name; the third one goes on to accept its mission, replace a trade contract
 * and escort a convoy. The parts share one session and build on each other: the convoy can be
 * escorted only because the mission was accepted at the start.
 */
#include <doctest/doctest.h>

#include "enum/FactionEnum.h"
#include "event/StateEvent.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/starbase/StarbaseModel.h"
#include "model/starbase/TradeRouteVO.h"
#include "orv/Game.h"
#include "tests/play/Session.h"

namespace {

std::size_t contracts(Session& session) {
    std::size_t running = 0;
    // A route whose `end` is 0 has no running contract.
    for (const auto& route : session.context.get<StarbaseModel>().getTradeRoutesByBaseID()) running += route->end != 0;
    return running;
}

}  // namespace

TEST_CASE("new captain: each faction gets a base; first mission, trade contract and convoy work") {
    for (auto [people, race, faction] : {std::tuple("Zavovovudiv", "SOTOTH", FactionEnum::ZAVOVOVUDIV),
                                         std::tuple("VUR", "OBERAN", FactionEnum::VUR)}) {
        // Each session ends with its round, before the next captain is made.
        Session session(Session::Options{});
        session.becomeCaptain(people, race, "");
        CHECK(currentUser().faction == faction);
        CHECK(!currentUser().name.empty());
    }

    Session session(Session::Options{});
    session.becomeCaptain("Ziriraza", "LACERTA");
    session.clearDesk();
    CHECK(currentUser().faction == FactionEnum::ZIRIRAZA);
    auto& missions = session.context.get<MissionModel>();
    // The place is kept because the same spot is clicked again much later, after the return from
    // the sector. The word must be on the screen now, since the result of find() isn't checked.
    const Point river = *session.find("MISSION");
    auto hearOut = [&] {
        session.click(Point{river.x, river.y - 30});
        session.pass(1200);
        session.look("mission");
        // The number of pages doesn't matter: clicks go on until the prompt is gone.
        while (session.sees("Click to Continue")) {
            session.click(Point{640, 400});
            session.pass(700);
        }
    };
    hearOut();
    CHECK(missions.currentMission()->accepted);

    const Point contract = *session.find("Next round");
    session.click(Point{contract.x, contract.y - 40});
    session.pass(1000);
    session.look("trade");
    // Counted before the cancellation, so that the number must first fall below this and then come
    // back to it with the new contract.
    const std::size_t running = contracts(session);
    session.click("CANCEL");
    session.await([&] { return contracts(session) < running; });
    session.pass(500);
    session.click(Point{session.find("CHOOSE A TRADING HOUSE")->x, session.find("CHOOSE A TRADING HOUSE")->y + 70});
    session.pass(1000);
    session.look("trade-greeting");
    // The greeting may or may not need an answer.
    if (session.sees("OK")) session.click("OK");
    session.pass(700);
    session.click("ACCEPT");
    session.await([&] { return contracts(session) == running; });
    session.look("trade-signed");

    session.clearDesk();
    session.sendOut();
    session.choose("First Watch");
    session.choose("VIEW BASE");
    session.arrive(StateEvent::GAME_STARBASE);
    session.clearDesk();
    session.click(Point{river.x, river.y - 30});
    session.choose("GO TO MISSION");
    session.arrive(StateEvent::GAME_SECTOR);
    session.pass(1000);
    session.look("convoy");
    auto convoy = session.context.get<Game>().getSystem<ISectorInteractSystem>()->missionEntities().front();
    CHECK(distance(session.place(convoy->id), {640, 400}) < 100);  // the view shows the convoy, not the fleet
    // Something may lie over the convoy at first, and a click would then hit that instead.
    session.await([&] { return !session.isCovered(convoy->id); });
    session.click(session.place(convoy->id));
    session.choose("ESCORT");
    session.await([&] { return missions.currentMission()->progress == 1; });
    session.look("convoy-home");
}
