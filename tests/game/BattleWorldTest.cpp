#include <doctest/doctest.h>

#include <cmath>
#include <limits>
#include <numbers>

#include "Application.h"
#include "controller/BattleController.h"
#include "controller/SimulationClock.h"
#include "controller/command/GameCommands.h"
#include "enum/FactionEnum.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/BattleEntityTypeEnum.h"
#include "event/BattleEvent.h"
#include "game/entity/components/battle/Attacks.h"
#include "game/entity/components/battle/Health.h"
#include "game/entity/components/battle/Ship.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/VCList.h"
#include "model/battle/BattleModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SceneModel.h"
#include "orv/Game.h"
#include "tests/game/Traveller.h"
#include "tests/service/server/BattleTeller.h"

namespace {

using Op = ReplicableOpEnum;

// Two fleets near each other, and all that they fire.
struct Fight : Traveller {
    BattleTeller server;
    BattleData state;

    Fight() {
        context.events.map<StateEvent, GameCoreCommand>(StateEvent::GAME_BATTLE);
        context.events.map<StateEvent, GameCommand>(StateEvent::GAME_BATTLE);
        state.maxSizeX = 4000;
        state.maxSizeY = 8000;
        for (const char* id : {"me", "foe"}) {
            auto player = make<PlayerVO>();
            player->id = id;
            player->faction = std::string_view(id) == "me" ? FactionEnum::VUR : FactionEnum::ZAVOVOVUDIV;
            state.players.add(player);
        }
        currentUser().id = "me";
        const char* classes[] = {"Dreadnought", "Battleship", "Destroyer", "Corvette", "HeavyFighter", "Fighter"};
        for (int i = 0; i < 12; ++i) {
            const bool mine = i % 2;
            ship("ship" + std::to_string(i), (mine ? "VUR_" : "SOV_") + std::string(classes[i / 2]) + "1",
                 {mine ? 1750.0 : 2250.0, 1700 + i / 2 * 110.0}, mine ? "me" : "foe");
        }
    }
    BattleEntityData& ship(const std::string& id, const std::string& hull, Point place, const std::string& owner) {
        auto ship = make<BattleEntityData>();
        ship->id = id;
        ship->ownerId = owner;
        ship->type = BattleEntityTypeEnum::SHIP;
        ship->shipPrototype = hull;
        ship->location = place;
        ship->rotation = owner == "me" ? 0 : std::numbers::pi;
        ship->currentHealth = ship->maxHealth = 100;
        ship->factionPrototype = owner == "me" ? FactionEnum::VUR : FactionEnum::ZAVOVOVUDIV;
        state.entities.add(ship);
        return *ship;
    }
    void enter() {
        StateEvent event(StateEvent::GAME_BATTLE_INIT);
        GameCoreCommand{context}.execute(event);
        hear(server.baseline(state));
        step(3);
    }
    void leave() { Traveller::leave(StateEvent::GAME_BATTLE_CLEANUP); }
    void hear(const std::shared_ptr<BattleDataResponse>& message) {
        simulation->SIMULATED_TICK = message->tick;
        context.get<BattleController>().handleBattleDataResponse(*message);
    }
    template <class Write>
    void change(std::initializer_list<int> operations, Write write) {
        Fields f = server.begin();
        server.operations(f, operations);
        write(f);
        server.operations(f, {Op::EndDeltas});
        hear(server.end(f));
    }
    // From a ship of the first fleet at the one beside it in the second.
    template <class Shot>
    std::shared_ptr<Shot> shot(const std::string& weapon, int row) {
        auto shot = make<Shot>();
        shot->id = ++_shots;
        shot->weaponPrototype = weapon;
        shot->entityOwnerId = "ship" + std::to_string(row * 2 + 1);
        shot->targetEntityId = "ship" + std::to_string(row * 2);
        shot->start = {1780, 1700 + row * 110.0};
        shot->startTick = server.tick;
        return shot;
    }
    // It flies already when the player comes.
    template <class Shot>
    Shot& fire(ReplicableSet<Shot, RemovedAttackData>& shots, const std::string& weapon, int row) {
        auto fired = shot<Shot>(weapon, row);
        shots.add(fired);
        return *fired;
    }
    int _shots = 0;
};

}  // namespace

TEST_CASE("a battle is seen as its server tells of it, and leaves nothing behind") {
    Fight fight;
    const char* beams[] = {"PulseLaser1", "DisintegrationRay1", "GravitonBeam1", "FusionBeamer1"};
    for (int row = 0; row < 4; ++row) {
        auto& beam = fight.fire(fight.state.beamAttacks, beams[row], row);
        beam.attackHit = row != 1;
        beam.maxRange = 600;
        beam.hitTarget = beam.targetEntityId;
        beam.targetAttachPoint = "HULL";
        beam.hitLocation = {2250, 1700 + row * 110.0};
    }
    const char* shots[] = {"Railgun1", "PlasmaMissile1", "AntimatterTorpedo1", "GravitonBomb1", "ParticleBlaster1"};
    for (int row = 0; row < 5; ++row) {
        auto& shot = fight.fire(fight.state.projectileAttacks, shots[row], row);
        shot.end = {2250, shot.start.y};
        shot.finishTick = shot.startTick + 40;
    }
    int alive = 0;
    for (int visit = 0; visit < 4; ++visit) {
        fight.enter();
        CHECK(application->STATE == StateEvent::GAME_BATTLE);
        CHECK(fight.context.get<BattleModel>().battleEntities().size() == 12);
        fight.awaitPictures();
        fight.step(20);
        fight.leave();
        fight.pass(33);
        CHECK(fight.game().allEntities().empty());
        if (visit < 2) alive = Object::alive();  // pictures that came late stay for the next
        CHECK(Object::alive() <= alive);
    }
}

TEST_CASE("each message of a battle changes what is seen") {
    Fight fight;
    auto drone = fight.shot<DroneAttackData>("DroneBay1", 1);
    auto cloud = fight.shot<AreaAttackData>("PointDefenseCluster1", 2);
    auto missile = fight.shot<ProjectileAttackData>("PlasmaMissile1", 0);
    missile->guided = true;
    fight.enter();
    auto& game = fight.game();

    fight.change({BattleData::DRONE_ATTACKS, Op::Set}, [&](Fields& f) { drone->fields(f); });
    fight.change({BattleData::AREA_ATTACKS, Op::Set}, [&](Fields& f) { cloud->fields(f); });
    fight.change({BattleData::PROJECTILE_ATTACKS, Op::Set}, [&](Fields& f) { missile->fields(f); });
    for (int id : {drone->id, cloud->id, missile->id}) CHECK(game.getEntity(attackId(id)));
    fight.awaitPictures();
    for (int i = 0; i < 12; ++i) {
        fight.change({BattleData::PROJECTILE_ATTACKS, Op::Modifychild}, [&](Fields& f) {
            f.i32(missile->id);
            fight.server.operations(f, {FlyingAttackData::LOCATION});
            missile->location = {missile->start.x + i * 20, missile->start.y};
            missile->change(FlyingAttackData::LOCATION, f);
        });
        fight.step(3);
    }
    auto shot = game.getEntity(attackId(missile->id));
    CHECK(shot->get<Position>()->x() > missile->start.x + 150);
    CHECK(shot->get<TrailFX>()->segments.size() > 5);

    std::string id = "ship0", type = "General_Slow", weapon = "web";
    auto lay = [&](auto operation, auto state) {
        fight.change({BattleData::ENTITIES, Op::Modifychild}, [&](Fields& f) {
            f.str(id);
            fight.server.operations(f, {BattleEntityData::DEBUFFS});
            if (operation == Op::Set) {
                fight.server.operations(f, {Op::Insertdefault});
                f.str(type);
            }
            fight.server.operations(f, {Op::Modifychild});
            f.str(type);
            fight.server.operations(f, {operation});
            f.str(weapon);
            state(f);
        });
    };
    BattleDebuff debuff;
    debuff.prototype = type;
    debuff.stackCount = 2;
    lay(Op::Set, [&](Fields& f) { debuff.fields(f); });
    auto ship = game.getEntity(id);
    auto tray = ship->get<VCList>()->getComponent(TypeEnum::DEBUFF_TRAY);
    REQUIRE(tray);
    CHECK(tray->get<Animation>()->label() == "General_Slow2");
    lay(Op::Erase, [](Fields&) {});
    CHECK(!ship->get<VCList>()->getComponent(TypeEnum::DEBUFF_TRAY));

    RemovedAttackData hit;
    hit.id = missile->id;
    hit.reason = RemoveReasonEnum::AttackComplete;
    fight.change({BattleData::PROJECTILE_ATTACKS, Op::Erase}, [&](Fields& f) { hit.fields(f); });
    CHECK(!game.getEntity(attackId(missile->id)));
    RemovedObjectData gone;
    gone.id = id;
    gone.reason = RemoveReasonEnum::Destroyed;
    fight.change({BattleData::ENTITIES, Op::Erase}, [&](Fields& f) { gone.fields(f); });
    CHECK(!game.getEntity(id));
    fight.step(60);
    fight.leave();
    CHECK(game.allEntities().empty());
}

TEST_CASE("a battle leaves out what nobody knows, and goes on") {
    Fight fight;
    const double nowhere = std::numeric_limits<double>::quiet_NaN();
    fight.ship("lost", "VUR_Fighter1", {nowhere, 1e300}, "me");
    fight.ship("strange", "NoSuchHull", {2000, 2000}, "me");
    fight.ship("orphan", "SOV_Fighter1", {2000, 2000}, "nobody");
    auto& building = fight.ship("ruin", "", {2000, 2000}, "foe");
    building.type = BattleEntityTypeEnum::BUILDING;
    building.buildingPrototype = "NoSuchBuilding";
    auto& wall = fight.ship("wall", "", {}, "foe");
    wall.type = BattleEntityTypeEnum::FORCEFIELD;
    wall.connectedPylons = {"ship0", "nowhere"};
    fight.fire(fight.state.beamAttacks, "NoSuchGun", 0);
    auto& beam = fight.fire(fight.state.beamAttacks, "PulseLaser1", 0);
    beam.entityOwnerId = beam.targetEntityId = beam.hitTarget = "nobody";
    beam.attackHit = true;
    fight.fire(fight.state.projectileAttacks, "PlasmaMissile1", 0).entityOwnerId = "nobody";
    fight.fire(fight.state.areaAttacks, "PointDefenseCluster1", 0).entityOwnerId = "nobody";
    fight.enter();
    fight.step(30);
    CHECK(fight.game().getEntity("ship0"));
    CHECK(fight.game().getEntity("lost"));
    for (const char* unknown : {"strange", "ruin", "wall", "Attack1"}) CHECK(!fight.game().getEntity(unknown));

    // A message for the battle that was just left.
    fight.leave();
    Fields f = fight.server.begin();
    fight.server.operations(f, {-1});
    fight.hear(fight.server.end(f));
    CHECK(fight.game().allEntities().empty());
}
