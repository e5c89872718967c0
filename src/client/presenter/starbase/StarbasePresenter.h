/*
 * Declares the presenter through which starbase screens reach the base's buildings, transactions,
 * repairs, blueprints and alliance messages, as IStarbasePresenter defines them. Screens pass the
 * parts of an order to performTransaction() and can look up transactions by category, building or
 * class, or listen for changes. Clicks on entities have their own signal, whose arguments match
 * onInteractionWithBaseEntity() and its listeners. The models and controllers are held as plain
 * pointers that start as null, so they must be set before a method uses them.
 */
#pragma once
#include "presenter/GamePresenter.h"
#include "presenter/starbase/IStarbasePresenter.h"

/* Forward declarations are enough while the header holds these types only by pointer; a source
   file that calls their methods has to include the full headers. */
class AllianceModel;
class BlueprintModel;
class Orders;
class Purchases;
class StarbaseModel;
class TransactionController;

class StarbasePresenter : public GamePresenter<IStarbasePresenter> {
public:
    void inject(Context& context) override;
    void init() override;
    void destroy() override;
    void confirmReady() override;

    void onInteractionWithBaseEntity(int x, int y, Entity& entity) override;
    void addBaseInteractionListener(const Listener<int, int, Entity&>& listener) override;
    void moveEntity() override;

    /* Callers that fit no modules can leave out the last argument, which then is an empty set. */
    void performTransaction(const std::string& type, const PrototypePtr& prototype, PurchaseTypeEnum purchaseType,
                            const SlotModules& modules = {}) override;
    RequirementVO getRequirements(const std::string& type, const PrototypePtr& prototype) const override;
    void cancelTransaction(const TransactionVO& transaction, const std::function<void()>& agreed) override;
    TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory,
                                                  const std::string& buildingID = "") const override;
    TransactionPtr getStarbaseResearchTransaction(const std::string& buildingClass) const override;
    TransactionPtr getBaseRepairTransaction(const std::string& buildingID) const override;
    void addTransactionListener(const Listener<TransactionVO*>& listener) override;
    void addResourcesListener(const Listener<>& listener) override;

    const std::shared_ptr<BaseVO>& currentBase() const override;
    std::shared_ptr<BuildingVO> getBuildingVO(const std::string& id) const override;
    std::shared_ptr<BuildingVO> getBuildingVOByClass(const std::string& itemClass, bool highest = false) const override;

    int getRepairCost() const override;
    int getRepairTime(bool total = false) const override;
    int totalDamagedBuildings() const override;
    int totalDestroyedBuildings() const override;
    int totalBaseDamage() const override;

    std::shared_ptr<BlueprintVO> getBlueprintByName(const std::string& name) const override;
    int getBlueprintHardCurrencyCost(const BlueprintVO& blueprint, int parts) const override;
    void purchaseBlueprint(const BlueprintVO& blueprint, int parts) override;

    void addOnGenericAllianceMessageRecievedListener(
        const Listener<AllianceResponseEnum, const std::string&>& listener) override;

private:
    AllianceModel* _allianceModel = nullptr;
    BlueprintModel* _blueprintModel = nullptr;
    Orders* _orders = nullptr;
    Purchases* _purchases = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
    /* Listeners get the entity by reference, so it has to outlive the dispatch. */
    Signal<int, int, Entity&> _interacted;
};
