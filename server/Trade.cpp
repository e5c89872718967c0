#include "server/Trade.h"

#include <algorithm>
#include <cmath>

#include "base/Clock.h"
#include "base/Numbers.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/transaction/TransactionVO.h"

namespace {

constexpr double SECONDS_AN_HOUR = 3600;

// What a house grants: the better it knows a captain, the more. A gift makes it as friendly as one quality better.
double patience(const Rules& rules, double reputation, bool gift) {
    constexpr const char* QUALITIES[] = {"Common", "Uncommon", "Rare", "Epic", "Legendary"};
    std::size_t quality = 0;
    while (quality + 1 < std::size(QUALITIES) &&
           reputation > rules.constant(std::string("contractRepReq_") + QUALITIES[quality + 1]))
        ++quality;
    if (gift) quality = std::min(quality + 1, std::size(QUALITIES) - 1);
    return rules.constant(std::string("contractPointsMax_") + QUALITIES[quality]);
}

void close(Account& captain, const std::string& id, double reputation) {
    auto route = byID(captain.property->tradeRoutes, id);
    if (!route) return;
    route->end = 0;
    route->reputation += reputation;
    captain.changed(route);
}

}  // namespace

void agree(TradeRouteData& route, const std::string& contract, const TradeRouteUtil::Terms& terms) {
    double now = Clock::epoch();
    route.contractPrototype = contract;
    route.productivity = terms.productivity;
    route.payout = terms.payout;
    route.duration = terms.duration;
    route.frequency = terms.frequency;
    route.security = terms.security;
    route.reputationWhenBegun = route.reputation;
    route.began = unsigned(toInt(now));
    route.end = unsigned(toInt(now + terms.duration * SECONDS_AN_HOUR * 1000)) | 1;  // 0 stands for no contract
}

Trade::Trade(Desk& desk, Rules& rules, Works& works) : _rules(rules), _works(works) {
    desk.take(this, &Trade::negotiate);
    desk.take(this, &Trade::cancel);
    desk.take(this, &Trade::keepTerms<StarbaseBribeContractRequest>);
    desk.take(this, &Trade::keepTerms<StarbaseExtendContractRequest>);
    desk.take(this, &Trade::keepTerms<StarbaseResecureContractRequest>);
    works.kind(
        RequestEnum::STARBASE_NEGOTIATE_CONTRACT,
        [this](Account& captain, const TransactionVO& state) {
            close(captain, state.id, reputation(captain, state.id));
            captain.addScore("ContractsDone", 1);
        },
        [](Account& captain, const TransactionVO& state) { close(captain, state.id, 0); });
}

// As the window for contracts tells it, for all deliveries.
double Trade::reputation(const Account& captain, const std::string& id) const {
    constexpr double MINUTES_AN_HOUR = 60;
    auto route = byID(captain.property->tradeRoutes, id);
    auto contract = route ? _rules.tables.getContractPrototypeByName(route->contractPrototype) : nullptr;
    if (!contract) return 0;
    const double deliveries = std::floor(route->duration * MINUTES_AN_HOUR / route->frequency);
    return deliveries *
           TradeRouteUtil::reputation(
               *contract, _rules.base(captain).tradeRouteResourceIncome(),
               {.productivity = route->productivity, .payout = route->payout, .frequency = route->frequency});
}

void Trade::negotiate(Account& captain, StarbaseNegotiateContractRequest& request) {
    auto& routes = captain.property->tradeRoutes;
    auto route = std::ranges::find(routes, request.factionPrototype, [](auto& one) { return one->factionPrototype; });
    long running = std::ranges::count_if(routes, [](auto& one) { return one->end != 0; });
    auto contract = _rules.tables.getContractPrototypeByName(request.contractPrototype);
    TradeRouteUtil::Terms terms{request.productivity, request.payout, request.duration, request.frequency,
                                request.security};
    bool allowed = route != routes.end() && (*route)->end == 0 && contract &&
                   running < TradeRouteUtil::maxUnlockedContracts() && TradeRouteUtil::CheckContractClamps(terms);
    if (!allowed) return _works.refuse(captain, request, "", "not possible now");
    if (TradeRouteUtil::GetContractPointCost(terms) > patience(_rules, (*route)->reputation, request.fullBribe))
        return _works.refuse(captain, request, "", "the house wants better terms");
    Stock gift, paid;
    if (request.fullBribe) gift.credits = TradeRouteUtil::priceOfGift(_rules.base(captain).tradeRouteCreditIncome());
    request.purchaseType = PurchaseTypeEnum::NORMAL;  // houses take no palladium
    if (!_rules.pay(captain, request, gift, paid)) return _works.refuse(captain, request, "", "too poor for a gift");
    agree(**route, request.contractPrototype, terms);
    captain.changed(*route);
    _works.accept(captain, request, (*route)->id, request.duration * SECONDS_AN_HOUR);
}

void Trade::cancel(Account& captain, StarbaseCancelContractRequest& request) {
    const std::string& id = request.tradeRoutePersistence;
    if (!byID(captain.property->tradeRoutes, id)) return _works.refuse(captain, request, id, "no such contract");
    std::erase_if(captain.works, [&](auto& work) { return work->state->id == id; });
    close(captain, id, 0);
    _works.done(captain, request, id);
}

template <class Request>
void Trade::keepTerms(Account& captain, Request& request) {
    _works.refuse(captain, request, request.tradeRoutePersistence, "the terms stay as they were agreed");
}
