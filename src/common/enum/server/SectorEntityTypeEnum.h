#pragma once

// Add no type: other servers and clients wouldn't know it.
enum class SectorEntityTypeEnum : int {
    UNKNOWN = 0,
    BASE = 1,
    FLEET = 2,
    TRANS_GATE = 3,
    DEPOT = 4,
    DERELICT = 5,
    MISSION_OBJECTIVE = 6,
};
