#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// Which modules a list shows: all, only the highest level of each kind, or one rarity.
enum class ModuleFilterEnum { ALL, HIGHEST, ADVANCED, COMMON, UNCOMMON, RARE, EPIC, LEGENDARY };

// For the lists of buildings, research and modules, and the window that describes one of them.
class IConstructionPresenter : public ICastovarPresenter {
public:
    // filter category of everything that is found instead of researched
    static constexpr const char* BLUEPRINT = "Blueprint";

    // These lists are in the order in which screens show them.
    virtual PrototypeList getBuildingPrototypes(const std::string& category) const = 0;
    virtual PrototypeList getResearchPrototypes(const std::string& buildingClass,
                                                const std::string& filterCategory) const = 0;
    // The modules that fit into a slot of this ship or building.
    virtual PrototypeList getComponents(const EquippedVO& owner, const std::string& slot,
                                        const std::string& filterCategory,
                                        ModuleFilterEnum filter = ModuleFilterEnum::ALL) const = 0;

    virtual void performTransaction(const std::string& type, const PrototypePtr& prototype,
                                    PurchaseTypeEnum purchaseType) = 0;
    virtual RequirementVO getRequirements(const std::string& type, const PrototypePtr& prototype) const = 0;
    virtual Resources getRefund(const BuildingVO& building) const = 0;  // resources that recycling returns
    virtual bool requirementsMet(const PrototypeVOPtr& research) const = 0;
    virtual bool isResearched(const std::string& research) const = 0;
    virtual bool isUnderWay(const std::string& research) const = 0;

    virtual TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory,
                                                          const std::string& buildingID = "") const = 0;
    virtual TransactionPtr getStarbaseResearchTransaction(const std::string& buildingClass) const = 0;
    virtual TransactionPtr getBaseRepairTransaction() const = 0;
    virtual bool siegeStopsWork() const = 0;
    virtual void cancelTransaction(const TransactionVO& transaction) = 0;  // asks the player first
    virtual void addTransactionListener(const Listener<TransactionVO*>& listener) = 0;
    virtual void addResourcesListener(const Listener<>& listener) = 0;

    // For the current base.
    virtual std::shared_ptr<BuildingVO> getBuildingVO(const std::string& id) const = 0;
    virtual std::shared_ptr<BuildingVO> getBuildingVOByClass(const std::string& itemClass,
                                                             bool highest = false) const = 0;
    virtual int getBuildingCount(const std::string& itemClass) const = 0;
    virtual int getBuildingMaxCount(const std::string& itemClass) const = 0;

    virtual std::shared_ptr<BlueprintVO> getBlueprint(const std::string& name) const = 0;
    virtual int getBlueprintHardCurrencyCost(const BlueprintVO& blueprint, int parts) const = 0;
    virtual void purchaseBlueprint(const BlueprintVO& blueprint, int parts) = 0;
    virtual void completeBlueprintResearch(const BlueprintVO& blueprint) = 0;
    virtual void mintNFT(int tokenType, int tokenAmount, const std::string& tokenPrototype) = 0;
};
