#pragma once
#include <array>
#include <functional>
#include <vector>

#include "pack/core/Random.h"
#include "pack/sound/Wave.h"

namespace sound {

// One period of a wave, as a table for each octave: higher ones have fewer partials, so that none exceeds half the
// sample rate.
class Timbre {
public:
    explicit Timbre(const std::function<double(int)>& partial);  // strength of each partial, by its number from 1 on

    // The table for a frequency. Read it at a position between 0 and 1.
    const float* table(double frequency) const;
    static float read(const float* table, double place) {
        float at = float(place) * SIZE;
        int index = int(at);
        return table[index] + (table[index + 1] - table[index]) * (at - float(index));
    }

    static const Timbre& sine();
    static const Timbre& triangle();
    static const Timbre& square();
    static const Timbre& saw();

private:
    static constexpr int SIZE = 2048;
    static constexpr int OCTAVES = 11;
    std::vector<float> _tables;
};

// A resonant filter with three outputs (low, band, high) from the same state.
class Filter {
public:
    void tune(double frequency, double resonance = 0.7);
    void step(float in) {
        float high = in - _second;
        float band = _a1 * _first + _a2 * high;
        float low = _second + _a2 * _first + _a3 * high;
        _first = 2 * band - _first;
        _second = 2 * low - _second;
        _low = low;
        _band = band;
        _high = in - _damping * band - low;
    }
    float low(float in) {
        step(in);
        return _low;
    }
    float high(float in) {
        step(in);
        return _high;
    }
    float band(float in) {  // the gain at the middle frequency doesn't depend on the resonance
        step(in);
        return _band * _damping;
    }

private:
    float _a1 = 0, _a2 = 0, _a3 = 0, _damping = 1;
    float _first = 0, _second = 0;
    float _low = 0, _band = 0, _high = 0;
};

// The strength of a note while its key is held and afterwards. Times in seconds, levels as a share of the full
// strength.
struct Envelope {
    double attack = 0.01;
    double decay = 0.1;
    double sustain = 1;
    double release = 0.1;
    double at(double seconds, double held) const;
    double length(double held) const { return held + release * 5; }
};

// A value over the time of a sound.
using Curve = std::function<double(double seconds)>;
Curve steady(double value);
Curve line(double from, double to, double seconds);
Curve slide(double from, double to, double seconds);  // exponentially, as the ear perceives pitch
Curve fall(double from, double seconds);              // decays to a thousandth in `seconds`
Curve strike(double attack, double seconds);          // rises quickly to 1, then decays

// Building blocks of effects.
Signal tone(const Timbre& timbre, double seconds, const Curve& frequency, const Curve& strength);
Signal noise(double seconds, Random& random, const Curve& strength);
Signal rumble(double seconds, Random& random, const Curve& strength);  // noise with strong lows
enum class Pass { LOW, BAND, HIGH };
Signal filtered(const Signal& sound, Pass pass, const Curve& frequency, double resonance = 0.7);
Signal shaped(const Signal& sound, const Curve& strength);
Signal driven(const Signal& sound, double gain);  // overdriven: warm at first, then harsh
// ring modulation: multiplied by a tone, for metal and machines
Signal ringing(const Signal& sound, const Curve& frequency);

// A struck body: each partial decays in its own time.
struct Partial {
    double frequency;  // in Hz, or as a multiple of the pitch
    double strength;
    double seconds;
};
Signal struck(const std::vector<Partial>& partials, double pitch, double longest);

Signal chime(const std::vector<double>& pitches, double apart, double seconds);  // small bells, one after another

Signal late(double seconds, const Signal& sound);                   // begins with silence of this length
Signal mixed(const std::vector<std::pair<double, Signal>>& parts);  // all parts start together, each with its gain

}  // namespace sound
