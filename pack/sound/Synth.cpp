/*
 * Generates and shapes sounds as buffers of samples, steered by curves, which are functions of the
 * time in seconds. Sources such as tone or struck create a signal, and the other functions build a
 * new one from their input without changing it, so calls nest, as in chime. Curves are evaluated
 * once per STEP samples: Follower interpolates strengths and pitches in between, while a filter
 * keeps its tuning until the next evaluation.
 */
#include "pack/sound/Synth.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sound {

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int STEP = 16;  // samples between two evaluations of a curve
}  // namespace

Timbre::Timbre(const std::function<double(int)>& partial) : _tables(std::size_t(OCTAVES) * (SIZE + 1)) {
    // Adds up sines for each octave. The number of partials halves from one octave to the next, as
    // the highest tone of the table times count has to stay below 0.48 of the sample rate.
    for (int octave = 0; octave < OCTAVES; ++octave) {
        // The table serves tones up to 20 Hz * 2^(octave + 1).
        int count = std::clamp(int(RATE * 0.48 / (40.0 * (1 << octave))), 1, SIZE / 4);
        float* table = _tables.data() + std::size_t(octave) * (SIZE + 1);
        for (int k = 1; k <= count; ++k) {
            double strength = partial(k);
            if (strength == 0) continue;
            // The remainder keeps the phase within one period, so that high partials lose no
            // precision in the sine.
            for (int i = 0; i < SIZE; ++i) table[i] += float(strength * std::sin(TURN * ((k * i) % SIZE) / SIZE));
        }
        // Repeats the first value, so that read() can interpolate beyond the last position without
        // a special case.
        table[SIZE] = table[0];
    }
}

const float* Timbre::table(double frequency) const {
    // For 440 Hz, log2(22) is 4.46, so octave 4 is chosen, whose table serves tones up to 640 Hz.
    // Anything below 20 Hz gets the first table; the lower bound of 1 keeps zero and negative
    // frequencies out of the logarithm.
    int octave = std::clamp(int(std::floor(std::log2(std::max(frequency, 1.0) / 20))), 0, OCTAVES - 1);
    return _tables.data() + std::size_t(octave) * (SIZE + 1);
}

const Timbre& Timbre::sine() {
    // Built on the first call and kept until the program ends, so callers may hold on to the
    // reference.
    static const Timbre timbre([](int k) { return k == 1 ? 1.0 : 0.0; });
    return timbre;
}

const Timbre& Timbre::triangle() {
    static const Timbre timbre([](int k) {
        if (k % 2 == 0) return 0.0;
        // The signs alternate among the odd partials: 0.81, -0.09, 0.0324 and so on.
        return (k % 4 == 1 ? 0.81 : -0.81) / (k * k);
    });
    return timbre;
}

const Timbre& Timbre::square() {
    static const Timbre timbre([](int k) { return k % 2 ? 0.9 / k : 0.0; });
    return timbre;
}

const Timbre& Timbre::saw() {
    static const Timbre timbre([](int k) { return 0.6 / k; });
    return timbre;
}

void Filter::tune(double frequency, double resonance) {
    // The tangent grows without limit towards half the sample rate, hence the upper bound. Tuning
    // leaves the filter's memory alone, so it can be repeated in the middle of a sound.
    float g = float(std::tan(std::numbers::pi * std::clamp(frequency, 10.0, RATE * 0.45) / RATE));
    _damping = float(1 / resonance);
    _a1 = 1 / (1 + g * (g + _damping));
    _a2 = g * _a1;
    _a3 = g * _a2;
}

double Envelope::at(double seconds, double held) const {
    auto pressed = [this](double t) {
        // A parabola that arrives at 1 with no slope, so the decay follows without a sharp corner
        // at the top. With an attack of 0 this branch is never taken for times from 0 on, which
        // avoids the division.
        if (t < attack) return t / attack * (2 - t / attack);
        return sustain + (1 - sustain) * std::exp(-(t - attack) / std::max(decay, 1e-4));
    };
    if (seconds < held) return pressed(seconds);
    double past = (seconds - held) / std::max(release, 1e-4);
    // The release starts from the level reached when the key was let go, even during the attack.
    // The last factor is 1 until 4.5 release times have passed, 0.5 at 4.75 and 0 at 5, where
    // length() ends the note.
    return pressed(held) * std::exp(-past) * std::clamp((5 - past) * 2, 0.0, 1.0);
}

Curve steady(double value) {
    return [=](double) { return value; };
}

Curve line(double from, double to, double seconds) {
    return [=](double t) { return from + (to - from) * std::clamp(t / seconds, 0.0, 1.0); };
}

Curve slide(double from, double to, double seconds) {
    // Equal times give equal ratios: from 200 to 800, the middle is 400. Both ends must be nonzero
    // and have the same sign.
    return [=](double t) { return from * std::pow(to / from, std::clamp(t / seconds, 0.0, 1.0)); };
}

Curve fall(double from, double seconds) {
    return [=](double t) { return from * std::pow(0.001, t / seconds); };
}

Curve strike(double attack, double seconds) {
    return [=](double t) { return t < attack ? t / attack : std::pow(0.001, (t - attack) / seconds); };
}

namespace {

// Evaluates a curve every STEP samples, and interpolates between them.
class Follower {
public:
    // Holds a reference, so the curve must outlive the follower. The value at time 0 waits in
    // _next until the first call of at() moves it to _last.
    explicit Follower(const Curve& curve) : _curve(curve), _next(curve(0)) {}
    // Expects consecutive samples from 0 on, as the two end points advance just at multiples of
    // STEP. Sample 20, for example, lies a quarter of the way from the curve's value at 16 to that
    // at 32.
    double at(int sample) {
        int place = sample % STEP;
        if (place == 0) {
            _last = _next;
            _next = _curve(double(sample + STEP) / RATE);
        }
        return _last + (_next - _last) * place / STEP;
    }

private:
    const Curve& _curve;
    double _last = 0;
    double _next;
};

}  // namespace

Signal tone(const Timbre& timbre, double seconds, const Curve& frequency, const Curve& strength) {
    Signal out(samples(seconds));
    Follower pitch(frequency);
    Follower level(strength);
    double place = 0;
    const float* table = nullptr;
    for (int i = 0; i < int(out.size()); ++i) {
        double now = pitch.at(i);
        if (i % STEP == 0) table = timbre.table(now);
        out[i] = Timbre::read(table, place) * float(level.at(i));
        // Adding up the phase, instead of computing it from the time, keeps the wave continuous
        // while the frequency changes.
        place += now / RATE;
        place -= std::floor(place);
    }
    return out;
}

Signal noise(double seconds, Random& random, const Curve& strength) {
    Signal out(samples(seconds));
    Follower level(strength);
    for (int i = 0; i < int(out.size()); ++i) out[i] = float(random.real(-1, 1) * level.at(i));
    return out;
}

Signal rumble(double seconds, Random& random, const Curve& strength) {
    Signal out(samples(seconds));
    Follower level(strength);
    double deep = 0;
    for (int i = 0; i < int(out.size()); ++i) {
        // A leaky sum, which favours slow changes. The factor 0.14 makes up for the accumulation:
        // the result has about 0.14 / sqrt(1 - 0.985²) = 0.81 times the effective level of the raw
        // noise.
        deep = deep * 0.985 + random.real(-1, 1) * 0.14;
        out[i] = float(deep * level.at(i));
    }
    return out;
}

Signal filtered(const Signal& sound, Pass pass, const Curve& frequency, double resonance) {
    Signal out(sound.size());
    Filter filter;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        if (i % STEP == 0) filter.tune(frequency(double(i) / RATE), resonance);
        out[i] = pass == Pass::LOW    ? filter.low(sound[i])
                 : pass == Pass::BAND ? filter.band(sound[i])
                                      : filter.high(sound[i]);
    }
    return out;
}

Signal shaped(const Signal& sound, const Curve& strength) {
    Signal out = sound;
    Follower level(strength);
    for (int i = 0; i < int(out.size()); ++i) out[i] *= float(level.at(i));
    return out;
}

Signal driven(const Signal& sound, double gain) {
    Signal out = sound;
    for (float& value : out) value = std::tanh(value * float(gain));
    return out;
}

Signal ringing(const Signal& sound, const Curve& frequency) {
    Signal ring = tone(Timbre::sine(), double(sound.size()) / RATE, frequency, steady(1));
    // The length went through seconds and back, so this makes sure that both signals match in the
    // loop.
    ring.resize(sound.size());
    for (std::size_t i = 0; i < ring.size(); ++i) ring[i] *= sound[i];
    return ring;
}

Signal struck(const std::vector<Partial>& partials, double pitch, double longest) {
    Signal out(samples(longest));
    for (const Partial& partial : partials) {
        double frequency = partial.frequency * pitch;
        // Partials this close to half the sample rate are left out, as higher ones would fold back
        // as false tones.
        if (frequency > RATE * 0.45) continue;
        // The partial is the coordinate of a point that rotates on a shrinking circle.
        double shrink = std::pow(0.001, 1 / (partial.seconds * RATE));
        double cosine = std::cos(TURN * frequency / RATE) * shrink;
        double sine = std::sin(TURN * frequency / RATE) * shrink;
        double x = partial.strength;
        double y = 0;
        // After 1.2 times its decay time, a partial is down to about 0.00025 of its strength, so
        // the rest is skipped.
        int count = std::min(int(out.size()), samples(partial.seconds * 1.2));
        for (int i = 0; i < count; ++i) {
            out[i] += float(y);
            double turned = x * cosine - y * sine;
            y = x * sine + y * cosine;
            x = turned;
        }
    }
    int soft = std::min(int(out.size()), samples(0.03));
    // Fades out the last 30 ms, ending at exactly 0, as long partials may still sound there.
    for (int i = 0; i < soft; ++i) out[out.size() - 1 - i] *= float(i) / float(soft);
    return out;
}

Signal mixed(const std::vector<std::pair<double, Signal>>& parts) {
    Signal out;
    for (const auto& [gain, part] : parts) {
        // Grows to the longest part. Gains are applied as given, without scaling the sum down to
        // any limit.
        if (part.size() > out.size()) out.resize(part.size());
        for (std::size_t i = 0; i < part.size(); ++i) out[i] += part[i] * float(gain);
    }
    return out;
}

Signal late(double seconds, const Signal& sound) {
    Signal out(samples(seconds));
    out.insert(out.end(), sound.begin(), sound.end());
    return out;
}

Signal chime(const std::vector<double>& pitches, double apart, double seconds) {
    std::vector<std::pair<double, Signal>> all;
    for (std::size_t i = 0; i < pitches.size(); ++i) {
        Signal one = struck(
            {{1, 0.8, seconds}, {2, 0.25, seconds * 0.6}, {3.01, 0.12, seconds * 0.35}, {5.2, 0.05, seconds * 0.15}},
            pitches[i], seconds);
        // The strike softens the first 3 ms; its decay over 99 seconds hardly matters, as the
        // partials fade by themselves. Four pitches 0.09 s apart with 0.35 s each last 0.62 s in
        // total.
        all.emplace_back(0.8, late(apart * double(i), shaped(one, strike(0.003, 99))));
    }
    return mixed(all);
}

}  // namespace sound
