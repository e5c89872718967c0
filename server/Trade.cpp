/*
 * Runs trade contracts from the agreement to the end. Each captain has one lasting route for a
 * corporation, which keeps the reputation and holds the terms of the current contract, while a
 * work with the route's id keeps its time, its paid rounds and the gift. negotiate() fills in the
 * route and starts the work, deliver() pays the rounds that have ended, and closing the contract
 * sets the route's `end` to 0, which frees it for the next one. Before a contract is closed early,
 * deliver() must run, as the rest of the calculation only covers the round in progress.
 */
#include "server/Trade.h"

#include <algorithm>
#include <cmath>

#include "base/Clock.h"
#include "base/Numbers.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/transaction/TransactionVO.h"
#include "server/Events.h"

namespace {

constexpr double SECONDS_AN_HOUR = 3600, MINUTE = millis(1min);

// The route itself stays, with its reputation. negotiate() takes an `end` of 0 as the sign that a
// new contract may begin.
void closeContract(Account& captain, const std::string& id) {
    auto route = byID(captain.property->tradeRoutes, id);
    if (!route) return;
    route->end = 0;
    captain.changed(route);
}

// `share` scales the goods and `trust` the reputation, separately: deliver() may pay for part of a
// round and still grant its full reputation.
void payRound(Account& captain, const Rules& rules, TradeRouteData& route, double share, double trust = 1) {
    const BaseVO& base = rules.base(captain);
    const auto contract = rules.tables.getContractPrototypeByName(route.contractPrototype);
    if (!contract) return;
    const TradeRouteUtil::Terms terms{.productivity = route.productivity,
                                      .payout = route.payout,
                                      .frequency = route.frequency,
                                      .security = route.security};
    // The income is that of the base at the time of the payment, not of the agreement.
    const double credits = base.tradeRouteCreditIncome(), goods = base.tradeRouteResourceIncome();
    const Stock all{TradeRouteUtil::delivery(*contract, credits, goods, terms) * share};
    rules.deposit(captain, all);
    // The scores count the whole delivery, including resources that find no room in the depots.
    captain.addScore("CreditsTradeRoute", all.credits);
    captain.addScore("ResourcesTradeRoute", all.goods());
    route.reputation += TradeRouteUtil::reputation(*contract, goods, terms) * trust;
}

}  // namespace

// May be called again at any time: corporations that already have a route are skipped, as are
// those without a contract group.
void meetCorporations(Account& captain, const Rules& rules) {
    auto& routes = captain.property->tradeRoutes;
    for (const auto& corporation : rules.tables.getFactionPrototypes()) {
        const bool isKnown =
            std::ranges::count(routes, corporation->name(), [](auto& one) { return one->factionPrototype; }) > 0;
        if (isKnown || corporation->getValue("contractGroup").text().empty()) continue;
        auto route = make<TradeRouteData>();
        route->id = captain.newID("route");
        route->baseID = captain.base().id;
        route->factionPrototype = corporation->name();
        routes.push_back(route);
        captain.changed(route);
    }
}

void agree(TradeRouteData& route, const std::string& contract, const TradeRouteUtil::Terms& terms) {
    double now = Clock::epoch();
    route.contractPrototype = contract;
    route.productivity = terms.productivity;
    route.payout = terms.payout;
    route.duration = terms.duration;
    route.frequency = terms.frequency;
    route.security = terms.security;
    route.reputationWhenBegun = route.reputation;
    // Milliseconds since 1970 don't fit into 32 bits, so these fields can't serve as full times.
    // deliver() and endEarly() reckon with the work's `ends` instead.
    route.began = unsigned(toInt(now));
    route.end = unsigned(toInt(now + terms.duration * SECONDS_AN_HOUR * 1000)) | 1;  // | 1, as 0 stands for no contract
}

// Pays each ended round once, however often it is called, as `work->rounds` counts those already
// paid.
bool deliver(Account& captain, const Rules& rules, double until) {
    const Events events(rules);
    bool some = false;
    for (const auto& route : captain.property->tradeRoutes) {
        const auto work = workOn(captain, route->id);
        if (!work) continue;
        const double length = route->frequency * MINUTE, ends = work->state->ends;
        const int rounds = int(route->duration * Rules::HOUR / length);
        // Counted back from the end: a contract of 2 hours with rounds of 30 minutes has 4. With
        // 45 minutes left, 1.5 rounds are rounded up to 2 that are still open, so 2 have ended. If
        // the end moves closer, more rounds count as ended at once.
        const int ended = rounds - int(std::ceil(std::max(0.0, ends - until) / length));
        while (work->rounds < ended) {
            const double end = ends - (rounds - ++work->rounds) * length;
            // A round is paid under the events at its own end, even if it is only delivered much
            // later. After the loops, the events at `until` apply again.
            events.celebrate(captain, events.at(end));
            // Older servers paid every minute. In their contracts `began` is the time of the last payment, so the
            // current round only pays for the time since then.
            payRound(captain, rules, *route, std::clamp(std::round(end - work->state->began) / length, 0.0, 1.0));
            captain.changed(route);
            some = true;
        }
    }
    if (some) events.celebrate(captain, events.at(until));
    return some;
}

Trade::Trade(Desk& desk, Rules& rules, Works& works) : _rules(rules), _works(works) {
    desk.take(this, &Trade::negotiate);
    desk.take(this, &Trade::cancel);
    desk.take(this, &Trade::refuseNewTerms<StarbaseBribeContractRequest>);
    desk.take(this, &Trade::refuseNewTerms<StarbaseExtendContractRequest>);
    desk.take(this, &Trade::refuseNewTerms<StarbaseResecureContractRequest>);
    works.kind(this, RequestEnum::STARBASE_NEGOTIATE_CONTRACT, &Trade::ended, &Trade::endEarly);
}

// Pays no round itself, and only here does a contract count as done: endEarly() adds no such
// score.
void Trade::ended(Account& captain, const TransactionVO& work) {
    closeContract(captain, work.id);
    captain.addScore("ContractsDone", 1);
}

void Trade::endEarly(Account& captain, const TransactionVO& work) {
    endEarly(captain, work.id);
}

void Trade::negotiate(Account& captain, StarbaseNegotiateContractRequest& request) {
    auto& routes = captain.property->tradeRoutes;
    auto route = std::ranges::find(routes, request.factionPrototype, [](auto& one) { return one->factionPrototype; });
    long running = std::ranges::count_if(routes, [](auto& one) { return one->end != 0; });
    auto contract = _rules.tables.getContractPrototypeByName(request.contractPrototype);
    TradeRouteUtil::Terms terms{request.productivity, request.payout, request.duration, request.frequency,
                                request.security};
    // The first test guards the uses of `*route` that follow. A route whose contract is still
    // running is refused, so its terms can't be replaced midway.
    bool allowed = route != routes.end() && (*route)->end == 0 && contract &&
                   contract->getValue("contractGroup").text() == request.factionPrototype &&
                   running < TradeRouteUtil::maxUnlockedContracts(_rules.base(captain)) &&
                   TradeRouteUtil::CheckContractClamps(terms);
    if (!allowed) return _works.refuse(captain, request, "", "not possible now");
    // Say the corporation's patience is 10, and 15 with a gift. Terms that cost 8 are free even if
    // a gift is offered, 12 need the gift, and 16 are refused in any case.
    const double cost = TradeRouteUtil::GetContractPointCost(terms), known = (*route)->reputation;
    if (cost > TradeRouteUtil::patience(known, request.fullBribe))
        return _works.refuse(captain, request, "", "the house wants better terms");
    Stock gift, paid;
    if (cost > TradeRouteUtil::patience(known))  // no gift is taken for terms that need none
        gift.credits = TradeRouteUtil::priceOfGift(_rules.base(captain).tradeRouteCreditIncome());
    request.purchaseType = PurchaseTypeEnum::NORMAL;  // corporations take no palladium
    if (!_rules.pay(captain, request, gift, paid)) return _works.refuse(captain, request, "", "too poor for a gift");
    agree(**route, request.contractPrototype, terms);
    captain.changed(*route);
    // The work gets the route's id, by which deliver() and endEarly() find it, and `paid` is kept
    // for a partial return of the gift.
    _works.accept(captain, request, (*route)->id, request.duration * SECONDS_AN_HOUR, paid);
}

// Ending a contract costs nothing, as a single click does it: the current round is paid in part, and a gift is returned
// for the time that was left. Palladium that has sped the contract up isn't returned, as it has brought goods.
void Trade::endEarly(Account& captain, const std::string& id) const {
    const double now = Clock::epoch();
    // Pays the rounds that have ended, so that only the current one remains to be settled below.
    deliver(captain, _rules, now);
    const auto work = workOn(captain, id);
    const auto route = byID(captain.property->tradeRoutes, id);
    if (work && route) {
        const double left = std::max(0.0, work->state->ends - now), rounds = left / (route->frequency * MINUTE);
        // The part of the current round that has passed: with 45 minutes left and rounds of 30,
        // `rounds` is 1.5 and `done` is 0.5. Exactly between two rounds it is 0, as deliver() has
        // just paid the last one.
        const double done = std::ceil(rounds) - rounds;
        payRound(captain, _rules, *route, done, done);
        const Resources& gift = work->paid;
        // What remains in `paid` is the part to be returned: with 2 of 8 hours left, a quarter of
        // the gift.
        work->paid = {gift * (left / (route->duration * Rules::HOUR))};
    }
    closeContract(captain, id);
}

void Trade::cancel(Account& captain, StarbaseCancelContractRequest& request) {
    const std::string& id = request.tradeRoutePersistence;
    if (!byID(captain.property->tradeRoutes, id)) return _works.refuse(captain, request, id, "no such contract");
    endEarly(captain, id);
    // endEarly() only works out the return, and the deposit happens here. It must come before the
    // work is erased, since the work holds the amount.
    if (const auto work = workOn(captain, id)) _rules.deposit(captain, work->paid);
    // The route's next contract uses the same id, so workOn() could otherwise find this old work
    // with its count of paid rounds.
    std::erase_if(captain.works, [&](auto& work) { return work->state->id == id; });
    _works.done(captain, request, id);
}

// Serves the three requests that would change a running contract. They only need to have a
// `tradeRoutePersistence`, by which the refusal names the contract.
template <class Request>
void Trade::refuseNewTerms(Account& captain, Request& request) {
    _works.refuse(captain, request, request.tradeRoutePersistence, "the terms stay as they were agreed");
}
