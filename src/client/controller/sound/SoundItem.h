#pragma once
#include <optional>

#include "enum/AudioEnum.h"
#include "platform/Sound.h"

class SoundController;

// A sound that has been played, with its present state.
struct SoundItem : Object {
    SoundItem(SoundController& controller, const std::string& url);
    void pause();
    void stop();  // pauses the sound, and ends its fade
    void fade(double to, double seconds, bool stopAtEnd);
    void resumeFade();

    const std::string url;
    const AudioEnum::Type type;
    double volume = 1;  // as set by the caller, without the player's settings
    double position = 0;
    int loops = 0;
    bool loading = false;
    bool pausedByAll = false;
    bool waitsForDevice = false;            // music that couldn't be played
    std::shared_ptr<Sound> sound;           // null until it is loaded
    std::shared_ptr<SoundChannel> channel;  // null unless the sound is playing

private:
    friend class SoundController;
    struct Fade {
        double from, to, seconds;
        bool stopAtEnd;
        double passed = 0;  // seconds; kept while the sound is paused
    };
    void onComplete();

    SoundController& _controller;
    std::optional<Fade> _fade;
};
