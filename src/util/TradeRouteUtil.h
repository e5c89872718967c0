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
    static double reputation(const IPrototype& contract, double income, const Terms& terms);  // for each delivery
    static int priceOfGift(unsigned creditIncome) { return int(0.15 * creditIncome); }        // that softens a house
};
