/*
 * Works out a ship's costs, times and combat stats from its hull, its modules and its planned
 * refit. calculateCosts() does this in one go and stores the results, which getters such as
 * costs() and shipDps() return. The import and the equip, name and hull setters here end with it,
 * while code that changes `built` or the module lists directly must call it itself. Other stats,
 * such as mapSpeed(), are computed at each call through stat().
 */
#include "model/fleet/ShipVO.h"

#include <algorithm>

#include "base/Log.h"
#include "enum/TypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/prototype/PrototypeModel.h"
#include "service/server/incoming/data/StarbaseRecords.h"
#include "util/StatCalcUtil.h"
#include "util/StringUtil.h"

namespace {

const Logger logger("ShipVO");

// A value that isn't finite counts as 0, because a single NaN would spread through all sums.
double numberOf(const IPrototype& record, const char* field) {
    double value = record.getUnsafeValue(field).number();
    if (std::isfinite(value)) return value;
    logger.warn("{} has no number for {}.", record.name(), field);
    return 0;
}

Resources repairCostsOf(const IPrototype& record) {
    auto cost = [&](const char* field) -> double { return toInt(numberOf(record, field)); };
    return {.credits = cost("repairCredits"),
            .alloy = cost("repairAlloy"),
            .energy = cost("repairEnergy"),
            .synthetic = cost("repairSynthetic")};
}

}  // namespace

void ShipVO::importData(const ShipData& data, PrototypeVOPtr hull) {
    id = data.id;
    ownerID = data.ownerID;
    // Only the server's view of the place. fleetOwner is set by FleetVO::addShip() once the ship
    // really is in a slot.
    storedSlot = {data.fleetOwner, data.positionIndex};
    shipName = refitShipName = StringUtil::htmlDecode(data.shipName);
    built = data.buildState == StarbaseBuildStateEnum::DONE;
    _currentHealth = storedHealth = data.currentHealth;
    // Calls the base class directly: the ship's own setPrototype() would compute the costs before
    // the new modules are in. They are computed once, at the end.
    EquippedVO::setPrototype(std::move(hull));
    setModules(modulesOf(data.modules));
    setRefitModules(modulesOf(data.refitModules));
    calculateCosts();
}

std::shared_ptr<ShipVO> ShipVO::clone() const {
    auto copy = make<ShipVO>();
    copy->ownerID = ownerID;
    copy->fleetOwner = fleetOwner;
    copy->shipName = shipName;
    copy->refitShipName = refitShipName;
    copy->built = built;
    copy->refiting = refiting;
    copy->setModules(modules());
    copy->setRefitModules(refitModules());
    // Comes last, since it computes the costs from everything copied above. The copy has no hull
    // until now, so setPrototype() doesn't clear the modules.
    copy->setPrototype(prototype());
    return copy;
}

// The hull must not be null, as calculateCosts() reads its price. Setting the same hull again
// keeps the modules.
void ShipVO::setPrototype(PrototypeVOPtr hull) {
    if (prototype() && prototype() != hull) {
        setModules({});
        setRefitModules({});
    }
    EquippedVO::setPrototype(std::move(hull));
    calculateCosts();
}

void ShipVO::setNewShipName(const std::string& name) {
    refitShipName = name;
    calculateCosts();
}

void ShipVO::equipModule(PrototypeVOPtr module, const std::string& slot) {
    setModule(slot, std::move(module));
    calculateCosts();
}

void ShipVO::equipRefitModule(PrototypeVOPtr module, const std::string& slot) {
    auto installed = modules().find(slot);
    // Choosing the installed module again cancels the plan for this slot. If it were stored as a
    // refit, calculateCosts() would charge for a module that the ship already has. A null module
    // is stored, as it means that the slot is to be emptied.
    if (module && installed != modules().end() && installed->second == module)
        removeRefitModule(slot);
    else
        setRefitModule(slot, std::move(module));
    calculateCosts();
}

// Needs a hull. Starts every figure afresh, adds the modules and applies the global factors at the
// end, so repeated calls don't pile up. Repair figures count the installed modules(), because a
// planned module can't be damaged yet; the other figures use fitted().
void ShipVO::calculateCosts() {
    constexpr int RENAMING_CREDITS = 50000, RENAMING_SECONDS = 5;

    _powerUsage = 0;
    _shipDps = 0;
    _maxRange = 0;
    _healthAmount = health();
    _repairCosts = repairCostsOf(*this);
    _repairTime = number("repairTimeSeconds");
    // An existing ship has a value as scrap; one that isn't built yet has a price.
    _scrapCosts = built ? prototype()->costs() : Resources();
    _buildCosts = built ? Resources() : prototype()->costs();
    _buildTime = built ? 0 : prototype()->buildTimeSeconds();

    for (const auto& [slot, module] : modules()) {
        if (!module) continue;
        _repairCosts += repairCostsOf(*module);
        _repairTime += numberOf(*module, "repairTimeSeconds");
    }
    for (const auto& [slot, module] : fitted()) {
        // A new ship pays for all its modules, an existing one only for slots that its refit
        // changes.
        if (!built || refitModules().contains(slot)) {
            _buildCosts += module->costs();
            _buildTime = toInt(double(_buildTime) + module->buildTimeSeconds());
        }
        if (built) _scrapCosts += module->costs();
        _powerUsage = toInt(_powerUsage + numberOf(*module, "powerCost"));
        if (StatCalcUtil::isWeapon(*module)) _shipDps = toInt(_shipDps + StatCalcUtil::moduleDps(*this, slot));
        if (StatCalcUtil::hasRange(*module))
            _maxRange = std::max(_maxRange, toInt(StatCalcUtil::entityStatCalc(*this, "maxRange", 0, slot)));
    }
    if (!fitted().empty()) {
        // Modules can change the health. A result of 0 keeps the hull's own value.
        double modified = stat("health");
        if (modified != 0) _healthAmount = modified;
    }
    // Added before the factors below, so they apply to the fee too: with a cost factor of 0.5,
    // renaming costs 25000 credits.
    if (shipName != refitShipName) {
        _buildCosts += {.credits = RENAMING_CREDITS};
        _buildTime = toInt(double(_buildTime) + RENAMING_SECONDS);
    }

    _scrapCosts = _scrapCosts * SCRAP_VALUE;
    _repairCosts = _repairCosts * PrototypeModel::SHIP_REPAIR_RESOURCE_COST_SCALAR();
    _repairTime *= PrototypeModel::SHIP_REPAIR_TIME_SCALAR();
    _buildCosts = _buildCosts * PrototypeModel::SHIP_BUILD_RESOURCE_COST_SCALAR();
    _buildTime = toInt(_buildTime * PrototypeModel::SHIP_BUILD_TIME_SCALAR());
    // Health gained per second when a repair from 0 to 1 takes _repairTime. With 200 seconds that
    // is 0.005, so a ship at 0.6 needs 200 * 0.4 = 80 seconds and gains 80 * 0.005 = 0.4.
    _healthGainedASecond = _repairTime > 0 ? 1 / _repairTime : 0;
}

void ShipVO::setCurrentHealth(double health) {
    // Repairs add up fractions, and rounding could take the sum past 1. There is no lower limit
    // here.
    _currentHealth = std::min(1.0, health);
}

// A speed of 300 and an acceleration of 60 give 5 seconds. Without acceleration the result is 0
// instead of a division by zero.
double ShipVO::accelerationTime() const {
    double time = stat("accelerationTime");
    return time == 0 ? 0 : stat("maxSpeed") / time;
}

std::string ShipVO::tooltip() const {
    auto present = clone();  // show the ship without its planned refit
    present->setRefitModules({});
    present->calculateCosts();
    return StringUtil::getTooltip(TypeEnum::SHIP_BUILT_TT, *present);
}

double ShipVO::number(const char* field) const {
    return numberOf(*this, field);
}

double ShipVO::stat(const char* name) const {
    return StatCalcUtil::entityStatCalc(*this, name);
}
