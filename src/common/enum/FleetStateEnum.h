#pragma once

// A fleet's state, which the client works out itself: the server doesn't send it.
enum class FleetStateEnum : int {
    DOCKED = 0,
    OUT = 1,
    DOCKING = 2,
    REPAIRING = 4,
    FORCED_RECALLING = 6,
    SALVAGING = 7,
    DEFENDING = 8,
};
