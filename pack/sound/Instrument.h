#pragma once
#include <functional>
#include <vector>

#include "pack/sound/Synth.h"

namespace sound {

struct Note {
    double frequency;
    double seconds;  // until the key is released
    double force;    // 0 to 1: louder and brighter
};

// A resonance of an instrument's body.
struct Resonance {
    double frequency;
    double strength;
    double sharpness;
};

struct Instrument {
    std::function<Stereo(const Note& note, Random& random)> play;
    double room = 0.3;  // share of reverb
    double echo = 0;
    double pan = 0;
    std::vector<Resonance> body = {};
};

// A synthesizer voice: waves, a filter and two envelopes. Most instruments here are made of it.
struct Voice {
    const Timbre* timbre = &Timbre::saw();
    int voices = 1;      // number of waves that play together
    double detune = 6;   // cents by which the outermost waves differ from the note, up and down
    double width = 0.7;  // how far the waves are spread over the stereo field, 0 to 1
    Envelope loud;
    double cutoff = 2000;  // Hz
    double follow = 0.3;   // how far the filter follows the pitch, 0 to 1
    double bite = 0;       // octaves by which the filter is opened further at the start of a note
    double biteTime = 0.2;
    double resonance = 0.7;
    double vibrato = 0;  // cents
    double vibratoRate = 5.2;
    double vibratoDelay = 0.4;
    double scoop = 0;  // cents below the note at which it starts, before it slides up
    double breath = 0;
    double below = 0;  // strength of a sine an octave lower
    Stereo operator()(const Note& note, Random& random) const;
};

// A plucked string: brightness from 0 to 1, and how many seconds middle C rings.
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

// Percussion without pitch.
Instrument bigDrum();
Instrument midDrum();
Instrument kick();
Instrument snare();
Instrument brush();
Instrument shaker();
Instrument tick();
Instrument anvil();
Instrument cymbal();  // swells over the whole length of its note

}  // namespace sound
