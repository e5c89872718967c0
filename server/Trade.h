#pragma once
#include "server/Works.h"
#include "util/TradeRouteUtil.h"

// Contracts with the corporations. Each runs as a timed action under the id of its route.
class Trade {
public:
    Trade(Desk& desk, Rules& rules, Works& works);

private:
    void negotiate(Account& captain, StarbaseNegotiateContractRequest& request);
    void cancel(Account& captain, StarbaseCancelContractRequest& request);
    void ended(Account& captain, const TransactionVO& work);
    void endEarly(Account& captain, const TransactionVO& work);
    void endEarly(Account& captain, const std::string& id) const;
    template <class Request>
    void refuseNewTerms(Account& captain, Request& request);

    Rules& _rules;
    Works& _works;
};

// Adds a route without contract for each corporation that has none yet.
void meetCorporations(Account& captain, const Rules& rules);

// Signs a contract, which begins now and lasts for as many hours as its terms say.
void agree(TradeRouteData& route, const std::string& contract, const TradeRouteUtil::Terms& terms);

// Pays the captain for all contract rounds that have ended by `until` (milliseconds since 1970), and raises the
// captain's reputation with the corporations. Returns whether any round was paid.
bool deliver(Account& captain, const Rules& rules, double until);
