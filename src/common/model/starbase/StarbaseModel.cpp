/*
 * Keeps the player's bases and passes each request to the right one. Records from the server reach
 * their base through owner(), which drops those of unknown bases, so a base must be imported
 * before its buildings, research, trade routes and buffs. Queries go to the current base, to a
 * named one through base(), or to all through searchAll(). The resource signal of the current base
 * is relayed to this model's listeners, and setCurrentBase() moves that link when another base
 * takes over.
 */
#include "model/starbase/StarbaseModel.h"

#include "base/Log.h"
#include "base/PerClient.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuffVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/TradeRouteVO.h"
#include "service/server/incoming/data/StarbaseRecords.h"

namespace {

const Logger logger("StarbaseModel");

// One empty list per record type that lives until the program ends, so that getters returning a
// reference have something to refer to when there is no base.
template <class T>
const RecordList<T>& nothing() {
    static const RecordList<T> none;
    return none;
}

}  // namespace

void StarbaseModel::importBaseData(const BaseData& data) {
    // Trade routes are set up before the import and only for a new base; importing the same base
    // again doesn't repeat it.
    if (!getBaseByID(data.id)) addBase(data.id)->initTradeRoutes();
    importBaseWithoutTrade(data);
}

void StarbaseModel::importBaseWithoutTrade(const BaseData& data) {
    auto base = getBaseByID(data.id);
    if (!base) base = addBase(data.id);
    // Done before the import, so that resource changes announced during it already reach the
    // listeners.
    if (!_currentBase) setCurrentBase(base);
    base->importData(data);
}

// Doesn't look for duplicates: callers first make sure that the id is new.
std::shared_ptr<BaseVO> StarbaseModel::addBase(const std::string& id) {
    return _bases.emplace_back(make<BaseVO>(id));
}

// Returns null for an unknown id. An empty id doesn't stand for the current base here, unlike in
// base().
std::shared_ptr<BaseVO> StarbaseModel::getBaseByID(const std::string& id) const {
    for (const auto& base : _bases)
        if (base->id == id) return base;
    return nullptr;
}

std::string StarbaseModel::currentBaseID() const {
    // The empty text can be passed on without a check: base() looks for the current base, finds
    // none, and the lists come back empty.
    return _currentBase ? _currentBase->id : "";
}

std::shared_ptr<BaseVO> StarbaseModel::homeBase() const {
    // Null until the base that the user's data names has been imported.
    return getBaseByID(currentUser().homeBase);
}

std::shared_ptr<BaseVO> StarbaseModel::centerSpaceBase() const {
    return getBaseByID(currentUser().centerSpaceBase);
}

void StarbaseModel::switchBase(const std::string& id) {
    if (auto base = getBaseByID(id)) setCurrentBase(base);
}

// The base must not be null, because its signal is used without a check; both callers make sure of
// that.
void StarbaseModel::setCurrentBase(const std::shared_ptr<BaseVO>& base) {
    // Without this, choosing the current base again would call the listeners for nothing.
    if (base == _currentBase) return;
    // Otherwise changes in the base left behind would still call the listeners.
    if (_currentBase) _currentBase->onResourcesChange.remove(on<&StarbaseModel::tellResources>(this));
    _currentBase = base;
    base->onResourcesChange.add(on<&StarbaseModel::tellResources>(this));
    // The current amounts now come from another base, so listeners must hear of it although no
    // resource has changed.
    tellResources();
}

void StarbaseModel::setBaseDirty() {
    for (const auto& base : _bases) base->setDirty();
}

bool StarbaseModel::isBaseDamaged(const std::string& baseID) const {
    // Any health other than exactly 1 counts as damage. An unknown base has no buildings and so
    // gives false.
    return std::ranges::any_of(getBuildingsByBaseID(baseID),
                               [](const auto& building) { return building->currentHealth() != 1; });
}

// Serves incoming records, which must name their base: an empty id isn't read as the current one.
// The plain pointer stays valid because _bases shares ownership of the base.
BaseVO* StarbaseModel::owner(const std::string& baseID, const std::string& recordID) const {
    auto base = getBaseByID(baseID);
    if (!base) logger.warn("{} is left out: {} is no base of the player's.", recordID, baseID);
    return base.get();
}

// Serves queries, so an unknown id gives null without a warning.
const BaseVO* StarbaseModel::base(const std::string& id) const {
    return id.empty() ? _currentBase.get() : getBaseByID(id).get();
}

// Returns the base's own list, not a copy, so removing records during a loop over it changes the
// list being read.
const RecordList<BuildingVO>& StarbaseModel::getBuildingsByBaseID(const std::string& baseID) const {
    const BaseVO* owner = base(baseID);
    return owner ? owner->buildings() : nothing<BuildingVO>();
}

const RecordList<TradeRouteVO>& StarbaseModel::getTradeRoutesByBaseID(const std::string& baseID) const {
    const BaseVO* owner = base(baseID);
    return owner ? owner->tradeRoutes() : nothing<TradeRouteVO>();
}

const RecordList<BuffVO>& StarbaseModel::getBuffsByBaseID(const std::string& baseID) const {
    const BaseVO* owner = base(baseID);
    return owner ? owner->buffs() : nothing<BuffVO>();
}

const RecordList<ResearchVO>& StarbaseModel::research() const {
    return _currentBase ? _currentBase->research() : nothing<ResearchVO>();
}

StarbaseGrid* StarbaseModel::grid() const {
    // The grid belongs to the current base: fetch it again after a switch instead of keeping the
    // pointer.
    return _currentBase ? &_currentBase->grid() : nullptr;
}

unsigned StarbaseModel::getCurrentResourceCount(std::string_view currency) const {
    return _currentBase ? _currentBase->getAmount(currency) : 0;
}

unsigned StarbaseModel::baseCreditIncome() const {
    return _currentBase ? _currentBase->baseCreditIncome() : 0;
}

unsigned StarbaseModel::baseResourceIncome() const {
    return _currentBase ? _currentBase->baseResourceIncome() : 0;
}

double StarbaseModel::baseResourcePurchaseScale() const {
    return _currentBase ? _currentBase->baseResourcePurchaseScale() : 0;
}

double StarbaseModel::baseCreditPurchaseScale() const {
    return _currentBase ? _currentBase->baseCreditPurchaseScale() : 0;
}

unsigned StarbaseModel::tradeRouteCreditIncome() const {
    return _currentBase ? _currentBase->tradeRouteCreditIncome() : 0;
}

unsigned StarbaseModel::tradeRouteResourceIncome() const {
    return _currentBase ? _currentBase->tradeRouteResourceIncome() : 0;
}

int StarbaseModel::maxCredits() const {
    return _currentBase ? _currentBase->maxCredits() : 0;
}

int StarbaseModel::maxResources() const {
    return _currentBase ? _currentBase->maxResources() : 0;
}

bool StarbaseModel::isResearched(const std::string& name) const {
    // Comes before the test for a base, so something without a requirement passes even when there
    // is no base yet.
    if (name.empty()) return true;
    if (!_currentBase) return false;
    // Any value other than 0 lifts the requirement for every name, even for one that has no
    // prototype.
    if (_currentBase->reqsDisabled() != 0) return true;
    auto prototype = PrototypeModel::instance().getResearchPrototypeByName(name);
    // Records match by the prototype pointer, not by name, so a record has to hold the very object
    // that PrototypeModel returns. The first test makes a name without a prototype give false,
    // rather than match a record whose prototype is null.
    return prototype && std::ranges::find(research(), prototype, &ResearchVO::prototype) != research().end();
}

std::shared_ptr<BuildingVO> StarbaseModel::getBuildingByClass(std::string_view itemClass, bool highestLevel) const {
    return _currentBase ? _currentBase->getBuildingByClass(itemClass, highestLevel) : nullptr;
}

std::shared_ptr<BuildingVO> StarbaseModel::getHighestBuilding(std::string_view itemClass) const {
    return _currentBase ? _currentBase->getHighestBuilding(itemClass) : nullptr;
}

void StarbaseModel::importBuildingData(const BuildingData& data) {
    if (BaseVO* base = owner(data.baseID, data.id)) base->importBuildingData(data);
}

void StarbaseModel::importResearchData(const ResearchData& data) {
    if (BaseVO* base = owner(data.baseID, data.id)) base->importResearchData(data);
}

void StarbaseModel::importTradeRouteData(const TradeRouteData& data) {
    if (BaseVO* base = owner(data.baseID, data.id)) base->importTradeRouteData(data);
}

void StarbaseModel::importBuffData(const BuffData& data) {
    if (BaseVO* base = owner(data.baseID, data.id)) base->importBuffData(data);
}

void StarbaseModel::addBuilding(std::shared_ptr<BuildingVO> building) {
    // owner() reads both ids before the pointer is moved away. If it finds no base, the building
    // isn't stored.
    if (BaseVO* base = owner(building->baseID, building->id)) base->addBuilding(std::move(building));
}

// Reaches only the bases known at the time of the call, so the bases have to be imported first;
// one that is added later gets nothing from this call.
void StarbaseModel::addBeginnerResearch(const std::vector<PrototypeVOPtr>& research) {
    for (std::size_t i = 0; i < research.size(); ++i) {
        if (!research[i]->getUnsafeValue("requiredBuilding").text().empty()) continue;
        for (const auto& base : _bases) {
            ResearchData data;
            // The number is the position in the whole list, and skipped entries use theirs up: if
            // only entry 1 of three needs a building, the ids are Research0 and Research2.
            data.id = "Research" + std::to_string(i);
            data.baseID = base->id;
            data.playerOwnerID = currentUser().id;
            data.prototype = research[i]->name();
            base->importResearchData(data);
        }
    }
}

// Searches the current base first: beginner's research has the same ids in every base.
template <class Find>
auto StarbaseModel::searchAll(Find find) const {
    auto found = _currentBase ? find(*_currentBase) : nullptr;
    // Stops at the first match, so a removal takes a record from one base only. Without a match
    // the current base is asked a second time, with the same result.
    for (std::size_t i = 0; i < _bases.size() && !found; ++i) found = find(*_bases[i]);
    return found;
}

template <class Find>
auto StarbaseModel::search(bool inCurrentBase, Find find) const {
    // Doesn't fall back to the other bases: if the current one lacks the record, the result is
    // null.
    if (inCurrentBase) return _currentBase ? find(*_currentBase) : nullptr;
    return searchAll(find);
}

std::shared_ptr<BuildingVO> StarbaseModel::findBuilding(const std::string& id) const {
    // Gives the same result as getBuildingByID() with inCurrentBase set to false.
    return searchAll([&](BaseVO& base) { return base.buildings().find(id); });
}

std::shared_ptr<BuildingVO> StarbaseModel::getBuildingByID(const std::string& id, bool inCurrentBase) const {
    return search(inCurrentBase, [&](BaseVO& base) { return base.buildings().find(id); });
}

std::shared_ptr<ResearchVO> StarbaseModel::getResearchByID(const std::string& id, bool inCurrentBase) const {
    return search(inCurrentBase, [&](BaseVO& base) { return base.research().find(id); });
}

std::shared_ptr<TradeRouteVO> StarbaseModel::getTradeRouteByID(const std::string& id, bool inCurrentBase) const {
    return search(inCurrentBase, [&](BaseVO& base) { return base.tradeRoutes().find(id); });
}

std::shared_ptr<BuffVO> StarbaseModel::getBuffByID(const std::string& id, bool inCurrentBase) const {
    return search(inCurrentBase, [&](BaseVO& base) { return base.buffs().find(id); });
}

std::shared_ptr<TradeRouteVO> StarbaseModel::getTradeRouteByCorporation(std::string_view corporation,
                                                                        bool inCurrentBase) const {
    return search(inCurrentBase, [&](BaseVO& base) { return base.getTradeRouteByCorporation(corporation); });
}

std::shared_ptr<BuffVO> StarbaseModel::getBuffByType(std::string_view buffType, bool inCurrentBase) const {
    return search(inCurrentBase, [&](BaseVO& base) { return base.getBuffByType(buffType); });
}

std::shared_ptr<BuildingVO> StarbaseModel::removeBuildingByID(const std::string& id) {
    return searchAll([&](BaseVO& base) { return base.removeBuilding(id); });
}

std::shared_ptr<ResearchVO> StarbaseModel::removeResearchByID(const std::string& id) {
    // Several bases can hold the same id, such as Research0. The current base loses its record
    // first, and a second call takes that of the next base which has one.
    return searchAll([&](BaseVO& base) { return base.removeResearch(id); });
}

std::shared_ptr<TradeRouteVO> StarbaseModel::removeTradeRouteByID(const std::string& id) {
    return searchAll([&](BaseVO& base) { return base.removeTradeRoute(id); });
}

std::shared_ptr<BuffVO> StarbaseModel::removeBuffByID(const std::string& id) {
    return searchAll([&](BaseVO& base) { return base.removeBuff(id); });
}

void StarbaseModel::updateBuildingID(const std::string& clientID, const std::string& serverID) {
    // The caller doesn't say which base holds the record, so the change is tried in each.
    for (const auto& base : _bases) {
        base->_buildings.changeID(clientID, serverID);
        base->setDirty();  // both records may have been counted
    }
}

void StarbaseModel::updateTradeRouteID(const std::string& clientID, const std::string& serverID) {
    for (const auto& base : _bases) base->_tradeRoutes.changeID(clientID, serverID);
}

void StarbaseModel::updateBuffID(const std::string& clientID, const std::string& serverID) {
    for (const auto& base : _bases) {
        base->_buffs.changeID(clientID, serverID);
        // Called for each base, whether or not it holds this buff.
        base->buffsChanged();
    }
}
