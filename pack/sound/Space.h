#pragma once
#include "pack/sound/Wave.h"

namespace sound {

// The reverb of a room, without the sound itself. Reverb and echo wrap around at the end, as Stereo::add does.
struct Room {
    double seconds = 2;        // until the reverb has fallen by 60 dB
    double brightness = 5000;  // Hz: frequencies above it decay faster
    double distance = 0.02;    // seconds until the first reflection
};
Stereo reverb(const Stereo& sound, const Room& room);

// Echoes that alternate between left and right, each softer and duller.
Stereo echo(const Stereo& sound, double seconds, double strength);

}  // namespace sound
