#pragma once

// Why a battle's wreckage can't be scanned again for a blueprint.
enum class UnavailableRerollEnum : int {
    UNKNOWN = 0,
    NO_CHALLENGE = 1,
    FARM_PENALTY = 2,
    DAMAGE_REQ = 3,
    ALL_COMPLETE = 4,
    NONE_IN_BAND = 5,
    SLOTS_FULL = 6,
    MISSING_TECH = 7,
    BAD_ENCOUNTER = 8,
    BAD_FACTION = 9,
    NONE_AT_RARITY = 10,
    ROLL_ALLOWED = 1000,
};
