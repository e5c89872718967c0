#pragma once

enum class SectorEntityTypeEnum : int {
    UNKNOWN = 0,
    BASE = 1,
    FLEET = 2,
    TRANS_GATE = 3,
    DEPOT = 4,
    DERELICT = 5,
    MISSION_OBJECTIVE = 6,
};
