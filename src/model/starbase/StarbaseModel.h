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

// The player's starbases. Screens, prices and requirements are those of the current one: the first that came, until
// another is entered. While there is none, lists are empty and amounts 0.
class StarbaseModel : public Model, public Reachable<StarbaseModel> {
public:
    // Opens a screen when the player next arrives at the base.
    std::function<void()> onArrival;

    void importBaseData(const BaseData& data, bool setUpTradeRoutes = true);
    std::shared_ptr<BaseVO> getBaseByID(const std::string& id) const;
    const std::shared_ptr<BaseVO>& currentBase() const { return _currentBase; }
    std::string currentBaseID() const;
    std::shared_ptr<BaseVO> homeBase() const;
    std::shared_ptr<BaseVO> centerSpaceBase() const;
    const std::vector<std::shared_ptr<BaseVO>>& bases() const { return _bases; }
    void switchBase(const std::string& id);  // an unknown one changes nothing
    void setBaseDirty();                     // all of them
    bool isBaseDamaged(const std::string& baseID = "") const;

    // Of the current base.
    const RecordList<BuildingVO>& buildings() const { return getBuildingsByBaseID(); }
    const RecordList<ResearchVO>& research() const;
    StarbaseGrid* grid() const;
    unsigned getCurrentResourceCount(std::string_view currency) const;  // CurrencyEnum; 0 for any other
    unsigned baseCreditIncome() const;
    unsigned baseResourceIncome() const;
    double baseResourcePurchaseScale() const;
    double baseCreditPurchaseScale() const;
    unsigned tradeRouteCreditIncome() const;
    unsigned tradeRouteResourceIncome() const;
    int maxCredits() const;
    int maxResources() const;
    bool isResearched(const std::string& name) const;  // also where nothing is asked for
    std::shared_ptr<BuildingVO> getBuildingByClass(std::string_view itemClass, bool highestLevel = false) const;

    // The current base's resources or caps have changed, or another base is the current one.
    void addListener(const Listener<>& listener) { _resourcesChanged.add(listener); }
    void removeListener(const Listener<>& listener) { _resourcesChanged.remove(listener); }

    // Records go to the base that they name; without such a base they are dropped.
    void importBuildingData(const BuildingData& data);
    void importResearchData(const ResearchData& data);
    void importTradeRouteData(const TradeRouteData& data);
    void importBuffData(const BuffData& data);
    void addBuilding(std::shared_ptr<BuildingVO> building);                 // one that the player has just placed
    void addBeginnerResearch(const std::vector<PrototypeVOPtr>& research);  // what needs no building, for every base

    // In the current base, or in all of them.
    std::shared_ptr<BuildingVO> getBuildingByID(const std::string& id, bool inCurrentBase = true) const;
    std::shared_ptr<ResearchVO> getResearchByID(const std::string& id, bool inCurrentBase = true) const;
    std::shared_ptr<TradeRouteVO> getTradeRouteByID(const std::string& id, bool inCurrentBase = true) const;
    std::shared_ptr<BuffVO> getBuffByID(const std::string& id, bool inCurrentBase = true) const;
    std::shared_ptr<TradeRouteVO> getTradeRouteByCorporation(std::string_view corporation,
                                                             bool inCurrentBase = true) const;
    std::shared_ptr<BuffVO> getBuffByType(std::string_view buffType, bool inCurrentBase = true) const;

    // Of a base; without an id, of the current one.
    const RecordList<BuildingVO>& getBuildingsByBaseID(const std::string& baseID = "") const;
    const RecordList<TradeRouteVO>& getTradeRoutesByBaseID(const std::string& baseID = "") const;
    const RecordList<BuffVO>& getBuffsByBaseID(const std::string& baseID = "") const;

    // From whichever base has it; what was removed comes back.
    std::shared_ptr<BuildingVO> removeBuildingByID(const std::string& id);
    std::shared_ptr<ResearchVO> removeResearchByID(const std::string& id);
    std::shared_ptr<TradeRouteVO> removeTradeRouteByID(const std::string& id);
    std::shared_ptr<BuffVO> removeBuffByID(const std::string& id);

    // The server has saved what the client had under an id of its own.
    void updateBuildingID(const std::string& clientID, const std::string& serverID);
    void updateTradeRouteID(const std::string& clientID, const std::string& serverID);
    void updateBuffID(const std::string& clientID, const std::string& serverID);

private:
    template <class Find>
    auto search(bool inCurrentBase, Find find) const;
    BaseVO* owner(const std::string& baseID, const std::string& recordID) const;
    const BaseVO* base(const std::string& id) const;  // without an id, the current one
    void setCurrentBase(const std::shared_ptr<BaseVO>& base);
    void tellResources() { _resourcesChanged.dispatch(); }

    std::vector<std::shared_ptr<BaseVO>> _bases;
    std::shared_ptr<BaseVO> _currentBase;
    Signal<> _resourcesChanged;
};
