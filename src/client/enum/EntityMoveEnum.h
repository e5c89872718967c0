#pragma once

// How an entity moves: in a straight line over a set time, or along positions that the server sends.
enum class EntityMoveEnum : int {
    POINT_TO_POINT = 0,
    LERPING = 1,
};
