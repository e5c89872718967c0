#pragma once

// The quality of a trade contract.
struct TradeRouteQualityEnum {
    static constexpr int UNKNOWN = 0;
    static constexpr int COMMON = 1;
    static constexpr int UNCOMMON = 2;
    static constexpr int RARE = 3;
    static constexpr int EPIC = 4;
    static constexpr int LEGENDARY = 5;
};
