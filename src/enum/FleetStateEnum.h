#pragma once

// The client's own view of a fleet; the server does not send it.
struct FleetStateEnum {
    static constexpr int DOCKED = 0;
    static constexpr int OUT = 1;
    static constexpr int DOCKING = 2;
    static constexpr int REPAIRING = 4;
    static constexpr int FORCED_RECALLING = 6;
    static constexpr int SALVAGING = 7;
    static constexpr int DEFENDING = 8;
};
