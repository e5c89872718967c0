#pragma once
#include <string>

#include "base/Signal.h"

// One playback of a sound.
class SoundChannel : public Object {
public:
    virtual double position() const = 0;        // milliseconds from the start of the sound
    virtual void setVolume(double volume) = 0;  // 0 is silent, 1 is full; more than that counts as 1
    virtual void stop() = 0;                    // sends no signal

    Signal<> onComplete;  // the sound has reached its end after all repetitions, or can't be played after all
};

class Sound : public Object {
public:
    // Plays the sound from `start`, in milliseconds, and then `loops` more times without a gap. Null if the sound can't
    // be played, as without a sound device or a free channel.
    virtual std::shared_ptr<SoundChannel> play(double start = 0, int loops = 0, double volume = 1) = 0;
};

// These functions take the content of an mp3, wav or ogg file. Music is unpacked while it plays, and each piece stops
// the one before. Effects are unpacked once, by a worker thread, and can play at the same time.
std::shared_ptr<Sound> musicOf(std::string file);
std::shared_ptr<Sound> effectOf(std::string file);
