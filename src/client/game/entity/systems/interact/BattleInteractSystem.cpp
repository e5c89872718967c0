#include "game/entity/systems/interact/BattleInteractSystem.h"

#include <algorithm>
#include <cmath>

#include "base/Clock.h"
#include "controller/BattleController.h"
#include "controller/SettingsController.h"
#include "controller/fte/FTEController.h"
#include "enum/TypeEnum.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/factories/InteractFactory.h"
#include "model/battle/BattleEntityVO.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/player/CurrentUser.h"
#include "model/sector/SceneModel.h"
#include "platform/Stage.h"

namespace {

constexpr double DOUBLE_CLICK = 250, AT_ONCE = 150;  // milliseconds between two clicks
constexpr double LONGEST_ANSWER = 1;                 // seconds for which an order is shown before the server follows it

template <class Nodes>
std::vector<std::shared_ptr<Entity>> entitiesOf(Nodes& nodes) {
    std::vector<std::shared_ptr<Entity>> entities;
    for (auto& node : nodes) entities.push_back(node.entity);
    return entities;
}

const std::string& typeOf(const Entity& entity) {
    return entity.get<Detail>()->type();
}

}  // namespace

std::string BattleInteractSystem::ControlledEntity::targetID() const {
    if (targetTimeout > 0) return target;
    auto attack = entity->get<Attack>();
    return attack ? attack->targetID : "";
}

// Shows a target at once, before the server follows the order.
void BattleInteractSystem::ControlledEntity::aim(const std::string& id) {
    auto attack = entity->get<Attack>();
    if (!attack) return;
    attack->targetID = target = id;
    targetTimeout = LONGEST_ANSWER;
}

void BattleInteractSystem::inject(Context& context) {
    InteractSystem::inject(context);
    context.fill(_battleController, _battleModel, _fleetModel, _interactFactory, _settingsController);
}

void BattleInteractSystem::addToGame(Game& game) {
    InteractSystem::addToGame(game);
    _display->root()->repeats = true;  // the second click of a double click selects all ships of a type
    _owned = follow<OwnedNode>(game, {}, on<&BattleInteractSystem::onOwnedLeft>(this));
    _enemies = follow<EnemyNode>(game, {}, on<&BattleInteractSystem::onEnemyLeft>(this));
}

void BattleInteractSystem::removeFromGame(Game& game) {
    _controlled.clear();
    _box = nullptr;
    _interactFactory->clearRanges();
    _display->root()->repeats = false;
    InteractSystem::removeFromGame(game);
}

void BattleInteractSystem::init() {
    const auto& participants = _battleModel->participants;
    if (std::ranges::find(participants, currentUser().id) == participants.end()) return;
    control(entitiesOf(*_owned));
}

bool BattleInteractSystem::hearsKeys() const {
    return _fteController->running() || InteractSystem::hearsKeys();
}

void BattleInteractSystem::onOwnedLeft(OwnedNode& node) {
    uncontrol(*node.entity);
}

void BattleInteractSystem::onEnemyLeft(EnemyNode& node) {
    if (node.entity->id == _pendingTarget) _pendingTarget.clear();
    for (ControlledEntity& one : _controlled) {
        if (one.target == node.entity->id) one.targetTimeout = 0;  // shows the server's next target at once
        auto attack = one.entity->get<Attack>();
        if (attack && attack->targetID == node.entity->id) attack->targetID.clear();
    }
    updateMarks();
}

// Also calls the listener at once, with the present selection.
void BattleInteractSystem::addControlledListener(
    const Listener<const std::vector<std::shared_ptr<Entity>>&>& listener) {
    _controlledUpdated.add(listener);
    listener(entitiesOf(_controlled));
}

bool BattleInteractSystem::isControlled(const Entity& entity) {
    auto interactable = entity.get<Interactable>();
    return interactable && interactable->selected;
}

// Selects entities. In a recorded battle, nothing can be selected.
void BattleInteractSystem::control(const std::vector<EntityPtr>& entities) {
    if (_battleModel->isReplay) return;
    attackPending(KEEP_COURSE);  // the target was chosen for the ships selected so far
    for (const EntityPtr& entity : entities) {
        if (isControlled(*entity)) continue;
        entity->get<Interactable>()->selected = true;
        _controlled.push_back({entity, _interactFactory->showSelection(*entity)});
    }
    updateFleet();
    _controlledUpdated.dispatch(entitiesOf(_controlled));
    updateRanges();
    updateMarks();
}

void BattleInteractSystem::uncontrol(const Entity& entity) {
    if (auto interactable = entity.get<Interactable>()) interactable->selected = false;
    if (std::erase_if(_controlled, [&](auto& one) { return one.entity.get() == &entity; }))
        _controlledUpdated.dispatch(entitiesOf(_controlled));
}

void BattleInteractSystem::uncontrolAll() {
    attackPending(KEEP_COURSE);  // or the ships selected next would attack the target
    for (const ControlledEntity& one : std::exchange(_controlled, {}))
        one.entity->get<Interactable>()->selected = false;
    _controlledUpdated.dispatch({});
}

void BattleInteractSystem::controlAllOfType(const Entity& like) {
    auto entities = entitiesOf(*_owned);
    std::erase_if(entities, [&](auto& entity) { return typeOf(*entity) != typeOf(like); });
    control(entities);
}

void BattleInteractSystem::onClick(Point at) {
    if (_battleModel->isReplay) return;
    const auto hits = entitiesAt(at);
    if (hits.empty()) moveControlledTo(scenePoint(at));
    for (const EntityPtr& hit : hits) {
        if (hit->has<Enemy>() && !_controlled.empty()) {
            attack(hit->id, FOLLOW_TARGET);
            progressFTE();
            break;
        }
        if (hit->has<Owned>() && (!hit->has<Building>() || typeOf(*hit) == TypeEnum::POINT_DEFENSE_PLATFORM)) {
            select(hit, AT_ONCE);
            progressFTE();
            break;
        }
    }
    _lastClickTime = double(Clock::now());
}

// Selects an entity; with a double click, all of its type. Clicks on two different entities also count as a double
// click if they follow within `quickly` milliseconds.
void BattleInteractSystem::select(const EntityPtr& entity, double quickly) {
    const double since = double(Clock::now()) - _lastClickTime;
    const bool isAgain = _lastClicked.lock() == entity;
    if (isAgain && since < DOUBLE_CLICK) {
        if (!_shift) uncontrolAll();
        return controlAllOfType(*entity);
    }
    attackPending(FOLLOW_TARGET);
    if (_shift && isControlled(*entity)) return uncontrol(*entity);
    if (!_shift && !(_controlled.size() == 1 && isControlled(*entity))) uncontrolAll();
    control({entity});
    _lastClicked = entity;
    if (since < quickly) controlAllOfType(*entity);
}

void BattleInteractSystem::releaseKey(bool& key) {
    key = false;
    if (std::exchange(_box, nullptr)) _keyReleasedAt = stage().mousePosition();
}

// With Ctrl or Shift, dragging draws a selection box. If the key is released before the button, the box still counts as
// long as the pointer rests. If the pointer moves on, the drag moves the view instead.
bool BattleInteractSystem::onDrag(Point from, Point to) {
    if (_keyReleasedAt) {
        if (std::abs(to.x - _keyReleasedAt->x) <= THRESHOLD && std::abs(to.y - _keyReleasedAt->y) <= THRESHOLD)
            return true;
        _boxBegin.reset();
        _keyReleasedAt.reset();
    }
    if (!_ctrl && !_shift) return false;
    const Point place = scenePoint(to);
    if (!_boxBegin) _boxBegin = scenePoint(from);
    _boxArea = {std::min(_boxBegin->x, place.x), std::min(_boxBegin->y, place.y), std::abs(place.x - _boxBegin->x),
                std::abs(place.y - _boxBegin->y)};
    _box = _interactFactory->showMultiShipSelection(_box, _boxArea);
    return true;
}

void BattleInteractSystem::onRelease() {
    _keyReleasedAt.reset();
    if (!std::exchange(_boxBegin, std::nullopt)) return;
    _box = nullptr;
    if (!_shift) uncontrolAll();
    std::vector<EntityPtr> inside;
    for (OwnedNode& node : *_owned)
        if (_boxArea.contains(node.position->point())) inside.push_back(node.entity);
    control(inside);
}

void BattleInteractSystem::onKey(int key) {
    constexpr int LAST = F1 + FleetVO::SLOTS - 1;
    if (key == CONTROL) return releaseKey(_ctrl);
    if (key == SHIFT) return releaseKey(_shift);
    if (key == 'Q' || (key == 'A' && _ctrl)) return control(entitiesOf(*_owned));
    if (key == 'A' || key == LEFT) return cycleOwned(false);
    if (key == 'D' || key == RIGHT) return cycleOwned(true);
    if (key == 'S' || key == DOWN) return cycleEnemy(false);
    if (key == 'W' || key == UP) return cycleEnemy(true);
    if (key == ESCAPE) return uncontrolAll();
    if (key == 'T' || key == 'R') return selectNextShipType();
    updateFleet();  // a fleet may have come to the battle, or the last one may have fallen
    if (!_fleet) return;
    if (key >= F1 && key <= LAST) selectSlot(key - F1);
    if (key >= '0' && key <= '9') handleGroup(key);
    if (key == 'F') recallGroup(-1);
    if (key == 'G') recallGroup(1);
}

void BattleInteractSystem::cycleOwned(bool forwards) {
    const auto own = entitiesOf(*_owned);
    if (own.empty() || (_shift && _controlled.size() == std::size_t(FleetVO::SLOTS))) return;
    auto begin = _controlled.empty() ? own.begin() : std::ranges::find(own, _controlled.front().entity);
    if (begin == own.end()) return;
    const std::size_t at = std::size_t(begin - own.begin()), count = own.size();
    EntityPtr next = _controlled.empty() && count == 1 ? own[0] : nullptr;
    for (std::size_t i = 1; i < count && !next; ++i) {
        const EntityPtr& one = own[(at + (forwards ? i : count - i)) % count];
        if (!_shift || !isControlled(*one)) next = one;
    }
    if (next) {
        if (!_shift) uncontrolAll();
        control({next});
    }
    progressFTE();
}

// Chooses the next or previous enemy after the present target; without a target, the first or last one.
void BattleInteractSystem::cycleEnemy(bool forwards) {
    const auto enemies = entitiesOf(*_enemies);
    if (!_controlled.empty() && !enemies.empty()) {
        const auto target = std::ranges::find(enemies, _game->getEntity(_controlled.front().targetID()));
        const std::size_t at = std::size_t(target - enemies.begin()), count = enemies.size();
        EntityPtr next = forwards ? enemies.front() : enemies.back();
        if (target != enemies.end()) next = enemies[(at + (forwards ? 1 : count - 1)) % count];
        if (target == enemies.end() || next != *target) {
            _pendingTarget = next->id;
            _pendingTime = 0;
            for (ControlledEntity& one : _controlled) one.aim(_pendingTarget);
            updateMarks();
        }
    }
    progressFTE();
}

// All fleets of the player that are in this battle.
std::vector<std::shared_ptr<FleetVO>> BattleInteractSystem::fleets() const {
    std::vector<std::shared_ptr<FleetVO>> here;
    for (const auto& fleet : _fleetModel->fleets())
        if (fleet == _fleet || fleet->battleServerAddress == _battleModel->battleServerAddress) here.push_back(fleet);
    if (here.empty() && _fleet) here.push_back(_fleet);  // lent ships
    return here;
}

// Returns the ships that the server lends the player for a simulation as a fleet, so that keys select them by their
// places. Null if there are none.
std::shared_ptr<FleetVO> BattleInteractSystem::lentFleet() const {
    auto records = _battleModel->getBattleEntitiesByPlayer(currentUser().id);
    std::ranges::sort(records, {}, [](auto& record) { return record->id; });  // lost ships come last in a new baseline
    auto fleet = make<FleetVO>();
    for (int slot = 0; const auto& record : records) {
        if (!record->prototype) continue;
        auto ship = make<ShipVO>();
        ship->id = record->id;
        ship->setPrototype(record->prototype);
        fleet->addShip(ship, slot++);
    }
    return fleet->numOfShips() ? fleet : nullptr;
}

// The keys for slots refer to _fleet. When no ship of _fleet is selected any more, it becomes the fleet of the selected
// ships. When _fleet has no ship left in the battle, it becomes another fleet that has.
void BattleInteractSystem::updateFleet() {
    if (!_fleet)
        _fleet = _battleModel->isInstancedMission
                     ? lentFleet()
                     : _fleetModel->getFleetByBattleAddress(_battleModel->battleServerAddress);
    auto hasAny = [](const std::vector<EntityPtr>& ships) {
        return [&ships](const std::shared_ptr<FleetVO>& fleet) {
            return std::ranges::any_of(ships, [&](auto& ship) { return fleet->getShipIndexByID(ship->id) >= 0; });
        };
    };
    const auto selected = entitiesOf(_controlled), all = entitiesOf(*_owned);
    const auto leads = hasAny(selected), fights = hasAny(all);
    if (!_fleet || leads(_fleet)) return;
    const auto here = fleets();
    auto other = std::ranges::find_if(here, leads);
    if (other == here.end() && !fights(_fleet)) other = std::ranges::find_if(here, fights);
    if (other != here.end()) _fleet = *other;
}

void BattleInteractSystem::selectOwnedShipByID(const std::string& id) {
    if (!_fleet) updateFleet();
    const int slot = _fleet ? _fleet->getShipIndexByID(id) : -1;
    if (slot >= 0) selectSlot(slot);
}

void BattleInteractSystem::selectSlot(int slot) {
    auto entity = _game->getEntity(_fleet->getShipIDByIndex(slot));
    if (!entity || !entity->has<Interactable>()) return;
    select(entity, 0);
    _lastClickTime = double(Clock::now());
}

// Stores the selected ships as a group: each fleet stores the slots of its own ships. Fleets without selected ships
// keep their old group, except for _fleet.
void BattleInteractSystem::storeGroup(const std::string& key) {
    updateFleet();
    int keepers = 0;
    for (const auto& fleet : fleets()) {
        std::string slots;
        for (const ControlledEntity& one : _controlled)
            if (int slot = fleet->getShipIndexByID(one.entity->id); slot >= 0) slots += char('0' + slot);
        if (slots.empty() && fleet != _fleet) continue;
        fleet->fleetGroupData[key] = slots;
        ++keepers;
    }
    if (keepers > 1)
        _singleFleetGroups.erase(key);
    else
        _singleFleetGroups.insert(key);
    _settingsController->save();
}

// Returns the fleets whose ships belong to a group. These are all fleets in the battle. But if the group was stored
// with ships of a single fleet, and _fleet has a group with this key, it is only _fleet.
std::vector<std::shared_ptr<FleetVO>> BattleInteractSystem::fleetsOfGroup(const std::string& key) const {
    const auto own = _fleet->fleetGroupData.find(key);
    const bool leads = own != _fleet->fleetGroupData.end() && !own->second.empty();
    return leads && _singleFleetGroups.contains(key) ? std::vector{_fleet} : fleets();
}

// With Ctrl, a digit stores the selected ships as a group; without, it selects the group.
void BattleInteractSystem::handleGroup(int digit) {
    _lastGroup = digit;
    const std::string key = std::to_string(digit);
    if (_ctrl) return storeGroup(key);
    bool isKept = false;
    std::vector<EntityPtr> ships;
    for (const auto& fleet : fleetsOfGroup(key)) {
        const auto group = fleet->fleetGroupData.find(key);
        if (group == fleet->fleetGroupData.end()) continue;
        for (char slot : group->second) {
            isKept = true;
            auto entity = _game->getEntity(fleet->getShipIDByIndex(slot - '0'));
            if (entity && entity->has<Interactable>()) ships.push_back(entity);
        }
    }
    if (!isKept) {
        if (digit >= '1' && digit < '1' + FleetVO::SLOTS) selectSlot(digit - '1');
        return;
    }
    uncontrolAll();
    control(ships);
}

void BattleInteractSystem::recallGroup(int step) {
    constexpr int DIGITS = 10;
    for (int i = 1; i <= DIGITS; ++i) {
        const int digit = '0' + (_lastGroup - '0' + i * step + DIGITS * DIGITS) % DIGITS;
        if (!_fleet->fleetGroupData.contains(std::to_string(digit))) continue;
        _ctrl = false;
        return handleGroup(digit);
    }
}

void BattleInteractSystem::selectNextShipType() {
    static constexpr const char* CLASSES[] = {TypeEnum::FIGHTER,   TypeEnum::HEAVY_FIGHTER, TypeEnum::CORVETTE,
                                              TypeEnum::DESTROYER, TypeEnum::BATTLESHIP,    TypeEnum::DREADNOUGHT,
                                              TypeEnum::TRANSPORT};
    constexpr std::size_t COUNT = std::size(CLASSES);
    for (std::size_t i = 0; i < COUNT; ++i) {
        _nextClass = (_nextClass + 1) % COUNT;
        std::vector<EntityPtr> found;
        for (OwnedNode& node : *_owned)
            if (node.detail->prototypeVO && node.detail->prototypeVO->itemClass() == CLASSES[_nextClass])
                found.push_back(node.entity);
        if (found.empty()) continue;
        uncontrolAll();
        return control(found);
    }
}

// All selected ships get the same destination: the server keeps them apart. A place beside the battlefield is moved to
// its edge.
void BattleInteractSystem::moveControlledTo(Point place) {
    constexpr double EDGE = Move::SAME_PLACE + 1;  // not near (0, 0), which stands for no destination
    const Rectangle& field = _sceneModel->bounds();
    place = {std::max(EDGE, std::min(place.x, field.width)), std::max(EDGE, std::min(place.y, field.height))};
    for (ControlledEntity& one : _controlled) {
        auto move = one.entity->get<Move>();
        if (!move || one.entity->has<Building>()) continue;
        if (move->sendTo(place)) _battleController->battleMoveShip(one.entity->id, int(place.x), int(place.y));
    }
    updateMarks();
    if (std::exchange(_progressFTEOnMove, false)) progressFTE();
}

void BattleInteractSystem::attack(const std::string& target, Course course) {
    _pendingTarget.clear();
    for (ControlledEntity& one : _controlled) {
        one.aim(target);
        auto move = course == FOLLOW_TARGET ? one.entity->get<Move>() : nullptr;
        if (move) move->destination = {};  // the ship follows its target
        _battleController->battleAttackShip(one.entity->id, target, course == FOLLOW_TARGET);
    }
    updateMarks();
}

void BattleInteractSystem::attackPending(Course course) {
    if (!_pendingTarget.empty()) attack(std::string(_pendingTarget), course);
}

void BattleInteractSystem::update(double seconds) {
    constexpr double SETTLED = 0.15;
    InteractSystem::update(seconds);
    if (_controlled.empty()) return;
    for (ControlledEntity& one : _controlled) one.targetTimeout -= seconds;
    updateRanges();
    updateMarks();
    if (!_pendingTarget.empty() && (_pendingTime += seconds) >= SETTLED) attackPending(KEEP_COURSE);
}

template <class Make>
BattleInteractSystem::Mark BattleInteractSystem::share(std::map<std::string, std::weak_ptr<Entity>>& marks,
                                                       const std::string& key, Make make) {
    Mark mark = marks[key].lock();
    if (!mark) marks[key] = mark = make();
    return mark;
}

// Shows the ranges of the selected ships and turrets. Those of several are fainter, or together they would hide the
// battle.
void BattleInteractSystem::updateRanges() {
    constexpr double CLEAR = 3;  // so many ranges have clear edges
    const double veil = std::min(1.0, CLEAR / double(std::max<std::size_t>(_controlled.size(), 1)));
    const bool alone = _controlled.size() == 1, changed = std::exchange(_alone, alone) != alone;
    const auto company = alone ? RangeBuilder::ALONE : RangeBuilder::WITH_OTHERS;
    for (ControlledEntity& one : _controlled) {
        if (!one.range || changed)
            one.range = one.entity->has<Building>() ? _interactFactory->createRange(*one.entity)
                                                    : _interactFactory->createShipRange(*one.entity, company);
        if (one.range) one.range->get<Animation>()->setAlpha(veil);
    }
}

// Updates the marks of the selected ships' destinations and targets.
void BattleInteractSystem::updateMarks() {
    for (ControlledEntity& one : _controlled) {
        auto move = one.entity->get<Move>();
        const Point place = move ? move->destination : Point{};
        if (place == Point{})
            one.destination = nullptr;
        else
            one.destination = share(_destinations, std::to_string(int(place.x)) + "-" + std::to_string(int(place.y)),
                                    [&] { return _interactFactory->showDestination(place); });
        auto target = _game->getEntity(one.targetID());
        one.enemy = target && target->has<Enemy>()
                        ? share(_targets, target->id, [&] { return _interactFactory->showSelection(*target); })
                        : nullptr;
    }
    std::erase_if(_destinations, [](auto& mark) { return mark.second.expired(); });
    std::erase_if(_targets, [](auto& mark) { return mark.second.expired(); });
}
