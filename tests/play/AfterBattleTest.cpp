#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <cmath>

#include "controller/transaction/Orders.h"
#include "enum/CategoryEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "event/StateEvent.h"
#include "event/TransactionEvent.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/nodes/shared/SharedNodes.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/battle/BattleEntityVO.h"
#include "model/battle/BattleModel.h"
#include "model/battlelog/BattleLogModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "orv/Game.h"
#include "pavrel/View.h"
#include "server/World.h"
#include "service/language/Localization.h"
#include "tests/play/Session.h"
#include "ui/kit/ContextMenu.h"
#include "ui/start/ErrorViews.h"
#include "util/StringUtil.h"

namespace {

// Enemy fleets of level 8 or higher, the nearest first. A weaker one would be beaten before the player can join the
// battle.
std::vector<std::shared_ptr<Entity>> patrols(Game& game, const Entity& fleet) {
    constexpr int STRONG = 8;
    std::vector<std::shared_ptr<Entity>> found;
    for (EnemyNode& node : *game.getNodeList<EnemyNode>())
        if (node.detail->category == CategoryEnum::SHIP && node.detail->level >= STRONG) found.push_back(node.entity);
    const Point from = fleet.get<Position>()->point();
    std::ranges::sort(found, {},
                      [=](auto& patrol) { return distance(patrol->template get<Position>()->point(), from); });
    return found;
}

// Sends the fleet against one patrol after another until a battle begins. Patrols may fly away, or lie beneath a base,
// where they can't be clicked.
void chaseDown(Session& session, const FleetVO& fleet) {
    constexpr int TRIES = 20;
    auto& game = session.context.get<Game>();
    auto* hand = game.getSystem<ISectorInteractSystem>();
    std::size_t hidden = 0;
    for (int i = 0; i < TRIES && !fleet.inBattle; ++i) {
        auto own = session.entity(fleet.id);
        REQUIRE(own);
        const auto enemies = patrols(game, *own);
        REQUIRE(!enemies.empty());
        const auto& enemy = enemies[hidden % enemies.size()];
        hand->selectInPlace(own);  // selectEntity() would make the view follow the fleet
        hand->jumpToLocation(enemy->get<Position>()->x(), enemy->get<Position>()->y());
        session.pass(300);
        if (!session.entity(enemy->id)) continue;
        session.click(session.place(enemy->id));
        session.pass(700);
        session.look("patrol");
        // A flying patrol has to be stopped before it can be attacked.
        const char* const order = session.sees("ATTACK") ? "ATTACK" : "SCRAMBLE WARP";
        if (!session.sees(order)) {
            ++hidden;
            // The click may have opened the menu of another object. Close it: a gate's menu could send the fleet away.
            if (auto menu = ViewController::instance().getView<ContextMenu>()) menu->destroy();
            continue;
        }
        session.click(order);
        do session.pass(1000);
        while (!fleet.inBattle && own->get<Move>()->moving);
    }
    REQUIRE(fleet.inBattle);
}

// Joins the battle of the selected fleet, and waits until it is shown.
void takeCommand(Session& session) {
    session.pass(1000);
    session.look("alert");
    session.choose("JOIN BATTLE");
    session.arrive(StateEvent::GAME_BATTLE);
    session.pass(1000);
}

// Orders all ships to attack the enemy ship nearest to the middle of the window: panels cover both ends of the enemy's
// row, among them the button that leaves the battle. On a busy machine, some or all enemy ships may be destroyed before
// this order.
void attack(Session& session) {
    constexpr double MIDDLE = 400;
    std::vector<Point> row;
    session.choose("SELECT ALL");
    session.await([&] {
        for (const auto& ship : session.context.get<BattleModel>().battleEntities())
            if (ship->ownerID != currentUser().id && session.entity(ship->id)) row.push_back(session.place(ship->id));
        return !row.empty() || session.sees("BATTLE REPORT");
    });
    if (!row.empty())
        session.click(*std::ranges::min_element(row, {}, [](Point at) { return std::abs(at.y - MIDDLE); }));
}

// Makes battles last for minutes: the captain's first fleet gets strong hulls, which no patrol can beat, with small
// guns.
void slowDown(const std::string& state) {
    World world(state);
    const auto& all = *world.findByName("Corwin Stroud")->property;
    for (const auto& ship : all.ships) {
        if (ship->fleetOwner != all.fleets[0]->id) continue;
        ship->prototype = "VUR_Dreadnought1";
        ship->modules = {{"Dreadnought1_Weapon1", "PulseLaser1"}};
    }
    world.touch();
    world.save();
}

}  // namespace

TEST_CASE("store: protection can be bought, and an upgrade finished at once") {
    Session session;
    session.clearDesk();
    auto base = session.context.get<StarbaseModel>().currentBase();
    const double before = base->bubbleTimeRemaining();
    session.choose("STORE");
    session.choose("PROTECTION");
    const auto day = PrototypeModel::instance().getStoreItemPrototypeByName("Bubble_1d");
    session.choose(std::to_string(day->getValue("hardCurrencyCost").integer()));
    session.await([&] { return base->bubbleTimeRemaining() > before + 1; });
    session.look("protected");

    auto yard = base->getBuildingByClass(TypeEnum::SHIPYARD);
    const int level = yard->level();
    session.context.get<Orders>().perform(TransactionEvent::STARBASE_BUILDING_UPGRADE, yard, PurchaseTypeEnum::NORMAL);
    session.choose("SPEED-UPS");
    session.pass(1500);
    session.look("speed-ups");
    session.choose("FINISH NOW");
    session.await([&] { return base->buildings().find(yard->id)->level() == level + 1; });
    session.pass(1500);
    session.look("sped up");
}

TEST_CASE("battle: report, log and replay can be opened after a fight against a patrol") {
    Session session;
    session.clearDesk();
    auto out = session.sendOut();
    chaseDown(session, *out);
    takeCommand(session);
    session.look("countdown");
    attack(session);
    session.look("ordered");
    session.await([&] { return session.sees("BATTLE REPORT"); });
    session.pass(2000);
    session.look("report");
    const unsigned palladium = currentUser().wallet.premium();
    // The button is called SCAN AGAIN if the first scan has found a blueprint.
    session.click(session.sees("DEEP SCAN") ? "DEEP SCAN" : "SCAN AGAIN");
    session.await([&] { return currentUser().wallet.premium() < palladium; });
    session.pass(1500);
    session.look("scanned");
    session.choose("OK");
    session.arrive(StateEvent::GAME_SECTOR);
    session.pass(1000);

    session.open(Session::BATTLE_LOGS);
    session.await([&] { return session.sees("REPLAY"); });
    session.pass(1000);
    session.look("logs");
    session.click("Castovar Patrol");
    session.await([&] { return session.sees("BATTLE LOG"); });
    session.pass(1000);
    session.look("log");
    session.press(SDLK_ESCAPE);
    session.choose("REPLAY");
    session.arrive(StateEvent::GAME_BATTLE);
    session.pass(3000);
    session.look("replay");
    CHECK_FALSE(session.sees("SELECT ALL"));  // a replay takes no orders
    session.await([&] { return session.sees("BATTLE REPORT"); });
    session.pass(2000);
    session.look("replay's end");
    const auto loot =
        session.context.get<BattleLogModel>().lootOf(session.context.get<BattleModel>().battleServerAddress);
    CHECK(loot.credits > 0);
    CHECK(session.sees(StringUtil::commaFormatNumber(loot.credits)));
    session.choose("OK");
    session.arrive(StateEvent::GAME_SECTOR);
}

TEST_CASE("server crash: the player is called back to the battle, and gets its report, experience and log") {
    ServerProcess server;
    Session(server.page).becomeCaptain();
    server.kill();
    slowDown(server.folder / "state");
    server.start();
    int experience = 0;
    {
        Session session(server.page);
        session.clearDesk();
        experience = currentUser().xp;
        chaseDown(session, *session.sendOut());
        takeCommand(session);
        auto isHurt = [](auto& ship) { return ship->healthPercent < 1; };
        session.await([&] { return std::ranges::any_of(session.context.get<BattleModel>().battleEntities(), isHurt); });
        server.kill();
        session.await([&] { return session.context.get<ViewController>().getView<DisconnectedView>() != nullptr; });
        session.pass(700);
        session.look("server died");
        CHECK(session.sees(Localization::getString("CodeString.Alert.DisconnectedStarbase.RefreshBtn")));
    }
    server.start();
    Session session(server.page);
    session.choose("TO BATTLE");
    session.arrive(StateEvent::GAME_BATTLE);
    session.look("server back");
    session.await([&] { return session.sees("BATTLE REPORT"); });
    session.pass(2000);
    session.look("report after all");
    session.choose("OK");
    session.await([&] { return session.at(StateEvent::GAME_STARBASE) || session.at(StateEvent::GAME_SECTOR); });
    session.await([&] { return currentUser().xp > experience; });
    session.clearDesk();
    session.open(Session::BATTLE_LOGS);
    session.await([&] { return session.sees("REPLAY"); });
    session.pass(1000);
    session.look("logs after all");
    session.click("Castovar Patrol");
    session.await([&] { return session.sees("BATTLE LOG"); });
}
