#pragma once
#include "model/prototype/IPrototype.h"

class BaseVO;

// The rules of trade contracts. The player negotiates five terms: productivity, payout (the corporation's share, 0 to
// 1), duration (hours), frequency (minutes between deliveries) and security.
struct TradeRouteUtil {
    struct Terms {
        double productivity = 0;
        double payout = 0;
        double duration = 0;
        double frequency = 0;
        double security = 0;
    };

    static Terms defaultTerms();  // what a corporation offers at first

    static constexpr int maxContracts = 3;
    static int maxUnlockedContracts(const BaseVO& base);
    static int maxUnlockedContracts();  // at the current base

    // draws an offer's value in points; high values need a good reputation
    static double RollPointValue(double reputation);
    static bool CheckContractClamps(const Terms& terms);
    static double GetContractPointCost(const Terms& terms);

    // The points that a corporation accepts at most: they rise with the player's reputation. A gift raises them as much
    // as the next better quality would.
    static double patience(double reputation, bool gift = false);
    static int priceOfGift(unsigned creditIncome) { return int(0.15 * creditIncome); }

    // What each finished round delivers. `credits` and `goods` are the base's trade income per hour. Security raises
    // only the reputation.
    static Resources delivery(const IPrototype& contract, double credits, double goods, const Terms& terms);
    static double reputation(const IPrototype& contract, double goods, const Terms& terms);

    // A contract consists of whole rounds: returns the length of a round in minutes that fits `hours` and is nearest to
    // `wish`.
    static double fittingRound(double hours, double wish);
};
