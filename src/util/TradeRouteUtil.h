#pragma once
#include "model/prototype/IPrototype.h"

// The rules of trade contracts. Five terms are negotiated: productivity, payout, duration, frequency and security.
struct TradeRouteUtil {
    struct Terms {
        double productivity = 0;
        double payout = 0;
        double duration = 0;
        double frequency = 0;
        double security = 0;
    };

    static constexpr int maxContracts = 3;
    static int maxUnlockedContracts();  // by the current base

    static double RollPointValue(double reputation);  // what an offer is worth; better ones need a reputation
    static bool CheckContractClamps(const Terms& terms);
    static double GetContractPointCost(const Terms& terms);

    // The points that a house grants: the better it knows a captain, the more. A gift makes it as friendly as one
    // quality better.
    static double patience(double reputation, bool gift = false);
    static int priceOfGift(unsigned creditIncome) { return int(0.15 * creditIncome); }

    // What the end of each round brings, by what the base earns from trade in an hour.
    static Resources delivery(const IPrototype& contract, double credits, double goods, const Terms& terms);
    static double reputation(const IPrototype& contract, double goods, const Terms& terms);

    // Contracts last for whole rounds: the minutes nearest to those that are wished for.
    static double fittingRound(double hours, double wish);
};
