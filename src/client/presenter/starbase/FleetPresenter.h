/*
 * Connects the fleet dock's interface to the models and controllers behind it. Queries go to the
 * fleet model, the starbase model and the requirements; orders go to the transaction controller,
 * and showing a fleet goes to the travel controller. Most methods only forward, so results and
 * refusals come from those services. inject has to run first, because the service pointers are
 * null until then.
 */
#pragma once
#include "controller/TravelController.h"
#include "controller/transaction/TransactionController.h"
#include "model/fleet/FleetModel.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/starbase/IFleetPresenter.h"
#include "requirements/Requirements.h"

class FleetPresenter : public CastovarPresenter<IFleetPresenter> {
public:
    /* The base class is filled first, then the five pointers declared below. A new service needs
       both a member and an entry in this fill call, or its pointer stays null. */
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_fleetModel, _requirements, _starbaseModel, _transactionController, _travelController);
    }

    const std::string& selectedFleetID() const override;
    void setSelectedFleetID(const std::string& id) override;
    const std::vector<std::string>& shipSelectionFilter() const override;
    void setShipSelectionFilter(std::vector<std::string> itemClasses) override;

    const RecordList<FleetVO>& fleets() const override { return _fleetModel->fleets(); }
    std::shared_ptr<FleetVO> getFleet(const std::string& id) const override { return _fleetModel->getFleet(id); }
    const std::vector<std::shared_ptr<ShipVO>>& unassignedShips() const override { return _fleetModel->ships(); }
    /* The listener is added to the fleet model's signal, not to this presenter, so it hears
       changes from whatever source makes the model dispatch. */
    void addListenerOnFleetUpdated(const Listener<FleetVO*>& listener) override {
        _fleetModel->onUpdatedFleetsSignal.add(listener);
    }
    int dockLevel() const override;
    int maxFleetPower() const override;
    bool isBesieged() const override;

    /* Both ship changes end in the same dockUpdateFleet order, which takes the whole new ship list
       and not just the changed slot. */
    void assignShipToFleet(FleetVO& fleet, const std::shared_ptr<ShipVO>& ship, int slot) override;
    void removeShipFromFleet(FleetVO& fleet, const std::string& shipID) override;
    void changeFleetName(FleetVO& fleet, const std::string& name) override {
        _transactionController->dockChangeFleetName(fleet, name);
    }

    void launchFleet(const std::vector<std::shared_ptr<FleetVO>>& fleets) override;
    void gotoFleet(const FleetVO& fleet) override { _travelController->gotoFleet(fleet); }
    void recallFleet(FleetVO& fleet) override { _transactionController->dockRecallFleet(fleet); }

    RequirementVO canRepair(const FleetVO& fleet) const override { return _requirements->canRepair(fleet); }
    /* This only places the order. While the repair runs, updateRepair has to be called again and
       again to bring the ships' health up to its progress. */
    void repairFleet(FleetVO& fleet, PurchaseTypeEnum purchaseType) override {
        _transactionController->dockRepairShip(fleet, purchaseType);
    }
    void updateRepair() override;
    void cancelTransaction(const TransactionVO& transaction) override {
        _transactionController->askToCancel(transaction);
    }
    /* The transaction's id is the ID of the fleet under repair; updateRepair relies on that to
       find the fleet. The result may be null. */
    TransactionPtr dockTransaction() const override { return _transactionController->getDockTransaction(); }
    TransactionPtr shipyardTransaction() const override { return _transactionController->getShipyardTransaction(); }
    void addTransactionListener(const Listener<TransactionVO*>& listener) override {
        _transactionController->addListener(TransactionSignal::TRANSACTION, listener);
    }
    void addResourcesListener(const Listener<>& listener) override { _starbaseModel->addListener(listener); }

private:
    /* Plain pointers that inject fills from the context; this class doesn't delete them. */
    FleetModel* _fleetModel = nullptr;
    Requirements* _requirements = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
    TravelController* _travelController = nullptr;
};
