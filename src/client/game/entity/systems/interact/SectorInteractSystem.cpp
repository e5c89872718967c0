#include "game/entity/systems/interact/SectorInteractSystem.h"

#include <algorithm>

#include "controller/SectorController.h"
#include "enum/CategoryEnum.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/factories/InteractFactory.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/sector/SceneModel.h"
#include "model/sector/SectorModel.h"
#include "platform/Container.h"
#include "presenter/sector/ISectorPresenter.h"

namespace {

bool isFleet(const Entity& entity) {
    return entity.has<Owned>() && entity.has<Move>();
}

// Whether the player has sent the fleet to a new place, and the server hasn't followed this order yet.
bool awaitsServer(const Entity& fleet) {
    const Move& move = *fleet.get<Move>();
    return move.destination != move.target;
}

}  // namespace

void SectorInteractSystem::inject(Context& context) {
    InteractSystem::inject(context);
    context.fill(_fleetModel, _interactFactory, _sectorController, _sectorModel);
}

void SectorInteractSystem::addToGame(Game& game) {
    InteractSystem::addToGame(game);
    _display->root()->repeats = true;  // the first click selects a fleet, the second opens its menu
    _missions = game.getNodeList<MissionNode>();
    _owned =
        follow<OwnedNode>(game, on<&SectorInteractSystem::onJoined>(this), on<&SectorInteractSystem::onLeft>(this));
    _sectorController->ordersAssigned.add(on<&SectorInteractSystem::showSelector>(this));
}

void SectorInteractSystem::removeFromGame(Game& game) {
    clear();
    _display->root()->repeats = false;
    InteractSystem::removeFromGame(game);
}

void SectorInteractSystem::clear() {
    _selected = nullptr;
    _selector = _selectorEnemy = _destination = _routeLine = nullptr;
}

void SectorInteractSystem::awaitFleet(const std::string& id) {
    constexpr double LONGEST_LAUNCH = 10;
    _awaitedFleet = id;
    _launchTimeout = LONGEST_LAUNCH;
}

// Selects a fleet that appears if it is the awaited one, or if the player had selected it before. While a launched
// fleet is awaited, no other is selected.
void SectorInteractSystem::onJoined(OwnedNode& node) {
    const std::string& id = node.entity->id;
    const bool inMind = !_selected && _launchTimeout <= 0 && id == _sectorModel->focusFleetID();
    if (id != _awaitedFleet && !inMind) return;
    _awaitedFleet.clear();
    _launchTimeout = 0;
    selectInPlace(node.entity);
}

void SectorInteractSystem::onLeft(OwnedNode& node) {
    if (node.entity != _selected) return;
    clear();
    if (_presenter) _presenter->onBattle();
}

void SectorInteractSystem::update(double seconds) {
    InteractSystem::update(seconds);
    _launchTimeout -= seconds;
    for (auto& [id, timeout] : _orderTimeouts) timeout -= seconds;
    std::erase_if(_orderTimeouts, [this](auto& order) { return isSettled(order.first, order.second); });
    if (!_selected) return;
    if (_selectorEnemy && _enemy.expired()) removeTargetSelection();
    const Position& place = *_selected->get<Position>();
    const bool moves = _selected->get<Move>()->moving;
    if (moves && follows()) _coords.dispatch(place.x(), place.y());
    if (!moves && !awaitsServer(*_selected))
        _destination = _routeLine = nullptr;
    else if (_routeLine)
        InteractFactory::updateRouteLine(*_routeLine, *_selected);
}

// Returns whether an order needs no more waiting. If the server hasn't followed it in time, or can't any more, the
// fleet's old destination is shown again.
bool SectorInteractSystem::isSettled(const std::string& id, double timeout) {
    const auto fleet = _game->getEntity(id);
    if (!fleet || !awaitsServer(*fleet)) return true;
    if (timeout > 0 && obeys(id)) return false;
    fleet->get<Move>()->destination = fleet->get<Move>()->target;
    if (fleet == _selected) showSelector();
    return true;
}

bool SectorInteractSystem::obeys(const std::string& id) const {
    auto fleet = _fleetModel->getFleet(id);
    return fleet && !fleet->inBattle && fleet->state != FleetStateEnum::FORCED_RECALLING;
}

void SectorInteractSystem::onMove(Point at) {
    if (!_sceneModel->ready() || follows()) return;
    const Point place = scenePoint(at);
    _coords.dispatch(place.x, place.y);
}

void SectorInteractSystem::onClick(Point at) {
    const auto hits = entitiesAt(at);
    if (!hits.empty())
        clickEntity(at, hits.front());
    else if (_selected)
        sendSelected(at);
}

void SectorInteractSystem::clickEntity(Point at, const std::shared_ptr<Entity>& entity) {
    if (isFleet(*entity) && entity != _selected) {
        selectInPlace(entity);
        _selectionChanged.dispatch(entity.get());
        return;
    }
    if (!_presenter || (inFTE() && !entity->has<Owned>())) return;
    // In the training, the menu of another thing must not offer what the selected fleet could do there.
    Entity* fleet = inFTE() && entity != _selected ? nullptr : _selected.get();
    _presenter->onInteractionWithSectorEntity(int(at.x), int(at.y), *entity, fleet);
    progressFTE();
}

// Sends the selected fleet to a place. The destination is shown at once, without waiting for the server.
void SectorInteractSystem::sendSelected(Point at) {
    constexpr double LONGEST_ANSWER = 3;
    if (!obeys(_selected->id)) return;
    const Point place = scenePoint(at);
    _selected->get<Move>()->destination = place;
    _sectorController->sectorMoveFleet(_selected->id, int(place.x), int(place.y));
    _orderTimeouts[_selected->id] = LONGEST_ANSWER;
    showSelector();
}

void SectorInteractSystem::onKey(int key) {
    if (key == 'A' || key == LEFT) cycle(false);
    if (key == 'D' || key == RIGHT) cycle(true);
}

void SectorInteractSystem::cycle(bool forwards) {
    std::vector<std::shared_ptr<Entity>> fleets;
    for (OwnedNode& node : *_owned)
        if (node.detail->category == CategoryEnum::SHIP) fleets.push_back(node.entity);
    if (fleets.empty()) return;
    auto now = std::ranges::find(fleets, _selected);
    std::size_t next = 0;
    if (now != fleets.end())
        next = (std::size_t(now - fleets.begin()) + (forwards ? 1 : fleets.size() - 1)) % fleets.size();
    else if (!forwards)
        next = fleets.size() - 1;
    if (fleets[next] == _selected) return;
    selectEntity(fleets[next]);
    _selectionChanged.dispatch(_selected.get());
}

void SectorInteractSystem::selectEntity(const std::shared_ptr<Entity>& entity, bool jump) {
    if (entity != _selected) {
        // The player has chosen another one. If the last one has docked, only the command panel has.
        const auto last = _selected ? _fleetModel->getFleet(_selected->id) : nullptr;
        if (last && !last->sector().empty()) _awaitedFleet.clear();
        clear();
    }
    _selected = entity;
    _sectorModel->setFocusFleetID(entity->id);
    if (jump) {
        jumpToLocation(entity->get<Position>()->x(), entity->get<Position>()->y());
        followEntity(entity->get<Move>()->moving ? entity : nullptr);
    }
    showSelector();
}

void SectorInteractSystem::removeTargetSelection() {
    _enemy.reset();
    if (!_selected) return;
    if (auto attack = _selected->get<Attack>()) attack->targetID.clear();
    showSelector();
}

// Updates the marks of the selected fleet: its route, and either its target or its destination.
void SectorInteractSystem::showSelector() {
    if (!_selected) return;
    if (!_selector) _selector = _interactFactory->showSelection(*_selected);
    if (_presenter) _presenter->onBattle();
    const bool goesElsewhere = awaitsServer(*_selected);
    auto attack = goesElsewhere ? nullptr : _selected->get<Attack>();
    auto enemy = attack && !attack->targetID.empty() ? _game->getEntity(attack->targetID) : nullptr;
    if (enemy != _enemy.lock() || !enemy) _selectorEnemy = nullptr;
    _enemy = enemy;
    if (enemy && !_selectorEnemy) _selectorEnemy = _interactFactory->showSelection(*enemy);
    const Move& move = *_selected->get<Move>();
    const bool travels = move.moving || goesElsewhere;
    _routeLine = travels ? _interactFactory->createRouteLine(*_selected) : nullptr;
    if (!travels || enemy)
        _destination = nullptr;
    else if (_destination)  // a new mark would begin its animation anew
        _destination->get<Position>()->move(move.destination);
    else
        _destination = _interactFactory->showDestination(move.destination);
}

std::vector<std::shared_ptr<Entity>> SectorInteractSystem::missionEntities() const {
    std::vector<std::shared_ptr<Entity>> entities;
    for (MissionNode& node : *_missions) entities.push_back(node.entity);
    return entities;
}
