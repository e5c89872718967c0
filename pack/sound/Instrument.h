#pragma once
#include <functional>
#include <vector>

#include "pack/sound/Synth.h"

namespace sound {

struct Note {
    double frequency;
    double seconds;  // until the key is let go
    double force;    // 0 to 1: louder and brighter
};

// A hollow space that sings along.
struct Resonance {
    double frequency;
    double strength;
    double sharpness;
};

struct Instrument {
    std::function<Stereo(const Note& note, Random& random)> play;
    double room = 0.3;  // how much of it the hall gives back
    double echo = 0;
    double pan = 0;
    std::vector<Resonance> body = {};
};

// Waves, a filter and two envelopes: what most instruments here are made of.
struct Voice {
    const Timbre* timbre = &Timbre::saw();
    int voices = 1;      // playing together
    double detune = 6;   // cents between the outer ones
    double width = 0.7;  // how far they stand apart
    Envelope loud;
    double cutoff = 2000;  // Hz
    double follow = 0.3;   // how far the filter goes along with the pitch
    double bite = 0;       // octaves by which the filter opens at first
    double biteTime = 0.2;
    double resonance = 0.7;
    double vibrato = 0;  // cents
    double vibratoRate = 5.2;
    double vibratoDelay = 0.4;
    double scoop = 0;  // cents below the tone from which players slide into it
    double breath = 0;
    double below = 0;  // a sine an octave lower
    Stereo operator()(const Note& note, Random& random) const;
};

// Plucked string: brightness 0 to 1, seconds that an open middle C rings.
Stereo pluck(const Note& note, Random& random, double brightness, double ring);

// The orchestra.
Instrument warmPad();
Instrument glassPad();
Instrument violins();
Instrument celli();
Instrument shortBows();
Instrument choir(bool open);  // "ah" or "oo"
Instrument horns();
Instrument flute();
Instrument reed();
Instrument hurdyGurdy();
Instrument softLead();
Instrument sequence();
Instrument electricPiano();
Instrument harp();
Instrument lute();
Instrument musicBox();
Instrument marimba();
Instrument bell();
Instrument deepBass();
Instrument pluckedBass();

// Struck ones without a pitch.
Instrument bigDrum();
Instrument midDrum();
Instrument kick();
Instrument snare();
Instrument brush();
Instrument shaker();
Instrument tick();
Instrument anvil();
Instrument cymbal();  // swells for as long as its note lasts

}  // namespace sound
