#pragma once

// Why a battle's wreckage can't be scanned again for a blueprint.
struct UnavailableRerollEnum {
    static constexpr int UNKNOWN = 0;
    static constexpr int NO_CHALLENGE = 1;
    static constexpr int FARM_PENALTY = 2;
    static constexpr int DAMAGE_REQ = 3;
    static constexpr int ALL_COMPLETE = 4;
    static constexpr int NONE_IN_BAND = 5;
    static constexpr int SLOTS_FULL = 6;
    static constexpr int MISSING_TECH = 7;
    static constexpr int BAD_ENCOUNTER = 8;
    static constexpr int BAD_FACTION = 9;
    static constexpr int NONE_AT_RARITY = 10;
    static constexpr int ROLL_ALLOWED = 1000;
};
