/*
 * Maps the roles of panels, frames and bars to the full names of their pictures, which all end in
 * "BMD". Unlike the skins in ButtonEnum, these names are complete and nothing has to be appended.
 * The texts have to match the pictures' names exactly.
 */
#pragma once

// Pictures of panels, frames and bars.
struct PanelEnum {
    static constexpr const char* CONTAINER_BLACK = "ContainerBlackBMD";
    // The text is the plain "ContainerBMD", though the picture is not a general container;
    // CONTAINER_DOUBLE_NOTCHED is a different one.
    static constexpr const char* CONTAINER_DOUBLE_NOTCHED_ARROWS = "ContainerBMD";
    static constexpr const char* CONTAINER_RIGHT_NOTCHED_ARROW = "ContainerRightBMD";
    static constexpr const char* CONTAINER_INNER = "ContainerInnerBMD";
    static constexpr const char* CONTAINER_INNER_DARK = "ContainerInnerDarkBMD";
    static constexpr const char* CONTAINER_NOTCHED = "ContainerNotchedBMD";
    static constexpr const char* CONTAINER_DOUBLE_NOTCHED = "ContainerDoubleNotchedBMD";
    static constexpr const char* CONTAINER_NOTCHED_RIGHT_SMALL = "ContainerInnerNotchedRightBMD";
    static constexpr const char* CONTAINER_NOTCHED_LEFT_SMALL = "ContainerInnerNotchedLeftBMD";
    static constexpr const char* PLAYER_CONTAINER_NOTCHED = "PlayerWindowBMD";
    static constexpr const char* ENEMY_CONTAINER_NOTCHED = "EnemyWindowBMD";
    static constexpr const char* HEADER = "HeaderRectUpBMD";
    static constexpr const char* HEADER_NOTCHED = "HeaderNotchedUpBMD";
    // This is the same picture as HEADER_NOTCHED, so changing that picture affects both uses.
    static constexpr const char* HEADER_NOTCHED_RIGHT = "HeaderNotchedUpBMD";
    static constexpr const char* STATBAR = "StatBarBMD";
    static constexpr const char* STATBAR_CONTAINER = "StatBarContainerBMD";
    static constexpr const char* STATBAR_GREY = "StatBarGreyBMD";
    static constexpr const char* WINDOW = "WindowBMD";
    static constexpr const char* WINDOW_HEADER = "WindowHeaderBMD";
    static constexpr const char* WINDOW_SIDE_HEADER = "WindowSideHeaderBMD";
    static constexpr const char* WINDOW_X_HEADER = "WindowCloseHeaderBMD";
    // The full name of one picture of the skin ButtonEnum::CHARACTER_FRAME: "CharacterFrame"
    // followed by "Up" and "BMD".
    static constexpr const char* CHARACTER_FRAME = "CharacterFrameUpBMD";
    // Not a picture of ButtonEnum::FRAME_BLUE, whose text begins "BtnEmpty" rather than
    // "BtnFrameEmpty".
    static constexpr const char* BLUE_FRAME = "BtnFrameEmptyUpBMD";
    static constexpr const char* PLAYER_HEALTH_BG = "PlayerHealthBarBGBMD";
    static constexpr const char* INPUT_BOX_BLUE = "InputBoxBMD";
    static constexpr const char* INPUT_BOX_GOLD = "InputBoxGoldBMD";
    static constexpr const char* BOX_GOLD_GLOW = "IconGoldGlowBMD";
    static constexpr const char* SCROLL_BAR = "ScrollBarBMD";
    static constexpr const char* NUMBER_BOX = "NumberBoxBMD";
    static constexpr const char* GRID_END = "LeaderboardGridEndBMD";
    static constexpr const char* LEADERBOARD_ROW = "LeaderboardRowBMD";
    static constexpr const char* LEADERBOARD_ROW_GLOW = "LeaderboardRowGlowBMD";
    static constexpr const char* FAQ_SUBJECT_BG = "FAQSubjectBGBMD";
};
