#pragma once
#include <string>

#include "base/Signal.h"

// One playback of a sound.
class SoundChannel : public Object {
public:
    virtual double position() const = 0;        // milliseconds from the start of the sound
    virtual void setVolume(double volume) = 0;  // 0 is silent, 1 is full; more than that counts as 1
    virtual void stop() = 0;                    // tells nobody

    Signal<> onComplete;  // it has come to its end
};

class Sound : public Object {
public:
    // Begins at that many milliseconds, and goes back there `loops` times without a gap. None when nothing can play it:
    // there is no sound device, or no channel is free.
    virtual std::shared_ptr<SoundChannel> play(double start = 0, int loops = 0, double volume = 1) = 0;
};

// Takes a whole mp3, wav or ogg file. Streamed sounds are unpacked as they play, one at a time: music. The others are
// unpacked once, by a worker.
std::shared_ptr<Sound> soundOf(std::string file, bool streamed);
