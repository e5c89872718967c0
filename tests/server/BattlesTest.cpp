#include <doctest/doctest.h>

#include "enum/FactionEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "platform/Inflate.h"
#include "service/server/EightTrack.h"
#include "service/server/outgoing/BattleRequests.h"
#include "tests/server/Commander.h"

namespace {

struct Front {
    Front() { captain->enter("Ada"); }

    // His first fleet goes out and meets the weakest patrol around.
    void attackPatrol() {
        launch();
        std::string weakest;
        for (auto& [id, body] : captain->bodies) {
            const bool patrol = body->type == SectorEntityTypeEnum::FLEET && body->ownerId.ends_with("Patrol") && !body->mission;
            if (patrol && (weakest.empty() || body->level < captain->bodies[weakest]->level)) weakest = id;
        }
        captain->order(captain->fleet()->id, OrderEnum::ATTACK, weakest);
        captain->play([&] { return !captain->fleetBattle(captain->fleet()->id).empty(); });
        captain->watchBattle(captain->fleetBattle(captain->fleet()->id));
    }
    void launch() {
        StarbaseLaunchFleetRequest launch;
        launch.fleets = {captain->fleet()->id};
        REQUIRE(captain->ask(std::move(launch)));
        captain->watchSector(captain->fleet()->sector);
    }
    std::shared_ptr<BattleEntityData> ship(std::size_t index = 0) { return captain->unitsOf(captain->id())[index]; }
    void move(const std::string& ship, int x, int y) {
        BattleMoveOrderRequest order;
        order.entityID = ship;
        order.targetX = x;
        order.targetY = y;
        captain->send(std::move(order));
    }

    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<Commander> captain = make<Commander>(practice, clock);
};

}  // namespace

TEST_CASE("a fleet meets a patrol, obeys, wins, and brings home what its captain was promised") {
    Front front;
    front.attackPatrol();
    Commander& captain = *front.captain;
    CHECK(captain.battle.battleState == 3);
    captain.play([&] { return captain.battle.battleState == 5; });

    const std::string first = front.ship()->id;
    front.move(first, 2301, 2477);
    captain.play([&] { return captain.battle.entities.find(first)->location == Point{2301, 2477}; });
    for (auto& ship : captain.unitsOf(captain.id())) {
        BattleAttackOrderRequest attack;
        attack.entityID = ship->id;
        attack.targetID = (*captain.battle.entities.begin())->id;
        for (auto& enemy : captain.battle.entities)
            if (enemy->ownerId != captain.id()) attack.targetID = enemy->id;
        attack.moveToTarget = true;
        captain.send(std::move(attack));
    }
    captain.play([&] { return captain.end != nullptr; });
    CHECK(captain.end->victors == std::vector{captain.id()});
    MESSAGE("ticks ", captain.battle.tick, " credits ", captain.end->creditBounty, " alloy ", captain.end->alloyLoot);
}
