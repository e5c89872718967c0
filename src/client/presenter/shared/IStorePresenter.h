#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// For the store. Prices are in palladium; amounts and capacities are those of the current base.
class IStorePresenter : public ICastovarPresenter {
public:
    virtual int getHardCurrencyCostFromSeconds(double seconds) const = 0;
    virtual int getHardCurrencyCostFromResource(int amount, const std::string& currency) const = 0;
    virtual int getStoreItemCost(const PrototypeVOPtr& item) const = 0;
    virtual unsigned getResourceCount(const std::string& currency) const = 0;  // CurrencyEnum
    virtual int getMaxResources() const = 0;
    virtual int getMaxCredits() const = 0;

    // an item that helps for a limited time
    virtual void buyItemTransaction(const PrototypeVOPtr& item, int price) = 0;
    // `percent` is a share of the depots' capacity
    virtual void buyResourceTransaction(const PrototypeVOPtr& item, int percent, int price) = 0;
    virtual void buyOtherItemTransaction(const PrototypeVOPtr& item, int amount, int price) = 0;
    // whether a purchase of the item hasn't been answered yet
    virtual bool awaits(const PrototypeVOPtr& item) const = 0;

    // A negative number of milliseconds finishes the work at once.
    virtual void speedUpTransaction(const TransactionVO& transaction, int milliseconds, int price) = 0;
    virtual const std::map<int, TransactionPtr>& getTransactions() const = 0;
    virtual void addTransactionListener(const Listener<TransactionVO*>& listener) = 0;

    virtual WorkInfo describe(const TransactionVO& work) const = 0;
    virtual bool hasBuilding(const std::string& itemClass) const = 0;
    virtual bool isBesieged() const = 0;  // whether the player's home base is under attack
    virtual bool siegeStopsWork() const = 0;
};
