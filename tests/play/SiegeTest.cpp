/*
 * Plays one siege from launch to loot: the fleet calls at a neighbour's base, passes a gate into
 * another sector, attacks an enemy base and returns to the sector with cargo. open() brings up the
 * menu of each of the three objects on the way, and the test then picks an entry by its text. The
 * steps depend on their order, since they follow one fleet through one running game, and each
 * waits for the effect of the one before.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include "enum/TypeEnum.h"
#include "event/StateEvent.h"
#include "game/entity/components/battle/Health.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/battle/BattleEntityVO.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/player/PlayerModel.h"
#include "model/starbase/StarbaseModel.h"
#include "orv/Game.h"
#include "tests/play/Session.h"

namespace {

// Selects a fleet in the sector, and opens the menu of another object for it.
void open(Session& session, const std::string& fleet, const std::string& thing) {
    auto* hand = session.context.get<Game>().getSystem<ISectorInteractSystem>();
    // entity() returns null for what the current place doesn't show, and both results are
    // dereferenced or handed on below.
    session.await([&] { return session.entity(fleet) && session.entity(thing); });
    hand->selectInPlace(session.entity(fleet));
    const Position& place = *session.entity(thing)->get<Position>();
    hand->jumpToLocation(place.x(), place.y());
    session.pass(1000);
    // A ship in front would take the click, so this waits until none is near. place() depends on
    // the view, so it is called only after the jump.
    session.await([&] { return !session.isCovered(thing); });
    session.click(session.place(thing));
    session.pass(1000);
}

}  // namespace

TEST_CASE("siege: a neighbour's base can be defended; an enemy's falls, and the fleet takes cargo") {
    constexpr double FLEETS = 161;  // pixels from the shipyard's button to the dock's
    constexpr const char *NEIGHBOUR = "1002.base1", *GATE = "sector.1.gate1", *ENEMY = "1008.base1";
    Session session;
    session.clearDesk();
    session.click(Point{session.find("SHIPYARD")->x + FLEETS, session.find("SHIPYARD")->y});
    session.choose("LAUNCH FLEET");
    session.arrive(StateEvent::GAME_SECTOR);
    session.clearDesk();
    auto fleet = session.context.get<FleetModel>().fleets()[0];

    open(session, fleet->id, NEIGHBOUR);
    session.look("siege-neighbour");
    CHECK(session.sees("DEFEND"));
    CHECK_FALSE(session.sees("TO BATTLE"));
    session.press(SDLK_ESCAPE);
    open(session, fleet->id, GATE);
    session.choose("FAR ANCHORAGE I");
    // The fleet's own record tells when it has passed the gate, whatever the screen shows
    // meanwhile.
    session.await([&] { return fleet->sector() == "sector.5"; });
    session.click("First Watch");  // in the list of fleets
    session.arrive(StateEvent::GAME_SECTOR);
    open(session, fleet->id, ENEMY);
    session.choose("ATTACK");
    // The first ATTACK brings up a warning about protection, and the second one answers it.
    session.await([&] { return session.sees("PROTECTION ENDS"); });
    session.choose("ATTACK");
    session.choose("JOIN BATTLE");
    session.arrive(StateEvent::GAME_BATTLE);
    session.pass(1000);
    session.look("siege-begins");

    auto& battle = session.context.get<BattleModel>();
    std::shared_ptr<BattleEntityVO> heart;
    for (const auto& one : battle.battleEntities())
        if (one->prototype->itemClass() == TypeEnum::COMMAND_CENTER) heart = one;
    // Everything after this needs the command center: its position, its health and the click that
    // targets it.
    REQUIRE(heart);
    auto* hand = session.context.get<Game>().getSystem<IBattleInteractSystem>();
    const Position& place = *session.entity(heart->id)->get<Position>();
    hand->jumpToLocation(place.x(), place.y());
    session.await([&] { return !session.sees("BATTLE BEGINS IN"); });  // the countdown covers the middle of the stage
    session.pass(500);
    session.choose("SELECT ALL");
    session.click(session.place(heart->id));
    for (double left : {0.9, 0.4}) {
        // A battle that ends early also ends the wait, so a health that never passes a threshold
        // can't block the test. The pictures are named siege-90 and siege-40.
        session.await([&] { return battle.finished || session.entity(heart->id)->get<Health>()->percent() < left; });
        session.look("siege-" + std::to_string(int(left * 100)));
    }
    session.await([&] { return session.sees("BATTLE REPORT"); });
    session.pass(2000);
    session.look("siege-report");
    CHECK(battle.wonLastBattle);
    CHECK(session.entity(heart->id)->get<Health>()->percent() == 0);  // the destroyed building stays as a ruin
    session.choose("OK");
    session.arrive(StateEvent::GAME_SECTOR);
    // The cargo may reach the fleet's record only after the sector is back, so this is a wait and
    // not a check.
    session.await([&] { return fleet->currentCargo > 0; });
    session.pass(1000);
    session.look("siege-over");
}
