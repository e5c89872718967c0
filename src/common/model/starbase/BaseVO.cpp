/*
 * Keeps the records of one base and computes the values that follow from them. The import
 * functions look up a record's prototype, drop the record if there is none, and otherwise update
 * the entry with the same id or add one. Changes to the lists set _dirty, and derived() then
 * computes caps, incomes and prices anew at the next read. The stock is separate: it changes
 * through importData(), deposit(), withdraw() and updateResources(), which report it with
 * onResourcesChange. The grid mirrors the places of the buildings and has to be laid again when
 * one moves or goes.
 */
#include "model/starbase/BaseVO.h"

#include <cmath>
#include <limits>
#include <utility>

#include "base/Log.h"
#include "base/Numbers.h"
#include "enum/StarbaseCategoryEnum.h"
#include "enum/TypeEnum.h"
#include "model/player/ClientID.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BuffVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/TradeRouteVO.h"
#include "service/server/incoming/data/StarbaseRecords.h"
#include "util/StatCalcUtil.h"

namespace {

const Logger logger("BaseVO");

// These three classes share one limit, "MaxPlatform", and are counted together by area.
bool isPlatform(std::string_view itemClass) {
    return itemClass == TypeEnum::STARBASE_ARM || itemClass == TypeEnum::STARBASE_PLATFORMA ||
           itemClass == TypeEnum::STARBASE_PLATFORMB;
}

// Logs a record whose prototype is unknown. Such records are dropped.
PrototypeVOPtr known(PrototypeVOPtr prototype, const std::string& key, const std::string& id) {
    if (!prototype) logger.warn("{} is left out: nobody knows what {} is.", id, key);
    return prototype;
}

}  // namespace

// Starts with an empty SectorData, because sectorID() reads the sector without checking for null.
BaseVO::BaseVO(std::string id) : id(std::move(id)), sector(make<SectorData>()) {}
BaseVO::~BaseVO() = default;

const std::string& BaseVO::sectorID() const {
    return sector->id;
}

void BaseVO::importData(const BaseData& data) {
    _protection = Countdown(data.bubbleTimeRemaining);
    _stock = data.stock;
    sector = data.sector;
    sectorLocationX = data.sectorLocationX;
    sectorLocationY = toInt(data.sectorLocationY);
    // Comes last, so that listeners already see the new stock and location.
    onResourcesChange.dispatch();
}

// Adds a trade route without contract for each corporation that offers contracts, until the server sends its own.
void BaseVO::initTradeRoutes() {
    for (const auto& faction : PrototypeModel::instance().getFactionPrototypes()) {
        if (faction->getUnsafeValue("contractGroup").text().empty()) continue;
        // The count goes up before it is used, so each placeholder gets an id of its own, starting
        // with number 1.
        _tradeRoutes.add(make<TradeRouteVO>(clientID("tradeRoute", ++_tradeRouteCount), id, faction));
    }
    _dirty = true;
}

void BaseVO::importBuildingData(const BuildingData& data) {
    auto prototype = known(PrototypeModel::instance().getBuildingPrototype(data.type), data.type, data.id);
    if (!prototype) return;
    if (auto building = _buildings.find(data.id)) {
        // Has to be compared before importData() overwrites the old place.
        const bool moved = data.baseX != building->baseX || data.baseY != building->baseY;
        building->importData(data, prototype);
        if (moved) layGrid();
    } else {
        building = make<BuildingVO>();
        building->importData(data, prototype);
        addBuilding(building);
    }
    _dirty = true;
}

void BaseVO::addBuilding(std::shared_ptr<BuildingVO> building) {
    // The grid comes first, as the next line moves the pointer away.
    _grid.forceToGrid(*building);
    _buildings.add(std::move(building));
}

void BaseVO::importResearchData(const ResearchData& data) {
    auto prototype =
        known(PrototypeModel::instance().getResearchPrototypeByName(data.prototype), data.prototype, data.id);
    if (!prototype) return;
    auto research = _research.find(data.id);
    if (!research) {
        research = make<ResearchVO>();
        // The id is set before the record joins the list, which finds records by id.
        research->id = data.id;
        _research.add(research);
    }
    research->importData(data, prototype);
    _dirty = true;
}

void BaseVO::importTradeRouteData(const TradeRouteData& data) {
    auto faction = known(PrototypeModel::instance().getFactionPrototypeByName(data.factionPrototype),
                         data.factionPrototype, data.id);
    if (!faction) return;
    // If the corporation already has a route, such as a placeholder from initTradeRoutes(), that
    // route takes over the server's id. Adding another would list the corporation twice.
    if (!_tradeRoutes.find(data.id)) {
        if (auto route = getTradeRouteByCorporation(data.factionPrototype))
            _tradeRoutes.changeID(route->id, data.id);
        else
            _tradeRoutes.add(make<TradeRouteVO>(data.id, id, faction));
    }
    // Relies on the lines above: by now there must be a route with this id, as the result isn't
    // checked for null.
    _tradeRoutes.find(data.id)->importData(data);
    _dirty = true;
}

void BaseVO::importBuffData(const BuffData& data) {
    auto prototype = known(PrototypeModel::instance().getBuffPrototype(data.prototype), data.prototype, data.id);
    if (!prototype) return;
    if (auto buff = _buffs.find(data.id)) {
        buff->importData(data, prototype);
        return;
    }
    auto buff = make<BuffVO>();
    buff->importData(data, prototype);
    _buffs.add(buff);
    buffsChanged();
}

void BaseVO::buffsChanged() {
    // Unlike the values in Derived, this one is computed at once, so the list of buffs must
    // already be changed when this function is called.
    _reqsDisabled = stat("disableReqs");
    _dirty = true;
}

std::shared_ptr<BuildingVO> BaseVO::removeBuilding(const std::string& buildingID) {
    auto building = _buildings.remove(buildingID);
    if (!building) return nullptr;
    // Lays the whole grid again, as clearing only the cells of this building could also clear
    // those of another that shares them.
    layGrid();
    _dirty = true;
    return building;
}

void BaseVO::layGrid() {
    // Starts from an empty grid. Buildings in hand are passed over and take up no cells.
    _grid = {};
    for (const auto& building : _buildings)
        if (!building->inHand) _grid.forceToGrid(*building);
}

std::shared_ptr<ResearchVO> BaseVO::removeResearch(const std::string& researchID) {
    _dirty = true;
    return _research.remove(researchID);
}

std::shared_ptr<TradeRouteVO> BaseVO::removeTradeRoute(const std::string& routeID) {
    _dirty = true;
    return _tradeRoutes.remove(routeID);
}

std::shared_ptr<BuffVO> BaseVO::removeBuff(const std::string& buffID) {
    auto buff = _buffs.remove(buffID);
    // An unknown id changes nothing, so no value has to be computed again.
    if (buff) buffsChanged();
    return buff;
}

// Without highestLevel, the first match in the list is returned, whatever its level. With it, the
// first of several equally high buildings wins. Null if there is none.
std::shared_ptr<BuildingVO> BaseVO::getBuildingByClass(std::string_view itemClass, bool highestLevel) const {
    std::shared_ptr<BuildingVO> best;
    for (const auto& building : _buildings) {
        if (building->itemClass() != itemClass) continue;
        if (!highestLevel) return building;
        if (!best || building->level() > best->level()) best = building;
    }
    return best;
}

std::shared_ptr<BuildingVO> BaseVO::getHighestBuilding(std::string_view itemClass) const {
    return getBuildingByClass(itemClass, true);
}

std::shared_ptr<TradeRouteVO> BaseVO::getTradeRouteByCorporation(std::string_view corporation) const {
    for (const auto& route : _tradeRoutes)
        if (route->corporation() == corporation) return route;
    return nullptr;
}

std::shared_ptr<BuffVO> BaseVO::getBuffByType(std::string_view buffType) const {
    for (const auto& buff : _buffs)
        if (buff->buffType() == buffType) return buff;
    return nullptr;
}

// For a platform class, itemClass itself no longer matters: all buildings of the category
// STARBASE_STRUCTURE count, in units of 5 by 5 cells. One of 10 by 5 adds 2, one of 10 by 10 adds
// 4. Fractions are dropped after each building, not at the end.
int BaseVO::getBuildingCount(std::string_view itemClass) const {
    int count = 0;
    for (const auto& building : _buildings) {
        if (!isPlatform(itemClass))
            count += building->itemClass() == itemClass;
        else if (building->getUnsafeValue("category").text() == StarbaseCategoryEnum::STARBASE_STRUCTURE)
            count = toInt(count + building->sizeX() / 5.0 * (building->sizeY() / 5.0));
    }
    return count;
}

int BaseVO::getBuildingMaxCount(std::string_view itemClass) const {
    // An empty name means that no stat sets the limit, and the answer is 1.
    const std::string_view limit = maxCountStat(itemClass);
    return limit.empty() ? 1 : toInt(stat(limit));
}

std::string_view BaseVO::maxCountStat(std::string_view itemClass) {
    if (itemClass == TypeEnum::POINT_DEFENSE_PLATFORM) return "MaxTurret";
    if (itemClass == TypeEnum::PYLON) return "MaxPylon";
    if (itemClass == TypeEnum::SHIELD_GENERATOR) return "MaxShield";
    if (itemClass == TypeEnum::RESOURCE_DEPOT) return "MaxDepot";
    if (itemClass == TypeEnum::STARBASE_WALL) return "MaxWall";
    return isPlatform(itemClass) ? "MaxPlatform" : "";
}

double BaseVO::stat(std::string_view name) const {
    return StatCalcUtil::baseStatCalc(*this, name);
}

int BaseVO::maxPower() const {
    return toInt(stat("MaxPower"));
}

const BaseVO::Derived& BaseVO::derived() const {
    // Clears the mark before computing, so if a stat asked for one of these values meanwhile, it
    // would get the old one instead of starting the computation again without end.
    if (!std::exchange(_dirty, false)) return _derived;
    _derived = {.maxResources = toInt(stat("ResourceCap")),
                .maxCredits = toInt(stat("CreditCap")),
                .baseResourceIncome = unsigned(toInt(stat("ExpectedResourceIncome"))),
                .baseCreditIncome = unsigned(toInt(stat("ExpectedCreditIncome"))),
                .baseResourcePurchaseScale = stat("resourceBuyScale"),
                .baseCreditPurchaseScale = stat("creditBuyScale"),
                .tradeRouteResourceIncome = unsigned(toInt(stat("ResIncome"))),
                .tradeRouteCreditIncome = unsigned(toInt(stat("CredIncome")))};
    return _derived;
}

bool BaseVO::adjoins(const std::string& sector, Point place) const {
    // Rounding down makes the limit a little wider: a distance of 1100.9 still counts, 1101
    // doesn't.
    return !sector.empty() && sector == sectorID() && std::floor(distance(place, sectorLocation())) <= NEIGHBOURHOOD;
}

Resources BaseVO::caps() const {
    // A negative cap counts as 0, so updateResources() can't push the stock below zero through it.
    const double most = std::max(0, maxResources());
    return {.credits = double(std::max(0, maxCredits())), .alloy = most, .energy = most, .synthetic = most};
}

bool BaseVO::siegeStopsWork() const {
    return !battleServerAddress.empty() && constant("siegesStopWork") > 0;
}

void BaseVO::updateResources() {
    _stock = _stock.upTo(caps());
    onResourcesChange.dispatch();
}

unsigned BaseVO::getAmount(std::string_view currency) const {
    const double* stored = _stock.of(currency);
    // Drops fractions: 99.7 in stock is reported as 99.
    return stored ? unsigned(*stored) : 0;
}

void BaseVO::deposit(unsigned amount, std::string_view currency) {
    constexpr double MOST = std::numeric_limits<unsigned>::max();
    // Stops at the greatest unsigned number, 4294967295, so that getAmount() can still convert the
    // stock. The sum is a double and doesn't wrap around.
    if (double* stored = _stock.of(currency)) *stored = std::min(*stored + amount, MOST);
    onResourcesChange.dispatch();
}

bool BaseVO::withdraw(unsigned amount, std::string_view currency) {
    if (double* stored = _stock.of(currency)) {
        // Leaves before anything changes, so a refused withdrawal takes nothing and sends no
        // signal.
        if (*stored < amount) return false;
        *stored -= amount;
    }
    onResourcesChange.dispatch();
    return true;
}
