#include "server/sector/Journeys.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

#include "base/Chance.h"
#include "base/Clock.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "model/Simulation.h"
#include "server/Docks.h"
#include "server/Newsroom.h"
#include "server/battle/Battles.h"
#include "server/battle/Crews.h"
#include "server/sector/Sectors.h"

namespace {

constexpr int TICKS_A_SECOND = Simulation::TICKS_A_SECOND;
constexpr int LOADING_INTERVAL = 2;  // seconds

Contender contender(const Sector& sector, const Body& body) {
    return {body.data, sector.ownerOf(body), body.raids, body.ships};
}

bool isAttack(OrderEnum order) {
    return order == OrderEnum::ATTACK || order == OrderEnum::FORCE_ATTACK;
}

// Whether a fleet with that order has nothing to do once the target is gone.
bool needsTarget(OrderEnum order) {
    return isAttack(order) || order == OrderEnum::TACKLE || order == OrderEnum::SALVAGE;
}

// For news about a fleet: true until the fleet gets another order or leaves the sector.
ToldNews::Condition untilNextOrder(const std::shared_ptr<const Body>& fleet) {
    return [told = std::weak_ptr(fleet), order = fleet->course.order](const Account&) {
        const auto body = told.lock();
        return body && (!body->moves() || body->course.order == order);
    };
}

// For news about an order that the fleet can't carry out yet: true as long as the order waits.
ToldNews::Condition whileInterrupted(const std::shared_ptr<const Body>& fleet) {
    return [waiting = std::weak_ptr(fleet), order = fleet->course.order](const Account&) {
        const auto body = waiting.lock();
        return body && body->course.order == order;
    };
}

}  // namespace

Journeys::Journeys(Desk& desk, const Rules& rules, Works& works, World& world, Missions& missions, Battles& battles,
                   Sectors& sectors)
    : _rules(rules), _works(works), _world(world), _missions(missions), _battles(battles), _sectors(sectors) {
    desk.take(this, &Journeys::command);
    desk.take(this, &Journeys::recall);
    sectors.onBaseMove.add(on<&Journeys::turnHome>(this));
    battles.onMark.add(on<&Journeys::onBattle>(this));
    battles.onRetreat.add(on<&Journeys::onRetreat>(this));
    battles.onEnd.add(on<&Journeys::onBattleEnd>(this));
    world.onSave.add(on<&Journeys::keep>(this));
}

void Journeys::command(Account& captain, SectorOrderRequest& request) {
    constexpr OrderEnum ANYWHERE[] = {OrderEnum::MOVE, OrderEnum::REMOTE_MOVE, OrderEnum::HALT, OrderEnum::RECALL};
    const OrderEnum type = request.orderType;
    auto record = byID(captain.property->fleets, request.entityId);
    auto place = record ? _sectors.sector(record->sector) : nullptr;
    auto fleet = place ? place->find(record->id) : nullptr;
    if (!fleet || !_battles.battleOf(fleet->id()).empty()) return;
    const auto there = type == OrderEnum::REMOTE_MOVE ? _sectors.sector(request.destinationSector) : place;
    if (!there) return;
    Point target{double(request.targetLocationX), double(request.targetLocationY)};
    auto aim = request.targetId.empty() ? nullptr : place->find(request.targetId);
    if (aim && !aim->seenBy.empty() && aim->seenBy != captain.key()) aim = nullptr;
    // A fleet can't aim at itself, nor at a body of this sector when it is sent to another one: the place beside that
    // could lie off the map.
    if (aim == fleet || there != place) aim = nullptr;
    if (!aim && !std::ranges::count(ANYWHERE, type)) {  // the target has just gone: the fleet keeps its order
        if (needsTarget(type)) tellNews(captain, fleet->id(), "TooLate", untilNextOrder(fleet));
        return;
    }
    const double size = there->size;
    if (aim)
        target = place->meetingPoint(*fleet, *aim, _sectors.tick);
    else if (!(target.x >= 0 && target.x <= size && target.y >= 0 && target.y <= size))
        return;
    if (type == OrderEnum::TRANS_GATE_TRAVEL && aim->data->type != SectorEntityTypeEnum::TRANS_GATE) return;
    const bool isFriendly = aim && aim->data->factionPrototype == captain.player().faction;
    if (type == OrderEnum::DEFEND && !(isFriendly && aim->isBase())) return;
    if (isAttack(type) && !_battles.mayAttack(contender(*place, *fleet), contender(*place, *aim)))
        return tellSpared(*fleet, *aim);
    record->defendTarget.clear();
    // Clients warn of the loss of protection before an attack on a base, but not before one on its defenders. There the
    // server warns: the fleet waits until the order is repeated.
    const bool isWarned = !isAttack(type) || aim->isBase() || fleet->course.holdsFire;
    fleet->course.holdsFire = false;
    fleet->course.agreed = isWarned ? captain.base().bubbleEnds : 0;
    fleet->course.joins = isAttack(type) ? _battles.battleOf(aim->id()) : "";
    _world.touch();
    switch (type) {
        case OrderEnum::RECALL:
            return sendHome(captain, *place, *fleet, aim);
        case OrderEnum::HALT:
            target = fleet->place(_sectors.tick);
            break;
        case OrderEnum::MOVE:
        case OrderEnum::REMOTE_MOVE:
            if (there == place) {
                target = place->restingPlace(*fleet, target);
                break;
            }
            fleet->course.beyond = target;
            target = place->gateNextTo(fleet->place(_sectors.tick))->place(_sectors.tick);
            break;
        case OrderEnum::DEFEND:
            record->defendTarget = aim->id();
            break;
        default:
            break;
    }
    place->order(*fleet, type, {std::round(target.x), std::round(target.y)}, _sectors.tick, aim ? aim->id() : "",
                 request.destinationSector);
}

// Orders a fleet back to the base. From another sector it leaves by `gate`, or by the nearest one if that is null or no
// gate.
void Journeys::sendHome(Account& captain, Sector& place, Body& fleet, std::shared_ptr<const Body> gate) {
    constexpr double LONGEST_TRAINING_FLIGHT = 4;  // seconds
    const BaseData& base = captain.base();
    if (inTraining(captain)) {
        const double way = distance(fleet.place(_sectors.tick), base.sectorLocation());
        fleet.speed = std::max(fleet.speed, way / LONGEST_TRAINING_FLIGHT);
    }
    if (base.sector->id == place.data->id)
        return place.order(fleet, OrderEnum::RECALL, base.sectorLocation(), _sectors.tick, base.id);
    if (!gate || gate->data->type != SectorEntityTypeEnum::TRANS_GATE)
        gate = place.gateNextTo(fleet.place(_sectors.tick));
    place.order(fleet, OrderEnum::RECALL, gate->place(_sectors.tick), _sectors.tick, gate->id(), base.sector->id);
}

void Journeys::recall(Account& captain, StarbaseRecallFleetRequest& request) {
    auto record = byID(captain.property->fleets, request.fleet);
    auto place = record && !record->sector.empty() ? _sectors.sector(record->sector) : nullptr;
    auto fleet = place ? place->find(record->id) : nullptr;
    if (!fleet) return _works.refuse(captain, request, request.fleet, "it is at home");
    if (!_battles.battleOf(fleet->id()).empty()) return _works.refuse(captain, request, request.fleet, "it fights");
    record->defendTarget.clear();
    captain.changed(record);
    sendHome(captain, *place, *fleet);
    _works.done(captain, request, record->id);
}

// The base has moved: recalled fleets fly to its new place.
void Journeys::turnHome(Account& captain) {
    for (const auto& fleet : captain.property->fleets) {
        const auto place = _sectors.sector(fleet->sector);
        const auto body = place ? place->find(fleet->id) : nullptr;
        if (body && body->moves() && body->course.order->orderType == OrderEnum::RECALL)
            sendHome(captain, *place, *body, place->find(body->course.order->targetId));
    }
}

bool Journeys::isDue(const Body& body) const {
    const int now = _sectors.tick;
    if (body.moves()) return now >= body.course.order->finishTick;
    if (body.course.is(Course::LOADS)) return now % (LOADING_INTERVAL * TICKS_A_SECOND) == 0;
    return body.speed > 0 && now >= body.restsUntil;
}

void Journeys::advance(Sector& sector) {
    const int now = _sectors.tick;
    std::vector<std::shared_ptr<Body>> due;  // a copy, as one body's action may remove others
    std::ranges::copy_if(sector.bodies, std::back_inserter(due), [this](auto& body) { return isDue(*body); });
    for (const auto& body : due) {
        if (now >= body->restsUntil && canResume(sector, *body)) resumeOrder(sector, *body);
        if (body->course.is(Course::LOADS)) load(sector, *body, LOADING_INTERVAL);
        if (body->moves() && now >= body->course.order->finishTick) arrive(sector, body);
        const bool idle = !body->moves() && body->speed > 0 && !body->raids && now >= body->restsUntil;
        // An awaited patrol stays, as fleets can't foresee where it would fly next.
        if (idle && isNPC(body->data->ownerId) && _battles.battleOf(body->id()).empty() && !sector.isAwaited(*body))
            Inhabitants::roam(sector, *body, now);
    }
}

void Journeys::arrive(Sector& place, const std::shared_ptr<Body>& body) {
    const auto order = body->course.order;
    auto captain = _world.find(body->data->ownerId);
    const bool toGoal = captain && order->orderType == OrderEnum::WAYPOINT_TRAVEL;
    // The fleet waits until the captain accepts the mission.
    if (toGoal && _missions.unheard(*captain, order->targetId)) return;
    auto target = order->targetId.empty() ? nullptr : place.find(order->targetId);
    const bool waits = captain && holdsFire(*captain, *body, order->orderType, target.get());
    if (waits != body->course.holdsFire) {
        body->course.holdsFire = waits;
        body->course.agreed = 0;
        _world.touch();
    }
    const bool isLate = captain && !body->raids && isTooLate(*body, order->orderType, target.get());
    if ((waits || isLate) && !captain->online()) return;  // until the player is back and can read why
    place.halt(*body, _sectors.tick);
    constexpr int SHORTEST_REST = 50, LONGEST_REST = 300;
    if (!body->raids) body->restsUntil = _sectors.tick + SHORTEST_REST + int(chance() * LONGEST_REST);
    auto record = captain ? byID(captain->property->fleets, body->id()) : nullptr;
    if (!record) return;
    record->sectorLocationX = body->data->locationX;
    record->sectorLocationY = body->data->locationY;
    _world.touch();
    constexpr double REACH = 50;
    // If the target has moved, or another fleet has taken the place beside it, the fleet flies on. A recalled fleet
    // needs no place beside its base, and turnHome() has already sent it after a base that has moved.
    if (target && order->orderType != OrderEnum::RECALL) {
        const Point there = place.meetingPoint(*body, *target, _sectors.tick);
        if (distance(body->place(_sectors.tick), there) > REACH)
            return place.order(*body, order->orderType, there, _sectors.tick, target->id(), order->destinationSector);
    }
    carryOut(*captain, place, body, record, *order, target.get());
}

// Carries out the order of a fleet that has arrived at its destination.
void Journeys::carryOut(Account& captain, Sector& place, const std::shared_ptr<Body>& body,
                        const std::shared_ptr<FleetData>& record, SectorOrderData& order, Body* target) {
    const bool isLate = isTooLate(*body, order.orderType, target);
    if (isLate) tellNews(captain, order.id, "TooLate", untilNextOrder(body));
    switch (isLate ? OrderEnum::HALT : order.orderType) {
        case OrderEnum::RECALL:
            if (!order.destinationSector.empty()) {
                auto home = travel(captain, place, body, order.destinationSector, captain.base().sectorLocation());
                if (auto fleet = home ? home->find(record->id) : nullptr) sendHome(captain, *home, *fleet);
                return;
            }
            place.remove(body, RemoveReasonEnum::Docked);
            return dock(captain, record, _rules);
        case OrderEnum::TRANS_GATE_TRAVEL:
            travel(captain, place, body, order.destinationSector);
            return;
        case OrderEnum::REMOTE_MOVE:
            if (auto there = travel(captain, place, body, order.destinationSector, body->course.beyond)) {
                if (auto fleet = there->find(record->id))
                    there->order(*fleet, OrderEnum::MOVE, there->restingPlace(*fleet, body->course.beyond),
                                 _sectors.tick);
                return;
            }
            break;
        case OrderEnum::WAYPOINT_TRAVEL:
            if (!target || !target->marker || target->seenBy != captain.key()) break;
            _missions.found(captain);
            _sectors.prepareErrand(captain);  // at once: other fleets that come to the same place must not count
            break;
        case OrderEnum::SALVAGE:
            body->course.order = shared(order);
            body->course.state = Course::LOADS;
            break;
        case OrderEnum::DEFEND:
            // If the target is null, the base has moved.
            if (target) _battles.join(_battles.battleOf(target->id()), contender(place, *body));
            break;
        case OrderEnum::TACKLE:
            tackle(place, *body, *target);
            break;
        case OrderEnum::ATTACK:
        case OrderEnum::FORCE_ATTACK:
            if (body->course.holdsFire) {
                body->course.order = shared(order);
                body->course.state = Course::INTERRUPTED;
                tellNews(captain, order.id, "HoldsFire", whileInterrupted(body));
            } else {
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
Sector* Journeys::travel(Account& captain, Sector& from, const std::shared_ptr<Body>& body,
                         const std::string& destination, std::optional<Point> goal) {
    auto to = _sectors.sector(destination);
    if (!to || to.get() == &from) return nullptr;
    from.remove(body, RemoveReasonEnum::TransgateTravel);
    auto record = byID(captain.property->fleets, body->id());
    const auto errand = _sectors.errandIn(*to, captain);
    if (!goal) goal = errand ? errand->place(_sectors.tick) : to->middleFor(captain);
    comeOut(captain, *record, destination, to->gateNextTo(*goal)->place(_sectors.tick));
    if (destination != captain.base().sector->id && !std::ranges::count(captain.visited, destination)) {
        captain.visited.push_back(destination);
        captain.addScore("SectorsVisited", 1);
    }
    captain.changed(record);
    captain.tell("travel");
    _sectors.showFleet(captain, *record);
    return to.get();
}

// Moves cargo from a wreck into a fleet, as much as its loading speed allows in so many seconds. Loading ends when the
// hold is full or the wreck is empty.
void Journeys::load(Sector& place, Body& fleet, double seconds) {
    constexpr double PACE = 10;  // goods per second for each point of a fleet's loading speed
    Account& captain = *_world.find(fleet.data->ownerId);
    const auto record = byID(captain.property->fleets, fleet.id());
    const auto wreck = place.find(fleet.course.order->targetId);
    const double room = record->cargoCapacity - record->currentCargo;
    const double taken = wreck ? std::floor(std::min({wreck->cargo, room, seconds * PACE * record->loadSpeed})) : 0;
    if (taken <= 0) {
        // Another fleet has emptied the wreck since this one arrived.
        if (!wreck && record->currentCargo == 0)
            tellNews(captain, fleet.course.order->id, "TooLate", untilNextOrder(shared(fleet)));
        fleet.course.order = nullptr;
        return;
    }
    wreck->cargo -= taken;
    record->currentCargo += taken;
    captain.addScore("ResourcesSalvaged", taken);
    captain.changed(record);
    _world.touch();
    place.show(fleet, record->currentHealth, record->currentCargo);
    captain.tell("salvage");
    if (wreck->cargo >= 1) return;
    place.remove(wreck, RemoveReasonEnum::Destroyed);
    fleet.course.order = nullptr;  // after a restart, the order would seem to come too late
}

// Whether an attack has to wait for a new order, or for the end of the captain's protection. Attacking a base or its
// defenders ends the protection of the captain's own base; but the captain has only agreed to lose the protection that
// existed when the order was given.
bool Journeys::holdsFire(const Account& captain, const Body& fleet, OrderEnum order, const Body* target) const {
    if (!isAttack(order) || fleet.raids || isTooLate(fleet, order, target)) return false;
    const double protection = captain.base().bubbleEnds;
    return (target->isBase() || _battles.defendedBase(target->id())) && protection > Clock::epoch() &&
           protection != fleet.course.agreed;
}

// Whether the order's target has gone, or no longer fights in the battle that the attack was ordered to join. Without
// that battle, the fleet might face the enemy alone. An order to scramble engines also comes too late if the target
// defends a base by now: joining that battle would be an attack on the base.
bool Journeys::isTooLate(const Body& fleet, OrderEnum order, const Body* target) const {
    if (!needsTarget(order)) return false;
    if (!target || (order == OrderEnum::TACKLE && _battles.defendedBase(target->id()))) return true;
    return !fleet.course.joins.empty() && _battles.battleOf(target->id()) != fleet.course.joins;
}

void Journeys::attack(Sector& sector, Body& fleet, Body& target) {
    const Contender attacker = contender(sector, fleet), defender = contender(sector, target);
    if (!attacker.player || !defender.player || attacker.player->faction == defender.player->faction) return;
    if (!_battles.mayAttack(attacker, defender))  // levels and battles may have changed on the way
        return tellSpared(fleet, target);
    interrupt(sector, target);
    if (const std::string battle = _battles.battleOf(target.id()); !battle.empty())
        _battles.join(battle, attacker);  // tells the captain if there is no room
    else if (_battles.begin(*sector.data, attacker, defender))
        callDefenders(sector, target);
    else
        tellSpared(fleet, target);
}

void Journeys::tellSpared(const Body& fleet, const Body& target) {
    const auto captain = _world.find(fleet.data->ownerId);
    if (captain && !fleet.raids)
        tellNews(*captain, fleet.id() + "." + target.id(), "Spared", untilNextOrder(shared(fleet)));
}

// Scrambles the target's engines, which stops the target for half a minute, whatever its captain orders. A fleet of the
// server is also attacked at once. A captain's fleet isn't, as the rules may forbid the attack. If the target already
// fights, the fleet joins the battle.
void Journeys::tackle(Sector& sector, Body& fleet, Body& target) {
    constexpr int STANDS = 30 * TICKS_A_SECOND;
    const auto hunter = contender(sector, fleet).player, prey = contender(sector, target).player;
    if (!hunter || !prey || hunter->faction == prey->faction || target.speed == 0) return;
    if (prey->isNPC || !_battles.battleOf(target.id()).empty()) return attack(sector, fleet, target);
    if (inTraining(*_world.find(prey->id))) return tellSpared(fleet, target);
    interrupt(sector, target);
    target.restsUntil = target.scrambledUntil = _sectors.tick + STANDS;
}

// Stops a body where it is. A captain's fleet keeps its order; canResume() tells when it goes on.
void Journeys::interrupt(Sector& sector, Body& body) {
    const auto order = body.course.order;
    const auto captain = _world.find(body.data->ownerId);
    sector.stop(body, _sectors.tick);
    const bool resumes = captain && byID(captain->property->fleets, body.id());
    body.course.order = resumes ? order : nullptr;
    body.course.state = Course::INTERRUPTED;
}

// Whether nothing but the fleet's rest keeps it from its interrupted order. A fleet that holds its fire also resumes
// the order after its captain's next login: it arrives once more, and so the captain is told again why it waits.
bool Journeys::canResume(const Sector& sector, const Body& fleet) const {
    if (!fleet.course.is(Course::INTERRUPTED) || !_battles.battleOf(fleet.id()).empty()) return false;
    const Account& captain = *_world.find(fleet.data->ownerId);
    const SectorOrderData& order = *fleet.course.order;
    const auto target = sector.find(order.targetId);
    if (!target && needsTarget(order.orderType)) return captain.online();  // the order ends with news
    return !fleet.course.holdsFire || !wasTold(captain, order.id) ||
           !holdsFire(captain, fleet, order.orderType, target.get());
}

void Journeys::resumeOrder(Sector& sector, Body& fleet) {
    const auto order = std::exchange(fleet.course.order, nullptr);
    const auto target = order->targetId.empty() ? nullptr : sector.find(order->targetId);
    Account& captain = *_world.find(fleet.data->ownerId);
    if (order->orderType == OrderEnum::RECALL) return sendHome(captain, sector, fleet, target);
    // A retreat from battle has cleared defendTarget. If the base has moved away, endDefence() tells the captain.
    if (order->orderType == OrderEnum::DEFEND)
        byID(captain.property->fleets, fleet.id())->defendTarget = order->targetId;
    if (!target && !order->targetId.empty()) {  // the target has gone
        fleet.course = {};
        if (needsTarget(order->orderType)) tellNews(captain, order->id, "TooLate", untilNextOrder(shared(fleet)));
        return;
    }
    const Point there = target ? sector.meetingPoint(fleet, *target, _sectors.tick)
                               : Point{order->targetLocationX, order->targetLocationY};
    sector.order(fleet, order->orderType, there, _sectors.tick, order->targetId, order->destinationSector);
}

// A battle has begun, or its parties have changed: stops its fleets.
void Journeys::onBattle(const std::string& sectorID, const std::shared_ptr<SectorBattleData>& battle) {
    const auto sector = _sectors.sector(sectorID);
    if (!sector) return;
    sector->mark(battle);
    const auto& fleets = battle->participantFleets;
    for (const std::string& fleet : fleets) {  // stops them here, too: the training's battle begins without attack()
        const auto body = sector->find(fleet);
        if (!body) continue;
        interrupt(*sector, *body);
        // This battle carries out an order to attack one of its fleets: after a retreat it must not be resumed.
        const auto order = body->course.order;
        if (order && std::ranges::count(fleets, order->targetId)) body->course.order = nullptr;
    }
}

// The fleet is damaged and alone after its retreat: it doesn't resume an attack by itself.
void Journeys::onRetreat(const std::string& sectorID, const std::string& fleet) {
    const auto sector = _sectors.sector(sectorID);
    const auto body = sector ? sector->find(fleet) : nullptr;
    const auto order = body ? body->course.order : nullptr;
    if (order && (isAttack(order->orderType) || order->orderType == OrderEnum::TACKLE)) body->course.order = nullptr;
}

// Removes the fleets that were destroyed. Those that have survived join the siege of the base that they defend, if
// there is one.
void Journeys::onBattleEnd(const BattleEnd& end) {
    const auto sector = _sectors.sector(end.sector);
    if (!sector) return;
    sector->end(end.battle);
    for (const BattleEnd::Fate& fate : end.fates) {
        const auto body = sector->find(fate.body);
        if (!body || body->data->type != SectorEntityTypeEnum::FLEET) continue;
        body->ships = fate.ships;
        if (fate.health <= 0) {
            sector->remove(body, RemoveReasonEnum::Destroyed);
            continue;
        }
        sector->show(*body, fate.health, body->data->cargo);
        const auto captain = _world.find(body->data->ownerId);
        const auto record = captain ? byID(captain->property->fleets, body->id()) : nullptr;
        const auto base = record ? sector->find(record->defendTarget) : nullptr;
        if (base && !body->course.order) defend(*sector, *body, *base);
    }
}

// A fleet that defends a base joins the base's battle at one of three moments: here, if it is waiting beside the base
// when the battle begins; in carryOut(), when it arrives there; or in onBattleEnd(), when it has survived another
// battle.
void Journeys::callDefenders(Sector& sector, const Body& base) {
    for (const auto& captain : _world.captains) {
        for (const auto& fleet : captain->property->fleets) {
            auto body = fleet->defendTarget == base.id() ? sector.find(fleet->id) : nullptr;
            if (body && !body->course.order) defend(sector, *body, base);  // else the fleet is still on its way
        }
    }
}

// Joins the siege of the base, if there is one. The base may have moved within the sector: then the fleet follows it.
void Journeys::defend(Sector& sector, Body& fleet, const Body& base) {
    constexpr double FARTHEST = 450;  // greatest distance between a base and the places where fleets meet it
    const std::string battle = _battles.battleOf(base.id());
    if (battle.empty() || !_battles.battleOf(fleet.id()).empty()) return;
    if (distance(fleet.place(_sectors.tick), base.place(_sectors.tick)) > FARTHEST)
        sector.send(fleet, OrderEnum::DEFEND, base, _sectors.tick);
    else
        _battles.join(battle, contender(sector, fleet));
}

void Journeys::everySecond() {
    for (const auto& captain : _world.captains)
        if (captain->online()) endDefence(*captain);
}

// Ends the defence of bases that have moved to another sector.
void Journeys::endDefence(Account& captain) {
    for (const auto& fleet : captain.property->fleets) {
        const std::string& base = fleet->defendTarget;
        const auto owner = _world.ownerOf(base);
        if (!owner || owner->base().sector->id == fleet->sector) continue;
        const auto place = _sectors.sector(fleet->sector);
        const auto body = place ? place->find(fleet->id) : nullptr;
        if (body) {
            place->stop(*body, _sectors.tick);
            tellNews(captain, base + "." + owner->base().sector->id, "Deserted", untilNextOrder(body));
        }
        fleet->defendTarget.clear();
        captain.changed(fleet);
        captain.tell("defence");
        _world.touch();
    }
}

template <class Visit>
void Journeys::forEachFleet(Visit visit) const {
    for (const auto& captain : _world.captains)
        for (const auto& fleet : captain->property->fleets) {
            const auto place = _sectors.sector(fleet->sector);
            if (const auto body = place ? place->find(fleet->id) : nullptr) visit(*place, body, *fleet);
        }
}

void Journeys::keep() {
    _world.courses.clear();
    forEachFleet([this](Sector&, const std::shared_ptr<Body>& body, FleetData& record) {
        record.sectorLocationX = body->data->locationX;
        record.sectorLocationY = body->data->locationY;
        if (body->course.order) keepOrder(*body);
    });
}

void Journeys::keepOrder(const Body& fleet) {
    Course& course = _world.courses.emplace_back(fleet.course);
    int ends = _sectors.tick;  // also of a fleet that loads cargo
    if (fleet.moves())
        ends = course.order->finishTick;
    else if (course.is(Course::INTERRUPTED))
        ends = std::max(ends, fleet.restsUntil);
    course.ends = Clock::epoch() + (ends - _sectors.tick) * Sectors::TICK;
}

void Journeys::resume() {
    for (const Course& course : std::exchange(_world.courses, {}))
        forEachFleet([&](Sector&, const std::shared_ptr<Body>& fleet, FleetData&) {
            if (fleet->id() == course.order->entityId) restoreOrder(*fleet, course);
        });
    // Orders may lead to a mission's target. All are restored first, as they decide whether an old target stays.
    forEachFleet([this](Sector&, const std::shared_ptr<Body>& fleet, FleetData&) {
        if (fleet->course.order) _sectors.prepareErrand(*_world.find(fleet->data->ownerId));
    });
    catchUp(std::numeric_limits<int>::min(), _sectors.tick);
}

// Gives a fleet its saved order back. The order may have begun or even ended before the first tick: catchUp() completes
// it.
void Journeys::restoreOrder(Body& fleet, const Course& course) {
    const auto order = course.order;
    constexpr double LONGEST = 1e9;  // ticks, about three years: more might not fit into an int
    const int length = order->finishTick - order->issuedTick;
    const double left = (course.ends - Clock::epoch()) / Sectors::TICK;
    const int ends = _sectors.tick + int(std::clamp(left, -LONGEST, double(length)));
    fleet.course = course;
    if (course.is(Course::INTERRUPTED) || !_battles.battleOf(fleet.id()).empty()) {
        fleet.course.state = Course::INTERRUPTED;
        fleet.restsUntil = ends;
        return;
    }
    order->finishTick = ends;
    order->issuedTick = ends - length;
}

// Each step begins when the one before has ended.
void Journeys::catchUp(int since, int now) {
    auto dueAt = [](const Body& body) { return body.moves() ? body.course.order->finishTick : body.restsUntil; };
    std::set<std::shared_ptr<SectorOrderData>> waiting;  // orders that wait for their captain at the destination
    for (_sectors.tick = since;;) {
        Sector* there = nullptr;
        std::shared_ptr<Body> next;
        forEachFleet([&](Sector& place, const std::shared_ptr<Body>& body, FleetData&) {
            const bool goesOn = body->moves() ? !waiting.contains(body->course.order) : canResume(place, *body);
            if (!goesOn || dueAt(*body) > now) return;
            if (next && dueAt(*next) <= dueAt(*body)) return;
            next = body;
            there = &place;
        });
        if (!next) break;
        const auto order = next->course.order;
        _sectors.tick = std::max(_sectors.tick, dueAt(*next));
        if (!next->moves()) {
            resumeOrder(*there, *next);
            continue;
        }
        arrive(*there, next);
        if (next->course.order == order) waiting.insert(order);
    }
    _sectors.tick = now;
    forEachFleet([&](Sector& place, const std::shared_ptr<Body>& body, FleetData&) {
        if (!body->course.is(Course::LOADS)) return;
        const int seconds = (now - std::max(since, body->course.order->finishTick)) / TICKS_A_SECOND;
        if (seconds >= LOADING_INTERVAL) load(place, *body, seconds);
    });
}
