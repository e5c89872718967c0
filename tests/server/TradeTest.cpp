/*
 * Checks what trade contracts give and cost, through a captain who signs in to a practice server
 * under a manual clock. The fixture ends the contracts that run at the start, so that a test can
 * sign one with Solaris and watch it alone. Expected goods and reputation come from
 * TradeRouteUtil, and are compared with the captain's stock, route and score. Time passes with the
 * captain signed in, or while the server is stopped, when a test can also change the saved world.
 */
#include <doctest/doctest.h>

#include <cmath>

#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "server/World.h"
#include "tests/server/Commander.h"
#include "util/TradeRouteUtil.h"

namespace {

// In seconds, as rest() and stayAway() take them; the clock wants milliseconds, hence the factors
// of 1000.
constexpr int MINUTE = 60, HOUR = 3600, DAY = 24 * HOUR;

struct Trader {
    Trader() {
        captain->enter("Ida");
        // Loops over a copy, since the answers to the requests may change the captain's own list
        // meanwhile.
        for (const auto& route : std::vector(captain->own->tradeRoutes)) {
            StarbaseCancelContractRequest cancel;
            cancel.tradeRoutePersistence = route->id;
            // An end of 0 means that no contract runs, so there is nothing to cancel.
            if (route->end) captain->ask(cancel);
        }
    }

    // Looks the route up at each call, so that a test sees the state after the latest answer or
    // login. A route with Solaris must be in the list, as the result of the search is dereferenced
    // at once.
    TradeRouteData& house() const {
        return **std::ranges::find(captain->own->tradeRoutes, "Solaris",
                                   [](auto& one) { return one->factionPrototype; });
    }
    Resources stock() const { return captain->own->bases[0]->stock; }

    // Restarts the server after so much time, and signs in anew.
    void stayAway(double seconds, const std::function<void(World&)>& meanwhile = {}) {
        practice.stop(meanwhile);
        clock.advance(seconds * 1000);
        practice.start();
        captain->enter("", captain->player->guestID);
    }

    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<Commander> captain = make<Commander>(practice, clock);
};

}  // namespace

TEST_CASE_FIXTURE(
    Trader, "contracts: each round ends with the goods and reputation that windows show, also for offline captains") {
    double minutes = 0, ceremony = 0.5;
    SUBCASE("short rounds") {
        minutes = 15;
    }
    SUBCASE("long rounds, without ceremony") {
        minutes = 80;
        ceremony = 0;
    }
    StarbaseNegotiateContractRequest contract;
    makeUsual(contract, "Solaris");
    // Four hours hold a whole number of rounds in both cases: 240 / 15 = 16 and 240 / 80 = 3.
    contract.duration = 4;
    contract.frequency = minutes;
    contract.security = ceremony;
    captain->rest(20);  // the base's own income comes between the rounds
    REQUIRE(captain->ask(contract));
    const BaseVO& base = *StarbaseModel::instance().getBaseByID(captain->own->bases[0]->id);
    const double credits = base.tradeRouteCreditIncome(), goods = base.tradeRouteResourceIncome();
    const TradeRouteUtil::Terms terms{
        .productivity = 1, .payout = contract.payout, .frequency = minutes, .security = ceremony};
    const IPrototype& kind = *PrototypeModel::instance().getContractPrototypeByName(contract.contractPrototype);
    const Resources round = TradeRouteUtil::delivery(kind, credits, goods, terms);
    const double trust = TradeRouteUtil::reputation(kind, goods, terms), known = house().reputation;
    const double sold = captain->score("CreditsTradeRoute");

    // Stops two seconds before the round ends, and the next rest goes on to one second after it.
    // In so short a span only the round changes the stock, so the comparison can be exact.
    captain->rest(minutes * MINUTE - 2);
    const Resources before = stock();
    CHECK(house().reputation == known);
    captain->rest(3);
    for (auto one : Resources::ALL) CHECK(stock().*one - before.*one == round.*one);
    CHECK(round.credits > 0);
    CHECK(house().reputation == known + trust);

    // It is one second after the first round, so the second one ends while the server is down, and
    // must be there when the captain is back.
    stayAway(minutes * MINUTE);
    CHECK(house().reputation == known + 2 * trust);
    const std::string guest = captain->player->guestID;
    captain->player = nullptr;
    // Steps of an hour let four of the short rounds end within one turn, which has to count them
    // all. Nothing may be added after the contract's four hours, although 24 go by.
    for (int hour = 0; hour < 24; ++hour) {  // the server runs without the player
        clock.advance(HOUR * 1000);
        Loop::turn();
    }
    captain->enter("", guest);
    const double rounds = 4 * HOUR / (minutes * MINUTE);
    CHECK(house().end == 0);
    CHECK(house().reputation == known + rounds * trust);
    CHECK(captain->score("CreditsTradeRoute") == sold + rounds * round.credits);
}

TEST_CASE_FIXTURE(Trader, "contracts: goods that exceed the depots' capacity wait for room") {
    const Resources full = StarbaseModel::instance().getBaseByID(captain->own->bases[0]->id)->caps();
    stayAway(0, [=](World& world) { world.findByName("Ida")->base().stock = full; });
    StarbaseNegotiateContractRequest contract;
    makeUsual(contract, "Solaris");
    REQUIRE(captain->ask(contract));
    const double sold = captain->score("CreditsTradeRoute");
    captain->rest(DAY);
    const double earned = captain->score("CreditsTradeRoute") - sold;
    CHECK(earned > 0);
    // The score counts the credits as earned, though the full depots can't take them; all of them
    // have to turn up as owed.
    stayAway(0, [&](World& world) { CHECK(world.findByName("Ida")->owed.credits == earned); });
}

TEST_CASE_FIXTURE(Trader, "contracts: a gift is taken only for terms that need one") {
    // Without reputation, a yield of 1.1 needs a gift and one of 1.0 doesn't; with 6000 points,
    // even 1.8 is granted without. The gift is offered in all three cases.
    for (auto [known, yield, taken] : {std::tuple(0.0, 1.1, true), {0.0, 1.0, false}, {6000.0, 1.8, false}}) {
        CAPTURE(known);
        CAPTURE(yield);
        captain->rest(DAY);  // until all contracts are over
        stayAway(0, [known = known](World& world) {
            for (auto& route : world.findByName("Ida")->property->tradeRoutes) route->reputation = known;
        });
        StarbaseNegotiateContractRequest contract;
        makeUsual(contract, "Solaris");
        contract.productivity = yield;
        contract.fullBribe = true;
        const double before = stock().credits;
        REQUIRE(captain->ask(contract));
        CHECK((stock().credits < before) == taken);
    }
}

TEST_CASE_FIXTURE(Trader, "contracts: ending one early costs nothing, and brings nothing when repeated") {
    stayAway(0, [](World& world) {
        for (auto& route : world.findByName("Ida")->property->tradeRoutes) route->reputation = 0;
    });
    StarbaseNegotiateContractRequest contract;
    makeUsual(contract, "Solaris");
    contract.productivity = 1.1;
    contract.fullBribe = true;
    const double rich = stock().credits;
    REQUIRE(captain->ask(contract));
    const double gift = rich - stock().credits;
    REQUIRE(gift > 0);
    const BaseVO& base = *StarbaseModel::instance().getBaseByID(captain->own->bases[0]->id);
    const TradeRouteUtil::Terms terms{.productivity = contract.productivity,
                                      .payout = contract.payout,
                                      .frequency = contract.frequency,
                                      .security = contract.security};
    const IPrototype& kind = *PrototypeModel::instance().getContractPrototypeByName(contract.contractPrototype);
    const double goods = base.tradeRouteResourceIncome();
    const Resources round = TradeRouteUtil::delivery(kind, base.tradeRouteCreditIncome(), goods, terms);
    const double trust = TradeRouteUtil::reputation(kind, goods, terms), known = house().reputation;
    auto giveUp = [&] {
        StarbaseCancelTransactionRequest cancel;
        cancel.serverKey = captain->works[house().id];
        captain->ask(cancel);
        CHECK(house().end == 0);
    };
    // The share of the contract that has been served. With rounds of 30 minutes in 8 hours, say,
    // it would be 1.5 * 1800 / 28800, about 0.09, and 91% of the gift would come back.
    const double rounds = 1.5, served = rounds * contract.frequency * MINUTE / (contract.duration * HOUR);
    captain->rest(rounds * contract.frequency * MINUTE);
    // The first round is paid by now, so only half of the second is still to come.
    const double sold = captain->score("CreditsTradeRoute"), before = stock().credits;
    giveUp();
    CHECK(captain->score("CreditsTradeRoute") - sold == doctest::Approx(round.credits / 2).epsilon(0.01));
    CHECK(stock().credits - before == doctest::Approx(round.credits / 2 + gift * (1 - served)).epsilon(0.01));
    // A trust of 5 per round, for example, would give 7.5, and so 7.
    CHECK(house().reputation - known == std::floor(trust * rounds));  // it is sent as a whole number

    // Signing and ending three times in a row must not add up to a profit or a loss. A little time
    // may pass in between, so a tenth of a round's reputation and of the gift is tolerated.
    const double standing = house().reputation, had = stock().credits;
    for (int i = 0; i < 3; ++i) {
        REQUIRE(captain->ask(contract));
        giveUp();
    }
    CHECK(house().reputation - standing < trust / 10);
    CHECK(std::abs(stock().credits - had) < gift / 10);
}

TEST_CASE_FIXTURE(Trader,
                  "contracts: a corporation signs only its own, and palladium that sped one up isn't returned") {
    StarbaseNegotiateContractRequest contract;
    makeUsual(contract, "Solaris");
    contract.contractPrototype = "Starwind_Balanced";
    CHECK_FALSE(captain->ask(contract));
    makeUsual(contract, "Solaris");
    REQUIRE(captain->ask(contract));
    constexpr int PRICE = 3;
    const unsigned palladium = captain->own->players[0]->premium;
    StarbaseSpeedUpTransactionRequest hurry;
    hurry.serverKey = captain->works[house().id];
    hurry.milliseconds = HOUR * 1000;
    hurry.expectedCost.hardCurrencyCost = PRICE;
    captain->ask(hurry);
    StarbaseCancelTransactionRequest cancel;
    cancel.serverKey = hurry.serverKey;
    captain->ask(cancel);
    CHECK(house().end == 0);
    CHECK(captain->own->players[0]->premium == palladium - PRICE);
}
