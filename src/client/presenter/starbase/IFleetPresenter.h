#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// For the fleet dock and its list of ships.
class IFleetPresenter : public ICastovarPresenter {
public:
    // The fleet and the hull classes that the player chose last. They are kept when the window closes. An empty list of
    // classes means all ships.
    virtual const std::string& selectedFleetID() const = 0;
    virtual void setSelectedFleetID(const std::string& id) = 0;
    virtual const std::vector<std::string>& shipSelectionFilter() const = 0;
    virtual void setShipSelectionFilter(std::vector<std::string> itemClasses) = 0;

    virtual const RecordList<FleetVO>& fleets() const = 0;
    virtual std::shared_ptr<FleetVO> getFleet(const std::string& id) const = 0;
    virtual const std::vector<std::shared_ptr<ShipVO>>& unassignedShips() const = 0;
    // called with null if any fleet may have changed
    virtual void addListenerOnFleetUpdated(const Listener<FleetVO*>& listener) = 0;
    virtual int dockLevel() const = 0;
    virtual int maxFleetPower() const = 0;
    virtual bool isBesieged() const = 0;

    virtual void assignShipToFleet(FleetVO& fleet, const std::shared_ptr<ShipVO>& ship, int slot) = 0;
    virtual void removeShipFromFleet(FleetVO& fleet, const std::string& shipID) = 0;
    virtual void changeFleetName(FleetVO& fleet, const std::string& name) = 0;

    // launches the fleets, selects the first of them, and shows it
    virtual void launchFleet(const std::vector<std::shared_ptr<FleetVO>>& fleets) = 0;
    virtual void gotoFleet(const FleetVO& fleet) = 0;  // shows the fleet: its battle, its sector, or its position there
    virtual void recallFleet(FleetVO& fleet) = 0;

    // The dock repairs one fleet at a time.
    virtual RequirementVO canRepair(const FleetVO& fleet) const = 0;
    virtual void repairFleet(FleetVO& fleet, PurchaseTypeEnum purchaseType) = 0;
    virtual void updateRepair() = 0;  // updates the ships' health to the repair's progress
    virtual void cancelTransaction(const TransactionVO& transaction) = 0;
    virtual TransactionPtr dockTransaction() const = 0;
    virtual TransactionPtr shipyardTransaction() const = 0;
    virtual void addTransactionListener(const Listener<TransactionVO*>& listener) = 0;
    virtual void addResourcesListener(const Listener<>& listener) = 0;
};
