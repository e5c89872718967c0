/*
 * Numbers what a sector entity is doing, 0 being unknown.
 */
#pragma once

enum class SectorEntityStateEnum : int {
    UNKNOWN = 0,
    STATIONARY = 1,
    MOVING = 2,
    BATTLE = 3,
    LEAVING = 4,
    LOADING = 5,
    FORCED_RECALLING = 6,
    SALVAGING = 7,
    DEFENDING = 8,
};
