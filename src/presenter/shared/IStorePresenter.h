#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// Behind the store. Prices are in premium currency; what is bought is for the current base.
class IStorePresenter : public ICastovarPresenter {
public:
    virtual int getHardCurrencyCostFromSeconds(double seconds) const = 0;
    virtual int getHardCurrencyCostFromResource(int amount, const std::string& currency) const = 0;
    virtual unsigned getResourceCount(const std::string& currency) const = 0;  // CurrencyEnum
    virtual int getMaxResources() const = 0;
    virtual int getMaxCredits() const = 0;

    virtual void buyItemTransaction(const PrototypeVOPtr& item, int price) = 0;                   // helps for a time
    virtual void buyResourceTransaction(const PrototypeVOPtr& item, int percent, int price) = 0;  // of what fits
    virtual void buyOtherItemTransaction(const PrototypeVOPtr& item, int amount, int price) = 0;
    virtual bool awaits(const PrototypeVOPtr& item) const = 0;  // it is paid for, the server has yet to answer

    // Without a time the transaction is finished at once.
    virtual void speedUpTransaction(const TransactionVO& transaction, int milliseconds, int price) = 0;
    virtual const std::map<int, TransactionPtr>& getTransactions() const = 0;
    virtual void addTransactionListener(const Listener<TransactionVO*>& listener) = 0;

    virtual WorkInfo describe(const TransactionVO& work) const = 0;
    virtual bool hasBuilding(const std::string& itemClass) const = 0;
};
