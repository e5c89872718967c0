#pragma once
#include "base/Countdown.h"
#include "base/Signal.h"
#include "model/RecordList.h"
#include "model/prototype/Resources.h"
#include "model/starbase/StarbaseGrid.h"

class BuffVO;
class BuildingVO;
class ResearchVO;
class TradeRouteVO;
struct BaseData;
struct BuffData;
struct BuildingData;
struct ResearchData;
struct SectorData;
struct TradeRouteData;

// A starbase with everything that belongs to it. Values that depend on its buildings and buffs (caps, incomes, prices)
// are computed when they are first read after a change.
class BaseVO : public Object {
public:
    explicit BaseVO(std::string id);
    ~BaseVO() override;

    const std::string id;
    std::string battleServerAddress;      // id of the battle at this base; empty for none
    std::string instancedMissionAddress;  // id of the simulation that is running; empty for none
    std::shared_ptr<SectorData> sector;
    const std::string& sectorID() const;
    int sectorLocationX = 0;
    int sectorLocationY = 0;
    Point sectorLocation() const { return {double(sectorLocationX), double(sectorLocationY)}; }
    // Whether a place is so near to this base that moving the base there isn't offered.
    bool adjoins(const std::string& sector, Point place) const;
    static constexpr double NEIGHBOURHOOD = 1100;  // greatest distance at which adjoins() is true, in units of a sector

    const Resources& stock() const { return _stock; }
    unsigned getAmount(std::string_view currency) const;  // CurrencyEnum; 0 for any other text

    // If `currency` isn't one of the four resources, these functions change nothing, and withdraw() returns true.
    void deposit(unsigned amount, std::string_view currency);
    bool withdraw(unsigned amount, std::string_view currency);  // false if there isn't enough
    Signal<> onResourcesChange;                                 // also sent by updateResources()

    void updateResources();  // cuts off the stock that exceeds the caps; the server adds the income
    void setDirty() { _dirty = true; }
    int maxResources() const { return derived().maxResources; }  // the cap of each: alloy, energy, synthetic
    int maxCredits() const { return derived().maxCredits; }
    Resources caps() const;
    unsigned baseResourceIncome() const { return derived().baseResourceIncome; }
    unsigned baseCreditIncome() const { return derived().baseCreditIncome; }
    double baseResourcePurchaseScale() const { return derived().baseResourcePurchaseScale; }
    double baseCreditPurchaseScale() const { return derived().baseCreditPurchaseScale; }
    unsigned tradeRouteResourceIncome() const { return derived().tradeRouteResourceIncome; }
    unsigned tradeRouteCreditIncome() const { return derived().tradeRouteCreditIncome; }
    int maxPower() const;
    double reqsDisabled() const { return _reqsDisabled; }              // if not 0, all requirements count as met
    double bubbleTimeRemaining() const { return _protection.left(); }  // milliseconds of protection
    // Whether the base is under attack, and the server's rules let no work on its buildings end meanwhile.
    bool siegeStopsWork() const;

    const RecordList<BuildingVO>& buildings() const { return _buildings; }
    const RecordList<ResearchVO>& research() const { return _research; }
    const RecordList<TradeRouteVO>& tradeRoutes() const { return _tradeRoutes; }
    const RecordList<BuffVO>& buffs() const { return _buffs; }
    std::shared_ptr<BuildingVO> getBuildingByClass(std::string_view itemClass, bool highestLevel = false) const;
    std::shared_ptr<BuildingVO> getHighestBuilding(std::string_view itemClass) const;
    std::shared_ptr<TradeRouteVO> getTradeRouteByCorporation(std::string_view corporation) const;
    std::shared_ptr<BuffVO> getBuffByType(std::string_view buffType) const;
    // for platforms: the number of all platforms, weighted by their size
    int getBuildingCount(std::string_view itemClass) const;
    int getBuildingMaxCount(std::string_view itemClass) const;
    // The stat that limits the number of these buildings. Empty if a base has only one of them.
    static std::string_view maxCountStat(std::string_view itemClass);
    StarbaseGrid& grid() { return _grid; }
    void layGrid();  // rebuilds the grid after a building was moved or removed: buildings may share cells

private:
    friend class StarbaseModel;  // adds records to their bases
    void importData(const BaseData& data);
    void initTradeRoutes();
    void importBuildingData(const BuildingData& data);
    void importResearchData(const ResearchData& data);
    void importTradeRouteData(const TradeRouteData& data);
    void importBuffData(const BuffData& data);
    void addBuilding(std::shared_ptr<BuildingVO> building);
    std::shared_ptr<BuildingVO> removeBuilding(const std::string& id);
    std::shared_ptr<ResearchVO> removeResearch(const std::string& id);
    std::shared_ptr<TradeRouteVO> removeTradeRoute(const std::string& id);
    std::shared_ptr<BuffVO> removeBuff(const std::string& id);

    struct Derived {
        int maxResources = 0;
        int maxCredits = 0;
        unsigned baseResourceIncome = 0;
        unsigned baseCreditIncome = 0;
        double baseResourcePurchaseScale = 0;
        double baseCreditPurchaseScale = 0;
        unsigned tradeRouteResourceIncome = 0;
        unsigned tradeRouteCreditIncome = 0;
    };
    const Derived& derived() const;
    void buffsChanged();
    double stat(std::string_view name) const;

    Resources _stock;
    mutable bool _dirty = true;  // whether _derived is out of date
    mutable Derived _derived;
    double _reqsDisabled = 0;
    Countdown _protection;
    int _tradeRouteCount = 0;
    RecordList<BuildingVO> _buildings;
    RecordList<ResearchVO> _research;
    RecordList<TradeRouteVO> _tradeRoutes;
    RecordList<BuffVO> _buffs;
    StarbaseGrid _grid;
};
