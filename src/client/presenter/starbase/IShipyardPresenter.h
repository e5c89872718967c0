#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// For the shipyard and its list of hulls. The shipyard does one job at a time.
class IShipyardPresenter : public ICastovarPresenter {
public:
    // The design of the next new ship, at first with the first hull. It is kept when the window closes.
    virtual const std::shared_ptr<ShipVO>& savedShip() const = 0;
    virtual void clearDesign() = 0;  // the next design begins with the first hull, without modules

    virtual PrototypeList shipPrototypes() const = 0;  // hulls of the player's faction, the simplest first
    virtual bool isResearched(const std::string& research) const = 0;  // also true if no research is required
    virtual std::shared_ptr<ShipVO> getShipByID(const std::string& id) const = 0;
    virtual int builtShipCount() const = 0;
    virtual int maxAvailableShipSlots() const = 0;
    virtual bool canBuildNewShips() const = 0;

    // The ship is built from a copy of the design, which the player can go on changing.
    virtual RequirementVO canBuild(const IPrototype& ship) const = 0;
    virtual void buildShip(const ShipVO& design, PurchaseTypeEnum purchaseType) = 0;
    virtual void refitShip(const ShipVO& edited, PurchaseTypeEnum purchaseType) = 0;
    virtual void recycleShip(const ShipVO& ship) = 0;
    virtual void cancelTransaction(const TransactionVO& transaction) = 0;
    virtual TransactionPtr shipyardTransaction() const = 0;
    virtual std::shared_ptr<ShipVO> getBuildingShip() const = 0;  // the ship on which the yard is working
    virtual bool isShipyardRepairing() const = 0;
    virtual void addTransactionListener(const Listener<TransactionVO*>& listener) = 0;
    virtual void addResourcesListener(const Listener<>& listener) = 0;
};
