/*
 * Gives the store's views one place to ask for prices, stocks and running work, and to order
 * purchases. Prices in hard currency come from Purchases, stocks and buildings from the starbase
 * model, and orders go to the transaction controller. Views learn how an order fares through a
 * transaction listener, as the buying methods return nothing.
 */
#pragma once
#include "controller/transaction/TransactionController.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IStorePresenter.h"
#include "requirements/Purchases.h"

class StorePresenter : public CastovarPresenter<IStorePresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        /* Everything below relies on these pointers, so inject has to come before any other call. */
        context.fill(_purchases, _starbaseModel, _transactionController, _transactionModel);
    }

    int getHardCurrencyCostFromSeconds(double seconds) const override {
        return _purchases->getHardCurrencyCostFromSeconds(seconds);
    }
    int getHardCurrencyCostFromResource(int amount, const std::string& currency) const override {
        return _purchases->getHardCurrencyCostFromResource(amount, currency);
    }
    int getStoreItemCost(const PrototypeVOPtr& item) const override {
        /* The price is worked out for the current base, which therefore must exist. */
        return Purchases::getStoreItemCost(*item, *_starbaseModel->currentBase());
    }
    unsigned getResourceCount(const std::string& currency) const override {
        return _starbaseModel->getCurrentResourceCount(currency);
    }
    int getMaxResources() const override { return _starbaseModel->maxResources(); }
    int getMaxCredits() const override { return _starbaseModel->maxCredits(); }

    void buyItemTransaction(const PrototypeVOPtr& item, int price) override;
    /* Takes a percentage where buyOtherItemTransaction takes an amount; the price is passed on as
       the caller gives it. */
    void buyResourceTransaction(const PrototypeVOPtr& item, int percent, int price) override {
        _transactionController->buyResourceTransaction(item, percent, price);
    }
    void buyOtherItemTransaction(const PrototypeVOPtr& item, int amount, int price) override;
    bool awaits(const PrototypeVOPtr& item) const override { return _transactionModel->awaits(*item); }

    void speedUpTransaction(const TransactionVO& transaction, int milliseconds, int price) override {
        /* A negative time sets the flag before it and is still passed on unchanged: -1 gives true
           and -1, while 60000 gives false and 60000. */
        _transactionController->speedUpTransaction(transaction.serverKey, transaction.token, milliseconds < 0,
                                                   milliseconds, price);
    }
    /* Hands out a reference, not a copy, so the content can change while a caller holds it. */
    const std::map<int, TransactionPtr>& getTransactions() const override {
        return _transactionController->transactions();
    }
    void addTransactionListener(const Listener<TransactionVO*>& listener) override {
        /* The kind of signal is fixed here; callers can't choose another. */
        _transactionController->addListener(TransactionSignal::TRANSACTION, listener);
    }

    WorkInfo describe(const TransactionVO& work) const override { return _transactionController->describe(work); }
    bool hasBuilding(const std::string& itemClass) const override {
        /* Finding a building of the class is enough; its level plays no part here. */
        return _starbaseModel->getBuildingByClass(itemClass) != nullptr;
    }
    bool isBesieged() const override;
    bool siegeStopsWork() const override;

private:
    Purchases* _purchases = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
    TransactionModel* _transactionModel = nullptr;
};
