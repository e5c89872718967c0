#include "server/sector/Sector.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/Fields.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "model/Simulation.h"
#include "model/prototype/PrototypeModel.h"
#include "server/Rules.h"
#include "server/battle/Crews.h"

namespace {

constexpr int TICK = 1000 / Simulation::TICKS_A_SECOND;  // milliseconds
constexpr double APART = 100;                            // distance of fleets that lie side by side

// The places of a row of fleets: 0 is in the middle, the others on either side in turn, first on that of `apart`.
Point placeInRow(Point middle, int number, double apart = APART) {
    return {middle.x + apart * ((number + 1) / 2) * (number % 2 ? 1 : -1), middle.y};
}

// Whether the body is a fleet that lies at this place, or is on its way there.
bool takes(const Body& body, Point place) {
    return body.data->type == SectorEntityTypeEnum::FLEET && distance(body.destination(), place) < APART / 2;
}

std::shared_ptr<RemovedObjectData> removal(const std::string& id, RemoveReasonEnum reason) {
    auto removed = make<RemovedObjectData>();
    removed->id = id;
    removed->reason = reason;
    return removed;
}

}  // namespace

void Course::fields(Fields& f, int version) {
    constexpr double HOLDS_FIRE = -1;  // stored in place of `agreed`
    if (f.reads()) order = make<SectorOrderData>();
    order->fields(f);
    f.i64(ends);
    f.f32(beyond.x);
    f.f32(beyond.y);
    if (version >= 8) {
        double consent = holdsFire ? HOLDS_FIRE : agreed;
        f.i64(consent);
        holdsFire = consent == HOLDS_FIRE;
        agreed = holdsFire ? 0 : consent;
    }
    if (version >= 10) {
        bool interrupted = state == INTERRUPTED;
        f.flag(interrupted);
        if (interrupted) state = INTERRUPTED;
    }
    if (version >= 11) f.str(joins);
}

Point Body::place(int tick) const {
    if (!moves()) return data->location();
    const SectorOrderData& order = *course.order;
    const double length = std::max(1, order.finishTick - order.issuedTick);
    const double share = std::clamp((tick - order.issuedTick) / length, 0.0, 1.0);
    return {order.originLocationX + share * (order.targetLocationX - order.originLocationX),
            order.originLocationY + share * (order.targetLocationY - order.originLocationY)};
}

Point Body::destination() const {
    return moves() ? Point{course.order->targetLocationX, course.order->targetLocationY} : data->location();
}

bool Body::isBase() const {
    return data->type == SectorEntityTypeEnum::BASE;
}

// Repairs all surviving ships alike. Once they are whole, the fallen are replaced, by ships that are repaired in the
// same way.
double Body::mend(double share) {
    if (ships.empty()) return std::min(1.0, data->currentHealthPct + share);
    const bool whole = std::ranges::all_of(ships, [](double health) { return health <= 0 || health >= 1; });
    double sum = 0;
    for (double& health : ships) {
        if (health > 0 || whole) health = std::min(1.0, health + share);
        sum += health;
    }
    return sum / double(ships.size());
}

void Body::fields(Fields& f) {
    data->fields(f);
    f.str(seenBy);
    f.f32(speed);
    f.i64(cargo);
    f.list(ships, [&](double& health) { f.f32(health); });
    bool marked = marker != nullptr;
    f.flag(marked);
    if (marked && !marker) marker = make<SectorObjectiveData>();
    if (marked) marker->fields(f);
}

Sector::Sector(std::shared_ptr<SectorData> data, const Rules& rules)
    : data(std::move(data)),
      size(rules.tables.getSectorPrototypeByName(this->data->prototype)->getValue("width").number()) {}

std::shared_ptr<Body> Sector::find(const std::string& id) const {
    auto found = std::ranges::find(bodies, id, [](auto& body) -> const std::string& { return body->id(); });
    return found == bodies.end() ? nullptr : *found;
}

std::shared_ptr<Body> Sector::gateNextTo(Point place) const {
    auto way = [=](auto& body) {
        return body->data->type == SectorEntityTypeEnum::TRANS_GATE ? distance(body->data->location(), place)
                                                                    : std::numeric_limits<double>::infinity();
    };
    return *std::ranges::min_element(bodies, {}, way);  // each sector has gates
}

bool Sector::isAwaited(const Body& body) const {
    return std::ranges::any_of(
        bodies, [&](auto& fleet) { return fleet->course.order && fleet->course.order->targetId == body.id(); });
}

std::shared_ptr<PlayerVO> Sector::ownerOf(const Body& body) const {
    auto owner = std::ranges::find(players, body.data->ownerId, &PlayerVO::id);
    return owner == players.end() ? nullptr : *owner;
}

Point Sector::middleFor(const Account& captain) const {
    const BaseData& base = captain.base();
    return base.sector->id == data->id ? base.sectorLocation() : Point{size / 2, size / 2};
}

// The place lies beside a fleet, and below all else, so that the names of both can be read and both be clicked. The
// target's movement until then is considered.
Point Sector::meetingPoint(const Body& fleet, const Body& target, int tick) const {
    constexpr int CLOSER = 5;
    constexpr double BELOW = 22, BEFORE = 95;
    // A fleeing fleet that is so near counts as caught: a hunter of the same speed would never get beside it.
    constexpr double CAUGHT = 250;
    const Point from = fleet.place(tick);
    Point meeting = target.place(tick);
    const bool flees = target.data->type == SectorEntityTypeEnum::FLEET && target.moves();
    if (flees && distance(from, meeting) <= CAUGHT) return from;
    for (int i = 0; i < CLOSER; ++i) {
        const double seconds = distance(from, meeting) / fleet.speed;
        meeting = target.place(tick + int(seconds * Simulation::TICKS_A_SECOND));
    }
    if (target.data->type == SectorEntityTypeEnum::FLEET) return freePlace(fleet, target, meeting, 1);
    const Point before{meeting.x, meeting.y + (target.isBase() ? BEFORE : BELOW)};
    // Fleets go on from a gate at once, and need no place of their own.
    if (target.data->type == SectorEntityTypeEnum::TRANS_GATE) return before;
    return freePlace(fleet, target, before, 0);
}

// A place for the fleet in the row around `middle` where no other fleet is or will arrive: fleets at the same target
// lie side by side, or one would cover the other. A fleet that is at such a place already stays there. With `first` 1
// the middle stays free.
Point Sector::freePlace(const Body& fleet, const Body& target, Point middle, int first) const {
    constexpr int PLACES_IN_ROW = 9;  // more fleets can't fight there
    std::vector<Point> places;
    for (int i = first; i < PLACES_IN_ROW; ++i) places.push_back(placeInRow(middle, i));
    auto isFree = [&](Point place) {
        return std::ranges::none_of(bodies, [&](auto& other) {
            return other->id() != fleet.id() && other->id() != target.id() && takes(*other, place);
        });
    };
    auto isHere = [&](Point place) { return distance(fleet.destination(), place) < APART / 2 && isFree(place); };
    auto found = std::ranges::find_if(places, isHere);
    if (found == places.end()) found = std::ranges::find_if(places, isFree);
    return found == places.end() ? places.back() : *found;
}

Point Sector::restingPlace(const Body& fleet, Point place) const {
    auto fleetAt = [&](Point one) {
        const auto found = std::ranges::find_if(bodies, [&](auto& body) {
            return body->id() != fleet.id() && !isNPC(body->data->ownerId) && takes(*body, one);
        });
        return found == bodies.end() ? nullptr : *found;
    };
    const auto other = fleetAt(place);
    if (!other) return place;
    const Point middle = other->destination();
    for (int i = 1; i < 2 * int(bodies.size()); ++i) {
        const Point next = placeInRow(middle, i, place.x < middle.x ? -APART : APART);
        if (next.x >= 0 && next.x <= size && !fleetAt(next)) return next;
    }
    return place;
}

void Sector::meet(const std::shared_ptr<PlayerVO>& player) {
    auto known = std::ranges::find(players, player->id, [](auto& one) { return one->id; });
    if (known != players.end()) {
        PlayerVO& before = **known;
        // Levels are computed only if the experience has changed.
        const bool sameLevel = before.xp == player->xp || before.level() == player->level();
        before.xp = player->xp;
        if (sameLevel && before.name == player->name && before.allianceName == player->allianceName) return;
        for (const auto& body : bodies)
            if (body->isBase() && body->data->ownerId == player->id) body->data->level = player->level();
        players.erase(known);
    }
    players.push_back(player);
    _news->players.push_back(player);
}

void Sector::add(const std::shared_ptr<Body>& body) {
    bodies.push_back(body);
    _visibility[body->id()] = {body->data->ownerId, body->seenBy};
    if (body->marker)
        _news->objectives.push_back(body->marker);
    else
        _news->entities.push_back(body->data);
}

void Sector::putBack(const std::shared_ptr<Body>& body) {
    // Removes the body that Inhabitants has just created under the same id.
    std::erase_if(bodies, [&](auto& other) { return other->id() == body->id(); });
    add(body);
}

void Sector::remove(const std::shared_ptr<Body>& body, RemoveReasonEnum reason) {
    std::erase(bodies, body);
    (body->marker ? _news->removedObjectives : _news->removedEntities).push_back(removal(body->id(), reason));
}

void Sector::order(Body& body, OrderEnum type, Point target, int tick, const std::string& targetID,
                   const std::string& destination) {
    const Point from = body.place(tick);
    body.data->setLocation(from);
    const double seconds = distance(from, target) / body.speed;
    auto order = make<SectorOrderData>();
    order->id = body.id() + ".order" + std::to_string(tick);
    order->entityId = body.id();
    order->orderType = type;
    order->issuedTick = tick;
    order->finishTick = tick + std::max(1, int(std::ceil(seconds * Simulation::TICKS_A_SECOND)));
    order->originLocationX = from.x;
    order->originLocationY = from.y;
    order->targetLocationX = target.x;
    order->targetLocationY = target.y;
    order->targetId = targetID;
    order->destinationSector = destination;
    body.course.order = order;
    body.course.state = tick < body.scrambledUntil ? Course::INTERRUPTED : Course::MOVES;
    if (body.moves()) _news->orders.push_back(order);
}

void Sector::send(Body& fleet, OrderEnum type, const Body& target, int tick) {
    order(fleet, type, meetingPoint(fleet, target, tick), tick, target.id());
}

void Sector::halt(Body& body, int tick) {
    body.data->setLocation(body.place(tick));
    body.course.order = nullptr;
}

void Sector::stop(Body& body, int tick) {
    if (!body.moves()) return;
    order(body, OrderEnum::HALT, body.place(tick), tick);
    halt(body, tick);
}

void Sector::show(Body& body, double health, double cargo, bool isProtected) {
    SectorEntityData& seen = *body.data;
    if (seen.currentHealthPct == health && seen.cargo == cargo && seen.bubbled == isProtected) return;
    seen.currentHealthPct = health;
    seen.cargo = cargo;
    seen.bubbled = isProtected;
    auto update = make<SectorEntityUpdateData>();
    update->id = body.id();
    update->bubbled = isProtected;
    update->cargo = cargo;
    update->currentHealthPct = health;
    update->baseRatingTech = seen.baseRatingTech;
    _news->entityUpdates.push_back(update);
}

void Sector::mark(const std::shared_ptr<SectorBattleData>& battle) {
    for (Battles* told : {&_battles, &_news->battles})
        if (!std::ranges::count(*told, battle)) told->push_back(battle);
}

void Sector::end(const std::string& battle) {
    std::erase_if(_battles, [&](auto& one) { return one->id == battle; });
    _news->removedBattles.push_back(removal(battle, RemoveReasonEnum::BattleEnded));
}

// Sets `joinable` for that captain: his faction must fight in the battle already, and its side must have room.
const Sector::Battles& Sector::asSeenBy(const Account& captain, const Battles& battles) const {
    for (const auto& battle : battles) {
        const auto allies = std::ranges::count_if(battle->participantPlayers, [&](const std::string& id) {
            auto player = std::ranges::find(players, id, &PlayerVO::id);
            return player != players.end() && (*player)->faction == captain.player().faction;
        });
        const auto base = find(battle->participantBase);
        const bool isOwnBase = base && base->data->factionPrototype == captain.player().faction;
        battle->joinable =
            allies > 0 && allies < battle->maxPlayersPerFaction + isOwnBase;  // the base doesn't take a fleet's place
    }
    return battles;
}

// Sends the whole sector to a captain. The part with his own bodies comes first, as it names the sector.
void Sector::enter(Account& captain, int tick) {
    leave(captain);
    SectorAlwaysVisibleBaselineResponse own;
    SectorBaselineResponse near;
    own.sector = data;
    own.players = players;
    near.tick = tick;
    near.timeStep = TICK;
    near.battles = asSeenBy(captain, _battles);
    for (const auto& body : bodies) {
        if (!body->seenBy.empty() && body->seenBy != captain.key()) continue;
        if (body->marker) {
            own.objectives.push_back(body->marker);
            continue;
        }
        const bool mine = body->data->ownerId == captain.key();
        (mine ? own.entities : near.entities).push_back(body->data);
        if (body->moves()) (mine ? own.orders : near.orders).push_back(body->course.order);
    }
    captain.send(own);
    captain.send(near);
    _visitors.push_back({&captain, captain.link});
}

void Sector::leave(const Account& captain) {
    std::erase_if(_visitors, [&](const Visitor& visitor) { return visitor.captain == &captain; });
}

void Sector::dropGoneVisitors() {
    std::erase_if(_visitors, [](const Visitor& visitor) { return visitor.captain->link != visitor.link; });
}

void Sector::tellAll(int tick) {
    dropGoneVisitors();
    for (const Visitor& visitor : std::vector(_visitors)) enter(*visitor.captain, tick);
}

// Each captain gets one message about his own bodies, and another one about all others, which also sets his client's
// clock.
void Sector::tell(int tick) {
    dropGoneVisitors();
    auto news = std::exchange(_news, make<News>());
    for (const Visitor& visitor : _visitors) {
        Account* captain = visitor.captain;
        SectorUpdateResponse near;
        News own;
        near.tick = own.tick = tick;
        near.timeStep = own.timeStep = TICK;
        auto split = [&](const auto& all, auto& mine, auto& others, auto idOf) {
            for (const auto& one : all) {
                const Visibility& body = _visibility[idOf(*one)];
                if (body.seenBy.empty() || body.seenBy == captain->key())
                    (body.owner == captain->key() ? mine : others).push_back(one);
            }
        };
        auto id = [](const auto& one) -> const std::string& { return one.id; };
        split(news->entities, own.entities, near.entities, id);
        split(news->removedEntities, own.removedEntities, near.removedEntities, id);
        split(news->entityUpdates, own.entityUpdates, near.entityUpdates, id);
        split(news->orders, own.orders, near.orders,
              [](const auto& one) -> const std::string& { return one.entityId; });
        auto marked = [](const auto& one) -> const std::string& { return one.missionKey; };
        split(news->objectives, own.objectives, own.objectives, marked);
        split(news->removedObjectives, own.removedObjectives, own.removedObjectives, id);
        near.battles = asSeenBy(*captain, news->battles);
        near.removedBattles = news->removedBattles;
        own.players = news->players;
        const bool silent = own.players.empty() && own.entities.empty() && own.removedEntities.empty() &&
                            own.entityUpdates.empty() && own.orders.empty() && own.objectives.empty() &&
                            own.removedObjectives.empty();
        if (!silent) captain->send(own);
        captain->send(near);
    }
    for (const auto& removed : news->removedEntities) _visibility.erase(removed->id);
    for (const auto& removed : news->removedObjectives) _visibility.erase(removed->id);
}
