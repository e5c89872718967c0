/*
 * Checks requests about ships and fleets against the captain's records, takes payment where there
 * is a price, and then changes the records. Building, refitting and repairing take time: the
 * request starts a work under the id of the ship or fleet, and Works later calls the function for
 * its end or its cancellation. Membership of a fleet is stored in the ship, so a fleet's totals
 * must be summed up again after its ships change. A refitted ship returns by way of the captain's
 * list of waiting ships, which is read once its fleet is docked and has no work running.
 */
#include "server/Docks.h"

#include <algorithm>
#include <cmath>

#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/transaction/TransactionVO.h"
#include "requirements/Requirements.h"
#include "server/battle/Crews.h"
#include "util/PlayerText.h"
#include "util/StringUtil.h"

using BuildState = StarbaseBuildStateEnum;

namespace {

// Clients send the names of ships and fleets with HTML escapes, and expect them in that form.
std::string nameOf(const std::string& escaped) {
    // Decoded first, so that PlayerText::name sees plain characters and an ampersand that arrives
    // as an escape isn't escaped a second time.
    return StringUtil::escapeHTML(PlayerText::name(StringUtil::htmlDecode(escaped)));
}

// Builds the object that works out a ship's costs, times and speeds. Callers set modules or
// refitModules in the record before the call.
std::shared_ptr<ShipVO> shipOf(const ShipData& data, const Rules& rules) {
    auto ship = make<ShipVO>();
    ship->importData(data, rules.tables.getShipPrototype(data.prototype));
    return ship;
}

// Puts the ships that name this fleet as their owner into the slots given by their positionIndex.
// A ship in refit isn't among them, as refit clears its fleetOwner.
std::shared_ptr<FleetVO> fleetOf(const Account& captain, const FleetData& data, const Rules& rules) {
    auto fleet = make<FleetVO>();
    fleet->importData(data);
    for (auto& ship : captain.property->ships)
        if (ship->fleetOwner == data.id) fleet->addShip(shipOf(*ship, rules), ship->positionIndex);
    return fleet;
}

// Whether the fleet is in the dock, and not under repair.
bool isFree(const Account& captain, const FleetData& fleet) {
    return fleet.sector.empty() && !workOn(captain, fleet.id);
}

// Ships that have waited for the fleet join it, unless other ships have taken their places.
void admitWaitingShips(Account& captain, FleetData& fleet, const Rules& rules) {
    bool joined = false;
    for (const auto& waiting : captain.waitingShips) {
        // Null if the entry is for another fleet, or if the ship no longer exists, for example
        // because it was recycled while it waited.
        const auto ship = waiting->fleet == fleet.id ? byID(captain.property->ships, waiting->ship) : nullptr;
        // The waiting ship has no fleetOwner yet, so it isn't its own rival. Ships admitted
        // earlier in this loop do count: if two wait for place 3, the first in the list gets it
        // and the second stays in the dock without a fleet.
        const bool isTaken = ship && std::ranges::any_of(captain.property->ships, [&](auto& other) {
                                 return other->fleetOwner == fleet.id && other->positionIndex == ship->positionIndex;
                             });
        if (!ship || isTaken) continue;
        ship->fleetOwner = fleet.id;
        captain.changed(ship);
        joined = true;
    }
    // The entries go even for ships that found their place taken. Otherwise these would join much
    // later, when the place falls free.
    std::erase_if(captain.waitingShips, [&](auto& waiting) { return waiting->fleet == fleet.id; });
    if (!joined) return;
    sumUp(captain, fleet, rules);
    captain.changed(shared(fleet));
}

// Returns the id of the fleet for which the ship has waited; empty if it hasn't.
std::string stopWaiting(Account& captain, const std::string& ship) {
    const auto waiting = std::ranges::find(captain.waitingShips, ship, [](auto& one) { return one->ship; });
    if (waiting == captain.waitingShips.end()) return "";
    const std::string fleet = (*waiting)->fleet;
    captain.waitingShips.erase(waiting);
    return fleet;
}

// Whether the shipyard is busy: it builds or refits one ship at a time.
bool isYardBusy(const Account& captain) {
    return Works::runs(captain, RequestEnum::STARBASE_BUILD_SHIP) ||
           Works::runs(captain, RequestEnum::STARBASE_REFIT_SHIP);
}

// The mean health of the fleet's ships that aren't destroyed: the fleet's level counts only these.
double healthOfSurvivors(const Account& captain, const FleetData& fleet) {
    double health = 0;
    int survivors = 0;
    // Ships at 1, 0.5 and 0 give 0.75: the destroyed one is neither added nor counted.
    for (const auto& ship : captain.property->ships) {
        if (ship->fleetOwner != fleet.id || ship->currentHealth <= 0) continue;
        health += ship->currentHealth;
        ++survivors;
    }
    return survivors ? health / survivors : 0;
}

}  // namespace

Resources cargoOf(double amount) {
    amount = std::floor(amount);  // whole units, so that a hold brings as much as was loaded
    Resources cargo;
    cargo.energy = std::floor(amount * 0.22);
    cargo.synthetic = std::floor(amount * 0.12);
    // Alloy takes what the rounding of the others leaves, so the three add up to the amount: 101.7
    // becomes 101, split into 22 energy, 12 synthetic and 67 alloy.
    cargo.alloy = amount - cargo.energy - cargo.synthetic;
    return cargo;
}

std::shared_ptr<FleetData> newFleet(Account& captain, const std::string& name) {
    auto fleet = make<FleetData>();
    std::size_t number = 0;
    while (byID(captain.property->fleets, captain.fleetID(number))) ++number;
    fleet->id = captain.fleetID(number);
    fleet->ownerID = captain.key();
    fleet->starbaseID = captain.base().id;
    fleet->name = name;
    captain.property->fleets.push_back(fleet);
    return fleet;
}

// Works from the ships' present records, so these must be changed before the call. The caller
// announces the fleet with captain.changed where clients have to know.
void sumUp(Account& captain, FleetData& fleet, const Rules& rules) {
    auto sum = fleetOf(captain, fleet, rules);
    fleet.currentHealth = sum->currentHealth();
    fleet.cargoCapacity = sum->maxCargo();
    fleet.loadSpeed = 0;
    Might might;  // of the ships that still fight
    for (auto& ship : sum->ships()) {
        if (!ship) continue;
        fleet.loadSpeed += ship->loadSpeed();
        if (ship->currentHealth() > 0) might.add(*ship);
    }
    fleet.level = might.health > 0 ? might.level() : 0;
    // The rankings go by the highest level ever: damage mustn't lower a captain's rank.
    constexpr const char* HIGHEST = "HighestFleet";
    // Adding the difference raises the score to exactly the new level: with 30 on record, level 34
    // adds 4 and level 28 adds nothing.
    if (const double more = fleet.level - captain.score(HIGHEST); more > 0) captain.addScore(HIGHEST, more);
}

int beatableLevel(const Account& captain) {
    constexpr double AWAY = 0.5;
    double level = 1;
    for (const auto& fleet : captain.property->fleets) {
        const bool isAtHand = fleet->sector.empty() || fleet->sector == captain.base().sector->id;
        // With BEATABLE at 0.8, an undamaged fleet of level 30 in the dock gives 24. One of level
        // 40 in another sector, whose survivors have a mean health of 0.5, gives 10. The highest
        // of these counts, not their sum, and the result is at least 1.
        level = std::max(level, (isAtHand ? BEATABLE : AWAY) * fleet->level * healthOfSurvivors(captain, *fleet));
    }
    return int(level);
}

Resources takeIn(Account& captain, FleetData& fleet, const Rules& rules) {
    fleet.sector.clear();
    fleet.defendTarget.clear();
    if (!workOn(captain, fleet.id)) admitWaitingShips(captain, fleet, rules);
    Resources booty;
    for (const auto& one : captain.booty)
        if (one->fleet == fleet.id) booty += one->goods;
    std::erase_if(captain.booty, [&](auto& one) { return one->fleet == fleet.id; });
    // currentCargo includes the booty, whose kinds are known, so only the rest is divided by
    // cargoOf. With 151 in the hold and 50 of it booty, 101 is split and the 50 are added as they
    // are. The exchange empties the hold, so the same cargo can't be brought in twice.
    Resources cargo = cargoOf(std::exchange(fleet.currentCargo, 0) - booty.goods());
    cargo += booty;
    return cargo;
}

void comeOut(const Account& captain, FleetData& fleet, const std::string& sector, Point from) {
    // The fleet's distance from `from`, and the least one between two fleets: far enough to see and click each.
    constexpr double BESIDE = 250, APART = 120;
    // Radians between the places on a circle, tried to the right first, then on either side.
    constexpr double STEP = 0.5;
    Point place;
    auto taken = [&](const std::shared_ptr<FleetData>& other) {
        return other->id != fleet.id && other->sector == sector && distance(other->sectorLocation(), place) < APART;
    };
    const auto& fleets = captain.property->fleets;
    for (std::size_t i = 0; i <= fleets.size(); ++i) {
        // Gives 0, 0.5, -0.5, 1, -1 and so on. Neighbouring places are about 124 apart (twice 250
        // times the sine of 0.25), just over APART, so a fleet at one of them doesn't block the
        // next. If all places are taken, the last one tried is used.
        const double angle = STEP * double((i + 1) / 2) * (i % 2 ? 1 : -1);
        place = {std::round(from.x + BESIDE * std::cos(angle)), std::round(from.y + BESIDE * std::sin(angle))};
        if (std::ranges::none_of(fleets, taken)) break;
    }
    fleet.sector = sector;
    fleet.sectorLocationX = place.x;
    fleet.sectorLocationY = place.y;
}

double mapSpeedOf(const Account& captain, const FleetData& fleet, const Rules& rules) {
    return fleetOf(captain, fleet, rules)->sectorSpeed();
}

Docks::Docks(Desk& desk, Rules& rules, Works& works) : _rules(rules), _works(works) {
    desk.take(this, &Docks::build);
    desk.take(this, &Docks::refit);
    desk.take(this, &Docks::recycle);
    desk.take(this, &Docks::assemble);
    desk.take(this, &Docks::rename);
    desk.take(this, &Docks::repair);
    desk.take(this, &Docks::launch);

    // The first function is for the end of a work, the second for its cancellation. Both find the
    // ship or fleet by work.id, the id that build, refit and repair pass to accept.
    works.kind(this, RequestEnum::STARBASE_BUILD_SHIP, &Docks::built, &Docks::dropShip);
    works.kind(this, RequestEnum::STARBASE_REFIT_SHIP, &Docks::refitted, &Docks::dropRefit);
    works.kind(this, RequestEnum::STARBASE_REPAIR_FLEET, &Docks::repaired, &Docks::stopRepair);
}

void Docks::built(Account& captain, const TransactionVO& work) {
    auto ship = byID(captain.property->ships, work.id);
    if (!ship) return;
    ship->buildState = BuildState::DONE;
    captain.changed(ship);
    captain.addScore("ShipsBuilt", 1);
}

// The whole ship goes, since build added it at the start of the work, and it would go on filling a
// ship slot.
void Docks::dropShip(Account& captain, const TransactionVO& work) {
    std::erase_if(captain.property->ships, [&](auto& ship) { return ship->id == work.id; });
}

void Docks::refitted(Account& captain, const TransactionVO& work) {
    auto ship = byID(captain.property->ships, work.id);
    if (!ship) return;
    // Must come before leaveYard, which clears refitModules.
    fit(ship->modules, ship->refitModules);
    leaveYard(captain, ship);
}

void Docks::dropRefit(Account& captain, const TransactionVO& work) {
    auto ship = byID(captain.property->ships, work.id);
    if (!ship) return;
    // refit stored the new name at the start, so the old one is taken back from the work. Works
    // must still list the work while this runs, and leaveYard needs it too.
    ship->shipName = workOn(captain, work.id)->formerName;
    leaveYard(captain, ship);
}

void Docks::repaired(Account& captain, const TransactionVO& work) {
    auto fleet = byID(captain.property->fleets, work.id);
    if (!fleet) return;
    for (auto& ship : captain.property->ships) {
        if (ship->fleetOwner != fleet->id) continue;
        // 1 is full health. Destroyed ships are restored as well.
        ship->currentHealth = 1;
        captain.changed(ship);
    }
    sumUp(captain, *fleet, _rules);
    captain.changed(fleet);
    // Ships that waited for the end of the repair join last. They don't miss it, as refit takes
    // only ships at full health.
    admitWaitingShips(captain, *fleet, _rules);
}

// Clients have shown the ships' health rising, and need the real one.
void Docks::stopRepair(Account& captain, const TransactionVO& work) {
    for (auto& ship : captain.property->ships)
        if (ship->fleetOwner == work.id) captain.changed(ship);
    if (auto fleet = byID(captain.property->fleets, work.id)) admitWaitingShips(captain, *fleet, _rules);
}

// Nothing is stored until the payment succeeds: the ship is at first a draft for the calculations,
// and a refusal leaves the captain's ships as they were.
void Docks::build(Account& captain, StarbaseBuildShipRequest& request) {
    auto hull = _rules.tables.getShipPrototype(request.shipPrototype);
    const int slots = FleetModel::shipSlots(captain.player().purchasedShipSlots);
    // The test for a null hull stands first, since the later ones dereference it.
    if (!hull || int(captain.property->ships.size()) >= slots || !_rules.met(captain, *hull) ||
        !_rules.known(captain, *hull, request.modules) || isYardBusy(captain))
        return _works.refuse(captain, request, "", "not possible now");
    auto ship = make<ShipData>();
    ship->prototype = request.shipPrototype;
    ship->ownerID = captain.key();
    ship->currentHealth = 1;
    ship->buildState = BuildState::BUILDING;
    ship->modules = request.modules;
    auto design = shipOf(*ship, _rules);
    if (Requirements::toBuild(*design) != Hindrance::NONE)
        return _works.refuse(captain, request, "", "not possible now");
    Stock paid;
    const int seconds = design->buildTimeSeconds();
    if (!_rules.pay(captain, request, *design, seconds, paid)) return _works.refuse(captain, request, "", "too dear");
    ship->id = captain.newID("ship");
    captain.property->ships.push_back(ship);
    captain.changed(ship);
    _works.accept(captain, request, ship->id, timeOf(request, seconds), paid);
}

void Docks::refit(Account& captain, StarbaseRefitShipRequest& request) {
    const std::string& id = request.shipPersistence;
    auto ship = byID(captain.property->ships, id);
    auto fleet = ship ? byID(captain.property->fleets, ship->fleetOwner) : nullptr;
    if (!ship || ship->buildState != BuildState::DONE || ship->currentHealth < 1 ||
        (fleet && !isFree(captain, *fleet)) ||
        !_rules.known(captain, *_rules.tables.getShipPrototype(ship->prototype), request.modules, ship->modules) ||
        isYardBusy(captain))
        return _works.refuse(captain, request, id, "not possible now");
    // The design is worked out from the record, so the wanted modules are written there before
    // shipOf, and cleared again if the refit is refused.
    ship->refitModules = request.modules;
    auto design = shipOf(*ship, _rules);
    const std::string name = nameOf(request.shipName);
    // The design gets the plain name, while the record keeps the escaped one. An empty name leaves
    // the old one in place.
    if (!name.empty()) design->setNewShipName(StringUtil::htmlDecode(name));
    const bool flies = Requirements::toBuild(*design) == Hindrance::NONE;
    Stock paid;
    const int seconds = design->buildTimeSeconds();
    if (!flies || !_rules.pay(captain, request, *design, seconds, paid)) {
        ship->refitModules.clear();
        captain.changed(ship);
        return _works.refuse(captain, request, id, flies ? "too dear" : "not possible now");
    }
    const std::string formerName = ship->shipName;
    if (!name.empty()) ship->shipName = name;
    ship->buildState = BuildState::REFITTING;
    // The ship leaves its fleet before sumUp, so that the totals go without it. Its positionIndex
    // stays, and is the place to which it returns.
    ship->fleetOwner.clear();
    if (fleet) {
        sumUp(captain, *fleet, _rules);
        captain.changed(fleet);
    }
    captain.changed(ship);
    // After an earlier refit the ship may still be waiting for a fleet in space. It then has no
    // fleetOwner, so the awaited fleet is handed to the new work as the one to return to.
    const std::string awaited = stopWaiting(captain, id);
    _works.accept(captain, request, id, timeOf(request, seconds), paid, {formerName, fleet ? fleet->id : awaited});
}

// Ends a ship's refit, whether finished or cancelled. The ship returns to its fleet, once that is in the dock and not
// under repair.
void Docks::leaveYard(Account& captain, const std::shared_ptr<ShipData>& ship) const {
    const auto work = workOn(captain, ship->id);
    ship->refitModules.clear();
    ship->buildState = BuildState::DONE;
    captain.changed(ship);
    const auto fleet = byID(captain.property->fleets, work->formerFleet);
    if (!fleet) return;
    // The ship goes through the waiting list even if its fleet is free, so that admitWaitingShips
    // checks its place and updates the totals in both cases.
    auto waiting = make<WaitingShip>();
    waiting->ship = ship->id;
    waiting->fleet = fleet->id;
    captain.waitingShips.push_back(waiting);
    if (isFree(captain, *fleet)) admitWaitingShips(captain, *fleet, _rules);
}

void Docks::recycle(Account& captain, StarbaseRecycleShipRequest& request) {
    const std::string& id = request.shipPersistence;
    auto ship = byID(captain.property->ships, id);
    auto fleet = ship ? byID(captain.property->fleets, ship->fleetOwner) : nullptr;
    if (!ship || ship->currentHealth < 1 || workOn(captain, id) || (fleet && !isFree(captain, *fleet)))
        return _works.refuse(captain, request, id, "not possible now");
    const Stock value{shipOf(*ship, _rules)->scrapCosts()};
    std::erase(captain.property->ships, ship);
    if (fleet) {
        sumUp(captain, *fleet, _rules);
        captain.changed(fleet);
    }
    _rules.deposit(captain, value);
    _works.done(captain, request, id);
}

void Docks::assemble(Account& captain, StarbaseUpdateFleetRequest& request) {
    auto fleet = byID(captain.property->fleets, request.fleetId);
    // The request lists ship ids by slot, with an empty id for an empty slot. Ships of another
    // fleet are refused: they must be taken out of that one first.
    const bool idle = std::ranges::all_of(request.ships, [&](const std::string& id) {
        auto ship = byID(captain.property->ships, id);
        return id.empty() || (ship && ship->buildState == BuildState::DONE &&
                              (ship->fleetOwner.empty() || ship->fleetOwner == request.fleetId));
    });
    if (!idle || !fleet || !isFree(captain, *fleet) || request.ships.size() > FleetVO::SLOTS)
        return _works.refuse(captain, request, request.fleetId, "not possible now");
    for (auto& ship : captain.property->ships) {
        // The index in the list is the ship's place: A, empty, B puts A at 0 and B at 2. For an id
        // listed twice, the first place counts.
        auto slot = std::ranges::find(request.ships, ship->id);
        bool wanted = slot != request.ships.end();
        if (!wanted && ship->fleetOwner != fleet->id) continue;
        // A ship placed by hand no longer waits for another fleet, which would otherwise take it
        // away later.
        stopWaiting(captain, ship->id);
        ship->fleetOwner = wanted ? fleet->id : "";
        ship->positionIndex = wanted ? int(slot - request.ships.begin()) : 0;
        captain.changed(ship);
    }
    sumUp(captain, *fleet, _rules);
    captain.changed(fleet);
    _works.done(captain, request, fleet->id);
}

void Docks::rename(Account& captain, StarbaseRenameFleetRequest& request) {
    auto fleet = byID(captain.property->fleets, request.fleetId);
    const std::string name = nameOf(request.newName);
    // A name of which nothing is left is refused too. There is no test for the dock, so fleets in
    // space can be renamed as well.
    if (!fleet || name.empty()) return _works.refuse(captain, request, request.fleetId, "no such fleet");
    fleet->name = name;
    captain.changed(fleet);
    _works.done(captain, request, fleet->id);
}

void Docks::repair(Account& captain, StarbaseRepairFleetRequest& request) {
    auto fleet = byID(captain.property->fleets, request.fleetId);
    if (!fleet || !isFree(captain, *fleet) || Works::runs(captain, RequestEnum::STARBASE_REPAIR_FLEET))
        return _works.refuse(captain, request, request.fleetId, "not possible now");
    auto sum = fleetOf(captain, *fleet, _rules);
    Stock paid;
    const int seconds = sum->repairTime(_rules.base(captain));
    if (!_rules.pay(captain, request, *sum, seconds, paid))
        return _works.refuse(captain, request, fleet->id, "too dear");
    // The ships' health stays as it is until repaired runs.
    _works.accept(captain, request, fleet->id, timeOf(request, seconds), paid);
}

void Docks::launch(Account& captain, StarbaseLaunchFleetRequest& request) {
    const BaseData& base = captain.base();
    auto isReady = [&](const std::string& id) {
        auto fleet = byID(captain.property->fleets, id);
        return fleet && isFree(captain, *fleet) &&
               Requirements::toLaunch(*fleetOf(captain, *fleet, _rules), _rules.base(captain).maxPower()) ==
                   Hindrance::NONE;
    };
    auto held = std::ranges::find_if_not(request.fleets, isReady);  // the fleets leave together, or not at all
    if (held != request.fleets.end()) return _works.refuse(captain, request, *held, "still in the dock");
    // One after the other: comeOut sees the fleets already placed and looks for a place apart from
    // them.
    for (const std::string& id : request.fleets) {
        auto fleet = byID(captain.property->fleets, id);
        comeOut(captain, *fleet, base.sector->id, base.sectorLocation());
        captain.changed(fleet);
    }
    _works.done(captain, request);
}

void dock(Account& captain, const std::shared_ptr<FleetData>& fleet, const Rules& rules) {
    StarbaseFleetDockedResponse arrival;
    arrival.fleetPersistence = fleet->id;
    // Has to run before the fleet is announced, as it clears the sector and empties the hold. Its
    // result is then all that is left of the cargo.
    arrival.cargo = takeIn(captain, *fleet, rules);
    rules.deposit(captain, Stock{arrival.cargo});
    captain.changed(fleet);
    captain.tell("docked");
    captain.send(arrival);
}

void comeToRest(Account& captain, FleetData& fleet, const Rules& rules) {
    sumUp(captain, fleet, rules);
    // currentHealth is up to date only after sumUp. The returned cargo is dropped: what a
    // destroyed fleet carried is lost.
    if (fleet.currentHealth <= 0) takeIn(captain, fleet, rules);
}
