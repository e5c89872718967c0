/*
 * Turns the server's battle messages into entities, model data and events, and sends the player's
 * orders back. A data message is first decoded into the shared _battle, from which the other
 * methods work. A baseline that arrives while the player enters goes through build(), which fills
 * the models, creates the entities and announces the battle; in battle, update() applies what was
 * added, modified and removed. The order of steps in both matters: force fields need their pylons,
 * drones their owners, and hit effects the attacks that are about to be removed.
 */
#include "controller/BattleController.h"

#include <algorithm>
#include <utility>

#include "Place.h"
#include "controller/GameController.h"
#include "controller/ServerController.h"
#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "enum/CategoryEnum.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/BattleEntityTypeEnum.h"
#include "event/BattleEvent.h"
#include "event/StateEvent.h"
#include "game/entity/AllegianceUtil.h"
#include "game/entity/BattleUtils.h"
#include "game/entity/components/battle/Attacks.h"
#include "game/entity/components/battle/Health.h"
#include "game/entity/components/battle/Shield.h"
#include "game/entity/components/battle/Ship.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/components/shared/VCList.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/factories/AttackFactory.h"
#include "game/entity/factories/ShipFactory.h"
#include "game/entity/factories/StarbaseFactory.h"
#include "game/entity/factories/VFXFactory.h"
#include "game/entity/systems/battle/VitalsSystem.h"
#include "game/entity/systems/starbase/StarbaseSystem.h"
#include "game/entity/systems/starbase/TurretFSM.h"
#include "model/Simulation.h"
#include "model/Transition.h"
#include "model/battle/BattleModel.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/Walls.h"
#include "platform/DebugConsole.h"
#include "service/server/incoming/BattleResponses.h"
#include "service/server/outgoing/BattleRequests.h"
#include "util/TimeLog.h"

void BattleController::inject(Context& context) {
    _events = &context.events;
    context.fill(_attackFactory, _battleModel, _game, _gameController, _playerModel, _sectorModel, _serverController,
                 _shipFactory, _soundController, _starbaseFactory, _transition, _vfxFactory);
}

void BattleController::init() {
    // Baselines and updates have the same type and share one handler, which tells them apart with
    // isBaseline().
    const auto data = on<&BattleController::handleBattleDataResponse>(this);
    _serverController->receive<BattleDataResponse>(data, ResponseEnum::BATTLE_BASELINE);
    _serverController->receive<BattleDataResponse>(data, ResponseEnum::BATTLE_UPDATE);
    _serverController->receive<BattleHasEndedResponse>(on<&BattleController::handleBattleEnded>(this));
    _serverController->receive<BattleDebugLinesResponse>(on<&BattleController::handleDebugLines>(this));
    debugConsole().addCommand("debugLines", whileAlive(this, [this](auto&) { _showsDebugLines = !_showsDebugLines; }));
}

void BattleController::handleBattleDataResponse(BattleDataResponse& message) {
    // An update that comes before the first baseline has nothing to change, so it is dropped
    // before it can reach _battle.
    if (!_battle.hasBeenBaselined && !message.isBaseline()) return;
    _battle.decodeResponse(message);
    if (message.isBaseline()) {
        if (isEnteringBattle()) build();
        TimeLog::endTimeLog(TimeLogEnum::SERVER_GAME_DATA, "battle");
    }
    // If the state event at the end of build() has already moved the application into the battle,
    // the same baseline also passes through update(). There showEntity() and fire() skip entities
    // that exist. Outside a battle the message can't be applied and is reported.
    if (isInBattle()) return update();
    _serverController->reportCrash("Received BattleUpdate before baseline");
}

void BattleController::build() {
    // This baseline completes a rejoin that update() may have asked for, so a later end of the
    // battle has no transition to cancel.
    _joinsAgain = false;
    _sectorModel->updateSector(*_battle.sector);
    BattleModel& model = *_battleModel;
    model.battleStartTick = _battle.battleStartTick;
    model.battleEndTick = _battle.battleEndTick;
    model.isBaseCombat = _battle.isBaseCombat;
    model.isInstancedMission = _battle.isInstancedMission;
    model.missionID = model.isReplay ? "" : _battle.missionPersistence;  // recordings don't affect missions
    model.baseOwnerID = _battle.baseOwner;
    model.stock = _battle.stock;
    model.mapSizeX = _battle.maxSizeX;
    model.mapSizeY = _battle.maxSizeY;
    model.galacticName = _battle.galacticName;
    model.backgroundId = _battle.backgroundId;
    model.planetId = _battle.planetId;
    model.moonQuantity = _battle.moonQuantity;
    model.asteroidQuantity = _battle.asteroidQuantity;
    model.appearanceSeed = _battle.appearanceSeed;
    for (const auto& participant : _battle.participants) {
        // The ratings also record who is known: update() looks ids up here to tell new
        // participants from those who only bring another fleet.
        model.participantRatings[participant->id] = participant->level;
        model.addParticipant(participant->id);
    }
    for (const auto& player : _battle.players) _playerModel->addPlayer(player);
    // Found only after the loop above has added the players. If the player's record is missing or
    // has no faction, the former battleFaction stays.
    auto me = _playerModel->getPlayer(currentUser().id);
    if (me && !me->faction.empty()) currentUser().battleFaction = me->faction;

    for (const auto& entity : _battle.entities) showEntity(*entity);
    // Ships in this list that have no health left get no entity; showEntity() adds them to the
    // losses of their owner instead.
    for (const auto& entity : _battle.deadEntities) showEntity(*entity);
    // A second pass over the same list, because a force field may be listed before its pylons.
    for (const auto& entity : _battle.entities) showForcefield(*entity);
    // Attacks come after the entities, as fire() looks up the owners of drones and projectiles.
    fire(_battle.droneAttacks, _battle.areaAttacks, _battle.projectileAttacks, _battle.beamAttacks);
    const auto baseOwner = _battle.isBaseCombat ? _playerModel->getPlayer(_battle.baseOwner) : nullptr;
    // The colour is 0 when this is no base combat or the owner of the base isn't known.
    model.baseFactionColor = baseOwner ? AllegianceUtil::instance().getFactionColor(baseOwner->faction) : 0;
    if (_battle.isBaseCombat) {
        _starbaseFactory->createStarbasePlatform(_battle.baseOwner);
        // Sorted only now, when the buildings and the platform have been created.
        _game->getSystem<StarbaseSystem>()->depthSort();
    }
    // Sent last, so that listeners find the models filled and the entities in place.
    _events->dispatch(StateEvent(StateEvent::GAME_BATTLE));
}

void BattleController::update() {
    _battleModel->battleEndTick = _battle.battleEndTick;
    for (const auto& player : _battle.players.added) {
        _playerModel->addPlayer(player);
        // the panel of a known participant waits for this record
        if (_battleModel->participantRatings.contains(player->id)) _battleModel->addParticipant(player->id);
    }
    // Two passes, as in build(): a force field and its pylons can arrive in the same message.
    for (const auto& entity : _battle.entities.added) showEntity(*entity);
    for (const auto& entity : _battle.entities.added) showForcefield(*entity);
    fire(_battle.droneAttacks.added, _battle.areaAttacks.added, _battle.projectileAttacks.added,
         _battle.beamAttacks.added);
    // Records without an entity are passed over, such as those of ships that were already lost
    // when they were first reported.
    for (const auto& data : _battle.entities.modified)
        if (auto entity = _game->getEntity(data->id)) updateEntity(*entity, *data);

    // A message with more hits than the limit shows none of them, not just the first ones. The
    // effects have to come before endAttacks(), which destroys the attack entities they are
    // created from.
    if (_battle.areaAttackHits.size() <= BattleData::MOST_HITS)
        for (const AreaAttackHitData& hit : _battle.areaAttackHits)
            if (auto attack = _game->getEntity(attackId(hit.attack)))
                _vfxFactory->createHit(nullptr, *attack, {hit.locationX, hit.locationY});
    endAttacks(_battle.areaAttacks.removed);
    endAttacks(_battle.beamAttacks.removed);
    endAttacks(_battle.droneAttacks.removed);
    endAttacks(_battle.projectileAttacks.removed);
    // Entities go after the attacks, because endAttacks() may still need the ship that intercepted
    // one of them.
    for (const auto& removed : _battle.entities.removed) destroyEntity(*removed);

    // Participants that are known already have only brought another fleet.
    auto isNew = [this](const auto& one) { return !_battleModel->participantRatings.contains(one->id); };
    // Collected before the next loop, which enters the ids into participantRatings; after it isNew
    // would be false for all of them.
    std::vector<std::shared_ptr<BattleParticipantInfo>> joined;
    std::ranges::copy_if(_battle.participants.added, std::back_inserter(joined), isNew);
    for (const auto& participant : _battle.participants.added) {
        _battleModel->participantRatings[participant->id] = participant->level;
        _battleModel->addParticipant(participant->id);
    }
    for (const auto& player : _battle.players.removed) _playerModel->removePlayer(player->id);
    updateAttacks();
    if (_battle.battleStateChanged) announceState();
    // If a new participant's ships didn't come with this message, or if the player himself has joined, only a new
    // baseline shows the whole battle: join it again. This comes last, as reconnect() clears the battle at once if the
    // loading screen still covers it.
    auto isMissing = [this](const auto& one) {
        // showEntity() has already registered the ships of this message in the model, so an empty
        // list means that none are known for this participant.
        return one->id == currentUser().id || _battleModel->getBattleEntitiesByPlayer(one->id).empty();
    };
    if (_battleModel->isReplay || std::ranges::none_of(joined, isMissing) || _transition->leaves()) return;
    // Lets handleBattleEnded() know that the transition comes from here, so that it can be
    // cancelled if the battle ends meanwhile. It has to be set before reconnect(), after which
    // _battle may be cleared.
    _joinsAgain = true;
    _battleModel->reconnect();
}

void BattleController::announceState() {
    using enum BattleData::State;
    // Both countdown states send the same event with the tick at which the battle starts. States
    // other than these and RUNNING are not announced.
    const BattleData::State state = _battle.battleState;
    if (state == COUNTDOWN || state == LAST_COUNTDOWN) {
        BattleEvent countdown(BattleEvent::BATTLE_COUNTDOWN);
        countdown.battleStartTick = _battle.battleStartTick;
        _events->dispatch(countdown);
    } else if (state == RUNNING) {
        // The model gets the final ticks before the event goes out, so listeners that read them
        // there see the new ones.
        _battleModel->battleStartTick = _battle.battleStartTick;
        _battleModel->battleEndTick = _battle.battleEndTick;
        _events->dispatch(BattleEvent(BattleEvent::BATTLE_STARTED));
    }
}

void BattleController::handleBattleEnded(BattleHasEndedResponse& message) {
    // Before the baseline there is no result to show. If the message is about the battle that the player is joining, he
    // is led back. A late message about the previous battle is ignored.
    if (isEnteringBattle()) {
        if (message.battleKey == _battleModel->battleServerAddress) _gameController->handleProxyBattleDisconnected();
        return;
    }
    // cancel the transition that update() has started: the player stays to see the result
    if (std::exchange(_joinsAgain, false) && _transition->leaves()) _transition->end();
    _battleModel->finished = true;
    _battleModel->wonLastBattle = std::ranges::find(message.victors, currentUser().id) != message.victors.end();
    BattleEvent ended(BattleEvent::BATTLE_ENDED);
    ended.result = shared(message);
    _events->dispatch(ended);
}

void BattleController::handleDebugLines(BattleDebugLinesResponse& message) {
    if (_showsDebugLines)
        for (const auto& line : message.debugLines) _vfxFactory->createDebugLine(*line);
    // Runs even while the lines are switched off, so that lines drawn earlier still disappear.
    for (const auto& removed : message.removedLines)
        if (auto line = _game->getEntity(removed->id)) _vfxFactory->destroyEntity(*line);
}

// Only sends the order. The ship's position changes through the updates that updateEntity()
// applies, not here.
void BattleController::battleMoveShip(const std::string& id, int x, int y) {
    BattleMoveOrderRequest order;
    order.entityID = id;
    order.startTick = simulation->SIMULATED_TICK;
    order.targetX = x;
    order.targetY = y;
    _serverController->send(order);
}

void BattleController::toggleModule(const std::string& id, const std::string& targetID, int module) {
    BattleToggleModuleOrderRequest order;
    order.entityID = id;
    order.issuedTick = simulation->SIMULATED_TICK;
    order.targetID = targetID;
    order.moduleID = module;
    _serverController->send(order);
}

void BattleController::battleAttackShip(const std::string& id, const std::string& targetID, bool moveToTarget) {
    constexpr int ANY_PART = -1;
    BattleAttackOrderRequest order;
    order.entityID = id;
    // The tick is taken from the running simulation when the order is made, as in the other two
    // orders.
    order.issuedTick = simulation->SIMULATED_TICK;
    order.targetID = targetID;
    order.subSystemTarget = ANY_PART;
    order.moveToTarget = moveToTarget;
    _serverController->send(order);
}

void BattleController::showEntity(const BattleEntityData& data) {
    // A record can arrive for an entity that exists already; the entity is then left as it is, and
    // changes come through updateEntity().
    if (_game->getEntity(data.id)) return;
    // Set before the factory calls below, which create platforms and buildings for the faction of
    // this record.
    _starbaseFactory->setBaseFaction(data.factionPrototype);
    if (data.type == BattleEntityTypeEnum::PLATFORM) _starbaseFactory->createBattleBaseItem(data);
    const bool isBuilding = data.type == BattleEntityTypeEnum::BUILDING || data.type == BattleEntityTypeEnum::PYLON;
    // Ships are registered even if they are already lost and get no entity below. Platforms and
    // force fields are not registered.
    if (isBuilding || data.type == BattleEntityTypeEnum::SHIP) _battleModel->addBattleEntity(data);
    if (isBuilding) _starbaseFactory->createBattleBuilding(data);
    if (data.type != BattleEntityTypeEnum::SHIP) return;
    // A ship with currentHealth 0 and maxHealth 500 isn't created; 500 is counted as lost for her
    // owner, provided that the vitals system is there.
    if (data.currentHealth > 0)
        _shipFactory->createShip(data);
    else if (auto vitals = _game->getSystem<VitalsSystem>())
        vitals->countLost(data.ownerId, data.maxHealth);
}

// A force field stands between two pylons, which must have been created before.
void BattleController::showForcefield(const BattleEntityData& data) {
    constexpr std::size_t ENDS = 2;
    if (data.type != BattleEntityTypeEnum::FORCEFIELD || data.currentHealth <= 0 || _game->getEntity(data.id)) return;
    if (data.connectedPylons.size() < ENDS) return;
    auto one = _game->getEntity(data.connectedPylons[0]), other = _game->getEntity(data.connectedPylons[1]);
    auto owner = _playerModel->getPlayer(data.ownerId);
    // The wall is built from the building data of both ends. If the owner is unknown or an end
    // isn't a building entity, no field is created.
    if (!owner || !one || !other || !one->has<Building>() || !other->has<Building>()) return;
    const Wall wall{one->get<Building>()->buildingVO, other->get<Building>()->buildingVO};
    _starbaseFactory->createForcefield(data.id, wall, AllegianceUtil::getLightColor(owner->faction));
}

// A template because build() passes the complete collections and update() only their added parts,
// which have different types.
template <class Drones, class Areas, class Projectiles, class Beams>
void BattleController::fire(const Drones& drones, const Areas& areas, const Projectiles& projectiles,
                            const Beams& beams) {
    // Attacks are stored under the id that attackId() makes from the server's id, so lookups of
    // attacks must go through it, while ships and buildings are found by their plain id.
    auto isNew = [this](const AttackData& data) { return !_game->getEntity(attackId(data.id)); };
    // A drone is skipped if its owner has no entity. A projectile is created all the same, with a
    // null owner.
    for (const auto& data : drones)
        if (isNew(*data) && _game->getEntity(data->entityOwnerId)) _attackFactory->createDrone(*data);
    for (const auto& data : areas)
        if (isNew(*data)) _attackFactory->createArea(*data);
    for (const auto& data : projectiles)
        if (isNew(*data)) _attackFactory->createProjectile(*data, _game->getEntity(data->entityOwnerId).get());
    for (const auto& data : beams)
        if (isNew(*data)) _attackFactory->createBeam(*data);
}

namespace {

void showDebuffs(Entity& entity, const BattleEntityData& data) {
    // Flattens the debuffs of all weapons to one count per prototype. If two weapons carry the
    // same prototype, the count read last stands; they aren't added up.
    std::map<std::string, int> now;
    for (const auto& [type, weapons] : data.debuffs.values)
        for (const auto& [weapon, debuff] : weapons->values) now[debuff->prototype] = debuff->stackCount;
    auto tray = entity.get<DebuffTray>();
    const auto before = tray ? tray->stacks : decltype(tray->stacks)();
    auto stacks = before;
    // Keeps the order of the tray steady: debuffs that go on keep their place and new ones are
    // appended. With burn 1, slow 2 before and acid 1, slow 3 now, burn is erased, slow becomes 3
    // and acid follows it. extract() takes the known ones out of the map, so that only new ones
    // are left to append.
    std::erase_if(stacks, [&](auto& one) { return !now.contains(one.first); });
    for (auto& [kind, stack] : stacks) stack = now.extract(kind).mapped();
    stacks.insert(stacks.end(), now.begin(), now.end());
    // Also ends here if there is neither a tray nor a debuff, so entities without debuffs never
    // get a tray.
    if (stacks == before) return;
    if (!tray) entity.add(make<DebuffTray>());
    entity.get<DebuffTray>()->stacks = stacks;
    if (stacks.empty())
        entity.get<VCList>()->removeComponentType(TypeEnum::DEBUFF_TRAY);
    else
        entity.get<VCList>()->addComponentType(TypeEnum::DEBUFF_TRAY);
}

// Turns a turret's head to the heading of its gun.
void turn(const Entity& building, const WeaponData& gun) {
    // The mask replaces a remainder and brings negative headings into range too, but needs STEPS
    // to be a power of two. Half a turn gives frame 22 of 0 to 43. The product must come before
    // the division, which would otherwise cut the fraction to 0.
    constexpr int FRAMES = 44, STEPS = WeaponData::STEPS;
    auto turret = building.get<VCList>()->getComponent(TypeEnum::STARBASE_TURRET);
    if (turret) TurretFSM::turn(*turret->get<Animation>(), (gun.rotation & (STEPS - 1)) * FRAMES / STEPS);
}

}  // namespace

// Entities differ in their components, so these are looked up one by one and skipped if missing.
// Detail is the exception: it is read without a check, so an entity passed here must have one.
void BattleController::updateEntity(Entity& entity, const BattleEntityData& data) {
    if (entity.has<VCList>()) showDebuffs(entity, data);
    if (auto health = entity.get<Health>()) health->setCurrentHealth(data.currentHealth);
    if (auto shield = entity.get<Shield>()) {
        shield->setEnabled(data.shieldsEnabled);
        shield->setCurrentStrength(data.shieldsCurrentHealth);
    }
    if (auto attack = entity.get<Attack>()) {
        // A selected target goes before an organic one. If the record names neither, the former
        // targetID stays.
        if (data.selectedTargetId != BattleEntityData::NO_TARGET)
            attack->targetID = data.selectedTargetId;
        else if (data.organicTargetId != BattleEntityData::NO_TARGET)
            attack->targetID = data.organicTargetId;
    }
    // Lists only the weapons that changed, so the states of the other modules stay as they were.
    if (auto modules = entity.get<Modules>())
        for (const auto& gun : data.weapons.modified) modules->moduleStates[gun->moduleIdx] = gun->weaponState;
    // The record covers one tick: a message for tick 100 describes the movement from 100 to 101.
    if (auto move = entity.get<Move>())
        move->addUpdate({data.location, data.velocity, data.rotation, _battle.tick, _battle.tick + 1});
    const bool isTurret = entity.get<Detail>()->type() == TypeEnum::POINT_DEFENSE_PLATFORM;
    // The turret has one head, so the first of the changed weapons decides where it points.
    if (isTurret && !data.weapons.modified.empty()) turn(entity, *data.weapons.modified.front());
}

void BattleController::updateAttacks() {
    // Shared by projectiles and drones. The rotation is passed separately because a projectile's
    // angle is converted by isoCrunchAngle() first, while a drone's is used as sent. Returns the
    // entity, or null if the attack isn't shown, so that the caller needs no second lookup.
    auto fly = [this](const FlyingAttackData& data, double rotation) {
        auto entity = _game->getEntity(attackId(data.id));
        if (entity) entity->get<Move>()->addUpdate({data.location, {}, rotation, _battle.tick, _battle.tick + 1});
        return entity;
    };
    for (const auto& data : _battle.projectileAttacks.modified) fly(*data, BattleUtils::isoCrunchAngle(data->rotation));
    for (const auto& data : _battle.droneAttacks.modified) {
        auto entity = fly(*data, data->rotation);
        auto drone = entity ? entity->get<Drone>() : nullptr;
        if (!drone) continue;
        drone->isOrbiting = data->isOrbiting;
        drone->targetID = data->targetEntityId;
    }
    for (const auto& data : _battle.beamAttacks.modified) {
        auto entity = _game->getEntity(attackId(data->id));
        // Beams get no movement record: they are aimed anew from the data, and the counter drops
        // by one for a message that reports a hit.
        if (auto beam = entity ? entity->get<Beam>() : nullptr) {
            AttackFactory::aim(*beam, *data);
            if (data->attackHit) --beam->visibleHitCounter;
        }
    }
}

// Shows how the attacks ended, then removes them. An attack that is complete makes a sound and a
// hit, one that was intercepted gets the interceptor's effect, and for other reasons it vanishes
// without either.
template <class Removals>
void BattleController::endAttacks(const Removals& attacks) {
    for (const auto& removed : attacks) {
        auto attack = _game->getEntity(attackId(removed->id));
        if (!attack) continue;
        const Point place{removed->x, removed->y};
        const bool onShield = removed->reason == RemoveReasonEnum::ShieldComplete;
        if (onShield || removed->reason == RemoveReasonEnum::AttackComplete) {
            _soundController->playSound(onShield ? AudioEnum::AFX_BARRIER_HIT : AudioEnum::AFX_WEAPON_HIT, 0.5);
            _vfxFactory->createHit(nullptr, *attack, place, onShield);
        } else if (removed->reason == RemoveReasonEnum::Intercepted) {
            // The hits are keyed by the server's id, not by attackId(). If the hit or its ship
            // can't be found, only the effect is left out.
            auto hit = _battle.adHits.find(removed->id);
            auto ship = hit == _battle.adHits.end() ? nullptr : _game->getEntity(hit->second.owningShip);
            if (ship) _attackFactory->createActiveDefenseInterceptor(*ship, hit->second.attachPoint, place);
        }
        // Comes last, because createHit() above still takes the attack's entity.
        _attackFactory->destroyEntity(*attack);
    }
}

// Buildings stay as ruins. Ships, platforms and force fields are removed. The record of a ship that has left the battle
// alive keeps her health for the report at the end.
void BattleController::destroyEntity(const RemovedObjectData& removed) {
    auto entity = _game->getEntity(removed.id);
    if (!entity) return;
    const Detail& detail = *entity->get<Detail>();
    const bool isDestroyed = removed.reason == RemoveReasonEnum::Destroyed;
    // Needs the entity, so it comes before the removal below.
    if (isDestroyed) _vfxFactory->createExplosion(*entity);
    auto health = entity->get<Health>();
    // A building drops to 0 for whatever reason it is removed, a ship only if she was destroyed.
    if (health && (isDestroyed || detail.category == CategoryEnum::BUILDING)) health->setCurrentHealth(0);
    // Force fields can have the category BUILDING, but leave no ruin, hence the extra check of the
    // type.
    if (detail.category != CategoryEnum::BUILDING || detail.type() == TypeEnum::FORCEFIELD)
        return _starbaseFactory->destroyStarbaseItem(*entity);
    // A ruin loses these parts but stays registered in the game, so showEntity() will not create a
    // second building under the same id.
    entity->remove<Interactable>();
    entity->get<VCList>()->removeComponentType(TypeEnum::DEBUFF_TRAY);
}
