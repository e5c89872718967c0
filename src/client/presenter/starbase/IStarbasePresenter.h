#pragma once
#include <functional>

#include "presenter/IGamePresenter.h"

// For the display of the base, and orders for its buildings. All records are those of the current base.
class IStarbasePresenter : public IGamePresenter {
public:
    // The entity on which the player clicked, and the position on the stage.
    virtual void onInteractionWithBaseEntity(int x, int y, Entity& entity) = 0;
    virtual void addBaseInteractionListener(const Listener<int, int, Entity&>& listener) = 0;
    virtual void moveEntity() = 0;  // the selected building follows the pointer

    // `type` is a TransactionEvent. `modules` are the new modules of a refit.
    virtual void performTransaction(const std::string& type, const PrototypePtr& prototype,
                                    PurchaseTypeEnum purchaseType, const SlotModules& modules = {}) = 0;
    virtual RequirementVO getRequirements(const std::string& type, const PrototypePtr& prototype) const = 0;
    // Asks the player first; calls `agreed` if he does.
    virtual void cancelTransaction(const TransactionVO& transaction, const std::function<void()>& agreed = {}) = 0;
    virtual TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory,
                                                          const std::string& buildingID = "") const = 0;
    virtual TransactionPtr getStarbaseResearchTransaction(const std::string& buildingClass) const = 0;
    virtual TransactionPtr getBaseRepairTransaction(const std::string& buildingID) const = 0;
    virtual void addTransactionListener(const Listener<TransactionVO*>& listener) = 0;
    virtual void addResourcesListener(const Listener<>& listener) = 0;

    virtual const std::shared_ptr<BaseVO>& currentBase() const = 0;
    virtual std::shared_ptr<BuildingVO> getBuildingVO(const std::string& id) const = 0;
    virtual std::shared_ptr<BuildingVO> getBuildingVOByClass(const std::string& itemClass,
                                                             bool highest = false) const = 0;

    // For the whole base. Cost and time leave out the buildings that are under repair already.
    virtual int getRepairCost() const = 0;  // palladium for an immediate repair
    // seconds until all buildings are repaired, side by side; with `total`, the sum of their repair times
    virtual int getRepairTime(bool total = false) const = 0;
    virtual int totalDamagedBuildings() const = 0;
    virtual int totalDestroyedBuildings() const = 0;
    virtual int totalBaseDamage() const = 0;  // per cent

    virtual std::shared_ptr<BlueprintVO> getBlueprintByName(const std::string& name) const = 0;
    virtual int getBlueprintHardCurrencyCost(const BlueprintVO& blueprint, int parts) const = 0;
    virtual void purchaseBlueprint(const BlueprintVO& blueprint, int parts) = 0;

    virtual void addOnGenericAllianceMessageRecievedListener(
        const Listener<AllianceResponseEnum, const std::string&>& listener) = 0;
};
