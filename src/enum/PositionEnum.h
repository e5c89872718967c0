#pragma once

// What a screen keeps its distance to.
struct PositionEnum {
    static constexpr const char* LEFT = "left";
    static constexpr const char* RIGHT = "right";
    static constexpr const char* CENTER = "center";
    static constexpr const char* TOP = "top";
    static constexpr const char* BOTTOM = "bottom";
};
