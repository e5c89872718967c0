#pragma once

// Orders for a fleet in a sector.
struct OrderEnum {
    static constexpr int UNKNOWN = 0;
    static constexpr int MOVE = 1;
    static constexpr int ATTACK = 2;
    static constexpr int RECALL = 3;
    static constexpr int FORCED_RECALL = 4;
    static constexpr int TRANS_GATE_TRAVEL = 5;
    static constexpr int SALVAGE = 6;
    static constexpr int DEFEND = 7;
    static constexpr int REMOTE_MOVE = 8;
    static constexpr int TACKLE = 9;
    static constexpr int FORCE_ATTACK = 10;
    static constexpr int HALT = 11;
    static constexpr int WAYPOINT_TRAVEL = 12;
    static constexpr int WAYPOINT_DOCK = 13;
};
