#pragma once
#include <string>

#include "pack/sound/Wave.h"

namespace sound {

struct Speaker {
    std::string voice;  // "en-us+f2": a language and one of its voices
    int pitch = 50;     // 0 to 99
    int melody = 50;    // how far the pitch moves, 0 to 99
    int speed = 165;    // words a minute
};

// Reads a text aloud. The voice has nothing above 11 kHz.
Signal speak(const Speaker& speaker, const std::string& text);

}  // namespace sound
