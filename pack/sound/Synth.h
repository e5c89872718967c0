#pragma once
#include <array>
#include <functional>
#include <vector>

#include "pack/core/Random.h"
#include "pack/sound/Wave.h"

namespace sound {

// One turn of a wave, kept once for every octave with no more partials than fit below half the sample rate.
class Timbre {
public:
    explicit Timbre(const std::function<double(int)>& partial);  // how strong each one is, from 1 on

    // The table for a tone; read it at a place between 0 and 1.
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

// Lets a part of the spectrum through. The three outputs of one state belong together.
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
    float band(float in) {  // as strong at its middle whatever the resonance
        step(in);
        return _band * _damping;
    }

private:
    float _a1 = 0, _a2 = 0, _a3 = 0, _damping = 1;
    float _first = 0, _second = 0;
    float _low = 0, _band = 0, _high = 0;
};

// How strong a tone is while its key is held and after: seconds, and a share of the full strength.
struct Envelope {
    double attack = 0.01;
    double decay = 0.1;
    double sustain = 1;
    double release = 0.1;
    double at(double seconds, double held) const;
    double length(double held) const { return held + release * 5; }
};

// How something changes over a sound's time.
using Curve = std::function<double(double seconds)>;
Curve steady(double value);
Curve line(double from, double to, double seconds);
Curve slide(double from, double to, double seconds);  // by equal ratios, as the ear hears pitch
Curve fall(double from, double seconds);              // dies away; a thousandth is left after so many seconds
Curve strike(double attack, double seconds);          // quickly to 1, then away

// Building blocks of effects.
Signal tone(const Timbre& timbre, double seconds, const Curve& frequency, const Curve& strength);
Signal noise(double seconds, Random& random, const Curve& strength);
Signal rumble(double seconds, Random& random, const Curve& strength);  // noise whose lows are strong
enum class Pass { LOW, BAND, HIGH };
Signal filtered(const Signal& sound, Pass pass, const Curve& frequency, double resonance = 0.7);
Signal shaped(const Signal& sound, const Curve& strength);
Signal driven(const Signal& sound, double gain);              // louder than it can be: warm first, then harsh
Signal ringing(const Signal& sound, const Curve& frequency);  // multiplied by a tone: metal and machines

// A struck body: each partial dies in its own time.
struct Partial {
    double frequency;  // or a share of the tone
    double strength;
    double seconds;
};
Signal struck(const std::vector<Partial>& partials, double pitch, double longest);

Signal chime(const std::vector<double>& pitches, double apart, double seconds);  // small bells, one after another

Signal late(double seconds, const Signal& sound);                   // silence first
Signal mixed(const std::vector<std::pair<double, Signal>>& parts);  // all from the beginning, each so strong

}  // namespace sound
