#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// Behind the shipyard and its list of hulls. It does one job at a time.
class IShipyardPresenter : public ICastovarPresenter {
public:
    // The design of the next new ship outlives all windows. It begins with the first hull.
    virtual const std::shared_ptr<ShipVO>& savedShip() const = 0;

    virtual PrototypeList shipPrototypes() const = 0;  // the hulls of the player's people, the simplest first
    virtual bool isResearched(const std::string& research) const = 0;  // also where nothing is asked for
    virtual std::shared_ptr<ShipVO> getShipByID(const std::string& id) const = 0;
    virtual int builtShipCount() const = 0;
    virtual int maxAvailableShipSlots() const = 0;
    virtual bool canBuildNewShips() const = 0;

    // Purchases are PurchaseTypeEnum's. What is built is a copy: the design stays the player's to change.
    virtual RequirementVO canBuild(const IPrototype& ship) const = 0;
    virtual void buildShip(const ShipVO& design, int purchaseType) = 0;
    virtual void refitShip(const ShipVO& edited, int purchaseType) = 0;
    virtual void recycleShip(const ShipVO& ship) = 0;
    virtual void cancelTransaction(const TransactionVO& transaction) = 0;
    virtual TransactionPtr shipyardTransaction() const = 0;
    virtual std::shared_ptr<ShipVO> getBuildingShip() const = 0;  // the one that it works on
    virtual bool isShipyardRepairing() const = 0;
    virtual void addTransactionListener(const Listener<TransactionVO*>& listener) = 0;
    virtual void addResourcesListener(const Listener<>& listener) = 0;
};
