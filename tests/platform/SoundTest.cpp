#include <SDL_mixer.h>
#include <doctest/doctest.h>

#include <cstdlib>

#include "base/Clock.h"
#include "platform/Sound.h"
#include "tests/platform/TestServer.h"

namespace {

// SDL's dummy driver plays silently in real time. Must be set before the sound device is opened.
const int silent = setenv("SDL_AUDIODRIVER", "dummy", 1);

std::string wave(int milliseconds) {
    constexpr int RATE = 8000;
    std::string file;
    auto add = [&](unsigned value, int bytes) {
        for (int i = 0; i < bytes; ++i) file += char(value >> 8 * i);
    };
    unsigned size = unsigned(RATE * milliseconds / 1000);
    file += "RIFF";
    add(36 + size, 4);
    file += "WAVEfmt ";
    add(16, 4);
    add(1, 2);  // uncompressed samples
    add(1, 2);  // one channel
    add(RATE, 4);
    add(RATE, 4);
    add(1, 2);
    add(8, 2);
    file += "data";
    add(size, 4);
    return file + std::string(size, '\x80');
}

struct EndCounter : Object {
    int ends = 0;
    void onComplete() { ++ends; }
    std::vector<std::shared_ptr<SoundChannel>> channels;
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

TEST_CASE("sound: one streamed sound plays at a time, effects play together, broken files don't play") {
    auto counter = make<EndCounter>();
    auto first = musicOf(wave(10'000));
    auto playing = counter->watch(first->play());
    auto second = musicOf(wave(50));
    counter->watch(second->play());
    const double stopped = playing->position();
    runUntil([&] { return counter->ends == 1; });
    CHECK(playing->position() == stopped);

    auto effect = effectOf(wave(50));
    for (int i = 0; i < 40; ++i) counter->watch(effect->play());  // more sounds than there are channels
    runUntil([&] { return counter->ends == 41; });

    CHECK(!musicOf("no sound")->play());
    counter->watch(effectOf("no sound")->play());
    runUntil([&] { return counter->ends == 42; });
}
