/*
 * Loads a building from the server's record and derives from its prototype and modules what it
 * costs, how long it takes to build or repair, and how strong its weapons and shields are.
 * calculateCosts() stores the refit totals, damage and shielding in private fields that the
 * getters return, so it must run after each change of modules; importData() and the equip methods
 * see to that. Repair time, scrap value and shield radius are worked out anew on each call.
 */
#include "model/starbase/BuildingVO.h"

#include "base/Numbers.h"
#include "enum/TypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/player/ClientID.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/StarbaseModel.h"
#include "service/server/incoming/data/StarbaseRecords.h"
#include "util/StatCalcUtil.h"

void BuildingVO::importData(const BuildingData& data, PrototypeVOPtr prototype) {
    id = data.id;
    baseID = data.baseID;
    playerOwnerID = data.playerOwnerID;
    // While the player holds the building, this changes only where it returns to, so an update
    // doesn't pull it from his hand.
    place(data.baseX, data.baseY);
    buildState = data.buildState;
    setCurrentHealth(data.currentHealth);
    // An empty list leaves the present modules as they are; it doesn't clear them.
    if (!data.modules.empty()) setModules(modulesOf(data.modules));
    setPrototype(std::move(prototype));
    if (!data.refitModules.empty()) setRefitModules(modulesOf(data.refitModules));
    // Comes last because it works on the prototype and the modules set above.
    calculateCosts();
}

void BuildingVO::place(int x, int y) {
    (inHand ? homeX : baseX) = x;
    (inHand ? homeY : baseY) = y;
}

// Leaves the base, the position and the prototype untouched.
void BuildingVO::popuplateFromEntity(const std::string& entityID) {
    id = entityID;
    playerOwnerID = currentUser().id;
}

bool BuildingVO::built() const {
    return !id.empty() && !isClientID(id);
}

void BuildingVO::equipModule(PrototypeVOPtr module, const std::string& slot) {
    setModule(slot, std::move(module));
    calculateCosts();
}

void BuildingVO::equipRefitModule(PrototypeVOPtr module, const std::string& slot) {
    setRefitModule(slot, std::move(module));
    calculateCosts();
}

PrototypeVOPtr BuildingVO::firstModule() const {
    const auto& slots = getUnsafeValue("slots").list();
    // Only the first slot that the prototype lists is looked up. Without any slots, end() leads to
    // null as well.
    auto module = slots.empty() ? modules().end() : modules().find(slots[0].text());
    return module == modules().end() ? nullptr : module->second;
}

void BuildingVO::calculateCosts() {
    // Everything starts from zero, so repeated calls don't pile up.
    _refitCosts = {};
    _refitBuildTime = 0;
    _buildingDps = 0;
    _forceShielding = 0;
    _explosiveShielding = 0;
    _energyShielding = 0;
    for (const auto& [slot, module] : fitted()) {
        _refitCosts += module->costs();
        _refitBuildTime = toInt(double(_refitBuildTime) + module->buildTimeSeconds());
        if (StatCalcUtil::isWeapon(*module)) _buildingDps = toInt(_buildingDps + StatCalcUtil::moduleDps(*this, slot));
        // Buildings with a shield have a single slot. Each module's shielding already includes the effects of the
        // others.
        auto shielding = [this, &slot = slot](const char* kind) {
            return toInt(StatCalcUtil::entityStatCalc(*this, kind, 0, slot) +
                         StatCalcUtil::entityStatCalc(*this, "shielding", 0, slot));
        };
        // Assigned, unlike the sums above: adding would count the effects of the other modules
        // again.
        _forceShielding = shielding("forceShielding");
        _explosiveShielding = shielding("explosiveShielding");
        _energyShielding = shielding("energyShielding");
    }
    // Scaled once, after the sum. Inside the loop, the earlier modules would be scaled again with
    // each further one.
    _refitCosts = _refitCosts * PrototypeModel::BUILDING_RESOURCE_COST_SCALAR();
    _refitBuildTime = toInt(_refitBuildTime * PrototypeModel::BUILDING_BUILD_TIME_SCALAR());
}

int BuildingVO::buildTimeSeconds() const {
    if (buildState == StarbaseBuildStateEnum::DONE) return _refitBuildTime;
    return toInt(getUnsafeValue("buildTimeSeconds").integer() * PrototypeModel::BUILDING_BUILD_TIME_SCALAR());
}

Resources BuildingVO::costs() const {
    if (buildState == StarbaseBuildStateEnum::DONE) return _refitCosts;
    return EquippedVO::costs() * PrototypeModel::BUILDING_RESOURCE_COST_SCALAR();
}

Resources BuildingVO::scrapCosts() const {
    // Starts from the prototype's own costs, not from costs(), which gives those of the refit once
    // the building is finished.
    Resources price = prototype()->costs();
    for (const auto& [slot, module] : modules())
        if (module) price += module->costs();
    return price * SCRAP_VALUE;
}

void BuildingVO::setCurrentHealth(double health) {
    // Positive for damage and negative for repair: from 1 to 0.75 the loss is 0.25.
    double lost = _currentHealth - health;
    _currentHealth = health;
    onHealthChange.dispatch(health, lost);
}

int BuildingVO::currentRepairTime() const {
    int whole = getUnsafeValue("repairTimeSeconds").integer();
    for (const auto& [slot, module] : modules())
        if (module) whole += module->getUnsafeValue("repairTimeSeconds").integer();
    // With 100 seconds for the building and 20 for a module, a health of 0.75 gives 120 * 0.25 =
    // 30.
    return toInt(whole * (1 - _currentHealth));
}

int BuildingVO::shieldRadius() const {
    const bool isPylon = itemClass() == TypeEnum::PYLON;
    if (!isPylon && itemClass() != TypeEnum::SHIELD_GENERATOR) return 0;
    const char* reach = isPylon ? "maxWallLength" : "radius";
    // A base doesn't count unfinished buildings, but the player has to see the range while placing one: add it here.
    auto known = StarbaseModel::instance().getBuildingsByBaseID(baseID).find(id);
    // If the base counts the building, its reach is already in the base's total, and passing it
    // again would count it twice.
    const bool counts = known && known->buildState != StarbaseBuildStateEnum::BUILDING;
    return toInt(StatCalcUtil::baseStatCalc(reach, counts ? 0 : getUnsafeValue(reach).number(), id, baseID));
}
