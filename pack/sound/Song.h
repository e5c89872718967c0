#pragma once
#include <deque>
#include <string>
#include <vector>

#include "pack/sound/Instrument.h"
#include "pack/sound/Space.h"

namespace sound {

// Writes music down and plays it.
//
// A song goes from section to section. Each begins with its chords, one a bar ("Dm Bb C/E F", "Gm,A" for two), and the
// parts that are told something then play over them. Notes: "a4:1 d5:2 e | f" are a name, an octave and a length in
// beats, both kept until changed; "-" rests and "|" ends a bar, which has to be full.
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
        double decibels;  // how loud it is when it plays, beside the others
        std::vector<Event> events;
        std::vector<int> voices;  // the last chord, so that the next one lies near
    };

    Song(const std::string& name, double beatsPerMinute, int beatsPerBar);

    Part& part(const Instrument& instrument, double decibels);

    void section(const std::string& chords, double force = 0.7);
    void hold(Part& part, int lowest, int voices = 4);                   // chords that move as little as they can
    void strum(Part& part, int lowest, const std::string& pattern);      // the same, struck: "x..x.x.." a bar
    void broken(Part& part, int lowest, const std::string& pattern);     // "0123.321": tones of the chord upward
    void bass(Part& part, const std::string& pattern, int lowest = 28);  // "1..5..8.": root, fifth, octave
    void beat(Part& part, const std::string& pattern, int key = 60);     // "x.o.": strong and weak, a bar or more
    void leadOver(Part& part, double beats);                             // one tone that ends with the section
    void play(Part& part, const std::string& notes, int transpose = 0, double force = 0);

    Stereo round(const Room& hall, double decibels);  // its end goes on at its beginning
    Stereo once(const Room& hall, double decibels);   // and lets the last notes ring

private:
    struct Chord {
        double beat;
        double beats;
        int bass;
        std::vector<int> tones;  // from the root on, 0 to 11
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
    std::vector<Chord> _chords;  // of the section
    std::deque<Part> _parts;
};

}  // namespace sound
