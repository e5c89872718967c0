/*
 * Works out the value, limits, cost and yield of trade contracts. The figures come from constants
 * whose names are put together from a term or a quality and a prefix or suffix, so a renamed term
 * or quality needs renamed constants. An offer's points come from RollPointValue(), the price of
 * its terms from GetContractPointCost(), and patience() gives the limit in the same points.
 */
#include "util/TradeRouteUtil.h"

#include <algorithm>
#include <cmath>

#include "base/Chance.h"
#include "base/Numbers.h"
#include "model/prototype/Constant.h"
#include "util/CommonRules.h"
#include "util/StatCalcUtil.h"

namespace {

constexpr double MINUTES_AN_HOUR = 60;
// From worst to best; RollPointValue() and patience() rely on this order.
const std::string QUALITIES[] = {"Common", "Uncommon", "Rare", "Epic", "Legendary"};

struct Term {
    std::string key;
    double value;
};

std::vector<Term> named(const TradeRouteUtil::Terms& terms) {
    return {{"contractProductivity", terms.productivity},
            {"contractPayout", terms.payout},
            {"contractDuration", terms.duration},
            {"contractFrequency", terms.frequency},
            {"contractSecurity", terms.security}};
}

// Scales an hourly income to one round and rounds down. With all other factors at 1, an income of
// 1000, a payout of 0.25 and a frequency of 30 give 1000 * 0.75 * 0.5 = 375.
double ofRound(double income, const IPrototype& contract, const char* scale, double scalar,
               const TradeRouteUtil::Terms& terms) {
    return std::floor(income * contract.getUnsafeValue(scale).number() * scalar * terms.productivity *
                      (1 - terms.payout) * (terms.frequency / MINUTES_AN_HOUR));
}

}  // namespace

TradeRouteUtil::Terms TradeRouteUtil::defaultTerms() {
    return {.productivity = constant("contractProductivityDefault"),
            .payout = constant("contractPayoutDefault"),
            .duration = constant("contractDurationDefault"),
            .frequency = constant("contractFrequencyDefault"),
            .security = constant("contractSecurityDefault")};
}

int TradeRouteUtil::maxUnlockedContracts(const BaseVO& base) {
    return toInt(StatCalcUtil::baseStatCalc(base, "MaxContracts"));
}

int TradeRouteUtil::maxUnlockedContracts() {
    return toInt(StatCalcUtil::baseStatCalc("MaxContracts"));
}

// Better qualities take part in the draw only from a certain reputation on.
double TradeRouteUtil::RollPointValue(double reputation) {
    double total = 0;
    for (const std::string& quality : QUALITIES)
        if (quality == "Common" || reputation > constant("contractRepReq_" + quality))
            total += constant("contractRandWeight_" + quality);
    double roll = total * chance();
    std::size_t rolled = 0;
    // Finds the quality in whose stretch of the summed weights the roll lies: with weights of 70
    // and 20, a roll of 80 passes 70 and stops at 90, the second. Reputation isn't checked again
    // here, so the required reputation must not fall from one quality to the next.
    for (double limit = 0; rolled + 1 < std::size(QUALITIES); ++rolled) {
        limit += constant("contractRandWeight_" + QUALITIES[rolled]);
        if (roll <= limit) break;
    }
    return CommonRules::randomMinMax(constant("contractPointsMin_" + QUALITIES[rolled]),
                                     constant("contractPointsMax_" + QUALITIES[rolled]));
}

bool TradeRouteUtil::CheckContractClamps(const Terms& terms) {
    // Both limits are allowed values. The negated test also turns down NaN, which fails every
    // comparison.
    for (const Term& term : named(terms))
        if (!(term.value >= constant(term.key + "Min") && term.value <= constant(term.key + "Max"))) return false;
    return true;
}

double TradeRouteUtil::patience(double reputation, bool gift) {
    std::size_t quality = 0;
    while (quality + 1 < std::size(QUALITIES) && reputation > constant("contractRepReq_" + QUALITIES[quality + 1]))
        ++quality;
    // At the best quality a gift changes nothing.
    if (gift) quality = std::min(quality + 1, std::size(QUALITIES) - 1);
    return constant("contractPointsMax_" + QUALITIES[quality]);
}

Resources TradeRouteUtil::delivery(const IPrototype& contract, double credits, double goods, const Terms& terms) {
    const double scalar = constant("tradeRouteScalar");
    return {.credits = ofRound(credits, contract, "creditScale", scalar, terms),
            .alloy = ofRound(goods, contract, "alloyScale", scalar, terms),
            .energy = ofRound(goods, contract, "energyScale", scalar, terms),
            .synthetic = ofRound(goods, contract, "syntheticsScale", scalar, terms)};
}

double TradeRouteUtil::reputation(const IPrototype& contract, double goods, const Terms& terms) {
    // Security takes the place of the general scalar: at its base value the factor is 1, and 0.25
    // above it 1.25.
    return ofRound(goods, contract, "reputationScale", 1 + terms.security - constant("contractSecurityBase"), terms);
}

// Tries whole minutes upward from the minimum, which itself is the start value and isn't tested.
// Only a strictly nearer round replaces the last, so the shorter one wins a tie: for 2 hours and a
// wish of 50, 40 stays ahead of 60.
double TradeRouteUtil::fittingRound(double hours, double wish) {
    const double least = constant("contractFrequencyMin"), most = constant("contractFrequencyMax");
    double nearest = least;
    for (double minutes = least; minutes <= most; ++minutes)
        if (std::fmod(hours * MINUTES_AN_HOUR, minutes) == 0 && std::abs(minutes - wish) < std::abs(nearest - wish))
            nearest = minutes;
    return nearest;
}

// A term at its base costs nothing, and each increment away from it counts its points. Moving the
// other way changes the sign, so terms can offset one another.
double TradeRouteUtil::GetContractPointCost(const Terms& terms) {
    double cost = 0;
    for (const Term& term : named(terms))
        cost += (term.value - constant(term.key + "Base")) * constant(term.key + "Points") /
                constant(term.key + "Increment");
    return cost;
}
