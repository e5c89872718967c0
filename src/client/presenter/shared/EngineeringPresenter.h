/*
 * Gives the engineering bar the work in progress, from the transaction controller, and the state
 * of the current base, from the starbase model. Work is looked up afresh on each call, and nothing
 * is stored here. needsRepair() needs both sources, as damage counts only while no repair
 * transaction exists. inject() must come first, because the pointers are used unchecked.
 */
#pragma once
#include "controller/transaction/TransactionController.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "orv/Game.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IEngineeringPresenter.h"

class EngineeringPresenter : public CastovarPresenter<IEngineeringPresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_game, _starbaseModel, _transactionController);
    }

    const std::map<int, TransactionPtr>& transactions() const override {
        return _transactionController->transactions();
    }
    /* One call covers one kind, so a listener for several kinds must be added once for each. */
    void addTransactionListener(TransactionSignal::Kind kind, const Listener<TransactionVO*>& listener) override {
        _transactionController->addListener(kind, listener);
    }
    TransactionPtr getBaseRepairTransaction() const override {
        return _transactionController->getBaseRepairTransaction();
    }
    TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory) const override {
        return _transactionController->getStarbaseBuildingTransaction(constructionCategory);
    }
    TransactionPtr getStarbaseResearchTransaction(const std::string& buildingClass) const override {
        return _transactionController->getStarbaseResearchTransactionByBuildingType(buildingClass);
    }

    WorkInfo describe(const TransactionVO& work) const override { return _transactionController->describe(work); }

    bool needsRepair() const override;
    void showDamage() override;
    int getBuildingCount(const std::string& itemClass) const override {
        const auto& base = _starbaseModel->currentBase();
        /* The current base can be null, which counts as having no buildings. */
        return base ? base->getBuildingCount(itemClass) : 0;
    }

private:
    /* These objects belong to others: the presenter never deletes them, and they must outlive it. */
    Game* _game = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
};
