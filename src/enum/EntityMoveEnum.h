#pragma once

// How an entity moves: in a straight line over a set time, or along positions that the server sends.
struct EntityMoveEnum {
    static constexpr int POINT_TO_POINT = 0;
    static constexpr int LERPING = 1;
};
