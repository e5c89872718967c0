/*
 * Checks playback through SDL_mixer with sounds that are built in memory as WAV files and go to a
 * silent device. The later cases play effects and streamed sounds, turn the loop until an
 * EndCounter has seen the expected number of completions, and compare positions or recorded
 * samples. The driver variable and the opened device are shared by the whole process, so the order
 * of the cases matters.
 */
#include <SDL_mixer.h>
#include <doctest/doctest.h>

#include <algorithm>
#include <cstdlib>

#include "base/Clock.h"
#include "platform/Sound.h"
#include "tests/platform/TestServer.h"

namespace {

// SDL's dummy driver plays silently in real time. Must be set before the sound device is opened.
const int silent = setenv("SDL_AUDIODRIVER", "dummy", 1);

std::string wave(unsigned rate, unsigned channels, unsigned sampleBytes, const std::string& samples) {
    std::string file;
    // Writes the low byte first, as WAV demands: 8000 in four bytes becomes 40 1F 00 00.
    auto add = [&](std::size_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) file += char(value >> 8 * i);
    };
    file += "RIFF";
    // The header has 44 bytes, and this size leaves out the first eight of them.
    add(36 + samples.size(), 4);
    file += "WAVEfmt ";
    add(16, 4);
    add(1, 2);  // uncompressed samples
    add(channels, 2);
    add(rate, 4);
    add(rate * channels * sampleBytes, 4);
    add(channels * sampleBytes, 2);
    add(8 * sampleBytes, 2);
    file += "data";
    add(samples.size(), 4);
    return file + samples;
}

std::string wave(int milliseconds) {
    constexpr int RATE = 8000;
    // 8-bit WAV samples are unsigned, so 0x80 is the silent middle. At one byte per sample, 50 ms
    // take 400 bytes.
    return wave(RATE, 1, 1, std::string(std::size_t(RATE * milliseconds / 1000), '\x80'));
}

// In the device's format. The samples count up from 1, so that each one tells its place in the sound.
std::string countingWave(int length) {
    // Both channels get the same number. The length must stay below 32768, or the numbers no
    // longer fit a signed 16-bit sample.
    std::string samples;
    for (int i = 1; i <= length; ++i)
        for (int channel = 0; channel < 2; ++channel) samples += {char(i), char(i >> 8)};
    return wave(44100, 2, 2, samples);
}

// Records the left channel of all that is played, while it exists.
struct Recorder {
    std::vector<std::int16_t> samples;
    // SDL_mixer keeps the plain pointer and calls record() from the audio thread, so the object
    // must not move before the destructor removes the callback.
    Recorder() { Mix_SetPostMix(record, this); }
    ~Recorder() { Mix_SetPostMix(nullptr, nullptr); }
    static void record(void* self, Uint8* bytes, int size) {
        const auto* stream = reinterpret_cast<const std::int16_t*>(bytes);
        // The size counts bytes, and left and right samples alternate, so the left ones are at the
        // even places.
        for (int i = 0; i < size / 2; i += 2) static_cast<Recorder*>(self)->samples.push_back(stream[i]);
    }
};

struct EndCounter : Object {
    int ends = 0;
    void onComplete() { ++ends; }
    std::vector<std::shared_ptr<SoundChannel>> channels;
    // Ends the test if the channel is null. The stored pointer keeps the channel alive when the
    // test drops its own.
    std::shared_ptr<SoundChannel> watch(std::shared_ptr<SoundChannel> channel) {
        REQUIRE(channel);
        channel->onComplete.add(on<&EndCounter::onComplete>(this));
        channels.push_back(channel);
        return channel;
    }
};

}  // namespace

// Must be the first test of this file, because an opened device stays open.
TEST_CASE("sound: a device that appears later plays what was loaded before") {
    if (Mix_QuerySpec(nullptr, nullptr, nullptr)) return;  // an earlier test of this process has opened the device
    // No driver has this name, so the device can't be opened and play() returns null.
    setenv("SDL_AUDIODRIVER", "none", 1);
    ManualClock clock;
    const auto effect = effectOf(wave(50)), music = musicOf(wave(50));
    for (const auto& sound : {effect, music}) CHECK(!sound->play());
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    clock.advance(10'000);
    for (const auto& sound : {effect, music}) CHECK(sound->play());
}

TEST_CASE("sound: begins at the given position, completes once, and stop() sends no signal") {
    auto counter = make<EndCounter>();
    for (const auto& sound : {effectOf(wave(300)), musicOf(wave(300))}) {
        counter->ends = 0;
        // Starts 200 ms into a sound of 300 ms, so about 100 ms remain until the signal.
        auto channel = counter->watch(sound->play(200, 0, 0.5));
        runUntil([&] { return counter->ends == 1; });
        channel = counter->watch(sound->play(-5, 1));  // a negative start counts as 0
        runUntil([&] { return channel->position() > 100; });
        channel->setVolume(0);
        channel->stop();
        double stopped = channel->position();
        CHECK(stopped > 100);
        CHECK(stopped < 301);
        auto next = counter->watch(sound->play(stopped));
        runUntil([&] { return counter->ends == 2; });  // only the second sound: the stopped one sends no signal
        CHECK(channel->position() == stopped);
    }
}

TEST_CASE("sound: an effect's further rounds play the whole sound without a gap, wherever the first round began") {
    constexpr int LENGTH = 13'230, LOOPS = 2;  // 300 ms
    auto counter = make<EndCounter>();
    const auto effect = effectOf(countingWave(LENGTH));
    for (const int start : {0, 200, 290}) {
        CAPTURE(start);
        std::vector<std::int16_t> expected;
        // Only the first round is shortened: a start of 200 ms skips 200 * 13230 / 300 = 8820
        // samples, so 8821 is expected first. The remainder lets each later round begin at 1
        // again.
        for (int i = start * LENGTH / 300; i < (LOOPS + 1) * LENGTH; ++i)
            expected.push_back(std::int16_t(i % LENGTH + 1));
        counter->ends = 0;
        std::vector<std::int16_t> heard;
        {
            Recorder recorder;
            counter->watch(effect->play(start, LOOPS));
            runUntil([&] { return counter->ends == 1; });
            heard = std::move(recorder.samples);
        }
        auto isHeard = [](int sample) { return sample != 0; };
        // No sample of the sound is 0, so zeros at both ends are silence around it. Zeros between
        // two rounds stay in and make the comparison fail.
        heard.erase(heard.begin(), std::ranges::find_if(heard, isHeard));
        while (!heard.empty() && !isHeard(heard.back())) heard.pop_back();
        const bool isWhole = heard == expected;
        CHECK(isWhole);
    }
    ManualClock clock;
    const auto channel = effect->play(200, LOOPS);
    // 200 + 150 = 350 ms, which is 50 ms into the second round.
    clock.advance(150);
    CHECK(channel->position() == doctest::Approx(50));
    channel->stop();
    CHECK(channel->position() == doctest::Approx(50));
}

TEST_CASE("sound: one streamed sound plays at a time, effects play together, broken files don't play") {
    auto counter = make<EndCounter>();
    auto first = musicOf(wave(10'000));
    auto playing = counter->watch(first->play());
    auto second = musicOf(wave(50));
    counter->watch(second->play());
    // The second streamed sound has stopped the first, whose position must now stay as it is and
    // which adds nothing to the count.
    const double stopped = playing->position();
    runUntil([&] { return counter->ends == 1; });
    CHECK(playing->position() == stopped);

    auto effect = effectOf(wave(50));
    for (int i = 0; i < 40; ++i) counter->watch(effect->play());  // more sounds than there are channels
    // One completion came from the music and 40 come from the effects, including those that found
    // no free channel.
    runUntil([&] { return counter->ends == 41; });

    CHECK(!musicOf("no sound")->play());
    // A broken effect still returns a channel and reports its end, whereas broken music returns
    // null.
    counter->watch(effectOf("no sound")->play());
    runUntil([&] { return counter->ends == 42; });
}
