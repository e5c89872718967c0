#pragma once
#include "pack/sound/Wave.h"

namespace sound {

// What a room adds to a sound, without the sound itself. Both go round the end, as Stereo::add does.
struct Room {
    double seconds = 2;        // until a thousandth is left
    double brightness = 5000;  // highs above it die first
    double distance = 0.02;    // until the walls answer
};
Stereo reverb(const Stereo& sound, const Room& room);

// Repeats that wander from side to side, each softer and duller.
Stereo echo(const Stereo& sound, double seconds, double strength);

}  // namespace sound
