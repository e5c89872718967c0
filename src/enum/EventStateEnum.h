/*
 * Gives an event's stages as plain ints, rising with time.
 */
#pragma once

struct EventStateEnum {
    static constexpr int UPCOMING = 0;
    static constexpr int RUNNING = 1;
    static constexpr int ENDED = 2;
};
