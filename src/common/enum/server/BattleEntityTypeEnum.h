/*
 * Numbers the kinds of battle entity, with 0 for unknown.
 */
#pragma once

enum class BattleEntityTypeEnum : int {
    UNKNOWN = 0,
    SHIP = 1,
    BUILDING = 2,
    PLATFORM = 3,
    PYLON = 4,
    FORCEFIELD = 5,
};
