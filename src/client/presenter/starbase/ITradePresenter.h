#pragma once
#include <functional>

#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// For the trade routes of the current base. A corporation is named by the key of its record.
class ITradePresenter : public ICastovarPresenter {
public:
    virtual const RecordList<TradeRouteVO>& tradeRoutes() const = 0;
    virtual int maxUnlockedContracts() const = 0;
    virtual unsigned tradeRouteCreditIncome() const = 0;
    virtual unsigned tradeRouteResourceIncome() const = 0;
    virtual unsigned getResourceCount(const std::string& currency) const = 0;  // CurrencyEnum

    virtual PrototypeList getContractsFromFaction(const std::string& corporation) const = 0;
    // the contract for the goods that the corporation prefers
    virtual PrototypeVOPtr getBalancedContractFromFaction(const std::string& corporation) const = 0;
    virtual void requestContract(const std::string& contract, const std::string& corporation,
                                 std::function<void(bool signs)> answered) = 0;
    // Sends terms that the player has chosen. With a gift (`bought`) the corporation accepts terms that are better for
    // the player.
    virtual void negotiate(const TradeRouteVO& contract, bool bought, std::function<void(bool signs)> answered) = 0;
    virtual void cancelContract(const std::string& tradeRouteID) = 0;
    virtual TransactionPtr getTradeRouteTransaction(const std::string& tradeRouteID) const = 0;
    virtual void addTransactionListener(const Listener<TransactionVO*>& listener) = 0;

    // The agent who speaks for a corporation depends on the player's reputation with it. Each agent greets the player
    // once.
    virtual PrototypeVOPtr getAgent(const std::string& corporation, double reputation) const = 0;
    virtual PrototypeList getAgentDialogByGroup(const std::string& dialogGroup) const = 0;
    virtual bool hasAgentGreetingBeenViewed(int agentID) const = 0;
    virtual void setAgentGreetingViewed(int agentID) = 0;
};
