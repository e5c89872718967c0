/*
 * Builds the bodies that the server itself puts into a sector and keeps their numbers up. settle()
 * draws the first content from the sector's own seed, while renew() tops it up with a fresh seed
 * and adds at most one wreck and one fleet per call. Both count what is in Sector::bodies at that
 * moment, so a body has to be added before the next one is made. targetOf() differs: it only
 * returns the mission's body, and adding it is left to the caller.
 */
#include "server/sector/Inhabitants.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <ranges>

#include "base/Chance.h"
#include "base/Clock.h"
#include "enum/FactionEnum.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "model/prototype/PrototypeModel.h"
#include "server/battle/Crews.h"
#include "util/Random.h"

namespace {

constexpr double MARGIN = 600;  // width of the empty strip along a sector's edges
// settle() creates all four kinds, but renew() only replaces derelicts and fleets. Gates and
// depots are never refilled.
constexpr int GATES = 3, DEPOTS = 6, DERELICTS = 14, FLEETS = 45;
constexpr int TRADERS = FLEETS / 3;  // the other fleets are patrols
constexpr int LEVELS = 12;           // of a sector's patrols and traders, from its enemyLevel on

// patrol() names a fleet with this, and renew() looks for a free number with it, so both have to
// build the ID in the same way.
std::string fleetID(const Sector& sector, int number) {
    return sector.data->id + ".fleet" + std::to_string(number);
}

// Mission targets have `seenBy` set by targetOf(). The test for an empty one keeps them out of the
// counts here and in patrols(), and so renew() never sends them away.
bool trades(const std::shared_ptr<Body>& body) {
    return isTrader(body->data->ownerId) && body->seenBy.empty();
}

bool patrols(const std::shared_ptr<Body>& body) {
    return kindOfNPC(body->data->ownerId) == "Patrol" && body->seenBy.empty() && !body->raids;
}

std::ptrdiff_t patrolsOf(const Sector& sector, int level) {
    return std::ranges::count_if(sector.bodies,
                                 [=](auto& body) { return patrols(body) && int(body->data->level) == level; });
}

// The level that the fewest patrols in the sector have; of several, the lowest.
int scarcestLevel(const Sector& sector, const IPrototype& kind) {
    const int lowest = kind.getValue("enemyLevel").integer();
    // Of equal counts, min() returns the first, and iota() runs upwards. With an enemyLevel of 5
    // the levels are 5 to 16: the 30 patrols of an empty sector give levels 5 to 10 three each and
    // levels 11 to 16 two each.
    return std::ranges::min(std::views::iota(lowest, lowest + LEVELS), {},
                            [&](int level) { return patrolsOf(sector, level); });
}

std::string waypointFor(const std::string& task) {
    if (task == "Collect") return TypeEnum::WAYPOINT_TYPE_COLLECT;
    return task == "Escort" ? TypeEnum::WAYPOINT_TYPE_ESCORT : TypeEnum::WAYPOINT_TYPE_SCAN;
}

// Whether a body that never moves is so near to `place` that it would hide a new body there.
bool isTaken(const Sector& sector, Point place) {
    constexpr double APART = 300;
    // Speed 0 also holds for the fleet of a "Kill" mission, so new places keep clear of it, too. A
    // distance of exactly 300 counts as free.
    return std::ranges::any_of(
        sector.bodies, [=](auto& body) { return body->speed == 0 && distance(body->data->location(), place) < APART; });
}

Point somewhere(const Sector& sector, Random& random) {
    // The margin is taken off at both ends: a size of 10000 leaves 8800, and a random number of
    // 0.5 gives 600 + 4400 = 5000.
    const double room = sector.size - 2 * MARGIN;
    const double x = MARGIN + random.nextNumber() * room;
    return {x, MARGIN + random.nextNumber() * room};
}

}  // namespace

std::shared_ptr<Body> Inhabitants::makeBody(const Sector& sector, SectorEntityTypeEnum type, const std::string& name,
                                            Point place) const {
    auto body = make<Body>();
    body->data->id = sector.data->id + "." + name;
    body->data->type = type;
    body->data->setLocation(place);
    body->data->currentHealthPct = 1;
    body->data->factionPrototype =
        _rules.tables.getSectorPrototypeByName(sector.data->prototype)->getValue("factionPrototype").text();
    return body;
}

std::shared_ptr<Body> Inhabitants::wreck(const Sector& sector, int number, Random& random) const {
    constexpr double WRECKAGE = 400;
    auto wreck = makeBody(sector, SectorEntityTypeEnum::DERELICT, "derelict" + std::to_string(number),
                          somewhere(sector, random));
    // From 400 goods upwards: a random number of 0.25 gives 500.
    wreck->cargo = WRECKAGE * (1 + random.nextNumber());
    return wreck;
}

std::shared_ptr<Body> Inhabitants::patrol(Sector& sector, int number, bool trader, Random& random) const {
    // Holds for traders only: an enemyLevel of 1 and a draw of 0 would give level 1, which is
    // raised to 3. Patrols may be weaker.
    constexpr int LOWEST_TRADER_LEVEL = 3;
    const auto kind = _rules.tables.getSectorPrototypeByName(sector.data->prototype);
    const std::string owner = kind->getValue("factionPrototype").text();
    // Only traders can belong to the faction that owns the sector. Patrols are CASTOVAR
    // everywhere, and so are the traders in its own sectors.
    const std::string faction = trader && owner != FactionEnum::CASTOVAR ? owner : FactionEnum::CASTOVAR;
    // Captains beat the patrols that are weak enough for them, and the others stay. With random levels, a sector would
    // soon have none left that a small fleet can beat.
    const int level =
        trader ? std::max(LOWEST_TRADER_LEVEL, kind->getValue("enemyLevel").integer() + random.nextMinMax(0, LEVELS))
               : scarcestLevel(sector, *kind);
    return makeFleet(sector, fleetID(sector, number), playerOf(faction, trader ? "Trader" : "Patrol"), level,
                     somewhere(sector, random), _rules);
}

void Inhabitants::settle(Sector& sector) {
    // The same seed gives the same sequence of numbers. An additional draw, or another order of
    // the steps below, would therefore change every body that comes after it.
    Random random(sector.data->appearanceSeed);
    auto add = [&](SectorEntityTypeEnum type, const char* name, int count) {
        for (int i = 1; i <= count; ++i)
            sector.add(makeBody(sector, type, name + std::to_string(i), somewhere(sector, random)));
    };
    add(SectorEntityTypeEnum::TRANS_GATE, "gate", GATES);
    // This marks whatever is in the sector by now, so it has to run after the gates are added and
    // before the depots are.
    for (const auto& gate : sector.bodies) gate->data->additionalInfo = "EmpireRoute";
    add(SectorEntityTypeEnum::DEPOT, "depot", DEPOTS);
    for (int i = 1; i <= DERELICTS; ++i) sector.add(wreck(sector, i, random));
    // The numbers 3, 6 and so on up to 45 become traders, which makes 15, as TRADERS demands.
    for (int i = 1; i <= FLEETS; ++i) sector.add(patrol(sector, i, i % 3 == 0, random));
}

// Captains beat patrols more often than traders, whom their own people can't attack. So a newcomer is a trader only if
// traders are missing. From the full sectors of older servers, surplus traders and strong patrols leave one by one.
void Inhabitants::renew(Sector& sector) {
    // Counted before a fleet leaves, and deliberately not again. If one of 16 traders leaves, the
    // count stays 16 below, and the newcomer is a patrol.
    const auto traders = std::ranges::count_if(sector.bodies, trades);
    // Counts anew at each call: the second call below sees the gap that a departure has just left.
    // Unlike patrols(), it includes fleets that raid.
    auto fleets = [&] {
        return std::ranges::count_if(sector.bodies,
                                     [](auto& body) { return isNPC(body->data->ownerId) && body->seenBy.empty(); });
    };
    const auto kind = _rules.tables.getSectorPrototypeByName(sector.data->prototype);
    const auto fewest = patrolsOf(sector, scarcestLevel(sector, *kind));
    const auto leaving = std::ranges::find_if(sector.bodies, [&](auto& body) {
        if (!body->moves() || sector.isAwaited(*body)) return false;  // fleets in battle have no order
        // The newcomer gets the scarcest level, so a difference of one must be left alone: with
        // counts of 3 and 2, an exchange would only swap them, minute after minute. With 4 and 2,
        // one patrol leaves.
        return trades(body) ? traders > TRADERS
                            : patrols(body) && patrolsOf(sector, int(body->data->level)) > fewest + 1;
    });
    // The copy keeps the body alive, as `leaving` points into the very list from which remove()
    // takes it.
    if (fleets() >= FLEETS && leaving != sector.bodies.end())
        sector.remove(std::shared_ptr(*leaving), RemoveReasonEnum::TransgateTravel);
    const auto wrecks = std::ranges::count_if(
        sector.bodies, [](auto& body) { return body->data->type == SectorEntityTypeEnum::DERELICT; });
    // A new number each minute, also after a restart: a fleet may still be on its way to a patrol that was beaten.
    int number = int(Clock::epoch() / millis(1min));
    // One number serves both the wreck and the fleet, so both IDs must be free. The text of the
    // second has to match the name that wreck() passes to makeBody().
    while (sector.find(fleetID(sector, number)) ||  // the clock may have been set back
           sector.find(sector.data->id + ".derelict" + std::to_string(number)))
        ++number;
    // A random seed: newcomers differ from the first content.
    Random random(int(chance() * std::numeric_limits<int>::max()));
    if (wrecks < DERELICTS) sector.add(wreck(sector, number, random));
    if (fleets() < FLEETS) sector.add(patrol(sector, number, traders < TRADERS, random));
}

void Inhabitants::roam(Sector& sector, Body& body, int tick) {
    constexpr double MENDED = 0.1;
    sector.show(body, body.mend(MENDED));
    constexpr double FARTHEST = 1500;
    // Between 450 and 1500: a chance of 0.5 gives 1500 * 0.65 = 975. Near an edge, the clamping
    // below can shorten the flight.
    const double angle = chance() * 2 * std::numbers::pi, way = FARTHEST * (0.3 + 0.7 * chance());
    auto inside = [&](double place) { return std::clamp(std::round(place), MARGIN, sector.size - MARGIN); };
    const Point from = body.place(tick);
    sector.order(body, OrderEnum::MOVE,
                 {inside(from.x + way * std::cos(angle)), inside(from.y + way * std::sin(angle))}, tick);
}

Point Inhabitants::placeNear(const Sector& sector, Point middle, double farthest) {
    const double nearest = farthest / 2;
    constexpr int MOST_TRIES = 50;
    auto around = [&] {
        const double angle = chance() * 2 * std::numbers::pi, way = nearest + chance() * (farthest - nearest);
        return Point{std::clamp(middle.x + way * std::cos(angle), MARGIN, sector.size - MARGIN),
                     std::clamp(middle.y + way * std::sin(angle), MARGIN, sector.size - MARGIN)};
    };
    Point place = around();
    // After 50 more tries the last place is returned even if it is taken, so a crowded sector
    // can't block the caller.
    for (int i = 0; i < MOST_TRIES && isTaken(sector, place); ++i) place = around();
    return place;
}

std::shared_ptr<Body> Inhabitants::targetOf(const Errand& errand, const Account& captain, Sector& sector) const {
    const Point middle = sector.middleFor(captain);
    // placeNear() keeps at least half of this away, 300, which is just the distance at which
    // isTaken() no longer objects to the gate itself.
    constexpr double BEFORE_GATE = 600;
    const Point place =
        errand.atGate ? placeNear(sector, sector.gateNextTo(middle)->place(0), BEFORE_GATE) : placeNear(sector, middle);
    std::shared_ptr<Body> target;
    if (errand.task == "Kill") {
        target =
            makeFleet(sector, errand.id, playerOf(FactionEnum::CASTOVAR, errand.target), errand.level, place, _rules);
        target->data->mission = true;
        target->speed = 0;  // the enemy stays where the map marks it
    } else {
        target = make<Body>();
        target->data->id = errand.id;
        target->data->type = SectorEntityTypeEnum::MISSION_OBJECTIVE;
        target->data->setLocation({std::round(place.x), std::round(place.y)});
        // Journeys::carryOut() counts a goal as found only if it has a marker. The fleet of a
        // "Kill" mission has none, so flying to it isn't enough.
        target->marker = make<SectorObjectiveData>();
        target->marker->missionKey = errand.id;
        // Copied from the body after the rounding, so that marker and body are at exactly the same
        // place.
        target->marker->locationX = target->data->locationX;
        target->marker->locationY = target->data->locationY;
        target->marker->asset = errand.target;
        target->marker->type = waypointFor(errand.task);
    }
    // For other captains, Journeys::command() treats an order aimed at this body as if it had no
    // target.
    target->seenBy = captain.key();
    return target;
}

std::shared_ptr<Body> makeFleet(Sector& sector, const std::string& id, const std::shared_ptr<PlayerVO>& owner,
                                int level, Point place, const Rules& rules) {
    sector.meet(owner);
    auto fleet = make<Body>();
    fleet->data->id = id;
    fleet->data->type = SectorEntityTypeEnum::FLEET;
    fleet->data->ownerId = owner->id;
    fleet->data->factionPrototype = owner->faction;
    fleet->data->shipPrototype = flagshipOf(*owner, level);
    fleet->data->level = level;
    fleet->data->currentHealthPct = 1;
    fleet->data->setLocation({std::round(place.x), std::round(place.y)});
    // Needs the ship prototype set above. A speed above 0 also lets Journeys::advance() send an
    // idle fleet roaming, which is why targetOf() resets it to 0.
    fleet->speed =
        Body::PACE * rules.tables.getShipPrototype(fleet->data->shipPrototype)->getValue("mapSpeed").number();
    return fleet;
}
