/*
 * Carries out what a captain orders for the base: building, upgrading, refitting, moving,
 * repairing, recycling and research. A request is checked, then paid, then recorded and handed to
 * the Works as a timed action; when that ends or is cancelled, the method registered for its kind
 * in the constructor makes or undoes the change. A building exists twice, as the record in the
 * captain's property and as the calculator in the base of the Rules. captain.changed() carries the
 * record over to the calculator and queues it for the client, so it must follow each change, and
 * remove() deletes both.
 */
#include "server/Buildings.h"

#include <algorithm>

#include "enum/StarbaseConstructionEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/fleet/FleetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "requirements/Purchases.h"
#include "requirements/Requirements.h"
#include "server/Docks.h"
#include "server/Scans.h"

using BuildState = StarbaseBuildStateEnum;

namespace {

// The repair of that building, or null. workOn() might find its upgrade, which can run at the same time.
std::shared_ptr<Work> repairOf(const Account& captain, const std::string& id) {
    for (const auto& work : captain.works)
        if (work->state->id == id && work->state->messageID == RequestEnum::STARBASE_REPAIR_BASE) return work;
    return nullptr;
}

// Ends a timed action on a building: sets its state, and makes the change. The state of a building that is upgraded and
// repaired at the same time is UPGRADING, until the upgrade ends.
void endWork(Account& captain, const TransactionVO& ended, const std::function<void(BuildingData&)>& change) {
    // The building may be gone by now; then there is nothing to end.
    auto building = byID(captain.property->buildings, ended.id);
    if (!building) return;
    // An upgrade that ends during a repair leaves the building REPAIRING. A repair that ends
    // during an upgrade leaves UPGRADING alone, so that the category stays busy.
    if (ended.messageID != RequestEnum::STARBASE_REPAIR_BASE)
        building->buildState = repairOf(captain, ended.id) ? BuildState::REPAIRING : BuildState::DONE;
    else if (building->buildState == BuildState::REPAIRING)
        building->buildState = BuildState::DONE;
    // The change comes before changed(), so that the calculators and the client get the new state
    // and its effect in one record.
    change(*building);
    captain.changed(building);
}

// Whether a building of the same category is being built, upgraded or refitted. Only one at a time can be, except for
// platforms: with Shift pressed, the player places several in a row.
bool isCategoryBusy(const Account& captain, const IPrototype& wanted, const PrototypeModel& tables) {
    auto kindOf = [](const IPrototype& building) { return building.getValue("constructionCategory").text(); };
    return kindOf(wanted) != StarbaseConstructionEnum::PLATFORM &&
           std::ranges::any_of(captain.property->buildings, [&](auto& building) {
               // Damaged or not, a building in repair doesn't block its category. The building
               // that is to be upgraded is among those examined, so outside the platforms this
               // also refuses a second upgrade of a building whose first is still running.
               return building->buildState != BuildState::DONE && building->buildState != BuildState::REPAIRING &&
                      kindOf(*tables.getBuildingPrototype(building->type)) == kindOf(wanted);
           });
}

// Whether `building` is a platform that carries another building. It can't be moved or recycled then, nor can its
// construction be cancelled. Clients don't ask for that: a click on the platform selects the building above it.
bool carriesBuilding(BaseVO& base, const BuildingVO& building) {
    return building.constructionCategory() == StarbaseConstructionEnum::PLATFORM &&
           !base.grid().canMovePlatform(building);
}

// Whether a siege forbids the request: work that ends at once would change the base during the battle.
bool isBarredBySiege(const Account& captain, const TransactionRequest& request) {
    // Timed work may begin during a siege, since none ends before the siege does.
    return captain.besieged && request.purchaseType == PurchaseTypeEnum::INSTANT;
}

// Each new level of the dock brings one more fleet, as long as the client's window has room for it.
void addFleetForDock(Account& captain) {
    // With three fleets, the new one is named with the number 4. At the limit nothing is added,
    // and the upgrade of the dock counts all the same.
    const std::size_t count = captain.property->fleets.size();
    if (count < FleetModel::MOST_FLEETS)
        captain.changed(newFleet(captain, captain.text("FurtherFleet") + " " + std::to_string(count + 1)));
}

}  // namespace

// Registers the request handlers with the desk, and for each kind of timed action what happens
// when it ends and when it is cancelled. Cancelled upgrades and repairs need no undoing beyond the
// building's state, as the type and the health change only at the end.
Buildings::Buildings(Desk& desk, Rules& rules, Works& works) : _rules(rules), _works(works) {
    desk.take(this, &Buildings::build);
    desk.take(this, &Buildings::upgrade);
    desk.take(this, &Buildings::recycle);
    desk.take(this, &Buildings::refit);
    desk.take(this, &Buildings::move);
    desk.take(this, &Buildings::repair);
    desk.take(this, &Buildings::research);

    // The one kind with a condition for cancelling, as it is the one whose cancelling takes a
    // building off the grid.
    works.kind(this, RequestEnum::STARBASE_BUILD_NEW_BUILDING, &Buildings::built, &Buildings::dropBuilding,
               &Buildings::canDropBuilding);
    works.kind(this, RequestEnum::STARBASE_UPGRADE_BUILDING, &Buildings::upgraded, &Buildings::leaveAsItIs);
    works.kind(this, RequestEnum::STARBASE_REFIT_BUILDING, &Buildings::refitted, &Buildings::dropRefit);
    works.kind(this, RequestEnum::STARBASE_REPAIR_BASE, &Buildings::repaired, &Buildings::leaveAsItIs);
    works.kind(this, RequestEnum::STARBASE_RESEARCH, &Buildings::researched, &Buildings::dropResearch);
}

// The building has stood in the property since the order was accepted, so just its state has to
// change before it counts for the score.
void Buildings::built(Account& captain, const TransactionVO& work) {
    leaveAsItIs(captain, work);
    captain.addScore("BuildingLevels", 1);
    _rules.rate(captain);
}

void Buildings::dropBuilding(Account& captain, const TransactionVO& work) {
    remove(captain, work.id);
}

// A platform can carry a building while it is still under construction; removing it would leave
// that building without ground. An unknown building holds nothing up.
bool Buildings::canDropBuilding(const Account& captain, const TransactionVO& work) const {
    BaseVO& base = _rules.base(captain);
    const auto building = base.buildings().find(work.id);
    return !building || !carriesBuilding(base, *building);
}

void Buildings::upgraded(Account& captain, const TransactionVO& work) {
    endWork(captain, work, [&](BuildingData& building) {
        // The old prototype is looked up before the type is overwritten: it names the next level,
        // and tells whether this was a dock. upgrade() has made sure that there is a next level.
        const auto before = _rules.tables.getBuildingPrototype(building.type);
        building.type = before->getValue("upgrade").text();
        if (before->itemClass() == TypeEnum::DOCK) addFleetForDock(captain);
    });
    captain.addScore("BuildingLevels", 1);
    _rules.rate(captain);
}

void Buildings::refitted(Account& captain, const TransactionVO& work) {
    endWork(captain, work, [](BuildingData& building) { fit(building.modules, building.refitModules); });
}

void Buildings::dropRefit(Account& captain, const TransactionVO& work) {
    // The old modules stay fitted during the refit, so dropping the planned ones restores
    // everything.
    endWork(captain, work, [](BuildingData& building) { building.refitModules.clear(); });
}

void Buildings::repaired(Account& captain, const TransactionVO& work) {
    // Without this, a building at 0.9999 would still count as damaged for repair(), and a
    // laboratory at that health would be refused by hasLaboratory(), which demands exactly 1.
    constexpr double WHOLE = 0.999;  // of full health; the rest is lost by rounding
    endWork(captain, work, [&](BuildingData& building) {
        // Adds the share that was missing when the repair began, so later damage remains: begun at
        // 0.4, it mends 0.6, and a building that has meanwhile fallen to 0.3 ends at 0.9. The
        // repair must still be in captain.works at this point, as the result of repairOf() is used
        // unchecked.
        const double health = building.currentHealth + repairOf(captain, work.id)->mends;
        // clients show a repaired pylon as undamaged
        const bool isPylon = _rules.tables.getBuildingPrototype(building.type)->itemClass() == TypeEnum::PYLON;
        building.currentHealth = isPylon || health > WHOLE ? 1 : health;
    });
}

// For actions whose end or cancelling changes nothing but the state, which endWork() sets and
// sends.
void Buildings::leaveAsItIs(Account& captain, const TransactionVO& work) {
    endWork(captain, work, [](BuildingData&) {});
}

void Buildings::researched(Account& captain, const TransactionVO& work) {
    auto research = byID(captain.property->research, work.id);
    if (!research) return;
    research->buildState = BuildState::DONE;
    captain.changed(research);
    captain.addScore("ResearchDone", 1);
}

void Buildings::dropResearch(Account& captain, const TransactionVO& work) {
    // Both the record and its entry in the calculators have to go: research() takes a record in
    // any state as begun, and would refuse to start this research again.
    std::erase_if(captain.property->research, [&](auto& research) { return research->id == work.id; });
    _rules.bases.removeResearchByID(work.id);
}

void Buildings::build(Account& captain, StarbaseBuildNewBuildingRequest& request) {
    auto prototype = _rules.tables.getBuildingPrototype(request.buildingPrototype);
    if (!prototype) return _works.refuse(captain, request, "", "unknown building");
    auto building = captain.newBuilding(request.buildingPrototype, request.locationX, request.locationY);
    // newBuilding() returns a finished building, so the state has to be set before the record is
    // used.
    building->buildState = BuildState::BUILDING;
    // A calculator of its own for the planned building, which gives its place, price and time
    // while the base doesn't contain it yet.
    BuildingVO placed;
    placed.importData(*building, prototype);

    BaseVO& base = _rules.base(captain);
    bool room = base.grid().confirmAddToGrid(placed) == StarbaseGrid::ALL_CLEAR;
    // Higher levels are reached through upgrade() only; a request that names the prototype of
    // level 2 is refused.
    const bool isFirstLevel = prototype->getValue("level").integer() == 1;
    bool allowed =
        isFirstLevel && Requirements::hasRight(base, *prototype) && !isCategoryBusy(captain, *prototype, _rules.tables);
    if (!room) return _works.refuse(captain, request, "", "no room there");
    if (isBarredBySiege(captain, request)) return _works.refuse(captain, request, "", "under fire");
    if (!allowed || !_rules.met(captain, *prototype)) return _works.refuse(captain, request, "", "not possible now");
    Stock paid;
    const int seconds = placed.buildTimeSeconds();
    // Payment comes after all other checks, because it takes the price: a refusal after it would
    // have to give that back. `paid` is stored with the work.
    if (!_rules.pay(captain, request, placed, seconds, paid)) return _works.refuse(captain, request, "", "too dear");

    // The building must be in the property before accept(): work that ends at once calls built(),
    // which looks the building up by its id.
    captain.property->buildings.push_back(building);
    captain.changed(building);
    _works.accept(captain, request, building->id, timeOf(request, seconds), paid);
}

// Also allowed while the building is damaged or under repair, or used for research: its window offers the upgrade then,
// too.
void Buildings::upgrade(Account& captain, StarbaseUpgradeBuildingRequest& request) {
    const std::string& id = request.buildingPersistence;
    auto building = byID(captain.property->buildings, id);
    if (!building) return _works.refuse(captain, request, id, "unknown building");
    const std::string& key = _rules.tables.getBuildingPrototype(building->type)->getValue("upgrade").text();
    auto next = _rules.tables.getBuildingPrototype(key);
    // Queued before the checks, so that after a refusal, too, the client gets the building's real
    // state with the next tell().
    captain.changed(building);
    if (isBarredBySiege(captain, request)) return _works.refuse(captain, request, id, "under fire");
    Stock paid;
    // `next` is null at the highest level, so it has to be tested before the others use it.
    if (!next || !_rules.met(captain, *next) || isCategoryBusy(captain, *next, _rules.tables))
        return _works.refuse(captain, request, id, "not possible now");
    const int seconds = next->buildTimeSeconds();
    if (!_rules.pay(captain, request, *next, seconds, paid)) return _works.refuse(captain, request, id, "too dear");
    // Replaces REPAIRING if a repair is under way; endWork() restores that if the upgrade ends
    // first. The type stays that of the old level until upgraded().
    building->buildState = BuildState::UPGRADING;
    captain.changed(building);
    _works.accept(captain, request, id, timeOf(request, seconds), paid);
}

void Buildings::remove(Account& captain, const std::string& id) {
    // From the captain's records first, then from the calculators. Deleting just one would leave a
    // building that can be seen but not computed, or the reverse.
    std::erase_if(captain.property->buildings, [&](auto& building) { return building->id == id; });
    _rules.bases.removeBuildingByID(id);
}

void Buildings::recycle(Account& captain, StarbaseRecycleBuildingRequest& request) {
    const std::string& id = request.buildingPersistence;
    auto building = _rules.base(captain).buildings().find(id);
    // A building with work on it stays, so that no action is left without its building. Unlike
    // building and upgrading, recycling is barred during the whole siege, as it takes effect at
    // once.
    if (!building || captain.besieged || workOn(captain, id) || !building->getValue("canBeRecycled") ||
        carriesBuilding(_rules.base(captain), *building))
        return _works.refuse(captain, request, id, captain.besieged ? "under fire" : "not possible now");
    // Computed before remove(), while the calculator is still part of the base. It consists of
    // resources only; the palladium stays 0.
    const Stock scrap{building->scrapCosts()};
    remove(captain, id);
    _rules.rate(captain);
    // Follows the removal, so the deposit meets the base as it is without the building.
    _rules.deposit(captain, scrap);
    _works.done(captain, request, id);
}

void Buildings::refit(Account& captain, StarbaseRefitBuildingRequest& request) {
    const std::string& id = request.buildingPersistence;
    auto building = byID(captain.property->buildings, id);
    if (isBarredBySiege(captain, request)) return _works.refuse(captain, request, id, "under fire");
    // Demands DONE, so a refit can't run beside a repair, as an upgrade can. The test for null
    // comes first, because the later ones read the building.
    if (!building || building->buildState != BuildState::DONE ||
        !_rules.known(captain, *_rules.tables.getBuildingPrototype(building->type), request.modules,
                      building->modules) ||
        isCategoryBusy(captain, *_rules.tables.getBuildingPrototype(building->type), _rules.tables))
        return _works.refuse(captain, request, id, "not possible now");
    // Set before it is certain that the refit takes place: the price and the time are computed
    // from the record with its planned modules. If the payment fails, they are cleared again, or
    // the building would keep a plan without any work on it.
    building->refitModules = request.modules;
    BuildingVO fitted;
    fitted.importData(*building, _rules.tables.getBuildingPrototype(building->type));
    Stock paid;
    const int seconds = fitted.refitBuildTimeSeconds();
    if (!_rules.pay(captain, request, fitted, seconds, paid)) {
        building->refitModules.clear();
        captain.changed(building);
        return _works.refuse(captain, request, id, "too dear");
    }
    building->buildState = BuildState::REFITTING;
    captain.changed(building);
    // Comes after the state is set, since an instant refit may end within this call, and
    // refitted() then has to find the planned modules in the record.
    _works.accept(captain, request, id, timeOf(request, seconds), paid);
}

void Buildings::move(Account& captain, StarbaseMoveBuildingRequest& request) {
    BaseVO& base = _rules.base(captain);
    // The record and the calculator of the same building; both positions have to agree when this
    // ends.
    auto building = byID(captain.property->buildings, request.buildingKey);
    auto placed = base.buildings().find(request.buildingKey);
    if (!building || !placed) return _works.refuse(captain, request, request.buildingKey, "unknown building");
    if (carriesBuilding(base, *placed)) {
        captain.changed(building);
        return _works.refuse(captain, request, building->id, "not possible now");
    }
    // The building leaves the grid before the new place is tested, or it would be in its own way
    // when it moves by less than its size.
    base.grid().removeFromGrid(*placed);
    placed->baseX = request.locationX;
    placed->baseY = request.locationY;
    bool room = base.grid().confirmAddToGrid(*placed) == StarbaseGrid::ALL_CLEAR;
    // The record takes the new place only if there is room, and the calculator then copies the
    // record in either case. For a move from 4, 2 to an occupied 5, 2, the record stays at 4, 2
    // and the calculator returns there.
    if (room) {
        building->baseX = request.locationX;
        building->baseY = request.locationY;
    }
    placed->baseX = building->baseX;
    placed->baseY = building->baseY;
    // Needed after a refusal, too, as the building was taken off the grid above.
    base.grid().forceToGrid(*placed);
    // Sent in both cases: after a refusal it puts the building back where the client showed it
    // before.
    captain.changed(building);
    if (!room) return _works.refuse(captain, request, building->id, "no room there");
    _works.done(captain, request, building->id);
}

// Repairs all damaged buildings, each by a timed action of its own; only the first is answered under the request's
// token. The price of an instant repair follows from the sum of the buildings' repair times.
void Buildings::repair(Account& captain, StarbaseRepairBaseRequest& request) {
    std::vector<std::shared_ptr<BuildingData>> damaged;
    // Buildings already in repair are left out, so a second request neither restarts nor charges
    // them.
    for (auto& building : captain.property->buildings)
        if (building->currentHealth < 1 && !repairOf(captain, building->id)) damaged.push_back(building);
    if (damaged.empty() || captain.besieged)
        return _works.refuse(captain, request, "", captain.besieged ? "under fire" : "nothing is damaged");
    const auto& known = _rules.base(captain).buildings();
    // Only an instant repair is paid for. It is paid once for all buildings: repairs of 60 and 120
    // seconds cost what 180 seconds cost. The payment precedes the first change, so that either
    // all are repaired or none.
    int whole = 0;
    for (auto& building : damaged) whole += known.find(building->id)->currentRepairTime();
    const bool atOnce = request.purchaseType == PurchaseTypeEnum::INSTANT;
    if (atOnce && whole > 0 && !_rules.payPalladium(captain, Purchases::getHardCurrencyCostFromSeconds(whole)))
        return _works.refuse(captain, request, "", "too dear");
    for (auto& building : damaged) {
        const int seconds = known.find(building->id)->currentRepairTime();
        // A building that is being upgraded keeps its state, as endWork() relies on it.
        if (building->buildState == BuildState::DONE) building->buildState = BuildState::REPAIRING;
        captain.changed(building);
        _works.accept(captain, request, building->id, timeOf(request, seconds));
        // An instant repair may have ended within accept(), so the work may be gone. It then ran
        // with the default of 1, which added to any health gives a whole building. For a timed
        // repair at health 0.4, 0.6 is noted.
        if (auto work = repairOf(captain, building->id)) work->mends = 1 - building->currentHealth;
        // The client knows the first token only; the further actions need tokens of their own to
        // be told apart.
        request.token = _works.freshToken(captain);
    }
}

// Whether the laboratory for that research is undamaged and idle.
bool Buildings::hasLaboratory(const Account& captain, const IPrototype& research) const {
    // The laboratory is found by the class of building that the research requires, so two
    // researches exclude each other only if they need the same class. Without such a building the
    // answer is no.
    auto placeOf = [](const IPrototype& one) { return one.getValue("requiredBuildingClass").text(); };
    const auto laboratory = _rules.base(captain).getBuildingByClass(placeOf(research));
    return laboratory && laboratory->currentHealth() == 1 && !workOn(captain, laboratory->id) &&
           std::ranges::none_of(captain.property->research, [&](auto& one) {
               return one->buildState != BuildState::DONE &&
                      placeOf(*_rules.tables.getResearchPrototypeByName(one->prototype)) == placeOf(research);
           });
}

void Buildings::research(Account& captain, StarbaseResearchRequest& request) {
    auto prototype = _rules.tables.getResearchPrototypeByName(request.researchPrototype);
    auto& known = captain.property->research;
    // Finished research counts as well as running research, so nothing is researched twice.
    bool begun =
        std::ranges::find(known, request.researchPrototype, [](auto& one) { return one->prototype; }) != known.end();
    if (!prototype || begun || !_rules.met(captain, *prototype) || !hasLaboratory(captain, *prototype))
        return _works.refuse(captain, request, "", "not possible now");
    Stock paid;
    const int seconds = prototype->buildTimeSeconds();
    if (!_rules.pay(captain, request, *prototype, seconds, paid))
        return _works.refuse(captain, request, "", "too dear");
    auto research = make<ResearchData>();
    research->id = captain.newID("research");
    research->baseID = captain.base().id;
    research->playerOwnerID = captain.key();
    research->prototype = request.researchPrototype;
    research->buildState = BuildState::RESEARCHING;
    // The record must be in the list before accept(), because researched() finds it there by its
    // id, possibly at once.
    known.push_back(research);
    captain.changed(research);
    forgetFind(captain, prototype->getUnsafeValue("requiredBlueprint").text());
    _works.accept(captain, request, research->id, timeOf(request, seconds), paid);
}
