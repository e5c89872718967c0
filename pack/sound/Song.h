#pragma once
#include <deque>
#include <string>
#include <vector>

#include "pack/sound/Instrument.h"
#include "pack/sound/Space.h"

namespace sound {

// Notates music and plays it.
//
// A song is a sequence of sections. section() begins one with its chords, one for each bar ("Dm Bb C/E F"; "Gm,A" for
// two in a bar). The notes and patterns that parts get afterwards belong to this section.
//
// Notes: "a4:1 d5 e:2 | f:4" are a name, an octave and a length in beats; octave and length are kept until changed. "-"
// is a rest, "~" holds the previous note, and "|" ends a bar, which must be full. In patterns "." is a rest, and "-"
// holds the previous note.
class Song {
public:
    struct Event {
        double beat;
        double beats;
        int key;  // 60 is middle C
        double force;
    };
    struct Part {
        Instrument instrument;
        double decibels;  // relative loudness in the mix
        std::vector<Event> events;
        std::vector<int> voices;  // notes of its last chord: the next chord is placed near them
    };

    Song(const std::string& name, double beatsPerMinute, int beatsPerBar);

    Part& part(const Instrument& instrument, double decibels);

    void section(const std::string& chords, double force = 0.7);
    void hold(Part& part, int lowest, int voices = 4);  // chords whose notes move as little as possible
    // the section's chords, struck in a rhythm: "x..x.x.." is a bar
    void strum(Part& part, int lowest, const std::string& pattern);
    // arpeggio, "0123.321": numbers of the chord's notes, from the lowest up
    void broken(Part& part, int lowest, const std::string& pattern);
    void bass(Part& part, const std::string& pattern, int lowest = 28);  // "1..5..8.": root, fifth, octave
    // percussion, "x.o.": strong and weak beats, one bar or more
    void beat(Part& part, const std::string& pattern, int key = 60);
    void leadOver(Part& part, double beats);  // a single note that ends with the section
    void play(Part& part, const std::string& notes, int transpose = 0, double force = 0);

    Stereo round(const Room& hall, double decibels);  // a loop: the end runs into the beginning
    Stereo once(const Room& hall, double decibels);   // plays once, and lets the last notes ring

private:
    struct Chord {
        double beat;
        double beats;
        int bass;
        std::vector<int> tones;  // semitones above C, 0 to 11
    };
    struct Step {
        double beat;
        double beats;
        char sign;
    };

    Chord read(const std::string& name) const;
    std::vector<Step> steps(const std::string& pattern) const;
    const Chord& chordAt(double beat) const;
    std::vector<int> upward(const Chord& chord, int lowest, int count) const;
    void voice(Part& part, const Chord& chord, int lowest, int voices) const;
    Stereo perform(double seconds, const Room& hall);

    std::string _name;
    double _beat;  // seconds
    int _bar;      // beats
    double _start = 0;
    double _end = 0;
    double _force = 0.7;
    std::vector<Chord> _chords;  // of the current section
    std::deque<Part> _parts;
};

}  // namespace sound
