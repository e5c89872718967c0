/*
 * Rolls, checks and prices contract terms by constants that are looked up by name. The clamps and
 * the point cost both turn the terms into a list of key and value, and join key and suffix to find
 * each constant. Nothing is kept between calls.
 */
#include "util/TradeRouteUtil.h"

#include <cmath>

#include "base/Chance.h"
#include "base/Numbers.h"
#include "model/prototype/Constant.h"
#include "util/CommonFunctionUtil.h"
#include "util/StatCalcUtil.h"

namespace {

struct Term {
    std::string key;
    double value;
};

// A key is the stem of five constants: Min, Max, Base, Points and Increment. A new term needs its
// line here and all of them.
std::vector<Term> named(const TradeRouteUtil::Terms& terms) {
    return {{"contractProductivity", terms.productivity},
            {"contractPayout", terms.payout},
            {"contractDuration", terms.duration},
            {"contractFrequency", terms.frequency},
            {"contractSecurity", terms.security}};
}

}  // namespace

int TradeRouteUtil::maxUnlockedContracts() {
    return toInt(StatCalcUtil::baseStatCalc("MaxContracts"));
}

// The better qualities come into the draw one by one, as the reputation grows.
double TradeRouteUtil::RollPointValue(double reputation) {
    const std::vector<std::string> qualities = {"Common", "Uncommon", "Rare", "Epic", "Legendary"};
    double total = 0;
    for (const std::string& quality : qualities)
        if (quality == "Common" || reputation > constant("contractRepReq_" + quality))
            total += constant("contractRandWeight_" + quality);
    // With weights of 60 and 30 for the only two unlocked, total is 90: a roll of 70 passes 60 and
    // stops at 90, so Uncommon. The walk below doesn't look at the reputation again, so the
    // thresholds have to rise with the quality.
    double roll = total * chance();
    std::size_t rolled = 0;
    for (double limit = 0; rolled + 1 < qualities.size(); ++rolled) {
        limit += constant("contractRandWeight_" + qualities[rolled]);
        if (roll <= limit) break;
    }
    return CommonFunctionUtil::randomMinMax(constant("contractPointsMin_" + qualities[rolled]),
                                            constant("contractPointsMax_" + qualities[rolled]));
}

bool TradeRouteUtil::CheckContractClamps(const Terms& terms) {
    // Asked as a negation, so that a term that is not a number is refused too. Both ends of the
    // range are allowed.
    for (const Term& term : named(terms))
        if (!(term.value >= constant(term.key + "Min") && term.value <= constant(term.key + "Max"))) return false;
    return true;
}

double TradeRouteUtil::reputation(const IPrototype& contract, double income, const Terms& terms) {
    constexpr double MINUTES_AN_HOUR = 60;
    // An income of 1000, scale and productivity of 1, a payout of 0.25 and a frequency of 30
    // minutes give 1000 * 0.75 * 0.5 = 375.
    return std::floor(income * contract.getValue("reputationScale").number() * terms.productivity * (1 - terms.payout) *
                      (terms.frequency / MINUTES_AN_HOUR));
}

double TradeRouteUtil::GetContractPointCost(const Terms& terms) {
    double cost = 0;
    // With a base of 10, an increment of 5 and 2 points, a value of 20 costs 4, and a value of 5
    // takes 2 off the sum.
    for (const Term& term : named(terms))
        cost += (term.value - constant(term.key + "Base")) * constant(term.key + "Points") /
                constant(term.key + "Increment");
    return cost;
}
