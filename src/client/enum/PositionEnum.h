#pragma once

// The edge or middle of the stage to which a screen is pinned.
struct PositionEnum {
    static constexpr const char* LEFT = "left";
    static constexpr const char* RIGHT = "right";
    static constexpr const char* CENTER = "center";
    static constexpr const char* TOP = "top";
    static constexpr const char* BOTTOM = "bottom";
};
