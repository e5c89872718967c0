#include "server/sector/Sectors.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <set>

#include "base/Chance.h"
#include "base/Loop.h"
#include "controller/transaction/requirements/Requirements.h"
#include "enum/FactionEnum.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "model/Simulation.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "server/Galaxy.h"
#include "server/Rewards.h"
#include "server/battle/Crews.h"
#include "service/server/incoming/ProxyResponses.h"

namespace {

constexpr int TICKS_A_SECOND = Simulation::TICKS_A_SECOND;
constexpr double TICK = 1000.0 / TICKS_A_SECOND;  // milliseconds
constexpr int LOADING = 2;                        // seconds between two portions of cargo

// The body of a captain's base or fleet, without a place.
std::shared_ptr<Body> bodyOf(const Account& captain, const std::string& id, int type) {
    auto body = make<Body>();
    body->data->id = id;
    body->data->type = type;
    body->data->ownerId = captain.key();
    body->data->factionPrototype = captain.player().faction;
    return body;
}

// Whether Inhabitants replaces the body when it is gone: a wreck, a patrol or a trader.
bool isReplaced(const Body& body) {
    const bool roams = body.data->ownerId.starts_with("npc.") && !body.raids;
    return body.seenBy.empty() && (roams || body.data->type == SectorEntityTypeEnum::DERELICT);
}

// Whether a saved body is still the target of that errand: a newer server may have changed the story.
bool isTargetOf(const Errand& errand, const Body& body) {
    const std::string& what = body.marker ? body.marker->asset : body.data->ownerId;
    return body.id() == errand.id && what.ends_with(errand.target);
}

bool isBase(const Body& body) {
    return body.data->type == SectorEntityTypeEnum::BASE;
}

// The order that a body carries out or will resume, or null.
std::shared_ptr<SectorOrderData> orderOf(const Body& body) {
    return body.order ? body.order : body.loading ? body.loading : body.interrupted;
}

bool isAttack(int order) {
    return order == OrderEnum::ATTACK || order == OrderEnum::FORCE_ATTACK;
}

// For news about a fleet that waits: true until the fleet gets an order or leaves the sector.
Rewards::Condition whileIdle(const std::shared_ptr<const Body>& fleet) {
    return [idle = std::weak_ptr(fleet)](const Account&) {
        const auto body = idle.lock();
        return body && !body->order;
    };
}

// For news about an order that the fleet can't carry out yet: true as long as the order waits.
Rewards::Condition whileInterrupted(const std::shared_ptr<const Body>& fleet) {
    return [waiting = std::weak_ptr(fleet), order = fleet->interrupted](const Account&) {
        const auto body = waiting.lock();
        return body && body->interrupted == order;
    };
}

}  // namespace

Sectors::Sectors(Desk& desk, Rules& rules, Works& works, World& world, Docks& docks, Missions& missions,
                 Battles& battles, const Mailroom& mailroom, Rewards& rewards)
    : _rules(rules),
      _works(works),
      _world(world),
      _docks(docks),
      _missions(missions),
      _battles(battles),
      _rewards(rewards),
      _inhabitants(rules),
      _raids(*this, rules, world, battles, _inhabitants, mailroom, rewards),
      _clock(make<Timer>(TICK)) {
    desk.take(this, &Sectors::connect);
    desk.take(this, &Sectors::baseline);
    desk.take(this, &Sectors::look);
    desk.take(this, &Sectors::command);
    desk.take(this, &Sectors::recall);
    desk.take(this, &Sectors::moveToPlayer);
    desk.take(this, &Sectors::moveToGate);
    for (const auto& data : allSectors(rules)) {
        _sectors.push_back(std::make_shared<Sector>(data));
        _inhabitants.settle(*_sectors.back());
    }
    battles.onMark.add(on<&Sectors::onBattle>(this));
    battles.onEnd.add(on<&Sectors::onBattleEnd>(this));
    battles.onRetreat.add(on<&Sectors::onRetreat>(this));
    world.onSave.add(on<&Sectors::keep>(this));
    world.onClockSet.add(on<&Sectors::moveTimes>(this));
    resume();
    _clock->tick.add(on<&Sectors::onTick>(this));
    _clock->start();
}

Sectors::~Sectors() = default;

std::shared_ptr<Sector> Sectors::sector(const std::string& id) const {
    auto found = std::ranges::find(_sectors, id, [](auto& sector) { return sector->data->id; });
    return found == _sectors.end() ? nullptr : *found;
}

void Sectors::keep() {
    _world.courses.clear();
    for (const auto& captain : _world.captains) {
        for (const auto& fleet : captain->property->fleets) {
            const auto place = sector(fleet->sector);
            const auto body = place ? place->find(fleet->id) : nullptr;
            if (!body) continue;
            place->explored = true;
            fleet->sectorLocationX = body->data->locationX;
            fleet->sectorLocationY = body->data->locationY;
            const auto order = orderOf(*body);
            if (!order) continue;
            auto& course = *_world.courses.emplace_back(make<Course>());
            course.order = order;
            course.interrupted = body->interrupted != nullptr;
            const int ends = body->order          ? order->finishTick
                             : course.interrupted ? std::max(_tick, body->restsUntil)
                                                  : _tick;
            course.ends = Clock::epoch() + (ends - _tick) * TICK;
            course.beyond = body->beyond;
            course.agreed = body->agreed;
            course.joins = body->joins;
        }
    }
    keepBodies();
}

void Sectors::keepBodies() {
    _world.bodies.clear();
    for (const auto& place : _sectors) {
        for (const auto& body : place->bodies) {
            if (body->seenBy.empty() && !(place->explored && isReplaced(*body))) continue;
            auto& saved = *_world.bodies.emplace_back(make<SavedBody>());
            saved.sector = place->data->id;
            saved.place = body->place(_tick);
            saved.body = body;
            if (auto owner = contender(*place, *body).player) saved.owner = owner;
        }
    }
}

void Sectors::moveTimes(double milliseconds) {
    for (const auto& place : _sectors)
        for (const auto& body : place->bodies)
            if (body->agreed > 0) body->agreed += milliseconds;
}

void Sectors::resume() {
    for (const auto& saved : std::exchange(_world.bodies, {})) bringBack(*saved);
    for (const auto& battle : _battles.resume())
        if (!battle->simulated()) bringBack(*battle);
    for (const auto& captain : _world.captains)
        for (const auto& fleet : captain->property->fleets)
            if (_battles.battleOf(fleet->id).empty()) _docks.comeToRest(*captain, *fleet);
    showCaptains();
    for (const auto& course : std::exchange(_world.courses, {})) restoreOrder(course);
    catchUp(std::numeric_limits<int>::min(), _tick);
}

void Sectors::bringBack(const SavedBody& saved) {
    const auto place = sector(saved.sector);
    const auto& body = saved.body;
    const auto captain = _world.find(body->seenBy);
    if (!place || (captain && !isTargetOf(_missions.errand(*captain), *body))) return;
    if (body->seenBy.empty() && !std::exchange(place->explored, true))
        std::erase_if(place->bodies, [](auto& settler) { return isReplaced(*settler); });
    body->data->locationX = saved.place.x;
    body->data->locationY = saved.place.y;
    if (!saved.owner->id.empty()) place->meet(saved.owner);
    if (captain) _errands[captain->key()] = body->id();
    place->putBack(body);
}

// Puts the server's fleets in a resumed battle back into the sector, with the mission or the raid to which they belong.
void Sectors::bringBack(const Battle& battle) {
    Sector& place = *sector(battle.sector);
    for (const Battle::Party& party : battle.parties()) {
        if (party.gone || (party.captain && !party.lent)) continue;
        const SectorEntityData& known = *party.body;
        const auto body =
            _inhabitants.fleet(place, known.id, party.player, int(known.level), {known.locationX, known.locationY});
        body->data->currentHealthPct = known.currentHealthPct;
        // The ids of raiders and mission targets begin with a captain's key.
        const auto captain = _world.find(known.id.substr(0, known.id.find('.')));
        if (known.mission) {
            body->data->mission = true;
            body->speed = 0;
            body->seenBy = captain->key();
        }
        if (party.lent) {
            body->raids = true;
            _raids.resume(captain, place, known.id);
        }
        place.putBack(body);
    }
}

// Gives a fleet its saved order back. The order may have begun or even ended before the first tick: catchUp() completes
// it.
void Sectors::restoreOrder(const std::shared_ptr<Course>& course) {
    const auto order = course->order;
    for (const auto& place : _sectors) {
        const auto fleet = place->find(order->entityId);
        if (!fleet) continue;
        prepareErrand(*_world.find(fleet->data->ownerId));  // the order may lead to the mission's target
        constexpr double LONGEST = 1e9;                     // ticks, about three years: more might not fit into an int
        const int length = order->finishTick - order->issuedTick;
        const int ends = _tick + int(std::clamp((course->ends - Clock::epoch()) / TICK, -LONGEST, double(length)));
        fleet->beyond = course->beyond;
        fleet->agreed = course->agreed;
        fleet->joins = course->joins;
        if (course->interrupted || !_battles.battleOf(fleet->id()).empty()) {
            fleet->interrupted = order;
            fleet->restsUntil = ends;
            continue;
        }
        order->finishTick = ends;
        order->issuedTick = ends - length;
        fleet->order = order;
    }
}

// Moves captains' fleets through a time without ticks, after a restart or the machine's sleep. Each step begins when
// the one before has ended.
void Sectors::catchUp(int since, int now) {
    auto out = [&](auto visit) {
        for (const auto& captain : _world.captains)
            for (const auto& fleet : captain->property->fleets) {
                const auto place = sector(fleet->sector);
                if (const auto body = place ? place->find(fleet->id) : nullptr) visit(*place, body);
            }
    };
    auto dueAt = [](const Body& body) { return body.order ? body.order->finishTick : body.restsUntil; };
    std::set<std::shared_ptr<SectorOrderData>> waiting;  // orders that wait for their captain at the destination
    for (_tick = since;;) {
        Sector* there = nullptr;
        std::shared_ptr<Body> next;
        out([&](Sector& place, const std::shared_ptr<Body>& body) {
            if (!(body->order || canResume(place, *body)) || dueAt(*body) > now || waiting.contains(body->order))
                return;
            if (next && dueAt(*next) <= dueAt(*body)) return;
            next = body;
            there = &place;
        });
        if (!next) break;
        const auto order = next->order;
        _tick = std::max(_tick, dueAt(*next));
        if (!order) {
            resumeOrder(*there, *next);
            continue;
        }
        arrive(*there, next);
        if (next->order == order) waiting.insert(order);
    }
    _tick = now;
    out([&](Sector& place, const std::shared_ptr<Body>& body) {
        if (!body->loading) return;
        const int seconds = (now - std::max(since, body->loading->finishTick)) / TICKS_A_SECOND;
        if (seconds >= LOADING) load(place, *body, seconds);
    });
}

// There are no ticks while the machine sleeps. Afterwards captains' fleets catch up, but raiders stop, as nobody could
// have prepared for them. Returns whether the machine has slept.
bool Sectors::wakeUp() {
    const double slept = Clock::lasting() - Clock::exact();
    const int missed = int((slept - std::exchange(_sleepTime, slept)) / TICK);
    if (missed <= 0) return false;
    for (const auto& place : _sectors)
        for (const auto& body : place->bodies)
            if (body->raids) place->stop(*body, _tick);
    catchUp(_tick, _tick + missed);
    return true;
}

// Places the target of the captain's current mission, and removes that of the mission or step before.
void Sectors::prepareErrand(const Account& captain) {
    const Errand errand = _missions.errand(captain);
    std::string& known = _errands[captain.key()];
    if (known.empty()) known = errand.id;  // after a restart: the target may be in a resumed battle
    if (!_battles.battleOf(known).empty()) return;
    for (const auto& place : _sectors) {
        auto old = known.empty() ? nullptr : place->find(known);
        if (old && known == errand.id) return;
        if (old) place->remove(old, RemoveReasonEnum::Expired);
    }
    known = errand.id;
    if (auto place = sector(errand.sector)) place->add(_inhabitants.targetOf(errand, captain, *place));
}

void Sectors::showCaptains() {
    for (const auto& captain : _world.captains) {
        showBase(*captain);
        for (const auto& fleet : captain->property->fleets)
            if (!fleet->sector.empty()) showFleet(*captain, *fleet);
    }
}

void Sectors::showBase(const Account& captain) {
    const BaseData& base = captain.base();
    const auto home = sector(base.sector->id);
    if (!home) return;
    home->meet(playerOf(captain));
    const auto heart = _rules.base(captain).getBuildingByClass(TypeEnum::COMMAND_CENTER);
    const double health = heart ? heart->currentHealth() : 1;
    const bool bubbled = base.bubbleEnds > Clock::epoch();
    Sector*& known = _homes[base.id];
    auto body = known ? known->find(base.id) : nullptr;
    if (known == home.get() && body->data->locationX == base.sectorLocationX &&
        body->data->locationY == base.sectorLocationY)
        return home->show(*body, health, 0, bubbled);
    if (known) {  // the base has moved: clients see it go now, and appear elsewhere in the next tick
        known->remove(body, RemoveReasonEnum::TransgateTravel);
        known = nullptr;
        return;
    }
    known = home.get();
    body = bodyOf(captain, base.id, SectorEntityTypeEnum::BASE);
    body->data->locationX = base.sectorLocationX;
    body->data->locationY = base.sectorLocationY;
    body->data->level = playerOf(captain)->level();
    body->data->currentHealthPct = health;
    body->data->bubbled = bubbled;
    home->add(body);
}

void Sectors::showFleet(const Account& captain, const FleetData& fleet) {
    const auto place = sector(fleet.sector);
    if (!place) return;
    place->meet(playerOf(captain));
    if (auto known = place->find(fleet.id)) {
        known->data->name = fleet.name;  // battle logs show the name
        // In a battle the level stays as it was at the beginning, as it decides what the victors earn.
        if (_battles.battleOf(fleet.id).empty()) known->data->level = fleet.level;
        return place->show(*known, fleet.currentHealth, fleet.currentCargo);
    }
    const auto& ships = captain.property->ships;
    auto size = [&](auto& ship) {
        return ship->fleetOwner == fleet.id
                   ? _rules.tables.getShipPrototype(ship->prototype)->getValue("health").number()
                   : 0;
    };
    const auto largest = std::ranges::max_element(ships, {}, size);
    if (largest == ships.end() || size(*largest) == 0) return;
    auto body = bodyOf(captain, fleet.id, SectorEntityTypeEnum::FLEET);
    body->data->shipPrototype = (*largest)->prototype;
    body->data->name = fleet.name;
    body->data->level = fleet.level;
    body->data->cargo = fleet.currentCargo;
    body->data->currentHealthPct = fleet.currentHealth;
    body->data->locationX = fleet.sectorLocationX;
    body->data->locationY = fleet.sectorLocationY;
    body->speed = Body::PACE * mapSpeedOf(captain, fleet, _rules);
    place->add(body);
}

void Sectors::onTick() {
    constexpr int BETWEEN_ARRIVALS = 60 * TICKS_A_SECOND;
    ++_tick;
    const bool slept = wakeUp();
    showCaptains();
    if (_tick % TICKS_A_SECOND == 0) {
        for (const auto& captain : _world.captains)
            if (captain->online()) {
                _missions.check(*captain);  // a fleet may have docked, as the training asks
                prepareErrand(*captain);
                endDefence(*captain);
            }
        _raids.everySecond(_tick);
    }
    for (const auto& sector : _sectors) {
        std::vector<std::shared_ptr<Body>> due;  // a copy, as one body's action may remove others
        std::ranges::copy_if(sector->bodies, std::back_inserter(due), [this](auto& body) {
            return body->order     ? _tick >= body->order->finishTick
                   : body->loading ? _tick % (LOADING * TICKS_A_SECOND) == 0
                                   : body->speed > 0 && _tick >= body->restsUntil;
        });
        for (const auto& body : due) {
            if (_tick >= body->restsUntil && canResume(*sector, *body)) resumeOrder(*sector, *body);
            if (body->loading) load(*sector, *body, LOADING);
            if (body->order && _tick >= body->order->finishTick) arrive(*sector, body);
            const bool idle = !body->order && body->speed > 0 && !body->raids;
            if (idle && body->data->ownerId.starts_with("npc.")) roam(*sector, *body);
        }
        if (_tick % BETWEEN_ARRIVALS == 0) _inhabitants.renew(*sector);
        if (slept) sector->tellAll(_tick);  // first, as it sets the clients' clocks
        sector->tell(_tick);
    }
}

// Ends the defence of bases that have moved to another sector.
void Sectors::endDefence(Account& captain) {
    for (const auto& fleet : captain.property->fleets) {
        const std::string& base = fleet->defendTarget;
        const auto owner = _world.find(base.substr(0, base.find('.')));
        if (!owner || owner->base().sector->id == fleet->sector) continue;
        const auto place = sector(fleet->sector);
        const auto body = place ? place->find(fleet->id) : nullptr;
        if (body) place->stop(*body, _tick);
        _rewards.tellNews(captain, base + "." + owner->base().sector->id, "Deserted", whileIdle(body));
        fleet->defendTarget.clear();
        captain.changed(fleet);
        captain.tell("defence");
        _world.touch();
    }
}

// A patrol or trader that has rested repairs some damage, and flies to a random place not too far away.
void Sectors::roam(Sector& sector, Body& body) {
    if (_tick < body.restsUntil || !_battles.battleOf(body.id()).empty()) return;
    constexpr double MENDED = 0.1;
    sector.show(body, body.mend(MENDED));
    constexpr double FARTHEST = 1500;
    constexpr double MARGIN = 600;
    const double size = _inhabitants.sizeOf(sector);
    const double angle = chance() * 2 * std::numbers::pi, way = FARTHEST * (0.3 + 0.7 * chance());
    auto inside = [&](double place) { return std::clamp(std::round(place), MARGIN, size - MARGIN); };
    const Point from = body.place(_tick);
    sector.order(body, OrderEnum::MOVE,
                 {inside(from.x + way * std::cos(angle)), inside(from.y + way * std::sin(angle))}, _tick);
}

void Sectors::connect(Account& captain, ProxyConnectToSectorRequest& request) {
    if (auto before = _visited.find(&captain); before != _visited.end()) before->second->leave(captain);
    _visited.erase(&captain);
    if (request.key.empty()) return;
    if (auto wanted = sector(request.key))
        _visited[&captain] = wanted.get();
    else
        captain.send(ProxySectorDisconnectedResponse());
}

void Sectors::baseline(Account& captain, SectorRequestBaselineRequest&) {
    auto visited = _visited.find(&captain);
    if (visited != _visited.end()) visited->second->enter(captain, _tick);
}

void Sectors::command(Account& captain, SectorOrderRequest& request) {
    constexpr int ANYWHERE[] = {OrderEnum::MOVE, OrderEnum::REMOTE_MOVE, OrderEnum::HALT, OrderEnum::RECALL};
    const int type = request.orderType;
    auto record = byID(captain.property->fleets, request.entityId);
    auto place = record ? sector(record->sector) : nullptr;
    auto fleet = place ? place->find(record->id) : nullptr;
    if (!fleet || !_battles.battleOf(fleet->id()).empty()) return;
    const auto there = type == OrderEnum::REMOTE_MOVE ? sector(request.destinationSector) : place;
    if (!there) return;
    Point target{double(request.targetLocationX), double(request.targetLocationY)};
    auto aim = request.targetId.empty() ? nullptr : place->find(request.targetId);
    if (aim && !aim->seenBy.empty() && aim->seenBy != captain.key()) aim = nullptr;
    // A fleet can't aim at itself, nor at a body of this sector when it is sent to another one: the place beside that
    // could lie off the map.
    if (aim == fleet || there != place) aim = nullptr;
    if (!aim && !std::ranges::count(ANYWHERE, type)) return;  // the target has just gone: the fleet keeps its order
    const double size = _inhabitants.sizeOf(*there);
    if (aim)
        target = meetingPoint(*place, *fleet, *aim);
    else if (!(target.x >= 0 && target.x <= size && target.y >= 0 && target.y <= size))
        return;
    if (type == OrderEnum::TRANS_GATE_TRAVEL && aim->data->type != SectorEntityTypeEnum::TRANS_GATE) return;
    const bool isFriendly = aim && aim->data->factionPrototype == captain.player().faction;
    if (type == OrderEnum::DEFEND && !(isFriendly && isBase(*aim))) return;
    if (isAttack(type) && !_battles.mayAttack(contender(*place, *fleet), contender(*place, *aim)))
        return tellSpared(*fleet, *aim);
    record->defendTarget.clear();
    // Clients warn of the loss of protection before an attack on a base, but not before one on its defenders. There the
    // server warns: the fleet waits until the order is repeated.
    const bool isWarned = !isAttack(type) || isBase(*aim) || fleet->agreed == Body::WAITS;
    fleet->agreed = isWarned ? captain.base().bubbleEnds : 0;
    fleet->joins = isAttack(type) ? _battles.battleOf(aim->id()) : "";
    _world.touch();
    switch (type) {
        case OrderEnum::RECALL:
            return sendHome(captain, *place, *fleet, aim);
        case OrderEnum::HALT:
            target = fleet->place(_tick);
            break;
        case OrderEnum::REMOTE_MOVE:
            if (there == place) break;
            fleet->beyond = target;
            target = place->gateNextTo(fleet->place(_tick))->place(_tick);
            break;
        case OrderEnum::DEFEND:
            record->defendTarget = aim->id();
            break;
        default:
            break;
    }
    place->order(*fleet, type, {std::round(target.x), std::round(target.y)}, _tick, aim ? aim->id() : "",
                 request.destinationSector);
}

// Whether an attack has to wait for a new order, or for the end of the captain's protection. Attacking a base or its
// defenders ends the protection of the captain's own base; but the captain has only agreed to lose the protection that
// existed when the order was given.
bool Sectors::holdsFire(const Account& captain, const Body& fleet, int order, const Body* target) const {
    if (!isAttack(order) || !target || fleet.raids || isTooLate(fleet, target)) return false;
    const double protection = captain.base().bubbleEnds;
    return (isBase(*target) || _battles.defendedBase(target->id())) && protection > Clock::epoch() &&
           protection != fleet.agreed;
}

// Whether the target no longer fights in the battle that the attack was ordered to join. Without that battle, the fleet
// might face the enemy alone.
bool Sectors::isTooLate(const Body& fleet, const Body* target) const {
    return !fleet.joins.empty() && (!target || _battles.battleOf(target->id()) != fleet.joins);
}

// Orders a fleet back to the base. From another sector it leaves by `gate`, or by the nearest one if that is null or no
// gate.
void Sectors::sendHome(Account& captain, Sector& place, Body& fleet, std::shared_ptr<const Body> gate) {
    constexpr double PATIENCE = 4;  // seconds that the flight home takes at most, in the training
    const BaseData& base = captain.base();
    if (inTraining(captain)) {
        const Point from = fleet.place(_tick);
        const double way = std::hypot(base.sectorLocationX - from.x, base.sectorLocationY - from.y);
        fleet.speed = std::max(fleet.speed, way / PATIENCE);
    }
    if (base.sector->id == place.data->id)
        return place.order(fleet, OrderEnum::RECALL, {double(base.sectorLocationX), base.sectorLocationY}, _tick,
                           base.id);
    if (!gate || gate->data->type != SectorEntityTypeEnum::TRANS_GATE) gate = place.gateNextTo(fleet.place(_tick));
    place.order(fleet, OrderEnum::RECALL, gate->place(_tick), _tick, gate->id(), base.sector->id);
}

void Sectors::recall(Account& captain, StarbaseRecallFleetRequest& request) {
    auto record = byID(captain.property->fleets, request.fleet);
    auto place = record && !record->sector.empty() ? sector(record->sector) : nullptr;
    auto fleet = place ? place->find(record->id) : nullptr;
    if (!fleet) return _works.refuse(captain, request, request.fleet, "it is at home");
    if (!_battles.battleOf(fleet->id()).empty()) return _works.refuse(captain, request, request.fleet, "it fights");
    record->defendTarget.clear();
    captain.changed(record);
    sendHome(captain, *place, *fleet);
    _works.done(captain, request, record->id);
}

void Sectors::moveToPlayer(Account& captain, StarbaseMoveStarbaseRequest& request) {
    auto neighbour = _world.find(request.targetPlayer);
    const bool ally = neighbour && neighbour->player().faction == captain.player().faction;
    if (!ally) return moveBase(captain, request, nullptr, "");
    const BaseData& base = neighbour->base();
    moveBase(captain, request, sector(base.sector->id).get(), base.id);
}

void Sectors::moveToGate(Account& captain, StarbaseMoveStarbaseToTransgateRequest& request) {
    const auto to = sector(request.targetSector);
    const auto gate = to ? to->find(request.targetTransgate) : nullptr;
    const bool isOpen = gate && gate->data->type == SectorEntityTypeEnum::TRANS_GATE &&
                        gate->data->factionPrototype == captain.player().faction;
    moveBase(captain, request, isOpen ? to.get() : nullptr, request.targetTransgate);
}

void Sectors::moveBase(Account& captain, const TransactionRequest& request, Sector* to, const std::string& neighbour) {
    const BaseData& base = captain.base();
    const auto beside = to ? to->find(neighbour) : nullptr;
    const auto isThere = [&] {  // also true after a second click on the same target
        const Point there = beside->place(_tick);
        const double way = std::hypot(base.sectorLocationX - there.x, base.sectorLocationY - there.y);
        return base.sector->id == to->data->id && std::floor(way) <= Inhabitants::NEAR;
    };
    const bool moves =
        beside && !isThere() && !captain.besieged && _rules.payPalladium(captain, _rules.constant("playerRenamePrice"));
    if (moves) {
        placeBase(captain, *to->data, _inhabitants.placeNear(*to, beside->place(_tick)));
        redirect(captain);
        _works.done(captain, request);
    } else {
        _works.refuse(captain, request, "", captain.besieged ? "under fire" : "not possible now");
    }
    StarbaseMoveStarbaseResponse response;
    response.status = moves ? 0 : 1;
    captain.send(response);
}

// Turns the fleets that are on their way home towards the new place of their base.
void Sectors::redirect(Account& captain) {
    for (const auto& fleet : captain.property->fleets) {
        const auto place = sector(fleet->sector);
        const auto body = place ? place->find(fleet->id) : nullptr;
        if (body && body->order && body->order->orderType == OrderEnum::RECALL)
            sendHome(captain, *place, *body, place->find(body->order->targetId));
    }
}

void Sectors::arrive(Sector& place, const std::shared_ptr<Body>& body) {
    const auto order = body->order;
    auto captain = _world.find(body->data->ownerId);
    const bool toGoal = captain && order->orderType == OrderEnum::WAYPOINT_TRAVEL;
    // The fleet waits until the captain accepts the mission.
    if (toGoal && _missions.unheard(*captain, order->targetId)) return;
    auto target = order->targetId.empty() ? nullptr : place.find(order->targetId);
    const bool waits = captain && holdsFire(*captain, *body, order->orderType, target.get());
    if (waits != (body->agreed == Body::WAITS)) {
        body->agreed = waits ? Body::WAITS : 0;
        _world.touch();
    }
    if (waits && !captain->online()) return;  // until the player is back and can read why
    place.halt(*body, _tick);
    constexpr int SHORTEST_REST = 50, LONGEST_REST = 300;
    if (!body->raids) body->restsUntil = _tick + SHORTEST_REST + int(chance() * LONGEST_REST);
    auto record = captain ? byID(captain->property->fleets, body->id()) : nullptr;
    if (!record) return;
    record->sectorLocationX = body->data->locationX;
    record->sectorLocationY = body->data->locationY;
    _world.touch();
    constexpr double REACH = 50;
    // The target may have moved, or another fleet has taken the place beside it. A base is entered, and redirect()
    // follows it.
    if (target && order->orderType != OrderEnum::RECALL) {
        const Point here = body->place(_tick), there = meetingPoint(place, *body, *target);
        if (std::hypot(there.x - here.x, there.y - here.y) > REACH)
            return place.order(*body, order->orderType, there, _tick, target->id(), order->destinationSector);
    }
    carryOut(*captain, place, body, record, *order, target.get());
}

// Carries out the order of a fleet that has arrived at its destination.
void Sectors::carryOut(Account& captain, Sector& place, const std::shared_ptr<Body>& body,
                       const std::shared_ptr<FleetData>& record, SectorOrderData& order, Body* target) {
    switch (order.orderType) {
        case OrderEnum::RECALL:
            if (!order.destinationSector.empty()) {
                const BaseData& base = captain.base();
                auto home = travel(captain, place, body, order.destinationSector,
                                   Point{double(base.sectorLocationX), double(base.sectorLocationY)});
                if (auto fleet = home ? home->find(record->id) : nullptr) sendHome(captain, *home, *fleet);
                return;
            }
            place.remove(body, RemoveReasonEnum::Docked);
            return _docks.dock(captain, record);
        case OrderEnum::TRANS_GATE_TRAVEL:
            travel(captain, place, body, order.destinationSector);
            return;
        case OrderEnum::REMOTE_MOVE:
            if (auto there = travel(captain, place, body, order.destinationSector, body->beyond)) {
                if (auto fleet = there->find(record->id)) there->order(*fleet, OrderEnum::MOVE, body->beyond, _tick);
                return;
            }
            break;
        case OrderEnum::WAYPOINT_TRAVEL:
            if (!target || !target->marker || target->seenBy != captain.key()) break;
            _missions.found(captain);
            prepareErrand(captain);  // at once: other fleets that come to the same place must not count
            break;
        case OrderEnum::SALVAGE:
            body->loading = shared(order);
            break;
        case OrderEnum::DEFEND:
            // If the target is null, the base has moved.
            if (target) _battles.join(_battles.battleOf(target->id()), contender(place, *body));
            break;
        case OrderEnum::TACKLE:
            if (target) tackle(place, *body, *target);
            break;
        case OrderEnum::ATTACK:
        case OrderEnum::FORCE_ATTACK:
            if (body->agreed == Body::WAITS) {
                body->interrupted = shared(order);
                _rewards.tellNews(captain, order.id, "HoldsFire", whileInterrupted(body));
            } else if (isTooLate(*body, target)) {
                _rewards.tellNews(captain, order.id, "TooLate", whileIdle(body));
            } else if (target) {
                attack(place, *body, *target);
            }
            break;
        default:
            break;
    }
    captain.changed(record);
    captain.tell("arrived");
}

// Moves a fleet to another sector, where it comes out of the gate that is nearest to `goal`. Without a goal, the gate
// is the one nearest to the mission's target there, or else to middleFor(). Returns null if `destination` is unknown or
// the fleet's present sector.
Sector* Sectors::travel(Account& captain, Sector& from, const std::shared_ptr<Body>& body,
                        const std::string& destination, std::optional<Point> goal) {
    auto to = sector(destination);
    if (!to || to.get() == &from) return nullptr;
    from.remove(body, RemoveReasonEnum::TransgateTravel);
    auto record = byID(captain.property->fleets, body->id());
    const auto errand = to->find(_errands[captain.key()]);
    if (!goal) goal = errand ? errand->place(_tick) : _inhabitants.middleFor(captain, *to);
    comeOut(captain, *record, destination, to->gateNextTo(*goal)->place(_tick));
    if (destination != captain.base().sector->id && !std::ranges::count(captain.visited, destination)) {
        captain.visited.push_back(destination);
        captain.addScore("SectorsVisited", 1);
    }
    captain.changed(record);
    captain.tell("travel");
    showFleet(captain, *record);
    return to.get();
}

// Moves cargo from a wreck into a fleet, as much as its loading speed allows in so many seconds. Loading ends when the
// hold is full or the wreck is empty.
void Sectors::load(Sector& place, Body& fleet, double seconds) {
    constexpr double PACE = 10;  // goods per second for each point of a fleet's loading speed
    Account& captain = *_world.find(fleet.data->ownerId);
    const auto record = byID(captain.property->fleets, fleet.id());
    const auto wreck = place.find(fleet.loading->targetId);
    const double room = record->cargoCapacity - record->currentCargo;
    const double taken = wreck ? std::floor(std::min({wreck->cargo, room, seconds * PACE * record->loadSpeed})) : 0;
    if (taken <= 0) {
        fleet.loading = nullptr;
        return;
    }
    wreck->cargo -= taken;
    record->currentCargo += taken;
    captain.addScore("ResourcesSalvaged", taken);
    captain.changed(record);
    _world.touch();
    place.show(fleet, record->currentHealth, record->currentCargo);
    captain.tell("salvage");
    if (wreck->cargo < 1) place.remove(wreck, RemoveReasonEnum::Expired);
}

Contender Sectors::contender(const Sector& sector, const Body& body) const {
    auto owner = std::ranges::find(sector.players, body.data->ownerId, &PlayerVO::id);
    return {body.data, owner == sector.players.end() ? nullptr : *owner, body.raids, body.ships};
}

void Sectors::send(Sector& sector, Body& fleet, int order, const Body& target) const {
    sector.order(fleet, order, meetingPoint(sector, fleet, target), _tick, target.id());
}

// The place where a fleet meets its target: beside a fleet, and below all else, so that the names of both can be read
// and both be clicked. The target's movement until then is considered.
Point Sectors::meetingPoint(const Sector& sector, const Body& fleet, const Body& target) const {
    constexpr int CLOSER = 5;
    constexpr double BELOW = 22, BEFORE = 95;
    // Units. A fleeing fleet that is so near counts as caught, as one of the same speed would never get beside it.
    constexpr double CAUGHT = 250;
    const Point from = fleet.place(_tick);
    Point meeting = target.place(_tick);
    const bool flees = target.data->type == SectorEntityTypeEnum::FLEET && target.order;
    if (flees && std::hypot(meeting.x - from.x, meeting.y - from.y) <= CAUGHT) return from;
    for (int i = 0; i < CLOSER; ++i) {
        const double seconds = std::hypot(meeting.x - from.x, meeting.y - from.y) / fleet.speed;
        meeting = target.place(_tick + int(seconds * TICKS_A_SECOND));
    }
    if (target.data->type == SectorEntityTypeEnum::FLEET) return berth(sector, fleet, target, meeting, 1);
    const Point before{meeting.x, meeting.y + (isBase(target) ? BEFORE : BELOW)};
    // Fleets go on from a gate at once, and need no place of their own.
    if (target.data->type == SectorEntityTypeEnum::TRANS_GATE) return before;
    return berth(sector, fleet, target, before, 0);
}

// A free place for the fleet in the row around `middle`: fleets at the same target lie side by side, or one would cover
// the other. With `first` 1 the middle stays free.
Point Sectors::berth(const Sector& sector, const Body& fleet, const Body& target, Point middle, int first) const {
    constexpr double APART = 100;
    constexpr int MOST = 9;  // places in the row: more fleets can't fight there
    Point place;
    auto taken = [&](const std::shared_ptr<Body>& other) {
        const Point there = other->place(_tick);
        return other->id() != fleet.id() && other->id() != target.id() &&
               other->data->type == SectorEntityTypeEnum::FLEET && !other->order &&
               std::hypot(there.x - place.x, there.y - place.y) < APART / 2;
    };
    for (int i = first; i < MOST; ++i) {  // 0 in the middle, then on the right and on the left in turn
        place = {middle.x + APART * ((i + 1) / 2) * (i % 2 ? 1 : -1), middle.y};
        if (std::ranges::none_of(sector.bodies, taken)) break;
    }
    return place;
}

// Scrambles the target's engines, which stops the target for half a minute, whatever its captain orders. A fleet of the
// server is also attacked at once. A captain's fleet isn't, as the rules may forbid the attack. If the target already
// fights, the fleet joins the battle, unless that would be an attack on a base.
void Sectors::tackle(Sector& sector, Body& fleet, Body& target) {
    constexpr int STANDS = 30 * TICKS_A_SECOND;
    const auto hunter = contender(sector, fleet).player, prey = contender(sector, target).player;
    if (!hunter || !prey || hunter->faction == prey->faction || target.speed == 0) return;
    const bool fights = !_battles.battleOf(target.id()).empty();
    if (prey->isNPC || (fights && !_battles.defendedBase(target.id()))) return attack(sector, fleet, target);
    if (fights) return;
    if (inTraining(*_world.find(prey->id))) return tellSpared(fleet, target);
    interrupt(sector, target);
    target.restsUntil = target.scrambledUntil = _tick + STANDS;
}

// Stops a body where it is. A captain's fleet keeps its order in `interrupted`; canResume() tells when it goes on.
void Sectors::interrupt(Sector& sector, Body& body) {
    const auto order = orderOf(body);
    const auto captain = _world.find(body.data->ownerId);
    sector.stop(body, _tick);
    body.loading = nullptr;
    if (captain && byID(captain->property->fleets, body.id())) body.interrupted = order;
}

// Whether nothing but the fleet's rest keeps it from its interrupted order.
bool Sectors::canResume(const Sector& sector, const Body& fleet) const {
    if (!fleet.interrupted || !_battles.battleOf(fleet.id()).empty()) return false;
    const SectorOrderData& order = *fleet.interrupted;
    return fleet.agreed != Body::WAITS ||
           !holdsFire(*_world.find(fleet.data->ownerId), fleet, order.orderType, sector.find(order.targetId).get());
}

void Sectors::resumeOrder(Sector& sector, Body& fleet) {
    const auto order = std::exchange(fleet.interrupted, nullptr);
    const auto target = order->targetId.empty() ? nullptr : sector.find(order->targetId);
    Account& captain = *_world.find(fleet.data->ownerId);
    if (order->orderType == OrderEnum::RECALL) return sendHome(captain, sector, fleet, target);
    if (!target && !order->targetId.empty()) return;  // the target has gone
    // A retreat from battle has cleared defendTarget.
    if (order->orderType == OrderEnum::DEFEND) byID(captain.property->fleets, fleet.id())->defendTarget = target->id();
    const Point there =
        target ? meetingPoint(sector, fleet, *target) : Point{order->targetLocationX, order->targetLocationY};
    sector.order(fleet, order->orderType, there, _tick, order->targetId, order->destinationSector);
}

// Begins a battle. If the target is fighting already, the fleet joins that battle, on the side of its faction.
void Sectors::attack(Sector& sector, Body& fleet, Body& target) {
    const Contender attacker = contender(sector, fleet), defender = contender(sector, target);
    if (!attacker.player || !defender.player || attacker.player->faction == defender.player->faction) return;
    const auto captain = _world.find(attacker.player->id);
    const std::string battle = _battles.battleOf(target.id());
    const bool isAllowed = _battles.mayAttack(attacker, defender);  // levels and battles may have changed on the way
    if (isAllowed) interrupt(sector, target);
    const bool joins = isAllowed && !battle.empty();
    const bool fights =
        joins ? _battles.join(battle, attacker) : isAllowed && _battles.begin(*sector.data, attacker, defender);
    if (!fights && !joins) tellSpared(fleet, target);  // join() itself tells the captain if there was no room
    if (!fights) return;
    if (!joins) callDefenders(sector, target);
    if (const Contender* base = _battles.defendedBase(target.id()); base && captain)
        _raids.resent(*captain, base->player->id);
}

void Sectors::tellSpared(const Body& fleet, const Body& target) {
    const auto captain = _world.find(fleet.data->ownerId);
    if (captain && !fleet.raids) _rewards.tellNews(*captain, fleet.id() + "." + target.id(), "Spared");
}

void Sectors::callDefenders(Sector& sector, const Body& base) {
    for (const auto& captain : _world.captains) {
        for (const auto& fleet : captain->property->fleets) {
            auto body = fleet->defendTarget == base.id() ? sector.find(fleet->id) : nullptr;
            if (body && !body->order && !body->interrupted)
                defend(sector, *body, base);  // else the fleet is still on its way
        }
    }
}

// Joins the siege of the base, if there is one. The base may have moved within the sector: then the fleet follows it.
void Sectors::defend(Sector& sector, Body& fleet, const Body& base) {
    constexpr double FARTHEST = 450;  // from the base to the last berth before it
    const std::string battle = _battles.battleOf(base.id());
    if (battle.empty() || !_battles.battleOf(fleet.id()).empty()) return;
    const Point here = fleet.place(_tick), there = base.place(_tick);
    if (std::hypot(here.x - there.x, here.y - there.y) > FARTHEST)
        send(sector, fleet, OrderEnum::DEFEND, base);
    else
        _battles.join(battle, contender(sector, fleet));
}

void Sectors::onBattle(const std::string& place, const std::shared_ptr<SectorBattleData>& battle) {
    const auto found = sector(place);
    if (!found) return;
    found->mark(battle);
    const std::vector<std::string>& fleets = battle->participantFleets;
    for (const std::string& fleet : fleets) {  // stops them here, too: the training's battle begins without attack()
        const auto body = found->find(fleet);
        if (!body) continue;
        interrupt(*found, *body);
        // This battle carries out an order to attack one of its fleets: after a retreat it must not be resumed.
        if (body->interrupted && std::ranges::count(fleets, body->interrupted->targetId)) body->interrupted = nullptr;
    }
}

// A fleet that retreats from a battle is damaged and alone: it doesn't resume an attack by itself.
void Sectors::onRetreat(const std::string& place, const std::string& fleet) {
    const auto found = sector(place);
    const auto body = found ? found->find(fleet) : nullptr;
    const auto order = body ? body->interrupted : nullptr;
    if (order && (isAttack(order->orderType) || order->orderType == OrderEnum::TACKLE)) body->interrupted = nullptr;
}

void Sectors::onBattleEnd(const BattleEnd& end) {
    auto place = sector(end.sector);
    if (!place) return;
    place->end(end.battle);
    for (const BattleEnd::Fate& fate : end.fates) {
        auto body = place->find(fate.body);
        if (!body || body->data->type != SectorEntityTypeEnum::FLEET) continue;
        body->ships = fate.ships;
        if (fate.health <= 0) {
            place->remove(body, RemoveReasonEnum::Destroyed);
            continue;
        }
        place->show(*body, fate.health, body->data->cargo);
        const auto captain = _world.find(body->data->ownerId);
        const auto record = captain ? byID(captain->property->fleets, body->id()) : nullptr;
        const auto base = record ? place->find(record->defendTarget) : nullptr;
        if (base && !body->interrupted) defend(*place, *body, *base);
    }
}
