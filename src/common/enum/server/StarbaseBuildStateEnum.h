#pragma once

struct StarbaseBuildStateEnum {
    static constexpr int UNKNOWN = 0;
    static constexpr int DONE = 1;
    static constexpr int BUILDING = 2;
    static constexpr int UPGRADING = 3;
    static constexpr int REFITTING = 4;
    static constexpr int REPAIRING = 5;
    static constexpr int RESEARCHING = 6;
    static constexpr int TRADING = 7;
};
