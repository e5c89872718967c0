#pragma once

// What a stat modifier applies to, the narrowest scope first.
struct StatModScopeEnum {
    static constexpr int Unknown = 0;
    static constexpr int Module = 1;
    static constexpr int Entity = 2;
    static constexpr int Area = 3;
    static constexpr int Player = 4;
};
