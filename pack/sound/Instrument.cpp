/*
 * Turns single notes into stereo sound and defines the instruments that do so. Sustained ones fill
 * in a Voice, which sums detuned oscillators and filters them; plucked ones run noise round a
 * delay line; struck ones mix decaying partials, sines and filtered noise. Each factory returns
 * such a renderer together with its room, echo, pan and resonances. The renderers draw from the
 * Random they are given, so adding, dropping or reordering draws changes the sound for the same
 * seed.
 */
#include "pack/sound/Instrument.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace sound {

namespace {

// Samples for which filter tuning and pitch bend are held still; only loudness is interpolated
// inside a block.
constexpr int BLOCK = 32;

// Turns an interval into a frequency factor, with 1200 cents to the octave: 0 gives 1, 1200 gives
// 2 and -1200 gives 0.5.
double cents(double value) {
    return std::exp2(value / 1200);
}

// Strengths by the partials' numbers; the others are silent.
Timbre ofPartials(const std::map<int, double>& strengths) {
    // The lambda refers to the caller's map, so it may be called only while that map still lives.
    return Timbre([&](int k) {
        auto found = strengths.find(k);
        return found == strengths.end() ? 0 : found->second;
    });
}

// One of the voices that play together.
struct One {
    // Position in the wave, kept from 0 up to but not including 1.
    double place;
    // Factor on the note's frequency from the detuning, fixed for the whole note.
    double ratio;
    float left;
    float right;
    double turn;  // phase of the vibrato, in turns
};

// Spreads the voices evenly in pitch: five with a detune of 11 lie at -11, -5.5, 0, 5.5 and 11
// cents, plus a small random offset. Random starting phases keep them from beginning in step.
std::vector<One> unison(const Voice& voice, Random& random) {
    std::vector<One> ones(voice.voices);
    for (int i = 0; i < voice.voices; ++i) {
        // A single voice has no spread, and the test also avoids dividing by zero.
        double side = voice.voices == 1 ? 0 : 2.0 * i / (voice.voices - 1) - 1;
        double pan = side * voice.width * (i % 2 ? -1 : 1);
        // Cosine and sine keep the summed power of both channels constant: pan 0 gives about 0.71
        // each, pan -1 gives 1 and 0. The braces fix the order of the random draws from left to
        // right.
        ones[i] = {random.real(), cents(side * voice.detune + random.normal() * voice.detune * 0.15),
                   float(std::cos((pan + 1) * std::numbers::pi / 4)), float(std::sin((pan + 1) * std::numbers::pi / 4)),
                   random.real()};
    }
    return ones;
}

// An instrument with the same sound on both channels.
Instrument struckBy(std::function<Signal(const Note&, Random&)> play, double room, double pan = 0, double echo = 0) {
    // Mind the order: struckBy takes pan before echo, while Instrument takes echo before pan.
    return {[=](const Note& note, Random& random) { return Stereo(play(note, random)); }, room, echo, pan, {}};
}

}  // namespace

// Works in blocks: filter and pitch are set once per block, the oscillators are summed into two
// buffers, and these are filtered and scaled by the envelope. The envelope alone decides how far
// the sound lasts beyond the note.
Stereo Voice::operator()(const Note& note, Random& random) const {
    std::vector<One> ones = unison(*this, random);
    Stereo out(std::size_t(samples(loud.length(note.seconds))));
    // One filter per channel, because each carries its state from sample to sample.
    Filter filters[2];
    Filter air;
    air.tune(std::min(note.frequency * 2, 9000.0), 1.2);
    // Force 0 still leaves 0.35 of the level. Voices with random phases add up in power, so the
    // square root keeps loudness about even: four voices are halved.
    double gain = (0.35 + 0.65 * note.force) / std::sqrt(double(voices));
    // Phase of the sine an octave below. It is drawn even when that sine is off, so the setting
    // does not shift later draws.
    double deep = random.real();
    const float* sine = Timbre::sine().table(note.frequency / 2);
    // The first block ramps up from silence.
    double last = 0;
    for (std::size_t start = 0; start < out.size(); start += BLOCK) {
        double t = double(start) / RATE;
        std::size_t end = std::min(start + BLOCK, out.size());
        // The cutoff holds at 261.6 Hz; follow says how much it moves with pitch, and 0.5 doubles
        // it two octaves up. The bite adds octaves that die away, and force adds 0.45 octave at
        // 1.0 and nothing at 0.7.
        double open = cutoff * std::pow(note.frequency / 261.6, follow) *
                      std::exp2(bite * std::exp(-t / biteTime) + (note.force - 0.7) * 1.5);
        for (Filter& filter : filters) filter.tune(open, resonance);
        // Vibrato waits for its delay and then grows over 0.6 seconds. With a depth of 16 and a
        // delay of 0.3, it has reached 8 cents at 0.6 seconds.
        double depth = vibrato * std::clamp((t - vibratoDelay) / 0.6, 0.0, 1.0);
        float left[BLOCK] = {};
        float right[BLOCK] = {};
        for (One& one : ones) {
            double bend = depth ? depth * std::sin(2 * std::numbers::pi * (t * vibratoRate + one.turn)) : 0;
            // The note starts flat by this many cents and slides up; after 35 milliseconds about
            // 37% of the gap is left.
            if (scoop > 0) bend -= scoop * std::exp(-t / 0.035);
            double frequency = note.frequency * one.ratio * cents(bend);
            const float* table = timbre->table(frequency);
            double step = frequency / RATE;
            for (std::size_t i = 0; i < end - start; ++i) {
                float value = Timbre::read(table, one.place);
                left[i] += value * one.left;
                right[i] += value * one.right;
                one.place += step;
                // One subtraction is enough as long as the frequency stays below RATE, since the
                // step is then less than a whole wave.
                if (one.place >= 1) one.place -= 1;
            }
        }
        // Loudness at the end of the block. Ramping towards it avoids a jump at each block border,
        // and a shorter last block simply stops partway up the ramp.
        double next = loud.at(t + double(BLOCK) / RATE, note.seconds) * gain;
        for (std::size_t i = 0; i < end - start; ++i) {
            float level = float(last + (next - last) * double(i) / BLOCK);
            // Breath and the low sine join after the low-pass filters, so the cutoff does not dull
            // them, and they are equal on both channels.
            float extra = 0;
            if (breath > 0) extra += air.band(float(random.real(-1, 1) * breath));
            if (below > 0) {
                extra += Timbre::read(sine, deep) * float(below);
                deep += note.frequency / 2 / RATE;
                if (deep >= 1) deep -= 1;
            }
            out.left[start + i] = (filters[0].low(left[i]) + extra) * level;
            out.right[start + i] = (filters[1].low(right[i]) + extra) * level;
        }
        last = next;
    }
    return out;
}

// A plucked string: noise circulates in a delay line as long as one wave, and loses some of its highs in each round.
Stereo pluck(const Note& note, Random& random, double brightness, double ring) {
    double length = RATE / note.frequency - 0.5;  // averaging two neighbours delays by half a sample
    int whole = int(length);
    double part = length - whole;
    // Keeps part between 0.1 and 1.1. Near zero the all-pass factor would approach 1 and its own
    // ringing would last too long. A length of 100.05 becomes 99 whole samples and 1.05, with a
    // factor of about -0.02.
    if (part < 0.1) {
        --whole;
        part += 1;
    }
    float tune = float((1 - part) / (1 + part));
    Signal loop(whole);
    Filter soft;
    // A harder pluck starts with brighter noise: at brightness 0.45 the cutoff is 2625 for force
    // 0.5 and 4650 for force 1.
    soft.tune(600 + 9000 * brightness * note.force, 0.6);
    for (float& value : loop) value = soft.low(float(random.real(-1, 1)));
    // The string is plucked near its end: some partials are missing.
    Signal struck = loop;
    // Subtracting a copy shifted by 13% of the wave weakens partials near the eighth most, as 8 x
    // 0.13 is about 1. The copy in struck is needed because loop is overwritten, and adding whole
    // keeps the index from going negative.
    int near = std::max(1, int(whole * 0.13));
    for (int i = 0; i < whole; ++i) loop[i] = struck[i] - 0.8f * struck[(i + whole - near) % whole];

    // Higher strings die sooner: an octave up leaves about 62% of the ring.
    double seconds = ring * std::pow(261.6 / note.frequency, 0.7);
    // Loss per round, chosen so that the level falls to a thousandth after the given seconds. At
    // 100 Hz and 2 seconds that is 200 rounds, so about 0.966 each.
    float keep = float(std::pow(0.001, 1 / (seconds * note.frequency)));
    Signal out(samples(std::min(seconds * 0.9, note.seconds + 1.2)));
    int place = 0;
    float last = 0;
    float before = 0;
    float passed = 0;
    for (std::size_t i = 0; i < out.size(); ++i) {
        float value = loop[place];
        // Averaging with the previous sample takes away highs, so they fade faster than the keep
        // factor alone would make them.
        float mean = 0.5f * (value + last) * keep;
        last = value;
        passed = tune * (mean - passed) + before;  // all-pass filter: delays by the fraction of a sample that is left
        before = mean;
        // Stored for the next round; the output takes the value read before this loss.
        loop[place] = passed;
        out[i] = value * float(note.force);
        if (++place == whole) place = 0;
    }
    // Damps the string once the note ends. After the 1.2 seconds allowed above, the factor is
    // below 0.001, so the cut at the end is hardly heard.
    Signal ending = shaped(out, [&](double t) { return t < note.seconds ? 1.0 : std::exp(-(t - note.seconds) * 6); });
    return Stereo(ending);
}

// Fields not named here keep the defaults of Voice. The slow bite opens the filter half an octave,
// from 800 to about 1130 at 261.6 Hz, and lets it close over seconds.
Instrument warmPad() {
    return {Voice{.voices = 5,
                  .detune = 11,
                  .width = 0.9,
                  .loud = {0.8, 1, 0.85, 0.4},
                  .cutoff = 800,
                  .follow = 0.35,
                  .bite = 0.5,
                  .biteTime = 2.5,
                  .below = 0.12},
            0.45};
}

Instrument glassPad() {
    // Static because the Voice keeps only a pointer, and the timbre must outlive the returned
    // instrument.
    static const Timbre timbre = ofPartials({{1, 1}, {3, 0.22}, {6, 0.10}, {9, 0.05}});
    return {Voice{.timbre = &timbre,
                  .voices = 3,
                  .detune = 7,
                  .width = 1,
                  .loud = {0.6, 2, 0.6, 0.4},
                  .cutoff = 5000,
                  .vibrato = 5,
                  .vibratoRate = 0.7,
                  .vibratoDelay = 0,
                  .breath = 0.02},
            0.6};
}

// The bow's attack comes from three small things together: a brief bite, a scoop of 8 cents and a
// rise of the envelope.
Instrument violins() {
    return {Voice{.voices = 6,
                  .detune = 10,
                  .width = 0.8,
                  .loud = {0.17, 0.6, 0.85, 0.2},
                  .cutoff = 3300,
                  .follow = 0.4,
                  .bite = 0.3,
                  .biteTime = 0.5,
                  .vibrato = 9,
                  .vibratoRate = 5.4,
                  .scoop = 8},
            0.42,
            0,
            -0.15,
            {{500, 0.25, 2}, {1200, 0.18, 2}, {3000, 0.25, 1.2}}};
}

// At 261.6 Hz and force 0.7 the filter starts near 2440 and settles at 1500.
Instrument celli() {
    return {Voice{.voices = 4,
                  .detune = 7,
                  .width = 0.5,
                  .loud = {0.16, 0.5, 0.8, 0.16},
                  .cutoff = 1500,
                  .follow = 0.5,
                  .bite = 0.7,
                  .biteTime = 0.18,
                  .vibrato = 7,
                  .vibratoRate = 4.9},
            0.32,
            0,
            0.18,
            {{230, 0.3, 2}, {600, 0.2, 2}}};
}

// Resembles celli, but the bite is stronger and gone much sooner: the cutoff falls from about 2950
// to 1670 within 0.06 seconds at 261.6 Hz.
Instrument shortBows() {
    return {Voice{.voices = 4,
                  .detune = 7,
                  .width = 0.5,
                  .loud = {0.012, 0.11, 0.15, 0.06},
                  .cutoff = 1200,
                  .follow = 0.5,
                  .bite = 1.3,
                  .biteTime = 0.06},
            0.25,
            0,
            0.15,
            {{230, 0.3, 2}, {600, 0.25, 2}}};
}

Instrument choir(bool open) {
    // Resonances shape the vowel, so the same voices sing open or closed. The filter stays high
    // and nearly still, moving only 7% per octave, and leaves the colour to them.
    std::vector<Resonance> mouth =
        open ? std::vector<Resonance>{{650, 1, 5}, {1080, 0.55, 7}, {2650, 0.20, 8}, {3300, 0.10, 8}}
             : std::vector<Resonance>{{340, 1, 4}, {780, 0.35, 7}, {2400, 0.06, 8}, {2900, 0.04, 8}};
    return {Voice{.voices = 6,
                  .detune = 14,
                  .width = 0.95,
                  .loud = {0.3, 1, 0.9, 0.28},
                  .cutoff = 6500,
                  .follow = 0.1,
                  .vibrato = 16,
                  .vibratoRate = 5.0,
                  .vibratoDelay = 0.3,
                  .breath = 0.06},
            0.6, 0, 0, mouth};
}

Instrument horns() {
    return {Voice{.voices = 3,
                  .detune = 5,
                  .width = 0.5,
                  .loud = {0.09, 0.5, 0.82, 0.16},
                  .cutoff = 700,
                  .follow = 0.55,
                  .bite = 1.0,
                  .biteTime = 0.22,
                  .vibrato = 5,
                  .vibratoRate = 4.8,
                  .vibratoDelay = 0.7,
                  .scoop = 20,
                  .below = 0.04},
            0.45,
            0,
            0.12,
            {{480, 0.3, 2}}};
}

// Breath is much stronger here than in the other voices and carries the airy part, since the
// timbre has only four partials.
Instrument flute() {
    static const Timbre timbre = ofPartials({{1, 1}, {2, 0.24}, {3, 0.12}, {4, 0.03}});
    return {Voice{.timbre = &timbre,
                  .loud = {0.07, 0.4, 0.85, 0.12},
                  .cutoff = 4000,
                  .vibrato = 14,
                  .vibratoRate = 5.1,
                  .vibratoDelay = 0.25,
                  .scoop = 28,
                  .breath = 0.16},
            0.45, 0.12, -0.1};
}

Instrument reed() {
    // Even partials are held to 0.3 of their share, so the third, about 0.28, is stronger than the
    // second, about 0.14.
    static const Timbre timbre([](int k) { return (k % 2 ? 1.0 : 0.3) / std::pow(k, 1.15); });
    return {Voice{.timbre = &timbre,
                  .loud = {0.05, 0.3, 0.85, 0.1},
                  .cutoff = 1500,
                  .follow = 0.5,
                  .vibrato = 10,
                  .vibratoRate = 5.3,
                  .vibratoDelay = 0.3,
                  .scoop = 24,
                  .breath = 0.04},
            0.4,
            0.1,
            0.1,
            {{1400, 0.25, 2.5}}};
}

// Has the deepest scoop of these instruments: each note starts 30 cents flat.
Instrument hurdyGurdy() {
    return {Voice{.voices = 3,
                  .detune = 5,
                  .width = 0.4,
                  .loud = {0.05, 0.25, 0.8, 0.09},
                  .cutoff = 1900,
                  .follow = 0.4,
                  .bite = 0.5,
                  .biteTime = 0.08,
                  .vibrato = 8,
                  .vibratoRate = 5.8,
                  .vibratoDelay = 0.2,
                  .scoop = 30},
            0.3,
            0,
            -0.1,
            {{420, 0.3, 3}, {1050, 0.35, 3}, {2100, 0.2, 3}}};
}

Instrument softLead() {
    // The address is kept in the Voice, so this relies on triangle() returning a reference to a
    // lasting object.
    return {Voice{.timbre = &Timbre::triangle(),
                  .loud = {0.05, 0.6, 0.75, 0.25},
                  .cutoff = 2200,
                  .follow = 0.4,
                  .vibrato = 9,
                  .vibratoRate = 4.8,
                  .vibratoDelay = 0.35,
                  .scoop = 15},
            0.4, 0.28};
}

// The pluck is made by the filter: it starts near 2300 and drops to about 880 after 0.07 seconds,
// at 261.6 Hz and force 0.7.
Instrument sequence() {
    return {Voice{.voices = 2,
                  .detune = 6,
                  .width = 0.8,
                  .loud = {0.004, 0.16, 0.12, 0.10},
                  .cutoff = 500,
                  .follow = 0.45,
                  .bite = 2.2,
                  .biteTime = 0.07,
                  .resonance = 1.3},
            0.28, 0.25};
}

// Phase modulation: body bends the phase at the note's own pitch and tine at 14 times it. Both
// fade faster at first than the tone, and both grow with force, so hard notes are brighter and
// mellow as they ring.
Instrument electricPiano() {
    auto play = [](const Note& note, Random&) {
        double ring = 2.6 * std::pow(261.6 / note.frequency, 0.4);
        Signal out(samples(std::min(ring, note.seconds + 0.7)));
        double bright = 0.5 + 1.3 * note.force;
        for (std::size_t i = 0; i < out.size(); ++i) {
            double t = double(i) / RATE;
            double turn = 2 * std::numbers::pi * note.frequency * t;
            double tine = std::sin(turn * 14) * 0.16 * bright * std::exp(-t * 14);
            double body = std::sin(turn) * 0.75 * bright * std::exp(-t * 2.2);
            // A 3 millisecond rise avoids a click, and the faster fall after the note's end acts
            // as the damper.
            double level = std::min(t / 0.003, 1.0) * std::exp(-t * 5 / ring) *
                           (t < note.seconds ? 1.0 : std::exp(-(t - note.seconds) * 9));
            out[i] = float(note.force * level * (std::sin(turn + body) + 0.35 * std::sin(turn * 2 + tine * 3)));
        }
        return out;
    };
    return struckBy(play, 0.3, -0.12, 0.15);
}

Instrument harp() {
    // pluck already returns stereo, so struckBy is not used and the numbers are room, echo and pan
    // in that order.
    return {[](const Note& note, Random& random) { return pluck(note, random, 0.45, 4.5); }, 0.45, 0.12, 0.25};
}

// Brighter but shorter than the harp, through the same string model.
Instrument lute() {
    return {[](const Note& note, Random& random) { return pluck(note, random, 0.9, 2.2); }, 0.25, 0, 0.2};
}

Instrument musicBox() {
    auto play = [](const Note& note, Random& random) {
        // Each partial gives its multiple of the frequency, its strength and its ringing time.
        // Multiples such as 2.98 are slightly off whole numbers, which makes the sound metallic.
        Signal teeth =
            struck({{1, 1, 1.6}, {2.98, 0.18, 0.5}, {5.9, 0.10, 0.2}, {9.1, 0.06, 0.09}}, note.frequency, 1.8);
        Signal pin = filtered(noise(0.02, random, strike(0.001, 0.015)), Pass::HIGH, steady(3500));
        return shaped(mixed({{1, teeth}, {0.10, pin}}), steady(note.force));
    };
    return struckBy(play, 0.5, 0.05, 0.3);
}

Instrument marimba() {
    auto play = [](const Note& note, Random& random) {
        double ring = 0.9 * std::pow(261.6 / note.frequency, 0.5);
        // Force enters twice for the second partial, so soft strokes are duller as well as
        // quieter.
        Signal bar = struck({{1, 1, ring}, {3.98, 0.22 * note.force, ring * 0.3}, {9.9, 0.07, 0.06}}, note.frequency,
                            ring * 1.3);
        Signal mallet = filtered(noise(0.03, random, strike(0.001, 0.02)), Pass::BAND, steady(note.frequency * 3));
        return shaped(mixed({{1, bar}, {0.15, mallet}}), steady(note.force));
    };
    return struckBy(play, 0.3, -0.2, 0.2);
}

// The low partials ring longest, 5 seconds for the one an octave below the note against 0.4 for
// the top one. The note's own length is not used.
Instrument bell() {
    auto play = [](const Note& note, Random&) {
        return shaped(struck({{0.5, 0.5, 5},
                              {1, 0.7, 4},
                              {1.19, 0.45, 3},
                              {1.5, 0.3, 2.4},
                              {2, 0.6, 2.8},
                              {2.51, 0.18, 1.4},
                              {2.66, 0.16, 1.3},
                              {3.01, 0.22, 1},
                              {4.17, 0.14, 0.7},
                              {5.43, 0.09, 0.4}},
                             note.frequency, 5),
                      steady(note.force));
    };
    return struckBy(play, 0.6, 0.1);
}

Instrument deepBass() {
    // With one voice the pan works out at the centre, and below = 0 turns the extra low sine off.
    return {Voice{.voices = 1,
                  .loud = {0.03, 0.5, 0.8, 0.12},
                  .cutoff = 240,
                  .follow = 0.3,
                  .bite = 0.6,
                  .biteTime = 0.2,
                  .below = 0},
            0.08,
            0,
            0,
            {}};
}

Instrument pluckedBass() {
    return {[](const Note& note, Random& random) {
                Stereo string = pluck(note, random, 0.25, 2.0);
                Signal body =
                    tone(Timbre::sine(), std::min(note.seconds + 0.2, 1.2), steady(note.frequency), strike(0.006, 1.2));
                string.scale(0.7);
                // Makes room for the body before it is added. If the string lasts 1.108 seconds
                // and the body 1.2, it grows by 0.093; the extra millisecond covers rounding, and
                // max keeps the difference from being negative.
                string.lengthen(std::max(0.0, double(body.size()) / RATE - double(string.size()) / RATE) + 0.001);
                string.add(body, 0, 0.6 * note.force);
                return string;
            },
            0.1};
}

// Pitch and length are fixed, and only force is taken from the note. It also opens the noise
// filter, from 500 up to 3000. The ring's ratios 1.59, 2.14 and 2.65 are those of a round
// membrane.
Instrument bigDrum() {
    auto play = [](const Note& note, Random& random) {
        double force = note.force;
        Signal skin = tone(Timbre::sine(), 1.3, slide(118, 58, 0.09), strike(0.002, 1.1));
        Signal ring = struck({{1, 0.5, 0.6}, {1.59, 0.4, 0.4}, {2.14, 0.25, 0.3}, {2.65, 0.15, 0.2}}, 74, 0.8);
        Signal hit = filtered(noise(0.12, random, strike(0.001, 0.08)), Pass::LOW, steady(500 + 2500 * force));
        return shaped(mixed({{1, skin}, {0.35, ring}, {0.5, hit}}), steady(force));
    };
    return struckBy(play, 0.4);
}

Instrument midDrum() {
    auto play = [](const Note& note, Random& random) {
        Signal skin = tone(Timbre::sine(), 0.6, slide(210, 120, 0.07), strike(0.002, 0.5));
        Signal hit = filtered(noise(0.09, random, strike(0.001, 0.06)), Pass::LOW, steady(800 + 3500 * note.force));
        return shaped(mixed({{1, skin}, {0.45, hit}}), steady(note.force));
    };
    return struckBy(play, 0.35, 0.25);
}

// The fast fall from 150 to 46 gives the thump, and the room is kept smallest of all so that it
// stays tight.
Instrument kick() {
    auto play = [](const Note& note, Random& random) {
        Signal skin = tone(Timbre::sine(), 0.42, slide(150, 46, 0.055), strike(0.001, 0.45));
        Signal hit = filtered(noise(0.02, random, strike(0.0005, 0.012)), Pass::LOW, steady(3000));
        return shaped(mixed({{1, skin}, {0.25, hit}}), steady(note.force));
    };
    return struckBy(play, 0.06);
}

Instrument snare() {
    auto play = [](const Note& note, Random& random) {
        Signal skin = tone(Timbre::sine(), 0.2, slide(260, 180, 0.03), strike(0.001, 0.16));
        // The noise is mixed louder than the skin and outlasts it, so it forms the tail.
        Signal wires = filtered(noise(0.28, random, strike(0.001, 0.24)), Pass::BAND, steady(2600), 0.5);
        return shaped(mixed({{0.6, skin}, {1.1, wires}}), steady(note.force));
    };
    return struckBy(play, 0.3, -0.05);
}

Instrument brush() {
    auto play = [](const Note& note, Random& random) {
        // The rise of 12 milliseconds, against 1 or less for the drums, makes a sweep and not a
        // hit.
        return shaped(filtered(noise(0.16, random, strike(0.012, 0.14)), Pass::BAND, steady(3800), 0.5),
                      steady(note.force));
    };
    return struckBy(play, 0.2, -0.25);
}

Instrument shaker() {
    auto play = [](const Note& note, Random& random) {
        return shaped(filtered(noise(0.07, random, strike(0.012, 0.055)), Pass::HIGH, steady(5200)),
                      steady(note.force));
    };
    return struckBy(play, 0.12, 0.35);
}

Instrument tick() {
    auto play = [](const Note& note, Random&) {
        // With a base frequency of 1 the partials are plain hertz, so the note's pitch has no
        // effect.
        return shaped(struck({{1900, 0.6, 0.03}, {3150, 0.5, 0.025}, {4700, 0.3, 0.015}}, 1, 0.05), steady(note.force));
    };
    return struckBy(play, 0.35, -0.4, 0.1);
}

Instrument anvil() {
    auto play = [](const Note& note, Random& random) {
        // One factor shifts all partials together by up to 1.5%, so repeated strokes differ
        // slightly: 523 lands between about 515 and 531.
        double bend = random.real(0.985, 1.015);
        Signal iron = struck({{523, 0.25, 0.5},
                              {1180, 0.5, 0.9},
                              {1874, 0.4, 0.7},
                              {2715, 0.45, 0.6},
                              {3960, 0.3, 0.35},
                              {5630, 0.2, 0.2}},
                             bend, 1.0);
        Signal hit = filtered(noise(0.02, random, strike(0.0005, 0.015)), Pass::HIGH, steady(2500));
        return shaped(mixed({{0.6, iron}, {0.35, hit}}), steady(note.force));
    };
    return struckBy(play, 0.45, 0.3);
}

Instrument cymbal() {
    auto play = [](const Note& note, Random& random) {
        // The swell peaks where the note ends, so a note must start ahead of the beat it leads to.
        // Halfway it has only about 0.18 of the level. At zero length the first branch is never
        // taken, so nothing is divided by zero.
        double swell = note.seconds;
        Signal air = noise(swell + 2.5, random, [=](double t) {
            return t < swell ? std::pow(t / swell, 2.5) : std::exp(-(t - swell) * 2.2);
        });
        return shaped(filtered(air, Pass::HIGH, steady(4200), 0.5), steady(note.force));
    };
    return struckBy(play, 0.4);
}

}  // namespace sound
