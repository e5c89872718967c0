#pragma once

// A fleet's state, which the client works out itself: the server doesn't send it.
struct FleetStateEnum {
    static constexpr int DOCKED = 0;
    static constexpr int OUT = 1;
    static constexpr int DOCKING = 2;
    static constexpr int REPAIRING = 4;
    static constexpr int FORCED_RECALLING = 6;
    static constexpr int SALVAGING = 7;
    static constexpr int DEFENDING = 8;
};
