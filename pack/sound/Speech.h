#pragma once
#include <string>

#include "pack/sound/Wave.h"

namespace sound {

struct Speaker {
    std::string voice;  // "en-us+f2": a language and a variant of its voice
    int pitch = 50;     // 0 to 99
    int melody = 50;    // range of the intonation, 0 to 99
    int speed = 165;    // words per minute
};

// Reads a text aloud. The result has no frequencies above 11 kHz.
Signal speak(const Speaker& speaker, const std::string& text);

}  // namespace sound
