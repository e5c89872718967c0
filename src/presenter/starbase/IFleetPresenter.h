#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// Behind the fleet dock and its list of ships.
class IFleetPresenter : public ICastovarPresenter {
public:
    // These outlive the window: the fleet and the hull classes that the player chose last. No class stands for all.
    virtual const std::string& selectedFleetID() const = 0;
    virtual void setSelectedFleetID(const std::string& id) = 0;
    virtual const std::vector<std::string>& shipSelectionFilter() const = 0;
    virtual void setShipSelectionFilter(std::vector<std::string> itemClasses) = 0;

    virtual const RecordList<FleetVO>& fleets() const = 0;
    virtual std::shared_ptr<FleetVO> getFleet(const std::string& id) const = 0;
    virtual const std::vector<std::shared_ptr<ShipVO>>& unassignedShips() const = 0;
    virtual void addListenerOnFleetUpdated(const Listener<FleetVO*>& listener) = 0;  // none: any of them
    virtual int dockLevel() const = 0;
    virtual int maxFleetPower() const = 0;
    virtual bool isBesieged() const = 0;

    virtual void assignShipToFleet(FleetVO& fleet, const std::shared_ptr<ShipVO>& ship, int slot) = 0;
    virtual void removeShipFromFleet(FleetVO& fleet, const std::string& shipID) = 0;
    virtual void changeFleetName(FleetVO& fleet, const std::string& name) = 0;

    virtual void launchFleet(const std::vector<std::shared_ptr<FleetVO>>& fleets) = 0;  // and follows the first
    virtual void gotoFleet(const FleetVO& fleet) = 0;  // into its battle, to its sector, or to where it is there
    virtual void recallFleet(FleetVO& fleet) = 0;

    // The dock repairs one fleet at a time. Purchases are PurchaseTypeEnum's.
    virtual RequirementVO canRepair(const FleetVO& fleet) const = 0;
    virtual void repairFleet(FleetVO& fleet, int purchaseType) = 0;
    virtual void updateRepair() = 0;  // as far as it has come by now
    virtual void cancelTransaction(const TransactionVO& transaction) = 0;
    virtual TransactionPtr dockTransaction() const = 0;
    virtual TransactionPtr shipyardTransaction() const = 0;
    virtual void addTransactionListener(const Listener<TransactionVO*>& listener) = 0;
    virtual void addResourcesListener(const Listener<>& listener) = 0;
};
