#pragma once

// A straight way over a set time, or a chain of positions from the server.
struct EntityMoveEnum {
    static constexpr int POINT_TO_POINT = 0;
    static constexpr int LERPING = 1;
};
