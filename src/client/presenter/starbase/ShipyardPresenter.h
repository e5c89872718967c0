/*
 * Connects the shipyard's interface to the models and controllers behind it. Hulls come from the
 * prototype model, ships and slot counts from the fleet model, and checks from the requirements,
 * while orders go to the transaction controller. The job in the yard is known only as a
 * transaction, whose id leads back to the ship in the fleet model. inject has to run before the
 * methods that use these services.
 */
#pragma once
#include "controller/transaction/TransactionController.h"
#include "model/fleet/FleetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/starbase/IShipyardPresenter.h"
#include "requirements/Requirements.h"

class ShipyardPresenter : public CastovarPresenter<IShipyardPresenter> {
public:
    /* Fills the base class first, then the five pointers declared below; each stays null until
       this has run. */
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_fleetModel, _prototypeModel, _requirements, _starbaseModel, _transactionController);
    }

    const std::shared_ptr<ShipVO>& savedShip() const override;
    void clearDesign() override;

    PrototypeList shipPrototypes() const override;
    bool isResearched(const std::string& research) const override {
        /* An empty name means that the hull needs no research, so the requirements aren't asked
           about it. */
        return research.empty() || _requirements->isResearched(research);
    }
    std::shared_ptr<ShipVO> getShipByID(const std::string& id) const override { return _fleetModel->getShip(id); }
    int builtShipCount() const override { return _fleetModel->builtShipCount(); }
    /* Reads a field of the fleet model at each call, so a changed limit shows at once. */
    int maxAvailableShipSlots() const override { return _fleetModel->maxAvailableShipSlots; }
    bool canBuildNewShips() const override { return _fleetModel->canBuildNewShips(); }

    RequirementVO canBuild(const IPrototype& ship) const override { return _requirements->canBuildShip(ship); }
    void buildShip(const ShipVO& design, PurchaseTypeEnum purchaseType) override;
    void refitShip(const ShipVO& edited, PurchaseTypeEnum purchaseType) override;
    void recycleShip(const ShipVO& ship) override { _transactionController->dockRecycleShip(ship); }
    void cancelTransaction(const TransactionVO& transaction) override {
        _transactionController->askToCancel(transaction);
    }
    TransactionPtr shipyardTransaction() const override { return _transactionController->getShipyardTransaction(); }
    /* Null if the yard is idle, and also if the lookup finds no ship with the job's id. Callers
       must check the result even while a transaction exists. */
    std::shared_ptr<ShipVO> getBuildingShip() const override {
        auto job = shipyardTransaction();
        return job ? getShipByID(job->id) : nullptr;
    }
    bool isShipyardRepairing() const override;
    /* Registers for the controller's general transaction signal, so the listener isn't limited to
       shipyard jobs and has to pick out its own. */
    void addTransactionListener(const Listener<TransactionVO*>& listener) override {
        _transactionController->addListener(TransactionSignal::TRANSACTION, listener);
    }
    void addResourcesListener(const Listener<>& listener) override { _starbaseModel->addListener(listener); }

private:
    /* Plain pointers that inject fills from the context; this class doesn't delete them. */
    FleetModel* _fleetModel = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
    Requirements* _requirements = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
};
