#pragma once

struct SectorEntityStateEnum {
    static constexpr int UNKNOWN = 0;
    static constexpr int STATIONARY = 1;
    static constexpr int MOVING = 2;
    static constexpr int BATTLE = 3;
    static constexpr int LEAVING = 4;
    static constexpr int LOADING = 5;
    static constexpr int FORCED_RECALLING = 6;
    static constexpr int SALVAGING = 7;
    static constexpr int DEFENDING = 8;
};
