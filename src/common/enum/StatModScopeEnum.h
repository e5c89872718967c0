#pragma once

// What a stat modifier applies to, the narrowest scope first.
enum class StatModScopeEnum : int {
    Unknown = 0,
    Module = 1,
    Entity = 2,
    Area = 3,
    Player = 4,
};
