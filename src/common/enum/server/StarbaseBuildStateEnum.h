/*
 * Numbers the kinds of starbase work, with DONE for finished.
 */
#pragma once

enum class StarbaseBuildStateEnum : int {
    UNKNOWN = 0,
    DONE = 1,
    BUILDING = 2,
    UPGRADING = 3,
    REFITTING = 4,
    REPAIRING = 5,
    RESEARCHING = 6,
    TRADING = 7,
};
