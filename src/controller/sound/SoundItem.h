#pragma once
#include <optional>

#include "platform/Sound.h"

class SoundController;

// A sound that has been asked for, as long as it may be heard again.
struct SoundItem : Object {
    SoundItem(SoundController& controller, const std::string& url);
    void pause();
    void stop();  // as well, and forgets its fade
    void fade(double to, double seconds, bool stopAtEnd);
    void resumeFade();

    const std::string url;
    const int type;     // AudioEnum
    double volume = 1;  // as its caller wants it
    double position = 0;
    int loops = 0;
    bool loading = false;
    bool pausedByAll = false;
    std::shared_ptr<Sound> sound;           // none until it has come
    std::shared_ptr<SoundChannel> channel;  // while it plays

private:
    friend class SoundController;
    struct Fade {
        double from, to, seconds;
        bool stopAtEnd;
        double passed = 0;  // seconds; a pause keeps them
    };
    void onComplete();

    SoundController& _controller;
    std::optional<Fade> _fade;
};
