#pragma once

struct BattleEntityTypeEnum {
    static constexpr int UNKNOWN = 0;
    static constexpr int SHIP = 1;
    static constexpr int BUILDING = 2;
    static constexpr int PLATFORM = 3;
    static constexpr int PYLON = 4;
    static constexpr int FORCEFIELD = 5;
};
