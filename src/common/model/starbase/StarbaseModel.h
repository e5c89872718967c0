#pragma once
#include <functional>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/RecordList.h"
#include "model/prototype/PrototypeVO.h"

class BaseVO;
class BuffVO;
class BuildingVO;
class ResearchVO;
class StarbaseGrid;
class TradeRouteVO;
struct BaseData;
struct BuffData;
struct BuildingData;
struct ResearchData;
struct TradeRouteData;

// The player's starbases. Screens, prices and requirements refer to the current one, which is the first until the
// player enters another. Without a base, lists are empty and amounts 0.
class StarbaseModel : public Model, public Reachable<StarbaseModel> {
public:
    // Called once when the player next arrives at the base, for example to open a screen.
    std::function<void()> onArrival;

    void importBaseData(const BaseData& data);  // a new base gets a trade route for each corporation
    void importBaseWithoutTrade(const BaseData& data);
    std::shared_ptr<BaseVO> getBaseByID(const std::string& id) const;
    const std::shared_ptr<BaseVO>& currentBase() const { return _currentBase; }
    std::string currentBaseID() const;
    std::shared_ptr<BaseVO> homeBase() const;
    std::shared_ptr<BaseVO> centerSpaceBase() const;
    const std::vector<std::shared_ptr<BaseVO>>& bases() const { return _bases; }
    void switchBase(const std::string& id);  // does nothing for an unknown id
    void setBaseDirty();                     // for all bases
    bool isBaseDamaged(const std::string& baseID = "") const;

    // For the current base.
    const RecordList<BuildingVO>& buildings() const { return getBuildingsByBaseID(); }
    const RecordList<ResearchVO>& research() const;
    StarbaseGrid* grid() const;
    unsigned getCurrentResourceCount(std::string_view currency) const;  // CurrencyEnum; 0 for any other text
    unsigned baseCreditIncome() const;
    unsigned baseResourceIncome() const;
    double baseResourcePurchaseScale() const;
    double baseCreditPurchaseScale() const;
    unsigned tradeRouteCreditIncome() const;
    unsigned tradeRouteResourceIncome() const;
    int maxCredits() const;
    int maxResources() const;
    bool isResearched(const std::string& name) const;  // also true for an empty name: no research is required
    std::shared_ptr<BuildingVO> getBuildingByClass(std::string_view itemClass, bool highestLevel = false) const;
    std::shared_ptr<BuildingVO> getHighestBuilding(std::string_view itemClass) const;

    // Called when the current base's resources have changed or its caps may have, and when another base becomes the
    // current one.
    void addListener(const Listener<>& listener) { _resourcesChanged.add(listener); }
    void removeListener(const Listener<>& listener) { _resourcesChanged.remove(listener); }

    // Adds the record to the base that it names. If that base is unknown, the record is dropped.
    void importBuildingData(const BuildingData& data);
    void importResearchData(const ResearchData& data);
    void importTradeRouteData(const TradeRouteData& data);
    void importBuffData(const BuffData& data);
    void addBuilding(std::shared_ptr<BuildingVO> building);  // a building that the player has just placed
    // research that needs no building; added to every base
    void addBeginnerResearch(const std::vector<PrototypeVOPtr>& research);

    std::shared_ptr<BuildingVO> findBuilding(const std::string& id) const;  // in any base; null for none
    // Searches the current base or all bases. Null if the record isn't found.
    std::shared_ptr<BuildingVO> getBuildingByID(const std::string& id, bool inCurrentBase = true) const;
    std::shared_ptr<ResearchVO> getResearchByID(const std::string& id, bool inCurrentBase = true) const;
    std::shared_ptr<TradeRouteVO> getTradeRouteByID(const std::string& id, bool inCurrentBase = true) const;
    std::shared_ptr<BuffVO> getBuffByID(const std::string& id, bool inCurrentBase = true) const;
    std::shared_ptr<TradeRouteVO> getTradeRouteByCorporation(std::string_view corporation,
                                                             bool inCurrentBase = true) const;
    std::shared_ptr<BuffVO> getBuffByType(std::string_view buffType, bool inCurrentBase = true) const;

    // An empty id stands for the current base.
    const RecordList<BuildingVO>& getBuildingsByBaseID(const std::string& baseID = "") const;
    const RecordList<TradeRouteVO>& getTradeRoutesByBaseID(const std::string& baseID = "") const;
    const RecordList<BuffVO>& getBuffsByBaseID(const std::string& baseID = "") const;

    // Removes the record from the base that has it, and returns it.
    std::shared_ptr<BuildingVO> removeBuildingByID(const std::string& id);
    std::shared_ptr<ResearchVO> removeResearchByID(const std::string& id);
    std::shared_ptr<TradeRouteVO> removeTradeRouteByID(const std::string& id);
    std::shared_ptr<BuffVO> removeBuffByID(const std::string& id);

    // Replaces the client's id of a record by the server's id.
    void updateBuildingID(const std::string& clientID, const std::string& serverID);
    void updateTradeRouteID(const std::string& clientID, const std::string& serverID);
    void updateBuffID(const std::string& clientID, const std::string& serverID);

private:
    template <class Find>
    auto search(bool inCurrentBase, Find find) const;
    template <class Find>
    auto searchAll(Find find) const;
    std::shared_ptr<BaseVO> addBase(const std::string& id);
    BaseVO* owner(const std::string& baseID, const std::string& recordID) const;
    const BaseVO* base(const std::string& id) const;  // an empty id stands for the current base
    void setCurrentBase(const std::shared_ptr<BaseVO>& base);
    void tellResources() { _resourcesChanged.dispatch(); }

    std::vector<std::shared_ptr<BaseVO>> _bases;
    std::shared_ptr<BaseVO> _currentBase;
    Signal<> _resourcesChanged;
};
