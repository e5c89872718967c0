/*
 * Numbers an event's stages in order of time, from 0.
 */
#pragma once

enum class EventStateEnum : int {
    UPCOMING = 0,
    RUNNING = 1,
    ENDED = 2,
};
