/*
 * Builds the sectors and keeps the bodies in them in line with captains' accounts, missions and
 * saved data. At the start resume() has to run before the first tick: it puts saved bodies in
 * place of freshly settled ones, then showCaptains() adds bases and fleets. After that SectorClock
 * has showCaptains() copy the accounts to the bodies in each tick, while everySecond() looks after
 * the mission targets. A base move changes only the account, and the body follows in later ticks.
 * `_homes` holds the sector in which a base was last shown, `_visited` the one that a captain has
 * connected to.
 */
#include "server/sector/Sectors.h"

#include <algorithm>
#include <cmath>

#include "enum/RemoveReasonEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "server/Docks.h"
#include "server/Galaxy.h"
#include "server/battle/Crews.h"
#include "service/server/incoming/ProxyResponses.h"

namespace {

// The body of a captain's base or fleet, without a place.
std::shared_ptr<Body> bodyOf(const Account& captain, const std::string& id, SectorEntityTypeEnum type) {
    auto body = make<Body>();
    body->data->id = id;
    body->data->type = type;
    body->data->ownerId = captain.key();
    body->data->factionPrototype = captain.player().faction;
    return body;
}

// Whether Inhabitants replaces the body when it is gone: a wreck, a patrol or a trader.
bool isReplaced(const Body& body) {
    // Raiders are left out although the server owns some of them, and so are bodies that only one
    // captain sees: those belong to his mission.
    const bool roams = isNPC(body.data->ownerId) && !body.raids;
    return body.seenBy.empty() && (roams || body.data->type == SectorEntityTypeEnum::DERELICT);
}

bool isCaptainsFleet(const std::shared_ptr<Body>& body) {
    return body->data->type == SectorEntityTypeEnum::FLEET && !isNPC(body->data->ownerId) && !body->raids;
}

// Whether the body suits the errand: a newer server may have changed the story. Older ones also chose patrols that were
// too strong for all fleets that the captain has had. The present fleets don't decide, as the target itself may have
// damaged them.
bool suits(const Body& body, const Errand& errand, const Account& captain) {
    const std::string what = body.marker ? body.marker->asset : kindOfNPC(body.data->ownerId);
    // The higher limit counts: with an errand of level 12 and a beatable level of 9, a target of
    // level 12 suits and one of level 13 doesn't.
    const double highest = std::max(double(errand.level), BEATABLE * captain.score("HighestFleet"));
    return what.ends_with(errand.target) && body.data->level <= highest;
}

// Whether the target of an earlier step may stay for a fleet that is on its way to it. As any patrol counts, another
// fleet may have beaten one meanwhile. False if the next errand needs another target.
bool mayStay(const Body& target, const Errand& next) {
    const bool needsOther = !next.target.empty() && next.target != "Patrol";
    return !needsOther && kindOfNPC(target.data->ownerId) == "Patrol";
}

}  // namespace

Sectors::Sectors(Desk& desk, Rules& rules, Works& works, World& world, Missions& missions, Battles& battles)
    : _rules(rules), _works(works), _world(world), _missions(missions), _battles(battles), _inhabitants(rules) {
    desk.take(this, &Sectors::connect);
    desk.take(this, &Sectors::baseline);
    desk.take(this, &Sectors::look);
    desk.take(this, &Sectors::moveToPlayer);
    desk.take(this, &Sectors::moveToGate);
    for (const auto& data : allSectors(rules)) {
        // Each sector is settled as if it were new. The saves are applied only in resume(), where
        // bringBack() clears the settlers that saved bodies replace.
        _sectors.push_back(std::make_shared<Sector>(data, rules));
        _inhabitants.settle(*_sectors.back());
    }
    missions.onAccept.add(on<&Sectors::prepareErrand>(this));  // at once: players look for the target
    world.onSave.add(on<&Sectors::keep>(this));
    world.onClockSet.add(on<&Sectors::moveTimes>(this));
}

// Null if no sector has this id. Callers rely on that to turn down unknown ids in requests, saves
// and errands.
std::shared_ptr<Sector> Sectors::sector(const std::string& id) const {
    auto found = std::ranges::find(_sectors, id, [](auto& sector) { return sector->data->id; });
    return found == _sectors.end() ? nullptr : *found;
}

// Rebuilds the list of saved bodies from scratch. The entries share the live bodies instead of
// copying them.
void Sectors::keep() {
    _world.bodies.clear();
    for (const auto& place : _sectors) {
        place->explored |= std::ranges::any_of(place->bodies, isCaptainsFleet);
        for (const auto& body : place->bodies) {
            // Mission targets are saved in any sector, but patrols, traders and wrecks only in
            // explored ones. The rest is skipped, such as bases and captains' fleets, which
            // showCaptains() creates again from the accounts.
            if (body->seenBy.empty() && !(place->explored && isReplaced(*body))) continue;
            auto& saved = *_world.bodies.emplace_back(make<SavedBody>());
            saved.sector = place->data->id;
            // While a body moves, its data still holds the place where the order began, and orders
            // aren't saved with it. So the present place is stored separately, and bringBack()
            // sets it.
            saved.place = body->place(tick);
            saved.body = body;
            if (auto owner = place->ownerOf(*body)) saved.owner = owner;
        }
    }
}

// Shifts the agreed ends of protection along with the clock. A 0 must stay 0, as it means that
// nothing was agreed: with a shift of 2000, 5000 becomes 7000.
void Sectors::moveTimes(double milliseconds) {
    for (const auto& place : _sectors)
        for (const auto& body : place->bodies)
            if (double& agreed = body->course.agreed; agreed > 0) agreed += milliseconds;
}

// The order matters. Fleets from battles come after the saved bodies, since they replace those
// with the same id. The captains' fleets come to rest before showCaptains(), as showFleet() reads
// a fleet's location only when it creates the body.
void Sectors::resume() {
    for (const auto& saved : std::exchange(_world.bodies, {})) bringBack(*saved);
    for (const auto& battle : _battles.resume())
        if (!battle->simulated()) bringBack(*battle);
    for (const auto& captain : _world.captains)
        for (const auto& fleet : captain->property->fleets)
            if (_battles.battleOf(fleet->id).empty()) comeToRest(*captain, *fleet, _rules);
    showCaptains();
}

void Sectors::bringBack(const SavedBody& saved) {
    const auto place = sector(saved.sector);
    const auto& body = saved.body;
    const auto captain = _world.find(body->seenBy);
    if (!place || (captain && !isWanted(*body, *captain))) return;
    // The first shared body that returns to a sector clears the new patrols, traders and wrecks.
    // The exchange makes this happen once: if three patrols were saved, the second and third find
    // `explored` set, and the first one survives.
    if (body->seenBy.empty() && !std::exchange(place->explored, true))
        std::erase_if(place->bodies, [](auto& settler) { return isReplaced(*settler); });
    body->data->setLocation(saved.place);
    if (!saved.owner->id.empty()) place->meet(saved.owner);
    place->putBack(body);
}

// Whether the saved target of the captain's mission stays after a restart. Journeys restores the fleets' orders later,
// so this looks at the saved ones.
bool Sectors::isWanted(const Body& target, const Account& captain) const {
    const Errand errand = _missions.errand(captain);
    // For the errand's own target this decides alone. If it no longer suits it is dropped, and
    // prepareErrand() creates another one.
    if (target.id() == errand.id) return suits(target, errand, captain);
    // Needs an order in each saved course; Course::fields() creates one when it reads.
    auto leadsThere = [&](const Course& course) { return course.order->targetId == target.id(); };
    return mayStay(target, errand) && std::ranges::any_of(_world.courses, leadsThere);
}

// Puts the server's fleets in a resumed battle back into the sector.
void Sectors::bringBack(const Battle& battle) {
    Sector& place = *sector(battle.sector);
    for (const Battle::Party& party : battle.parties()) {
        // Captains' own fleets are skipped because showCaptains() adds them from the accounts.
        // Lent ones aren't, and return as raiders.
        if (party.gone || (party.captain && !party.lent)) continue;
        const SectorEntityData& known = *party.body;
        const auto body = makeFleet(place, known.id, party.player, int(known.level), known.location(), _rules);
        body->data->currentHealthPct = known.currentHealthPct;
        if (known.mission) {
            body->data->mission = true;
            // Without speed the target never moves. `seenBy` hides it from other captains, and is
            // also what errandIn() finds it by.
            body->speed = 0;
            body->seenBy = _world.ownerOf(known.id)->key();
            // Older servers placed the next target beside one that was being fought.
            std::erase_if(place.bodies, [&](auto& other) { return other->seenBy == body->seenBy; });
        }
        body->raids = party.lent;
        place.putBack(body);
    }
}

void Sectors::everySecond() {
    for (const auto& captain : _world.captains) {
        if (!captain->online()) continue;
        // The check comes first, so that a step it completes can get its target within the same
        // second.
        _missions.check(*captain);  // a fleet may have docked, as the training asks
        prepareErrand(*captain);
    }
}

// Leaves a captain with one target at most. An earlier target that is hunted or in battle ends the
// whole method, so the new one has to wait for a later call. Otherwise the old target is removed,
// the search goes on, and the new target is added once no sector holds one.
void Sectors::prepareErrand(const Account& captain) {
    const Errand errand = _missions.errand(captain);
    for (const auto& place : _sectors)
        while (const auto target = errandIn(*place, captain)) {
            const bool isHunted = place->isAwaited(*target) && mayStay(*target, errand);
            if (target->id() == errand.id || isHunted || !_battles.battleOf(target->id()).empty()) return;
            place->remove(target, RemoveReasonEnum::Expired);
        }
    if (auto place = sector(errand.sector)) place->add(_inhabitants.targetOf(errand, captain, *place));
}

// Returns a pointer of its own, not a reference into `bodies`, so that the caller can pass it to
// remove(), which erases from that list.
std::shared_ptr<Body> Sectors::errandIn(const Sector& sector, const Account& captain) const {
    const auto target = std::ranges::find(sector.bodies, captain.key(), &Body::seenBy);
    return target == sector.bodies.end() ? nullptr : *target;
}

void Sectors::showCaptains() {
    for (const auto& captain : _world.captains) {
        showBase(*captain);
        for (const auto& fleet : captain->property->fleets)
            if (!fleet->sector.empty()) showFleet(*captain, *fleet);
    }
}

// Compares the account with what was last shown. An unmoved base is only updated, a moved one is
// removed in this tick, and one without an entry in `_homes` is added.
void Sectors::showBase(const Account& captain) {
    const BaseData& base = captain.base();
    const auto home = sector(base.sector->id);
    if (!home) return;
    home->meet(playerOf(captain));
    const auto heart = _rules.base(captain).getBuildingByClass(TypeEnum::COMMAND_CENTER);
    const double health = heart ? heart->currentHealth() : 1;
    const bool isProtected = base.bubbleEnds > Clock::epoch();
    // A reference, so that assignments below change `_homes`. While an entry names a sector, the
    // base's body must be there: code that removes the body must clear the entry too.
    Sector*& known = _homes[base.id];
    auto body = known ? known->find(base.id) : nullptr;
    // Set before show(), which copies the rating from the body into its update.
    if (body) body->data->baseRatingTech = base.baseRating;
    if (known == home.get() && body->data->location() == base.sectorLocation())
        return home->show(*body, health, 0, isProtected);
    // The pause also matters within one sector: after sending, tell() erases the visibility of
    // removed ids, and would erase that of a body added again in the same tick.
    if (known) {  // the base has moved: clients see it go now, and appear elsewhere in the next tick
        known->remove(body, RemoveReasonEnum::TransgateTravel);
        known = nullptr;
        return;
    }
    known = home.get();
    body = bodyOf(captain, base.id, SectorEntityTypeEnum::BASE);
    body->data->setLocation(base.sectorLocation());
    body->data->level = playerOf(captain)->level();
    body->data->baseRatingTech = base.baseRating;
    body->data->currentHealthPct = health;
    body->data->bubbled = isProtected;
    home->add(body);
}

// Updates the fleet's body, or creates it. Location and speed are taken from the account only on
// creation; afterwards orders move the body.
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
    // Ships of other fleets count as 0, so the fleet's ship with the most health gives the body
    // its look. With 0, 300 and 900 it is the last one. If the maximum is 0 the fleet has no ship
    // to show, and gets no body.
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
    body->data->setLocation(fleet.sectorLocation());
    body->speed = Body::PACE * mapSpeedOf(captain, fleet, _rules);
    place->add(body);
}

// Only notes the captain's choice, after he has left the sector before. The content is sent when
// baseline() enters him.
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
    if (visited != _visited.end()) visited->second->enter(captain, tick);
}

void Sectors::moveToPlayer(Account& captain, StarbaseMoveStarbaseRequest& request) {
    auto neighbour = _world.find(request.targetPlayer);
    const bool ally = neighbour && neighbour->player().faction == captain.player().faction;
    // Without a sector moveBase() refuses, so the client still gets its answer.
    if (!ally) return moveBase(captain, request, nullptr, "");
    const BaseData& base = neighbour->base();
    moveBase(captain, request, sector(base.sector->id).get(), base.id);
}

void Sectors::moveToGate(Account& captain, StarbaseMoveStarbaseToTransgateRequest& request) {
    const auto to = sector(request.targetSector);
    const auto gate = to ? to->find(request.targetTransgate) : nullptr;
    // The client may name any body of the sector, so its type and faction are checked too.
    const bool isOpen = gate && gate->data->type == SectorEntityTypeEnum::TRANS_GATE &&
                        gate->data->factionPrototype == captain.player().faction;
    moveBase(captain, request, isOpen ? to.get() : nullptr, request.targetTransgate);
}

void Sectors::moveBase(Account& captain, const TransactionRequest& request, Sector* to, const std::string& neighbour) {
    const BaseData& base = captain.base();
    const auto beside = to ? to->find(neighbour) : nullptr;
    const auto isThere = [&] {  // also true after a second click on the same target
        // Fractions are dropped: if NEAR were 100, a distance of 100.9 would still count as there,
        // and 101 wouldn't.
        const double way = distance(beside->place(tick), base.sectorLocation());
        return base.sector->id == to->data->id && std::floor(way) <= Inhabitants::NEAR;
    };
    const bool moves =
        beside && !isThere() && !captain.besieged && _rules.payPalladium(captain, _rules.constant("playerRenamePrice"));
    if (moves) {
        // Changes the account only. showBase() notices the difference in the next tick and moves
        // the body.
        placeBase(captain, *to->data, Inhabitants::placeNear(*to, beside->place(tick)));
        onBaseMove.dispatch(captain);
        _works.done(captain, request);
    } else {
        _works.refuse(captain, request, "", captain.besieged ? "under fire" : "not possible now");
    }
    StarbaseMoveStarbaseResponse response;
    response.status = moves ? response.MOVED : response.REFUSED;
    captain.send(response);
}
