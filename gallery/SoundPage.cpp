/*
 * Computes its sounds instead of loading them: melody writes tones into a wav file in memory, and
 * effectOf and musicOf turn that into something playable. Effects starts a new channel for each
 * press and counts those still sounding by their completion events. Music holds at most one
 * channel; a null channel means that it is stopped, and the position saved on stopping is where
 * the next start goes on. Its bar is brought up to date on every frame.
 */
#include <cmath>
#include <numbers>

#include "gallery/Kit.h"
#include "gallery/Pages.h"
#include "platform/Sound.h"
#include "platform/Stage.h"
#include "platform/Tween.h"

using namespace kit;

namespace {

// Used for computing the samples and for the header alike. If the two differed, pitch and speed
// would be wrong.
constexpr int RATE = 44100;

// Returns a wav file with a sequence of tones. Each tone keeps ringing while the next ones follow.
std::string melody(const std::vector<double>& pitches, double seconds, double ringing) {
    // Room for all tones plus the tail of the last one: three tones of 0.07 s that ring for 0.4 s
    // take 0.61 s, about 26,900 samples.
    std::vector<double> samples(std::size_t((seconds * double(pitches.size()) + ringing) * RATE));
    for (std::size_t note = 0; note < pitches.size(); ++note) {
        // A pitch of 0 is a rest: it takes up its time but adds nothing.
        if (pitches[note] <= 0) continue;
        std::size_t begin = std::size_t(seconds * double(note) * RATE);
        for (std::size_t i = 0; begin + i < samples.size(); ++i) {
            double time = double(i) / RATE;
            double turn = 2 * std::numbers::pi * pitches[note] * time;
            // The rise over the first 5 ms avoids a click at the start of a tone. After `ringing`
            // seconds the loudness has fallen to exp(-5), less than one percent.
            double loudness = std::min(1.0, time * 200) * std::exp(-time * 5 / ringing);
            samples[begin + i] += loudness * (std::sin(turn) + 0.4 * std::sin(2 * turn) + 0.15 * std::sin(5 * turn));
        }
    }
    std::string file;
    // Appends the lowest byte first, as the format demands: 44100, which is 0xAC44, becomes 44 AC.
    auto number = [&](std::uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) file += char(value >> (8 * i));
    };
    std::uint32_t size = std::uint32_t(samples.size() * 2);
    file += "RIFF";
    // The length counts what follows this field: 4 bytes for WAVE, 24 for the format block, 8 for
    // the head of the data block, then the samples.
    number(size + 36, 4);
    file += "WAVEfmt ";
    number(16, 4);
    number(1, 2);  // plain samples, one channel of 16 bits
    number(1, 2);
    number(RATE, 4);
    number(RATE * 2, 4);
    number(2, 2);
    number(16, 2);
    file += "data";
    number(size, 4);
    // A single tone stays below 1.55 * 7000 = 10850, but ringing tones add up, so the sum is
    // limited before it is narrowed to 16 bits.
    for (double sample : samples) number(std::uint32_t(std::int16_t(std::clamp(sample * 7000, -32000.0, 32000.0))), 2);
    return file;
}

class Effects : public Panel {
public:
    Effects() : Panel("EFFECTS", 510, 170) {
        const char* names[] = {"CLICK", "OPEN", "CLOSE", "ALERT"};
        const std::vector<double> pitches[] = {{880}, {440, 660, 880}, {880, 660, 440}, {700, 0, 700, 0, 700}};
        for (int i = 0; i < 4; ++i) {
            auto button = addChild(make<Button>(names[i], 110, 34), 20 + i * 120, 50);
            button->onPress.add(on<&Effects::play>(this));
            // Buttons and sounds are filled in the same order, as play() finds the sound by the
            // button's index.
            _buttons.push_back(button);
            _sounds.push_back(effectOf(melody(pitches[i], 0.07, i == 0 ? 0.08 : 0.4)));
        }
        caption(*this, "Any number of them sound at once.", 18, 92);
        _count = addChild(text("", 12), 18, 122);
        show();
    }

private:
    void play(Button& button) {
        for (std::size_t i = 0; i < _buttons.size(); ++i) {
            if (_buttons[i].get() != &button) continue;
            auto channel = _sounds[i]->play();
            // Without a channel nothing will ever report an end, so this press must not be
            // counted.
            if (!channel) return _count->setText("There is no sound device, or no channel is free.");
            channel->onComplete.add(on<&Effects::ended>(this));
            _channels.push_back(channel);
            ++_playing;
        }
        show();
    }
    void ended() {
        if (--_playing == 0) _channels.clear();
        show();
    }
    void show() { _count->setText(std::to_string(_playing) + " playing"); }

    std::vector<std::shared_ptr<Button>> _buttons;
    std::vector<std::shared_ptr<Sound>> _sounds;
    // May hold channels that have ended: it is emptied as a whole when _playing is back at 0.
    std::vector<std::shared_ptr<SoundChannel>> _channels;
    std::shared_ptr<TextField> _count;
    int _playing = 0;
};

class Music : public Panel {
public:
    Music() : Panel("MUSIC", 520, 170) {
        std::vector<double> pitches;
        for (double root : {220.0, 174.61, 261.63, 196.0})
            for (double step : {1.0, 1.5, 2.0, 2.5, 3.0, 2.5, 2.0, 1.5}) pitches.push_back(root * step);
        // In milliseconds: 4 roots with 8 steps each make 32 tones of 0.25 s, so 8000.
        _length = 0.25 * double(pitches.size()) * 1000;
        _music = musicOf(melody(pitches, 0.25, 0.5));
        auto play = addChild(make<Button>("PLAY", 130, 34, Button::GREEN), 20, 50);
        play->onPress.add(on<&Music::toggle>(this));
        auto fade = addChild(make<Button>("FADE OUT", 130, 34), 160, 50);
        fade->onPress.add(on<&Music::fade>(this));
        _bar = addChild(make<Shape>(), 20, 110);
        caption(*this, "Streamed, repeated without a gap, taken up where it was left", 18, 130);
        stage().frame.add(on<&Music::show>(this));
        show();
    }
    ~Music() override { stop(); }

private:
    void toggle() { _channel ? stop() : start(); }
    // The volume is also where fade() begins. Change both together, or the fade starts with a
    // jump.
    void start() { _channel = _music->play(_position, 100, 0.7); }
    void stop() {
        if (!_channel) return;
        // The position has to be read before the channel is let go. The remainder brings it back
        // into the tune: 9500 becomes 1500.
        _position = std::fmod(_channel->position(), _length);
        _channel->stop();
        _channel = nullptr;
    }
    void fade() {
        auto step = [this](double volume) {
            // The music may be stopped by its button while the fade is still running.
            if (_channel) _channel->setVolume(volume);
        };
        Tween::number(*this, 2, 0.7, 0, step, [this] { stop(); });
    }
    void show() {
        double part = std::fmod(_channel ? _channel->position() : _position, _length) / _length;
        // Redraws only when the bar has changed. _shown starts at -1, which no position yields, so
        // the first call does draw.
        if (part == _shown) return;
        _shown = part;
        _bar->clear().fill(0x040A12).rectangle(0, 0, 480, 10).fill(LIGHT).rectangle(0, 0, 480 * part, 10);
    }

    std::shared_ptr<Sound> _music;
    std::shared_ptr<SoundChannel> _channel;
    std::shared_ptr<Shape> _bar;
    double _length = 1;
    double _position = 0;
    double _shown = -1;
};

}  // namespace

std::shared_ptr<Container> soundPage() {
    auto page = make<Container>();
    page->addChild(make<Music>());
    page->addChild(make<Effects>(), 530, 0);
    return page;
}
