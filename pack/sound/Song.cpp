/*
 * Turns chord names, rhythm patterns and written notes into timed events and renders them as
 * stereo sound. section() sets the span of beats, the chords and the force that the part-writing
 * methods read, so it comes before them, and the next section replaces its chords. Those methods
 * add or lengthen events, counted in beats from the start of the song. round() and once() both go
 * through perform(), which converts beats to seconds, renders each part into a bus of its own,
 * levels it and mixes it with a shared reverb.
 */
#include "pack/sound/Song.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <sstream>
#include <stdexcept>

namespace sound {

namespace {

constexpr int OCTAVE = 12;

int toneOf(char letter) {
    switch (letter) {
        case 'C':
            return 0;
        case 'D':
            return 2;
        case 'E':
            return 4;
        case 'F':
            return 5;
        case 'G':
            return 7;
        case 'A':
            return 9;
        case 'B':
            return 11;
        default:
            throw std::runtime_error(std::string("No tone is called ") + letter);
    }
}

// Reads a note's name ("Bb", "F#") and moves `at` behind it. Returns the semitone, 0 (C) to 11.
int readTone(const std::string& name, std::size_t& at) {
    // at() throws on an empty name, and also when nothing follows the slash of a chord.
    int tone = toneOf(name.at(at++));
    while (at < name.size() && (name[at] == '#' || name[at] == 'b')) tone += name[at++] == '#' ? 1 : -1;
    // Adding an octave first keeps the remainder from being negative: "Cb" is -1 and becomes 11,
    // "B#" is 12 and becomes 0.
    return (tone + OCTAVE) % OCTAVE;
}

double frequencyOf(int key) {
    // Key 69 is the A at 440 Hz, and 12 keys double the frequency: key 57 gives 220 Hz.
    return 440 * std::exp2((key - 69) / 12.0);
}

// Adds the resonances of an instrument's body. They wrap around: what still rings at the end is heard at the beginning.
Stereo resonating(const Stereo& dry, const std::vector<Resonance>& body, double direct) {
    Stereo out = dry;
    out.scale(direct);
    // The resonances work side by side: each filters the dry sound, not the result of the one
    // before.
    for (const Resonance& space : body) {
        for (auto [from, to] : {std::pair{&dry.left, &out.left}, {&dry.right, &out.right}}) {
            Filter filter;
            filter.tune(space.frequency, space.sharpness);
            std::size_t count = from->size();
            // Runs the filter over the last samples and drops the results, so that it enters the
            // first sample in the state that the end of the loop leaves behind. Without this, the
            // seam could click.
            for (std::size_t i = count - std::min<std::size_t>(count, 8192); i < count; ++i) filter.band((*from)[i]);
            for (std::size_t i = 0; i < count; ++i) (*to)[i] += filter.band((*from)[i]) * float(space.strength);
        }
    }
    return out;
}

// Lifts the highs of the whole mix: the reverb dulls them.
void brighten(Stereo& sound) {
    for (Signal* channel : {&sound.left, &sound.right}) {
        Filter filter;
        filter.tune(2600, 0.5);
        std::size_t count = channel->size();
        // Warms up the filter with the end of the loop, as in resonating(). It has to happen
        // before the next loop, which overwrites these samples.
        for (std::size_t i = count - std::min<std::size_t>(count, 2048); i < count; ++i) filter.high((*channel)[i]);
        for (float& value : *channel) value += 0.9f * filter.high(value);
    }
}

}  // namespace

Song::Song(const std::string& name, double beatsPerMinute, int beatsPerBar)
    : _name(name), _beat(60 / beatsPerMinute), _bar(beatsPerBar) {}

// The returned reference stays valid while more parts are added, because a deque doesn't move its
// elements when it grows at the end.
Song::Part& Song::part(const Instrument& instrument, double decibels) {
    return _parts.emplace_back(Part{instrument, decibels, {}, {}});
}

// Splits a name into root, kind and optional bass. "Am7/G" gives root 9, kind "m7" with the tones
// 9, 0, 4 and 7, and bass 7. The beats stay 0 until section() sets them.
Song::Chord Song::read(const std::string& name) const {
    static const std::map<std::string, std::vector<int>> kinds = {
        {"", {0, 4, 7}},          {"m", {0, 3, 7}},           {"7", {0, 4, 7, 10}},
        {"m7", {0, 3, 7, 10}},    {"maj7", {0, 4, 7, 11}},    {"add9", {0, 2, 4, 7}},
        {"madd9", {0, 2, 3, 7}},  {"sus4", {0, 5, 7}},        {"sus2", {0, 2, 7}},
        {"m9", {0, 3, 7, 10, 2}}, {"maj9", {0, 4, 7, 11, 2}}, {"6", {0, 4, 7, 9}},
        {"m6", {0, 3, 7, 9}},     {"dim", {0, 3, 6}},         {"5", {0, 7}},
        {"7sus4", {0, 5, 7, 10}}};
    std::size_t at = 0;
    int root = readTone(name, at);
    std::size_t slash = name.find('/');
    // For "C/E" this is the empty string, which stands for a major chord in the table.
    std::string kind = name.substr(at, slash == std::string::npos ? slash : slash - at);
    auto found = kinds.find(kind);
    if (found == kinds.end()) throw std::runtime_error(_name + ": no chord is called " + name);
    // The root is the bass unless a slash names another one.
    Chord chord{0, 0, root, {}};
    for (int tone : found->second) chord.tones.push_back((root + tone) % OCTAVE);
    if (slash != std::string::npos) {
        at = slash + 1;
        chord.bass = readTone(name, at);
    }
    return chord;
}

void Song::section(const std::string& chords, double force) {
    // Each section begins where the previous one ended, so the order of the calls is the order in
    // the song.
    _start = _end;
    _force = force;
    _chords.clear();
    std::istringstream bars(chords);
    for (std::string bar; bars >> bar;) {
        if (bar == "|") continue;
        std::istringstream names(bar);
        std::vector<Chord> inBar;
        for (std::string name; std::getline(names, name, ',');) inBar.push_back(read(name));
        for (Chord& chord : inBar) {
            chord.beat = _end;
            // Chords share their bar equally: in a bar of 4 beats, "Gm,A" gives each of them 2.
            chord.beats = double(_bar) / double(inBar.size());
            _end += chord.beats;
            _chords.push_back(chord);
        }
    }
}

// Parses a pattern. It fills one bar, or one bar between each two "|".
std::vector<Song::Step> Song::steps(const std::string& pattern) const {
    std::vector<std::string> bars(1);
    for (char sign : pattern) {
        if (sign == '|') {
            bars.emplace_back();
        } else if (sign != ' ') {
            bars.back() += sign;
        }
    }
    std::vector<Step> steps;
    std::size_t bar = 0;
    // The margin absorbs rounding errors in _end, which is a sum of fractions when bars are
    // divided. Without it, an extra bar could follow the last one.
    for (double beat = _start; beat < _end - 0.01; beat += _bar, ++bar) {
        // A pattern with fewer bars than the section starts again from its first bar.
        const std::string& signs = bars[bar % bars.size()];
        // The number of signs sets the grid: in a bar of 4 beats, the 8 signs of "x..x.x.." last
        // half a beat each. A bar without signs adds no steps.
        double length = double(_bar) / double(signs.size());
        for (std::size_t i = 0; i < signs.size(); ++i) {
            if (signs[i] == '.') continue;
            if (signs[i] == '-') {  // holds the previous note
                // This also reaches back over a bar line. Before the first step there is nothing
                // to hold, and the sign is ignored.
                if (!steps.empty()) steps.back().beats += length;
                continue;
            }
            steps.push_back({beat + length * double(i), length, signs[i]});
        }
    }
    return steps;
}

// Finds the latest chord that has begun by this beat. The search runs backwards, and its small
// tolerance lets a step that falls on a chord change get the new chord despite rounding. The
// section must have at least one chord.
const Song::Chord& Song::chordAt(double beat) const {
    for (std::size_t i = _chords.size(); i-- > 0;) {
        if (_chords[i].beat <= beat + 0.001) return _chords[i];
    }
    return _chords.front();
}

// Collects the chord's notes from a key upwards: C major from 48 with a count of 4 gives 48, 52,
// 55 and 60. The chord must have tones, or the loop would not end.
std::vector<int> Song::upward(const Chord& chord, int lowest, int count) const {
    std::vector<int> keys;
    for (int key = lowest; int(keys.size()) < count; ++key) {
        if (std::ranges::count(chord.tones, key % OCTAVE)) keys.push_back(key);
    }
    return keys;
}

// Chooses the inversion whose notes are nearest to those of the previous chord.
void Song::voice(Part& part, const Chord& chord, int lowest, int voices) const {
    std::vector<int> best;
    double shortest = 1e9;
    for (int low = lowest; low < lowest + OCTAVE; ++low) {
        if (!std::ranges::count(chord.tones, low % OCTAVE)) continue;
        std::vector<int> keys = upward(chord, low, voices);
        // Starting higher costs a little, which keeps the chords from drifting upwards. From 48,
        // 52, 55 to an F chord with 48 as the lowest key, 48, 53, 57 costs 0 + 1 + 2 = 3, while
        // 53, 57, 60 costs 1.5 + 15 = 16.5. For a part's first chord this is the whole cost, so
        // the lowest position wins.
        double way = 0.3 * (low - lowest);
        for (std::size_t i = 0; i < keys.size() && i < part.voices.size(); ++i)
            way += std::abs(keys[i] - part.voices[i]);
        if (way < shortest) {
            shortest = way;
            best = keys;
        }
    }
    part.voices = best;
}

void Song::hold(Part& part, int lowest, int voices) {
    for (const Chord& chord : _chords) {
        // A copy is needed, because voice() replaces the part's notes.
        std::vector<int> before = part.voices;
        voice(part, chord, lowest, voices);
        for (std::size_t i = 0; i < part.voices.size(); ++i) {
            // Notes that two chords share are held.
            Event* same = nullptr;
            // Notes are compared by position in the chord. From 48, 52, 55 to 48, 52, 57 the lower
            // two are held and only 57 is struck. The first chord of a section is always struck in
            // full, so that it gets the new force.
            if (i < before.size() && before[i] == part.voices[i] && chord.beat > _start) {
                for (Event& event : part.events) {
                    // Only an event that ends just where this chord begins can be continued.
                    if (event.key == before[i] && std::abs(event.beat + event.beats - chord.beat) < 0.01) same = &event;
                }
            }
            // A note that has already lasted four bars is struck again instead of being lengthened
            // further.
            if (same && same->beats < 4 * _bar) {
                same->beats += chord.beats;
            } else {
                part.events.push_back({chord.beat, chord.beats, part.voices[i], _force});
            }
        }
    }
}

void Song::strum(Part& part, int lowest, const std::string& pattern) {
    for (const Step& step : steps(pattern)) {
        // Each stroke is voiced from the one before. While the chord stays the same, its position
        // can still settle lower, as lower starts cost less.
        voice(part, chordAt(step.beat), lowest, 3);
        double late = 0;
        for (int key : part.voices) {
            part.events.push_back({step.beat + late, step.beats, key, _force * (step.sign == 'x' ? 1 : 0.7)});
            // The notes follow each other from the lowest up, 0.012 beats apart, like strings
            // under a hand. The delay is in beats, so it shrinks at a faster tempo.
            late += 0.012;
        }
    }
}

void Song::broken(Part& part, int lowest, const std::string& pattern) {
    for (const Step& step : steps(pattern)) {
        int index = step.sign - '0';
        // The sign is used as an index and has to be a digit. Building index + 1 notes makes the
        // wanted one the last: over C major from 48, "3" needs four notes and plays 60.
        std::vector<int> keys = upward(chordAt(step.beat), lowest, index + 1);
        // Notes last longer than their step, so that they ring into each other.
        part.events.push_back({step.beat, step.beats * 1.6, keys[index], _force * (index == 0 ? 1 : 0.85)});
    }
}

void Song::bass(Part& part, const std::string& pattern, int lowest) {
    for (const Step& step : steps(pattern)) {
        // Climbs to the first key that matches the chord's bass, which for "C/E" is E and not the
        // root. With 28 as the lowest key, a C chord starts at 36, so "5" plays 43, "8" plays 48
        // and "4" plays 31. Other signs play 36 itself.
        int root = lowest;
        while (root % OCTAVE != chordAt(step.beat).bass) ++root;
        // This is the fifth below the bass note, and it may lie under the lowest key.
        if (step.sign == '4') root -= 5;
        if (step.sign == '5') root += 7;
        if (step.sign == '8') root += OCTAVE;
        // The slightly shorter length leaves a gap before the next note.
        part.events.push_back({step.beat, step.beats * 0.95, root, _force});
    }
}

void Song::beat(Part& part, const std::string& pattern, int key) {
    for (const Step& step : steps(pattern)) {
        // Signs other than "x" and "o" give the weakest stroke.
        double force = step.sign == 'x' ? 1 : 0.35;
        if (step.sign == 'o') force = 0.6;
        part.events.push_back({step.beat, step.beats, key, _force * force});
    }
}

void Song::leadOver(Part& part, double beats) {
    // Counts back from the end of the section, so section() must already have set its chords.
    part.events.push_back({_end - beats, beats, 60, _force});
}

// Reads the notes word by word while keeping a running beat, and checks each bar line against the
// beat where the bar should end. A mistake in the notation thus stops with the bar's number
// instead of shifting everything after it.
void Song::play(Part& part, const std::string& notes, int transpose, double force) {
    double beat = _start;
    double barEnd = _start + _bar;
    int octave = 4;
    double length = 1;
    std::istringstream words(notes);
    auto fail = [&](const std::string& what) {
        throw std::runtime_error(_name + ": " + what + " in bar " + std::to_string(int((beat - _start) / _bar) + 1) +
                                 " of " + notes);
    };
    for (std::string word; words >> word;) {
        if (word == "|") {
            if (std::abs(beat - barEnd) > 0.01) fail("wrong length");
            barEnd += _bar;
            continue;
        }
        std::size_t colon = word.find(':');
        if (colon != std::string::npos) length = std::stod(word.substr(colon + 1));
        std::string name = word.substr(0, colon);
        if (name == "~") {  // holds the previous note
            // Needs an earlier note in this part. The length added is the current one, which the
            // word can change itself, as in "~:2".
            part.events.back().beats += length;
        } else if (name != "-") {
            // Only the first letter is raised, so that in "bb4" the second "b" still means flat.
            name[0] = char(std::toupper(name[0]));
            std::size_t at = 0;
            int tone = readTone(name, at);
            if (at < name.size()) octave = name[at] - '0';
            // The first beat of a bar is accented.
            double accent = std::fmod(beat - _start, _bar) < 0.01 ? 1 : 0.9;
            // A force of 0 stands for the section's own force.
            double loud = (force > 0 ? force : _force) * accent;
            // "c4" gives (4 + 1) * 12 + 0 = 60, and "a4" gives 69, the key of 440 Hz.
            part.events.push_back({beat, length, (octave + 1) * OCTAVE + tone + transpose, loud});
        }
        beat += length;
    }
    // The last bar may end with or without "|". After a closing "|", barEnd is already one bar
    // ahead, which the second comparison allows for.
    if (std::abs(beat - barEnd) > 0.01 && std::abs(beat - barEnd + _bar) > 0.01) fail("wrong length");
    // Notes may end before the section does; the rest of it stays silent.
    if (beat > _end + 0.01) fail("too long");
}

Stereo Song::perform(double seconds, const Room& hall) {
    std::size_t length = std::size_t(samples(seconds));
    Stereo mix(length);
    Stereo toHall(length);
    int number = 0;
    for (const Part& part : _parts) {
        // Each part gets a generator named after the song and the part's number, so a part added
        // at the end leaves the names of the others as they were.
        Random random(_name + " " + std::to_string(number++));
        Stereo bus(length);
        for (const Event& event : part.events) {
            Note note{frequencyOf(event.key), event.beats * _beat,
                      std::min(event.force * random.real(0.94, 1.06), 1.0)};
            double late = event.beat * _beat + random.real(0, 0.009);  // small random delays, as human players have
            bus.add(part.instrument.play(note, random), late, 1, 0);
        }
        if (!part.instrument.body.empty()) {
            // a choir's sound consists of resonances: hardly any of the direct sound
            bool mouth = part.instrument.body[0].strength >= 1;
            bus = resonating(bus, part.instrument.body, mouth ? 0.05 : 1);
        }
        // Levels the whole part by its measured loudness, so the number and force of its notes
        // don't decide its place in the mix. A bus at -20 dB that should be at -14 dB is raised by
        // 6 dB, about twice the amplitude.
        double gain = fromDecibels(part.decibels - loudness(bus));
        mix.add(bus, 0, gain, part.instrument.pan);
        // The send uses the same gain and pan as the mix, so the reverb keeps the balance between
        // the parts.
        toHall.add(bus, 0, gain * part.instrument.room, part.instrument.pan);
        if (part.instrument.echo > 0) {
            // Repeats come every three quarters of a beat: 0.375 seconds at 120 beats per minute.
            Stereo repeats = echo(bus, _beat * 0.75, 0.45);
            mix.add(repeats, 0, gain * part.instrument.echo);
            toHall.add(repeats, 0, gain * part.instrument.echo * part.instrument.room);
        }
    }
    // One reverb serves all parts. It has to be in the mix before brighten(), which makes up for
    // its dullness.
    mix.add(reverb(toHall, hall));
    brighten(mix);
    return mix;
}

Stereo Song::round(const Room& hall, double decibels) {
    // The sound is exactly as long as the sections, so whatever rings past the end wraps into the
    // beginning: 32 beats at 120 per minute make 16 seconds.
    Stereo sound = perform(_end * _beat, hall);
    master(sound, decibels);
    return sound;
}

Stereo Song::once(const Room& hall, double decibels) {
    // The extra time gives the last notes and the reverb room to die away before they would wrap
    // into the beginning.
    Stereo sound = perform(_end * _beat + hall.seconds + 2, hall);
    master(sound, decibels);
    sound.trim(0.002);
    // Fading comes after trimming, so that it acts on the end that is kept.
    sound.fade(0, 1.5);
    return sound;
}

}  // namespace sound
