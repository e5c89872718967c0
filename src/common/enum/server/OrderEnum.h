#pragma once

// Orders for a fleet in a sector. Add none: other servers wouldn't know it.
enum class OrderEnum : int {
    UNKNOWN = 0,
    MOVE = 1,
    ATTACK = 2,
    RECALL = 3,
    FORCED_RECALL = 4,
    TRANS_GATE_TRAVEL = 5,
    SALVAGE = 6,
    DEFEND = 7,
    REMOTE_MOVE = 8,
    TACKLE = 9,
    FORCE_ATTACK = 10,
    HALT = 11,
    WAYPOINT_TRAVEL = 12,
    WAYPOINT_DOCK = 13,
};
