/*
 * Serves the views for building, research and modules. The lists come from prototypes filtered by
 * requirements, the state of buildings from the starbase model, and running work from the
 * transaction controller. New work is ordered through Orders, which takes the same type and
 * prototype for the question of requirements as for the order itself, so a view can ask first and
 * then perform.
 */
#pragma once
#include "controller/transaction/Orders.h"
#include "controller/transaction/TransactionController.h"
#include "model/mission/BlueprintModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/starbase/IConstructionPresenter.h"
#include "requirements/Purchases.h"
#include "requirements/Requirements.h"

class ConstructionPresenter : public CastovarPresenter<IConstructionPresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        // Has to run before any other method, as none of them checks these pointers.
        context.fill(_blueprintModel, _orders, _prototypeModel, _purchases, _requirements, _starbaseModel,
                     _transactionController);
    }

    PrototypeList getBuildingPrototypes(const std::string& category) const override;
    PrototypeList getResearchPrototypes(const std::string& buildingClass,
                                        const std::string& filterCategory) const override;
    PrototypeList getComponents(const EquippedVO& owner, const std::string& slot, const std::string& filterCategory,
                                ModuleFilterEnum filter) const override;

    void performTransaction(const std::string& type, const PrototypePtr& prototype,
                            PurchaseTypeEnum purchaseType) override {
        // The type decides what is ordered, so it must be the same one that was given to
        // getRequirements.
        _orders->perform(type, prototype, purchaseType);
    }
    RequirementVO getRequirements(const std::string& type, const PrototypePtr& prototype) const override {
        return _orders->requirements(type, prototype);
    }
    // The building works out its own refund; nothing is scrapped by asking.
    Resources getRefund(const BuildingVO& building) const override { return building.scrapCosts(); }
    // The research list uses this same test to decide which items are locked, so a change here
    // also changes its order and what it hides.
    bool requirementsMet(const PrototypeVOPtr& research) const override {
        return _requirements->canPurchaseResearch(*research).allMet();
    }
    // True only for finished research, unlike the starbase model's method of the same name.
    bool isResearched(const std::string& research) const override { return _requirements->isResearched(research); }
    // the record exists as soon as the research is ordered
    bool isUnderWay(const std::string& research) const override {
        // Research that is ordered but not finished gives true and false for the two tests, and so
        // counts as under way; once finished, both are true and the result is false.
        return _starbaseModel->isResearched(research) && !isResearched(research);
    }

    TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory,
                                                  const std::string& buildingID) const override {
        return _transactionController->getStarbaseBuildingTransaction(constructionCategory, buildingID);
    }
    // Research is looked up by the class of the building that does it, not by the name of the
    // research.
    TransactionPtr getStarbaseResearchTransaction(const std::string& buildingClass) const override {
        return _transactionController->getStarbaseResearchTransactionByBuildingType(buildingClass);
    }
    TransactionPtr getBaseRepairTransaction() const override {
        return _transactionController->getBaseRepairTransaction();
    }
    // Looks at the current base, which must exist, whereas the store's method of this name asks
    // the home base and accepts that there is none.
    bool siegeStopsWork() const override { return _starbaseModel->currentBase()->siegeStopsWork(); }
    void cancelTransaction(const TransactionVO& transaction) override {
        // Only passes the wish on; the transaction may still be running when this returns.
        _transactionController->askToCancel(transaction);
    }
    void addTransactionListener(const Listener<TransactionVO*>& listener) override {
        _transactionController->addListener(TransactionSignal::TRANSACTION, listener);
    }
    // The listener gets no values, so it has to read the new amounts itself.
    void addResourcesListener(const Listener<>& listener) override { _starbaseModel->addListener(listener); }

    std::shared_ptr<BuildingVO> getBuildingVO(const std::string& id) const override {
        return _starbaseModel->getBuildingByID(id);
    }
    // Can return null if there is no such building, so check before use. With several of one
    // class, highest is passed on to guide the choice.
    std::shared_ptr<BuildingVO> getBuildingVOByClass(const std::string& itemClass, bool highest) const override {
        return _starbaseModel->getBuildingByClass(itemClass, highest);
    }
    int getBuildingCount(const std::string& itemClass) const override {
        // Both counts are taken from the current base, which must exist.
        return _starbaseModel->currentBase()->getBuildingCount(itemClass);
    }
    int getBuildingMaxCount(const std::string& itemClass) const override {
        return _starbaseModel->currentBase()->getBuildingMaxCount(itemClass);
    }

    std::shared_ptr<BlueprintVO> getBlueprint(const std::string& name) const override {
        // Finds the blueprint by its own name, whereas the research list goes by the research's UI
        // asset.
        return _blueprintModel->getBlueprintByName(name);
    }
    // The cost is for the given number of parts, so pass the same number to purchaseBlueprint.
    int getBlueprintHardCurrencyCost(const BlueprintVO& blueprint, int parts) const override {
        return _purchases->getBlueprintHardCurrencyCost(blueprint, parts);
    }
    void purchaseBlueprint(const BlueprintVO& blueprint, int parts) override {
        // No price is handed over here, unlike in the store's purchases.
        _transactionController->buyBlueprintTransaction(blueprint, parts);
    }
    void completeBlueprintResearch(const BlueprintVO& blueprint) override {
        _transactionController->completeBlueprintResearchTransaction(blueprint);
    }
    void mintNFT(int tokenType, int tokenAmount, const std::string& tokenPrototype) override {
        _transactionController->mintNFTTransaction(tokenType, tokenAmount, tokenPrototype);
    }

private:
    // Null until inject has run; the objects aren't deleted by this class.
    BlueprintModel* _blueprintModel = nullptr;
    Orders* _orders = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
    Purchases* _purchases = nullptr;
    Requirements* _requirements = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
};
