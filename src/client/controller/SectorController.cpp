/*
 * Keeps the client's picture of a sector in step with the server's messages, which bring and
 * remove entities, orders, battles and objectives. They come in two streams, one for what is
 * always visible and one for the near view; the scope given to showEntities() and assignOrders()
 * keeps the near view away from the player's own fleets. beginSectorChange() clears the state for
 * a new sector. Messages of the near view then wait until the sector is named, and orders wait
 * until a near baseline has set the clock. The first near baseline handled after that dispatches
 * GAME_SECTOR.
 */
#include "controller/SectorController.h"

#include "Place.h"
#include "base/Error.h"
#include "base/Loop.h"
#include "base/Numbers.h"
#include "controller/ServerController.h"
#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "enum/FleetStateEnum.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityStateEnum.h"
#include "event/StateEvent.h"
#include "game/entity/components/sector/Transgate.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/components/shared/VCList.h"
#include "game/entity/factories/SectorFactory.h"
#include "game/entity/factories/VFXFactory.h"
#include "game/entity/nodes/shared/SharedNodes.h"
#include "game/entity/systems/shared/GridSystem.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/prototype/Constant.h"
#include "model/sector/SectorModel.h"
#include "service/server/incoming/SectorResponses.h"
#include "service/server/incoming/UniverseResponses.h"
#include "service/server/outgoing/SectorRequests.h"
#include "util/TimeLog.h"

namespace {

constexpr auto PATIENCE = 2s;  // longest time between the two baselines of a new sector

// Finds the sound by the item class of the fleet's hull. The result is nullptr if the hull has no
// prototype or its class isn't in the table, and applyOrder() then plays nothing.
const char* engineOf(const Entity& fleet) {
    struct Engine {
        const char* hull;
        const char* sound;
    };
    static constexpr Engine ENGINES[] = {{TypeEnum::FIGHTER, AudioEnum::AFX_ENGINE_ION},
                                         {TypeEnum::TRANSPORT, AudioEnum::AFX_ENGINE_ION},
                                         {TypeEnum::HEAVY_FIGHTER, AudioEnum::AFX_ENGINE_HEAVY_ION},
                                         {TypeEnum::CORVETTE, AudioEnum::AFX_ENGINE_IMPULSE},
                                         {TypeEnum::DESTROYER, AudioEnum::AFX_ENGINE_HEAVY_IMPULSE},
                                         {TypeEnum::BATTLESHIP, AudioEnum::AFX_ENGINE_FUSION},
                                         {TypeEnum::DREADNOUGHT, AudioEnum::AFX_ENGINE_HEAVY_FUSION}};
    const PrototypePtr& hull = fleet.get<Detail>()->prototypeVO;
    const std::string kind = hull ? hull->itemClass() : "";
    for (const Engine& engine : ENGINES)
        if (kind == engine.hull) return engine.sound;
    return nullptr;
}

}  // namespace

// One tick is enough, as handleWaiting() releases everything that waits.
SectorController::SectorController() : _patience(make<Timer>(PATIENCE, 1)) {}

void SectorController::inject(Context& context) {
    _events = &context.events;
    context.fill(_fleetModel, _game, _playerModel, _sectorFactory, _sectorModel, _serverController, _soundController,
                 _vfxFactory);
}

void SectorController::init() {
    _patience->tick.add(on<&SectorController::handleWaiting>(this));
    auto& server = *_serverController;
    server.receive<SectorBaselineResponse>(on<&SectorController::handleSectorBaselineResponse>(this));
    server.receive<SectorUpdateResponse>(on<&SectorController::handleSectorUpdateResponse>(this));
    server.receive<SectorAlwaysVisibleBaselineResponse>(
        on<&SectorController::handleSectorAlwaysVisibleBaselineResponse>(this));
    server.receive<SectorAlwaysVisibleUpdateResponse>(
        on<&SectorController::handleSectorAlwaysVisibleUpdateResponse>(this));
    server.receive<SectorFleetTravelAlertResponse>(on<&SectorController::sectorFleetTravelAlert>(this));
    server.receive<UniverseSectorListResponse>(on<&SectorController::handleUniverseSectorListResponse>(this));
    // Both events clear the state, so that nothing kept for one sector is carried out in the next.
    for (const char* type : {StateEvent::GAME_SECTOR_INIT, StateEvent::GAME_SECTOR_CLEANUP})
        _events->add<StateEvent>(type, on<&SectorController::beginSectorChange>(this));
}

void SectorController::beginSectorChange() {
    // The kept messages and orders refer to entities of the sector being left. The timer must stop
    // as well, since its tick would declare the new sector known.
    _sectorKnown = _clockSet = false;
    _ordersBeforeBaseline.clear();
    _messagesBeforeSector.clear();
    _patience->reset();
}

// Whether the new sector hasn't been named yet. Updates are those of the previous sector then, unless the new one's
// baseline has arrived.
bool SectorController::awaitsSector() const {
    return isEnteringSector() && !_sectorKnown;
}

void SectorController::handleSectorBaselineResponse(SectorBaselineResponse& message) {
    _clockSet = true;  // SimulationClock has taken over the tick of this message
    if (awaitsSector()) {
        // This assignment replaces whatever has waited so far, because a baseline makes earlier
        // updates obsolete. Later updates are appended behind it and thus are handled in the order
        // of their arrival.
        _messagesBeforeSector = {[this, early = shared(message)] { handleSectorBaselineResponse(*early); }};
        // From now on the other baseline has the time of PATIENCE to arrive. After that,
        // handleWaiting() sets _sectorKnown and calls this method again, which then gets past the
        // test above.
        return _patience->start();
    }
    for (MoveNode& node : *_game->getNodeList<MoveNode>()) node.move->reckon();
    // Orders that came before the clock was set can be applied now. They are passed as
    // ALWAYS_VISIBLE, since NEAR_VIEW would skip those of the player's own fleets.
    assignOrders(std::exchange(_ordersBeforeBaseline, {}), ALWAYS_VISIBLE);
    // Entities must come before orders and battles, which look them up by id and skip those that
    // aren't in the game.
    showEntities(message.entities, NEAR_VIEW);
    assignOrders(message.orders, NEAR_VIEW);
    assignBattles(message.battles);
    // Only the first baseline of a new sector begins it. Later ones only bring new entities.
    if (isEnteringSector()) _events->dispatch(StateEvent(StateEvent::GAME_SECTOR));
    TimeLog::endTimeLog(TimeLogEnum::SERVER_GAME_DATA, "sector");
}

void SectorController::handleSectorUpdateResponse(SectorUpdateResponse& message) {
    if (awaitsSector()) {
        // If the clock isn't set, no baseline of the new sector has arrived, and the update is
        // dropped as one of the previous sector. Otherwise it waits behind that baseline.
        if (_clockSet)
            _messagesBeforeSector.push_back([this, early = shared(message)] { handleSectorUpdateResponse(*early); });
        return;
    }
    showEntities(message.entities, NEAR_VIEW);
    assignOrders(message.orders, NEAR_VIEW);
    assignBattles(message.battles);
    updateEntities(message.entityUpdates);
    for (const auto& removed : message.removedEntities) {
        auto entity = _game->getEntity(removed->id);
        // A fleet of the player may leave the near view and still exist, so only the always
        // visible messages remove it.
        if (entity && !entity->has<Owned>()) destroyEntity(*removed);
    }
    removeBattles(message.removedBattles);
}

void SectorController::handleSectorAlwaysVisibleBaselineResponse(SectorAlwaysVisibleBaselineResponse& message) {
    // The sector comes first, because showEntities() writes its ID into the records of the
    // player's fleets.
    _sectorModel->updateSector(*message.sector);
    _playerModel->addPlayers(message.players);
    showEntities(message.entities, ALWAYS_VISIBLE);
    for (const auto& data : message.entities)
        // assignOrders() may change the state again
        if (auto fleet = _fleetModel->getFleet(data->id)) fleet->state = FleetStateEnum::OUT;
    assignOrders(message.orders, ALWAYS_VISIBLE);
    assignBattles(message.battles);
    // Objectives are found in the game under the key of their mission, so a repeated one isn't
    // created twice.
    for (const auto& objective : message.objectives)
        if (!_game->getEntity(objective->missionKey)) _sectorFactory->createObjective(*objective);
    // The messages of the near view may follow now that the sector and its always visible entities
    // are there. If none waits, this only sets the flag and stops the timer.
    handleWaiting();
}

// Also called if the new sector isn't named in time: it then looks like the previous one, but can be played.
void SectorController::handleWaiting() {
    // Must be set before the loop: the kept handlers ask awaitsSector() again and would otherwise
    // put themselves back on the list.
    _sectorKnown = true;
    _patience->reset();
    // The list is taken out of the member first, so a handler that changes the member doesn't
    // disturb the loop.
    for (const auto& handle : std::exchange(_messagesBeforeSector, {})) guarded(handle);
}

void SectorController::handleSectorAlwaysVisibleUpdateResponse(SectorAlwaysVisibleUpdateResponse& message) {
    // Dropped even if the clock is set, unlike updates of the near view: the baseline of this
    // stream is still to come and brings entities, orders and battles itself.
    if (awaitsSector()) return;
    _playerModel->addPlayers(message.players);
    showEntities(message.entities, ALWAYS_VISIBLE);
    assignOrders(message.orders, ALWAYS_VISIBLE);
    assignBattles(message.battles);
    updateEntities(message.entityUpdates);
    for (const auto& objective : message.objectives)
        if (!_game->getEntity(objective->missionKey)) _sectorFactory->createObjective(*objective);
    for (const auto& removed : message.removedEntities) destroyEntity(*removed);
    for (const auto& removed : message.removedPlayers) _playerModel->removePlayer(removed->id);
    // Participants may have been destroyed just above; setBattle() skips ids without an entity.
    removeBattles(message.removedBattles);
    for (const auto& removed : message.removedObjectives) destroyEntity(*removed);
}

void SectorController::showEntities(const List<SectorEntityData>& entities, Scope scope) {
    for (const auto& data : entities) {
        const bool mine = data->ownerId == currentUser().id;
        // The always visible messages alone bring the player's own entities. assignOrders() draws
        // the same line.
        if (mine && scope == NEAR_VIEW) continue;
        const bool isNew = !_game->getEntity(data->id);
        // update the record before create(), which may select the fleet
        if (auto fleet = mine ? _fleetModel->getFleet(data->id) : nullptr) {
            fleet->setCurrentHealth(data->currentHealthPct);
            // For an entity already in the game, updateEntities() keeps the cargo up to date.
            if (isNew) fleet->currentCargo = toInt(data->cargo);
            fleet->setSector(_sectorModel->sectorID());
            // Any text that isn't empty marks the fleet as defending. A DEFEND order handled later
            // puts the id of the target in its place.
            if (data->state == SectorEntityStateEnum::DEFENDING) fleet->defendTarget = "defending";
        }
        if (isNew) _sectorFactory->create(*data);
    }
    if (entities.empty()) return;
    // The icon of a battle bears the battle's own id, which tells it from the participants, whose
    // Attack may hold the same battle. Setting the battle again reaches fleets that were created
    // after the icon.
    for (const auto& icon : _game->allEntities())  // fleets may come into view after the sign of their battle
        if (auto attack = icon->get<Attack>(); attack && attack->battle && attack->battle->id == icon->id)
            setBattle(*attack->battle, attack->battle);
    _fleetModel->updateFleet();
}

void SectorController::assignOrders(const List<SectorOrderData>& orders, Scope scope) {
    for (const auto& order : orders) {
        auto entity = _game->getEntity(order->entityId);
        if (!entity || !entity->has<Move>() || (scope == NEAR_VIEW && entity->has<Owned>())) continue;
        // The path of an order is given in ticks, so it can't be used before a baseline has set
        // the clock. A kept order goes through this method again, and is skipped then if its
        // entity has gone.
        if (_clockSet)
            applyOrder(*entity, *order);
        else
            _ordersBeforeBaseline.push_back(order);
    }
    // Dispatched once for each message that has orders, even if all of them were skipped or kept.
    // Listeners can't conclude from it that an order has been applied.
    if (!orders.empty()) ordersAssigned.dispatch();
}

void SectorController::applyOrder(Entity& entity, const SectorOrderData& order) {
    const OrderEnum type = order.orderType;
    // These two types leave the path, the target and the fleet's record as they are.
    if (type == OrderEnum::UNKNOWN || type == OrderEnum::WAYPOINT_DOCK) return;
    const bool mine = entity.get<Detail>()->ownerID == currentUser().id;
    const bool moves = type == OrderEnum::MOVE || type == OrderEnum::REMOTE_MOVE || type == OrderEnum::TACKLE ||
                       type == OrderEnum::HALT || type == OrderEnum::DEFEND;
    // Only orders that aren't counted as moves keep a target here: a RECALL stores its targetId,
    // while a TACKLE or DEFEND clears the field even if it names one.
    entity.get<Attack>()->targetID = moves ? "" : order.targetId;
    entity.get<Move>()->setPointToPoint(order.targetLocationX, order.targetLocationY, order.issuedTick,
                                        order.finishTick);
    if (const char* engine = moves && mine ? engineOf(entity) : nullptr) _soundController->playSound(engine, 0.5, 0, 1);

    auto fleet = _fleetModel->getFleet(order.entityId);
    if (!fleet) return;
    // Any other order ends the defence, so the record must be cleared as well as set.
    fleet->defendTarget = type == OrderEnum::DEFEND ? order.targetId : "";
    // A fleet in DOCKING that gets a MOVE goes back to OUT, as the order has replaced its recall.
    // FORCED_RECALLING isn't undone by such an order.
    if (type == OrderEnum::RECALL)
        fleet->state = FleetStateEnum::DOCKING;
    else if (type == OrderEnum::FORCED_RECALL && mine)
        fleet->state = FleetStateEnum::FORCED_RECALLING;
    else if (fleet->state == FleetStateEnum::DOCKING)
        fleet->state = FleetStateEnum::OUT;
    _fleetModel->updateFleet(fleet.get());
}

// Writes the battle into the Attack of each participant that is in the game, the base included;
// nullptr takes them out of it. The participants are a parameter of their own because their list
// is still needed when the battle to set is null. The server address is only ever replaced by that
// of another battle, not cleared.
void SectorController::setBattle(const SectorBattleData& participants,
                                 const std::shared_ptr<SectorBattleData>& battle) {
    auto ids = participants.participantFleets;
    ids.push_back(participants.participantBase);
    for (const std::string& id : ids) {
        auto entity = _game->getEntity(id);
        auto attack = entity ? entity->get<Attack>() : nullptr;
        if (!attack) continue;
        attack->inBattle = battle != nullptr;
        attack->battle = battle;
        if (battle) attack->battleServerAddress = battle->serverIdentifier;
    }
}

void SectorController::assignBattles(const List<SectorBattleData>& battles) {
    for (const auto& battle : battles) {
        auto icon = _game->getEntity(battle->id);
        if (!icon) {
            _vfxFactory->createAttackIcon(battle);
        } else if (auto attack = icon->get<Attack>(); attack && attack->battle) {
            // a fleet has joined or left the battle
            setBattle(*attack->battle, nullptr);
            attack->battle = battle;
        }
        setBattle(*battle, battle);
    }
}

void SectorController::removeBattles(const List<RemovedObjectData>& battles) {
    for (const auto& removed : battles) {
        auto icon = _game->getEntity(removed->id);
        // The id must belong to the sign of a battle; an entity without a battle is left alone.
        if (!icon || !icon->has<Attack>() || !icon->get<Attack>()->battle) continue;
        // The list of participants is reached through the icon, so they must be released before
        // the icon is destroyed.
        setBattle(*icon->get<Attack>()->battle, nullptr);
        _vfxFactory->destroyEntity(*icon);
    }
}

void SectorController::updateEntities(const List<SectorEntityUpdateData>& updates) {
    const double threshold = constant("protectionLowDamageThreshold");
    for (const auto& update : updates) {
        auto entity = _game->getEntity(update->id);
        if (!entity) continue;
        const bool isBase = entity->get<Detail>()->isBase() && entity->has<Attack>();
        if (isBase) {  // not the picture of a base that marks a mission's objective
            _sectorFactory->updateSectorBase(*entity, update->currentHealthPct, update->bubbled);
            // Both conditions are needed: with a threshold of 0.5, a bubbled base at 0.4 shows the
            // explosion, but one at 0.5 or without a bubble doesn't.
            if (update->bubbled && update->currentHealthPct < threshold) _vfxFactory->createSectorExplosion(*entity);
        }
        auto cargo = entity->get<Cargo>();
        if (!cargo) continue;
        // not from FleetVO, which may be up to date already
        const double before = std::exchange(cargo->cargo, update->cargo);
        auto fleet = _fleetModel->getFleet(update->id);
        // Fleets without a record in FleetModel get only their Cargo component updated, and make
        // no sound.
        if (!fleet) continue;
        fleet->currentCargo = toInt(update->cargo);
        _fleetModel->updateFleet(fleet.get());
        // Only a gain is heard: a change from 100 to 150 plays the sound, one from 150 to 0
        // doesn't.
        if (update->cargo > before) _soundController->playSound(AudioEnum::AFX_GLOBAL_CARGO_COLLECT);
    }
}

void SectorController::destroyEntity(const RemovedObjectData& removed) {
    auto entity = _game->getEntity(removed.id);
    if (!entity) return;
    // Both effects read the entity, so they must come before it is destroyed.
    if (removed.reason == RemoveReasonEnum::Destroyed) _vfxFactory->createSectorExplosion(*entity);
    if (removed.reason == RemoveReasonEnum::TransgateTravel) openGate(*entity);
    // Owned is asked while the entity still exists. The pointer stays null unless a fleet of the
    // player has docked, and then both uses of it below are skipped.
    auto fleet = removed.reason == RemoveReasonEnum::Docked && entity->has<Owned>() ? _fleetModel->getFleet(removed.id)
                                                                                    : nullptr;
    // After a delay, showEntities() may have set the sector although the base's message had cleared it before.
    if (fleet) fleet->setSector("");
    _sectorFactory->destroyEntity(*entity);
    if (fleet) _fleetModel->updateFleet(fleet.get());
}

void SectorController::openGate(const Entity& fleet) {
    // A fleet that isn't visible sets off neither the animation nor the sound.
    if (!fleet.get<Animation>()->visible) return;
    const Position& place = *fleet.get<Position>();
    // The fleet has no link to its gate, so the gate is looked for among the entities that
    // GridSystem has at the fleet's position.
    for (GridNode* node : _game->getSystem<GridSystem>()->getEntitiesAt(place.x(), place.y()))
        if (node->entity->has<Transgate>()) node->animation->playing = true;
    _soundController->playSound(AudioEnum::AFX_STG_TRANSGATE_ACTIVATION, 0.5);
}

// Changes only the fleet's record and asks for no entity, so it also works for fleets outside the
// sector that is shown.
void SectorController::sectorFleetTravelAlert(SectorFleetTravelAlertResponse& message) {
    auto fleet = _fleetModel->getFleet(message.entityId);
    if (!fleet) return;
    fleet->setSector(message.sectorKey);
    _fleetModel->updateFleet(fleet.get());
}

// Only asks the server. The fleet's path changes when an order arrives from there and reaches
// applyOrder().
void SectorController::sectorMoveFleet(const std::string& fleetID, int x, int y) {
    SectorOrderRequest order;
    order.orderType = OrderEnum::MOVE;
    order.entityId = fleetID;
    order.targetLocationX = x;
    order.targetLocationY = y;
    _serverController->send(order);
}

void SectorController::handleUniverseSectorListResponse(UniverseSectorListResponse& message) {
    // Public and private sectors are kept apart in the message and are handed to the model by
    // separate calls.
    _sectorModel->addDestinations(message.sectors);
    _sectorModel->addPrivateDestinations(message.privateSectors);
}
