#pragma once

struct SectorEntityTypeEnum {
    static constexpr int UNKNOWN = 0;
    static constexpr int BASE = 1;
    static constexpr int FLEET = 2;
    static constexpr int TRANS_GATE = 3;
    static constexpr int DEPOT = 4;
    static constexpr int DERELICT = 5;
    static constexpr int MISSION_OBJECTIVE = 6;
};
