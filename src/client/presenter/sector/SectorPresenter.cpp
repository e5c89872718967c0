/*
 * Turns the player's actions in the sector view into requests to the server, events for the rest
 * of the client and signals for the views. Fleet orders go out through order(), which drops them
 * if the fleet or its target has left the sector; attacks must first get past the mission
 * greeting, the protection warning and the guest check. Selection and movements of the view are
 * left to the interact system, which is looked up at each use and may be absent. Data about
 * fleets, players, bases and sectors is read from the models. inject() must run first, since it
 * fills the pointers that the other methods use.
 */
#include "presenter/sector/SectorPresenter.h"

#include "controller/ServerController.h"
#include "controller/transaction/TransactionController.h"
#include "enum/server/OrderEnum.h"
#include "event/BattleEvent.h"
#include "event/MissionEvent.h"
#include "event/SectorEvent.h"
#include "event/StarbaseEvent.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/alliance/AllianceModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/player/PlayerModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "service/server/outgoing/SectorRequests.h"

void SectorPresenter::inject(Context& context) {
    GamePresenter::inject(context);
    context.fill(_allianceModel, _fleetModel, _missionModel, _playerModel, _sectorModel, _serverController,
                 _starbaseModel, _transactionController);
}

// The interact system gets its pointer back to the presenter here. Without such a system the
// presenter still sends orders for a given fleet, but has no selection.
void SectorPresenter::init() {
    GamePresenter::init();
    if (interact()) interact()->setPresenter(this);
}

void SectorPresenter::destroy() {
    // The system must let go of the presenter before it is torn down, or it would keep a pointer
    // to an object that is gone.
    if (interact()) interact()->setPresenter(nullptr);
    _battle.removeAll();
    _interacted.removeAll();
    _notified.removeAll();
    GamePresenter::destroy();
}

ISectorInteractSystem* SectorPresenter::interact() const {
    return _game->getSystem<ISectorInteractSystem>();
}

void SectorPresenter::onInteractionWithSectorEntity(int x, int y, Entity& target, Entity* fleet) {
    _interacted.dispatch(x, y, target, fleet);
}

void SectorPresenter::addInteractListener(const Listener<int, int, Entity&, Entity*>& listener) {
    _interacted.add(listener);
}

void SectorPresenter::addNotificationListener(const Listener<const std::string&, Entity&, Entity&>& listener) {
    _notified.add(listener);
}

// Whether the entity is still in the sector. Another entity may have taken over its id, so the objects are compared.
bool SectorPresenter::isHere(const Entity& entity) const {
    // If getEntity() returns null, the result is false, since the address of an entity is never
    // null.
    return getEntity(entity.id).get() == &entity;
}

void SectorPresenter::order(OrderEnum type, const Entity& fleet, const Entity* target, const std::string& sector) {
    // A null target is allowed, as in a recall without a destination, but a target that is given
    // must still be in the sector, like the fleet.
    if (!isHere(fleet) || (target && !isHere(*target))) return;
    SectorOrderRequest request;
    request.orderType = type;
    request.entityId = fleet.id;
    request.targetId = target ? target->id : "";
    request.destinationSector = sector;
    _serverController->send(request);
}

// Null stands for the selection. A fleet that was passed but has left the sector gives null and
// doesn't fall back to the selection, so an order can't reach the wrong fleet. The shared_ptr
// keeps the entity alive while the caller works with it.
std::shared_ptr<Entity> SectorPresenter::orSelected(const Entity* fleet) const {
    if (!fleet) return selectedEntity();
    return isHere(*fleet) ? getEntity(fleet->id) : nullptr;
}

// If the target belongs to a mission that the player hasn't accepted yet, shows its greeting first and returns true.
bool SectorPresenter::greetsFirst(const Entity& target) {
    auto mission = _missionModel->currentMission();
    // The component only marks the target; whether the mission is accepted is read from the
    // player's current mission.
    if (!target.has<Mission>() || !mission || mission->accepted) return false;
    _events->dispatch(MissionEvent(MissionEvent::MISSION_GREETING));
    return true;
}

// False without a base, and also once the remaining time has come down to 0.
bool SectorPresenter::isProtected() const {
    const auto& base = _starbaseModel->currentBase();
    return base && base->bubbleTimeRemaining() > 0;
}

void SectorPresenter::warn(const Entity& target, Entity& fleet) {
    // Listeners need an entity they may change, hence the lookup by id. The result is used without
    // a null test, so callers must have checked isHere(target), as both attack methods do.
    _notified.dispatch(BUBBLE, *getEntity(target.id), fleet);
}

void SectorPresenter::attackEntity(const Entity& target, bool forced, const Entity* fleet) {
    const auto attacker = orSelected(fleet);
    if (!attacker || !isHere(target) || !target.has<Detail>()) return;
    // Comes before the other checks, so the greeting appears even if the attack then ends in a
    // warning or is refused to a guest.
    bool mayAttack = !greetsFirst(target);
    const Detail& aim = *target.get<Detail>();
    // The owner is looked up for bases alone. For other targets, and for a base whose owner isn't
    // found, it stays null, and neither the protection nor the guest check applies.
    auto owner = aim.isBase() ? getPlayer(aim.ownerID) : nullptr;
    if (owner && !owner->isNPC) {
        // A call with `forced` set skips this test alone; the guest check and the greeting still
        // count.
        if (!forced && isProtected()) return warn(target, *attacker);
        if (refusesGuest("Attack")) return;
    }
    if (mayAttack) order(OrderEnum::ATTACK, *attacker, &target);
}

void SectorPresenter::tackleEntity(const Entity& target, bool forced, const Entity* fleet) {
    const auto attacker = orSelected(fleet);
    if (!attacker || !isHere(target) || !target.has<Detail>()) return;
    const bool mayAttack = !greetsFirst(target);
    // The owner isn't looked up here, so a base played by the server leads to the warning too.
    if (!forced && target.get<Detail>()->isBase() && isProtected()) return warn(target, *attacker);
    if (mayAttack) order(OrderEnum::TACKLE, *attacker, &target);
}

void SectorPresenter::lootDerelictFleet(const Entity& derelict, const Entity* fleet) {
    if (auto loader = orSelected(fleet)) order(OrderEnum::SALVAGE, *loader, &derelict);
}

void SectorPresenter::recallFleet(const Entity& fleet, const Entity* target) {
    order(OrderEnum::RECALL, fleet, target);
}

void SectorPresenter::defendBase(const Entity& fleet, const Entity& base) {
    // Nothing is sent unless the fleet model has a fleet with this id.
    if (getFleetVO(fleet.id)) order(OrderEnum::DEFEND, fleet, &base);
}

void SectorPresenter::travelViaTransgate(const std::string& sector, const Entity& fleet, const Entity& transgate) {
    if (!refusesGuest("Travel")) order(OrderEnum::TRANS_GATE_TRAVEL, fleet, &transgate, sector);
}

void SectorPresenter::travelToWaypoint(const Entity& fleet, const Entity& waypoint) {
    // When the greeting is shown, the order is dropped, not postponed: the fleet travels only
    // after a new call.
    if (!greetsFirst(waypoint)) order(OrderEnum::WAYPOINT_TRAVEL, fleet, &waypoint);
}

void SectorPresenter::relocateToTransgate(const std::string& sector, const std::string& transgate) {
    _transactionController->starbaseRelocateStarbaseToTransgate(sector, transgate);
}

void SectorPresenter::enterStarbase(const Entity* base) {
    _events->dispatch(StarbaseEvent(StarbaseEvent::ENTER_BASE, base ? base->id : ""));
}

void SectorPresenter::joinBattle(const std::string& battleServerAddress) {
    _events->dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, battleServerAddress));
}

void SectorPresenter::watchBattle(const Entity& fighter) {
    auto attack = fighter.get<Attack>();
    // If this is true, `attack` isn't null, which the next line relies on.
    const bool fights = isHere(fighter) && attack && attack->inBattle;
    if (fights && !attack->battleServerAddress.empty()) joinBattle(attack->battleServerAddress);
}

bool SectorPresenter::selectFleet(const std::string& id, bool jump, bool joinsBattle, bool changeSector) {
    auto fleet = getFleetVO(id);
    if (!fleet) return false;
    // The focus moves even if the method then returns false, for instance because the fleet's
    // battle is joined or its sector isn't opened.
    _sectorModel->setFocusFleetID(fleet->id);
    // A battle takes precedence over the selection, unless inFTE() holds or the caller passes
    // false for `joinsBattle`; then a fighting fleet is treated like any other.
    if (!inFTE() && fleet->inBattle && joinsBattle) {
        joinBattle(fleet->battleServerAddress);
        return false;
    }
    if (fleet->sector() == _sectorModel->sectorID()) {
        auto entity = getEntity(fleet->id);
        if (entity && interact()) interact()->selectEntity(entity, jump);
        // The model may know a fleet whose entity isn't in the sector; the result is then false.
        return entity != nullptr;
    }
    // With `jump` or `changeSector` false, a fleet in another sector gets the focus, but the view
    // stays where it is.
    if (fleet->sector().empty() || !jump || !changeSector) return false;
    _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, fleet->sector(), fleet->id));
    return true;
}

std::shared_ptr<Entity> SectorPresenter::selectedEntity() const {
    return interact() ? interact()->selected() : nullptr;
}

std::shared_ptr<Entity> SectorPresenter::selectedEnemy() const {
    return interact() ? interact()->selectedEnemy() : nullptr;
}

void SectorPresenter::removeTargetSelection() {
    if (interact()) interact()->removeTargetSelection();
}

void SectorPresenter::addSelectionChangeListener(const Listener<Entity*>& listener) {
    // Without an interact system the listener is dropped, not kept for later, so add it once the
    // system exists. The same holds for addListenerOnCoordsUpdate().
    if (interact()) interact()->addSelectionChangeListener(listener);
}

void SectorPresenter::jumpToLocation(double x, double y) {
    if (interact()) interact()->jumpToLocation(x, y);
}

void SectorPresenter::addListenerOnCoordsUpdate(const Listener<double, double>& listener) {
    if (interact()) interact()->addCoordsListener(listener);
}

void SectorPresenter::onBattle() {
    auto entity = selectedEntity();
    // The selected entity may be something other than a fleet in the model; listeners then hear
    // false, as without a selection.
    auto fleet = entity ? getFleetVO(entity->id) : nullptr;
    _battle.dispatch(fleet && fleet->inBattle, fleet ? fleet->battleServerAddress : "");
}

void SectorPresenter::addBattleListener(const Listener<bool, const std::string&>& listener) {
    _battle.add(listener);
}

const RecordList<FleetVO>& SectorPresenter::getFleets() const {
    return _fleetModel->fleets();
}

std::shared_ptr<FleetVO> SectorPresenter::getFleetVO(const std::string& id) const {
    return _fleetModel->getFleet(id);
}

void SectorPresenter::addListenerForFleetUpdate(const Listener<FleetVO*>& listener) {
    // The listener is held by the model's signal, not by one of the three that destroy() empties.
    _fleetModel->onUpdatedFleetsSignal.add(listener);
}

const std::string& SectorPresenter::focusFleetID() const {
    return _sectorModel->focusFleetID();
}

std::shared_ptr<PlayerVO> SectorPresenter::getPlayer(const std::string& id) const {
    return _playerModel->getPlayer(id);
}

std::shared_ptr<BaseVO> SectorPresenter::getBase(const std::string& id) const {
    return _starbaseModel->getBaseByID(id);
}

std::shared_ptr<MissionVO> SectorPresenter::currentMission() const {
    return _missionModel->currentMission();
}

const SectorVO& SectorPresenter::currentSector() const {
    return _sectorModel->currentSectorVO();
}

const std::vector<std::shared_ptr<SectorVO>>& SectorPresenter::getTransgateDestinations() const {
    return _sectorModel->destinations();
}

const std::vector<std::shared_ptr<SectorVO>>& SectorPresenter::getPrivateDestinations() const {
    return _sectorModel->privateDestinations();
}

void SectorPresenter::addOnGenericAllianceMessageRecievedListener(
    const Listener<AllianceResponseEnum, const std::string&>& listener) {
    _allianceModel->onGenericAllianceMessageRecieved.add(listener);
}
