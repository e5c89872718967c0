#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <limits>

#include "enum/CategoryEnum.h"
#include "event/StateEvent.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/nodes/shared/SharedNodes.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/fleet/FleetVO.h"
#include "orv/Game.h"
#include "tests/play/Session.h"

namespace {

// The nearest enemy fleet that stands still: a flying one would have to be stopped first. Fleets closer than 200 may
// lie beneath the player's own fleet, where they can't be clicked.
std::shared_ptr<Entity> nearestEnemy(Game& game, const Entity& fleet) {
    constexpr double BENEATH = 200;
    const Point from = fleet.get<Position>()->point();
    std::shared_ptr<Entity> nearest;
    double least = std::numeric_limits<double>::infinity();
    for (GridNode& node : *game.getNodeList<GridNode>()) {
        const Detail* detail = node.entity->get<Detail>();
        const Move* move = node.entity->get<Move>();
        const double way = distance(from, node.position->point());
        if (!node.entity->has<Enemy>() || !detail || detail->category != CategoryEnum::SHIP || !move || move->moving ||
            way < BENEATH || way >= least)
            continue;
        nearest = node.entity;
        least = way;
    }
    return nearest;
}

}  // namespace

TEST_CASE("panels: their buttons lead from the base to the sector, into a battle and out of it") {
    Session session;
    auto arrive = [&](const char* state) {
        session.arrive(state);
        session.pass(500);
        session.look(state);
    };
    session.clearDesk();
    arrive(StateEvent::GAME_STARBASE);
    session.click("VIEW MAP");
    arrive(StateEvent::GAME_SECTOR);

    // The panels follow the edges of the window.
    for (Point size : {Point{1000, 700}, Point{3840, 2160}, Point{1920, 1080}, Point{1280, 800}}) {
        session.window.resize(size.x, size.y);
        session.pass(200);
        session.look("at " + std::to_string(int(size.x)));
        auto way = session.find("VIEW BASE");
        REQUIRE(way);
        CHECK(size.x - way->x < 120);
    }

    auto fleet = session.sendOut();

    auto& game = session.context.get<Game>();
    constexpr int MOST_TRIES = 5;  // the enemy may have flown on, or lie beneath another fleet
    for (int i = 0; i < MOST_TRIES && !session.sees("ATTACK"); ++i) {
        session.press(SDLK_ESCAPE);
        std::shared_ptr<Entity> enemy;
        session.await([&] { return enemy = nearestEnemy(game, *session.entity(fleet->id)); });
        const Position& there = *enemy->get<Position>();
        game.getSystem<ISectorInteractSystem>()->jumpToLocation(there.x(), there.y());
        session.pass(200);
        if (session.entity(enemy->id)) session.click(session.place(enemy->id));
        session.pass(300);
    }
    session.click("ATTACK");
    const Point research = session.find("RESEARCH").value();
    session.click(Point{research.x, research.y + 35});  // opens a drawer over the place of JOIN BATTLE
    session.await([&] { return session.sees("HULLS"); });
    session.await([&] { return fleet->inBattle && session.sees("JOIN BATTLE"); });
    session.pass(600);
    CHECK_FALSE(session.sees("HULLS"));
    CHECK_FALSE(session.sees("LATER"));  // a button of the battle alert, which isn't needed beside JOIN BATTLE
    session.click("JOIN BATTLE");
    arrive(StateEvent::GAME_BATTLE);
    session.click("SELECT ALL");
    session.click("VIEW MAP");
    arrive(StateEvent::GAME_SECTOR);
}
