/*
 * Answers questions about work in progress by passing them on: to the transaction controller for
 * the transactions, to the starbase model for buildings and research, to the fleet model for ships
 * and fleets. It holds nothing but pointers to these three, so each call asks them anew and there
 * is no copy here to keep up to date.
 */
#pragma once
#include "controller/transaction/TransactionController.h"
#include "model/fleet/FleetModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IEngineeringPresenter.h"

class EngineeringPresenter : public CastovarPresenter<IEngineeringPresenter> {
public:
    /* The pointers below are null until context.fill() has set them, so this must come before any
       other call. */
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_fleetModel, _starbaseModel, _transactionController);
    }

    /* Passed on by reference: a caller that needs a lasting snapshot has to copy the map, and even
       then shares the transactions in it. */
    const std::map<int, TransactionPtr>& transactions() const override {
        return _transactionController->transactions();
    }
    void addTransactionListener(int kind, const Listener<TransactionVO*>& listener) override {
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

    std::shared_ptr<BuildingVO> getBuildingByID(const std::string& id) const override {
        return _starbaseModel->getBuildingByID(id, false);
    }
    std::shared_ptr<ResearchVO> getResearchByID(const std::string& id) const override {
        return _starbaseModel->getResearchByID(id, false);
    }
    std::shared_ptr<ShipVO> getShipVOByID(const std::string& id) const override { return _fleetModel->getShip(id); }
    /* Looks at the id alone: the fleet is returned whether or not it is being repaired. */
    std::shared_ptr<FleetVO> getRepairFleetByID(const std::string& id) const override {
        return _fleetModel->getFleet(id);
    }
    std::string transactionImage(const TransactionVO& transaction) const override;

    bool needsRepair() const override;
    /* Without a current base the count is 0, which a caller cannot tell from a base that has no
       such building. */
    int getBuildingCount(const std::string& itemClass) const override {
        const auto& base = _starbaseModel->currentBase();
        return base ? base->getBuildingCount(itemClass) : 0;
    }

private:
    FleetModel* _fleetModel = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
};
