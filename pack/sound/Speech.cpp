#include "pack/sound/Speech.h"

#include <espeak-ng/speak_lib.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <numbers>
#include <stdexcept>

namespace sound {

namespace {

constexpr int VOICE_RATE = 22050;
int outlet = -1;  // file descriptor to which the speaking process writes the samples

int hand(short* wave, int count, espeak_EVENT*) {
    const char* bytes = reinterpret_cast<const char*>(wave);
    std::size_t left = wave ? std::size_t(count) * sizeof(short) : 0;
    while (left > 0) {
        ssize_t written = write(outlet, bytes, left);
        if (written <= 0) return 1;
        bytes += written;
        left -= std::size_t(written);
    }
    return 0;
}

[[noreturn]] void speakAndLeave(const Speaker& speaker, const std::string& text) {
    constexpr unsigned PATIENCE = 60;  // seconds after which a speech process that hangs is ended
    alarm(PATIENCE);
    std::srand(1);
    bool ready = espeak_Initialize(AUDIO_OUTPUT_SYNCHRONOUS, 0, nullptr, 0) == VOICE_RATE;
    ready = ready && espeak_SetVoiceByName(speaker.voice.c_str()) == EE_OK;
    if (!ready) _exit(1);
    espeak_SetSynthCallback(hand);
    espeak_SetParameter(espeakPITCH, speaker.pitch, 0);
    espeak_SetParameter(espeakRANGE, speaker.melody, 0);
    espeak_SetParameter(espeakRATE, speaker.speed, 0);
    bool done =
        espeak_Synth(text.c_str(), text.size() + 1, 0, POS_CHARACTER, 0, espeakCHARS_UTF8, nullptr, nullptr) == EE_OK;
    _exit(done ? 0 : 1);
}

// Doubles the sample rate: computes a value between every two samples from their neighbours.
Signal doubled(const std::vector<short>& voice) {
    constexpr int REACH = 12;
    double weights[REACH];
    for (int i = 0; i < REACH; ++i) {
        double x = std::numbers::pi * (i + 0.5);
        weights[i] = std::sin(x) / x * (0.54 + 0.46 * std::cos(x / REACH));
    }
    int count = int(voice.size());
    auto at = [&](int i) { return i < 0 || i >= count ? 0.0 : voice[std::size_t(i)] / 32768.0; };
    Signal out(voice.size() * 2);
    for (int i = 0; i < count; ++i) {
        double between = 0;
        for (int k = 0; k < REACH; ++k) between += weights[k] * (at(i - k) + at(i + 1 + k));
        out[std::size_t(i) * 2] = float(at(i));
        out[std::size_t(i) * 2 + 1] = float(between);
    }
    return out;
}

}  // namespace

// The speech library keeps some state from one text to the next. With a process for each text, the same text always
// sounds the same.
Signal speak(const Speaker& speaker, const std::string& text) {
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("No pipe for a voice");
    pid_t process = fork();
    if (process == 0) {
        close(ends[0]);
        outlet = ends[1];
        speakAndLeave(speaker, text);
    }
    close(ends[1]);
    std::string bytes;
    char part[65536];
    for (ssize_t got; (got = read(ends[0], part, sizeof part)) > 0;) bytes.append(part, std::size_t(got));
    close(ends[0]);
    int state = 0;
    if (process < 0 || waitpid(process, &state, 0) != process || state != 0 || bytes.empty()) {
        throw std::runtime_error("The voice " + speaker.voice + " could not say: " + text);
    }
    std::vector<short> voice(bytes.size() / sizeof(short));
    for (std::size_t i = 0; i < voice.size(); ++i) {
        voice[i] = short(std::uint8_t(bytes[2 * i]) | std::uint8_t(bytes[2 * i + 1]) << 8);
    }
    return doubled(voice);
}

}  // namespace sound
