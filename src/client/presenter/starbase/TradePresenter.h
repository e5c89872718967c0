/*
 * Gives the trade screens one interface to trade routes, incomes, contracts and agents. Most
 * methods here pass the call straight on to the starbase model, the transaction controller or the
 * settings controller; the lookups in prototype tables and the building of requests are in the
 * source file. inject() must run before the methods that use these three, because their pointers
 * are null until then.
 */
#pragma once
#include "controller/SettingsController.h"
#include "controller/transaction/TransactionController.h"
#include "model/starbase/StarbaseModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/starbase/ITradePresenter.h"
#include "util/TradeRouteUtil.h"

class TradePresenter : public CastovarPresenter<ITradePresenter> {
public:
    /* The base class has its own inject(), which this override would otherwise replace, so it is
       called explicitly. */
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_settingsController, _starbaseModel, _transactionController);
    }

    /* Hands out a reference; a caller that needs the list as it is now has to copy it. */
    const RecordList<TradeRouteVO>& tradeRoutes() const override { return _starbaseModel->getTradeRoutesByBaseID(); }
    int maxUnlockedContracts() const override { return TradeRouteUtil::maxUnlockedContracts(); }
    unsigned tradeRouteCreditIncome() const override { return _starbaseModel->tradeRouteCreditIncome(); }
    unsigned tradeRouteResourceIncome() const override { return _starbaseModel->tradeRouteResourceIncome(); }
    unsigned getResourceCount(const std::string& currency) const override {
        return _starbaseModel->getCurrentResourceCount(currency);
    }

    PrototypeList getContractsFromFaction(const std::string& corporation) const override;
    PrototypeVOPtr getBalancedContractFromFaction(const std::string& corporation) const override;
    void requestContract(const std::string& contract, const std::string& corporation,
                         std::function<void(bool signs)> answered) override;
    void negotiate(const TradeRouteVO& contract, bool bought, std::function<void(bool signs)> answered) override;
    /* A route without a transaction is ignored, so a cancel that comes twice or too late does no
       harm here. */
    void cancelContract(const std::string& tradeRouteID) override {
        if (auto contract = getTradeRouteTransaction(tradeRouteID))
            _transactionController->transactionCancel(*contract);
    }
    TransactionPtr getTradeRouteTransaction(const std::string& tradeRouteID) const override {
        return _transactionController->getTradeRouteTransaction(tradeRouteID);
    }
    /* The listener hears the controller's TRANSACTION signal, which isn't limited to trade routes
       here; it has to pick out its own transactions. */
    void addTransactionListener(const Listener<TransactionVO*>& listener) override {
        _transactionController->addListener(TransactionSignal::TRANSACTION, listener);
    }

    PrototypeVOPtr getAgent(const std::string& corporation, double reputation) const override;
    PrototypeList getAgentDialogByGroup(const std::string& dialogGroup) const override;
    bool hasAgentGreetingBeenViewed(int agentID) const override {
        return _settingsController->hasAgentGreetingBeenViewed(agentID);
    }
    void setAgentGreetingViewed(int agentID) override { _settingsController->setAgentGreetingViewed(agentID); }

private:
    /* Borrowed from the context by inject(); this class doesn't delete them. */
    SettingsController* _settingsController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
};
