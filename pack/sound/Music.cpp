/*
 * Holds scores as code and text: chords and tunes are strings, and a function for each theme
 * arranges them. A score makes a Song, asks it for parts, then opens sections in the order of
 * playing; the calls after a section() fill that section, so they cannot be moved across the next
 * one. round() or once() finishes the score and gives the sound. ending() and scene() build short
 * pieces in the same way from their arguments. music() lists the pieces with their functions, so
 * making the list renders nothing.
 */
#include "pack/sound/Music.h"

#include "pack/sound/Song.h"

namespace sound {

namespace {

using Part = Song::Part;

// Target loudness in decibels. The client plays each theme at its own volume, the main one softest; with these values
// they sound equally loud.
constexpr double MAIN = -12;
// Less negative is louder: BATTLE lies 1.5 dB above CALM. CALM serves the VUR, Zavovovudiv and
// Castovar themes, SCENE the pieces that finish with once().
constexpr double CALM = -14;
constexpr double DANCE = -13;
constexpr double BATTLE = -12.5;
constexpr double SCENE = -13;

// A theme and its scene share a room, so a change here is heard in both. HALL also serves the
// victory and defeat calls, and FIELD the battle music.
const Room HALL{3.2, 5200, 0.025};
const Room CATHEDRAL{5.0, 4200, 0.04};
const Room FORGE{1.7, 4600, 0.015};
const Room BALLROOM{4.2, 6500, 0.035};
const Room FIELD{2.2, 4800, 0.02};

// ---- The Reaches: a call that rises by a fourth, and an answer that comes to rest on F.
const char* const REACHES = "Dm Bb F C Gm Bb Asus4 A";
// A note is a name, an octave and a length in beats. Each bar adds up to the beats given to Song,
// here 1 + 2 + 1 = 4, and there are as many bars as chords in REACHES, eight, so the two must
// change together. In the last two bars d5 is the suspended fourth of Asus4, and c#5 the third of
// A to which it falls.
const char* const REACHES_CALL =
    "a4:1 d5:2 e5:1 | f5:2 e5:1 d5:1 | c5:2 a4:1 c5:1 | g4:4 | g4:1 bb4:2 c5:1 | d5:2 c5:1 bb4:1 | d5:3 e5:1 | c#5:4";
const char* const REACHES_HOME = "Dm Bb F C Gm C7 F F";
// The last bar rests over the second F, after the tune has come home. Neighbouring literals are
// joined with nothing between them, so the space and the bar line at the break have to be inside
// the quotes.
const char* const REACHES_ANSWER =
    "a4:1 d5:2 e5:1 | f5:2 g5:1 f5:1 | a5:3 g5:1 | g5:2 e5:1 c5:1 | d5:1.5 c5:0.5 bb4:1 d5:1 | c5:2 e5:1 g5:1 | f5:4 | "
    "-:4";
const char* const REACHES_FAR = "Bbmaj7 C Am7 Dm Bbmaj7 C Dsus2 Dsus2";
// The a5 fills the first bar of Dsus2; ~:2 and -:2 fill the second, so that the tune still has
// eight bars for eight chords.
const char* const REACHES_VIEW =
    "d5:1.5 f5:0.5 a5:2 | g5:2 e5:1 c5:1 | e5:1.5 d5:0.5 c5:1 e5:1 | d5:3 a4:1 | bb4:1.5 d5:0.5 f5:2 |"
    " e5:1.5 f5:0.5 g5:2 | a5:4 | ~:2 -:2";
// A second voice to REACHES_CALL, made of notes from the chords: f over Dm, d over Bb, c and f
// over F. A new chord in REACHES affects this line as well as the call.
const char* const REACHES_BELOW = "f4:4 | d4:4 | c4:2 f4:2 | e4:4 | d4:4 | f4:4 | e4:4 | e4:4";

// Eight sections, 4 + 6 × 8 + 4 = 56 bars or 224 beats. The first and the last have the same four
// chords, so the final C leads into the Dm9 at the start when the piece goes round.
Stereo mainTheme() {
    Song song("Main theme", 76, 4);
    // These references stay in use while more parts are added, so Song must not move a part once
    // it has handed it out.
    Part& strings = song.part(violins(), -10);
    Part& pad = song.part(warmPad(), -13);
    Part& low = song.part(celli(), -11);
    Part& bass = song.part(deepBass(), -11);
    Part& strings2 = song.part(harp(), -11);
    Part& wind = song.part(flute(), -5);
    Part& horn = song.part(horns(), -6);
    Part& voices = song.part(choir(false), -12);
    Part& drum = song.part(bigDrum(), -15);
    Part& swell = song.part(cymbal(), -24);
    // Eight steps up and down again. It stops on 1, not 0, because the next bar begins with 0 and
    // the note would otherwise sound twice.
    const std::string waves = "01234321";

    song.section("Dm9 Bbmaj7 Fadd9 C", 0.55);
    song.hold(pad, 50);
    song.broken(strings2, 50, waves);

    song.section(REACHES, 0.6);
    song.hold(pad, 50);
    song.broken(strings2, 50, waves);
    song.bass(bass, "1---");
    song.play(wind, REACHES_CALL);

    song.section(REACHES_HOME, 0.65);
    song.hold(pad, 50);
    song.hold(strings, 57, 3);
    song.broken(strings2, 50, waves);
    song.bass(bass, "1---");
    song.play(wind, REACHES_ANSWER);

    // Pad and harp are silent here and the horns take over the tune, which sets this section apart
    // from those around it.
    song.section(REACHES_FAR, 0.7);
    song.hold(strings, 57);
    song.bass(low, "1---|1-5-", 36);
    song.bass(bass, "1---");
    song.play(horn, REACHES_VIEW, -12);
    song.beat(drum, "x...|....|....|...o");
    song.leadOver(swell, 4);

    song.section("Dm9 Bbmaj7 Fadd9 C Dm9 Bbmaj7 Gm9 A7sus4", 0.5);
    song.hold(pad, 50);
    song.hold(voices, 62, 3);
    song.broken(strings2, 50, "0.2.4.3.|0.2.4...");
    // The flute rests in the odd bars and answers in the even ones. The rests are written out,
    // since each of the eight chords needs its bar.
    song.play(wind, "-:4 | a4:1 d5:3 | -:4 | g4:1 c5:3 | -:4 | a4:1 d5:1 f5:2 | -:4 | e5:1 d5:3");

    song.section(REACHES, 0.75);
    song.hold(strings, 57);
    song.hold(pad, 50);
    song.bass(low, "1-5-", 36);
    song.bass(bass, "1---");
    song.play(horn, REACHES_CALL, -12);
    // This line was written against the call that the horns play above, so the two belong in the
    // same section.
    song.play(wind, REACHES_BELOW, 12);
    song.beat(drum, "x...|....|o...|..o.");

    song.section(REACHES_HOME, 0.8);
    song.hold(strings, 57);
    song.hold(voices, 62, 3);
    song.bass(low, "1-5-", 36);
    song.bass(bass, "1---");
    song.broken(strings2, 50, waves);
    // Horns and flute share the answer this time; in the third section the flute had it alone.
    song.play(horn, REACHES_ANSWER, -12);
    song.play(wind, REACHES_ANSWER);
    song.beat(drum, "x...|....|o...|..o.");

    song.section("Dm9 Bbmaj7 Fadd9 C", 0.55);
    song.hold(pad, 50);
    song.hold(voices, 62, 3);
    song.broken(strings2, 50, waves);
    return song.round(HALL, MAIN);
}

// ---- VUR: tidy machines at work, and somebody who hums along.
const char* const CHARTER = "Gadd9 Em7 Cmaj7 Dsus4,D Gadd9 Em7 Am7 D";
// The fourth bar has two chords, Dsus4,D. The a4 belongs to both, so it can sound for two beats
// while a rest covers the remainder.
const char* const CHARTER_TUNE =
    "d5:1.5 b4:0.5 g4:1 a4:1 | b4:3 a4:0.5 b4:0.5 | c5:1.5 e5:1.5 d5:1 | a4:2 -:2 | d5:1.5 b4:0.5 d5:1 g5:1 |"
    " f#5:1.5 e5:0.5 b4:2 | c5:1.5 d5:0.5 e5:1 g5:1 | f#5:2 -:2";
const char* const CHARTER_BRIDGE = "Cmaj7 D Bm7 Em Cmaj7 G/B Am7 Dsus4";
// It stops on d5 over Dsus4, which is left open, so the bridge needs another section after it and
// would not do as the end of a piece.
const char* const CHARTER_BRIDGE_TUNE =
    "e5:1.5 g5:0.5 g5:1 e5:1 | f#5:1.5 d5:0.5 a4:2 | d5:1.5 f#5:0.5 f#5:1 d5:1 | e5:1.5 b4:0.5 g4:2 |"
    " c5:1 d5:1 e5:1 g5:1 | d5:2 b4:2 | c5:1.5 b4:0.5 a4:1 c5:1 | d5:4";

// Nine sections, 64 bars. CHARTER comes four times: without rhythm(), with it, quietly with the
// flute, and in full again. The bridge comes twice, first for the flute and then for the lead.
Stereo vurTheme() {
    Song song("VUR theme", 92, 4);
    Part& keys = song.part(electricPiano(), -11);
    Part& mallets = song.part(marimba(), -12);
    Part& lead = song.part(softLead(), -6);
    Part& wind = song.part(flute(), -6);
    Part& strings = song.part(violins(), -13);
    Part& pad = song.part(warmPad(), -15);
    Part& bass = song.part(pluckedBass(), -9);
    Part& shake = song.part(shaker(), -25);
    Part& brushes = song.part(brush(), -23);
    Part& thump = song.part(kick(), -15);
    const std::string work = "0.21.3.2|0.23.12.";
    // The groove of the busier sections. It takes no chords and works on the section opened last,
    // so it must be called after song.section(). Kick and bass have patterns of two bars, brushes
    // and shaker of one, so the whole repeats after two bars.
    auto rhythm = [&] {
        song.beat(thump, "x...o...|x.....o.");
        song.beat(brushes, "..x...x.");
        song.beat(shake, "-o.o-o.o");
        song.bass(bass, "1..1..5.|1..1.8..", 31);
    };

    song.section("Gadd9 Em7 Cmaj7 D", 0.55);
    song.hold(pad, 52);
    song.broken(mallets, 67, work);

    song.section(CHARTER, 0.6);
    song.hold(pad, 52);
    song.broken(mallets, 67, work);
    song.strum(keys, 55, "x..o....");
    song.bass(bass, "1...5...", 31);
    song.play(lead, CHARTER_TUNE);

    song.section(CHARTER, 0.7);
    rhythm();
    song.broken(mallets, 67, work);
    song.strum(keys, 55, "x..o..o.");
    song.hold(strings, 59, 3);
    song.play(lead, CHARTER_TUNE);

    song.section(CHARTER_BRIDGE, 0.75);
    rhythm();
    song.strum(keys, 55, "x..o..o.");
    song.hold(strings, 59);
    song.play(wind, CHARTER_BRIDGE_TUNE);

    song.section("Em9 Cmaj7 G D Em9 Cmaj7 Am7 Dsus4", 0.5);
    song.hold(pad, 52);
    // The electric piano changes from strummed to broken chords while the marimba is silent, so
    // there is still one moving part under the flute.
    song.broken(keys, 55, "0.2.3.2.|0.1.2...");
    song.play(wind, "-:4 | b4:1 e5:3 | -:4 | a4:1 d5:3 | -:4 | g4:1 b4:1 e5:2 | -:4 | d5:2 a4:2");

    song.section(CHARTER, 0.65);
    song.hold(pad, 52);
    song.broken(keys, 55, "0.2.3.2.");
    song.bass(bass, "1...5...", 31);
    song.beat(brushes, "..x...x.");
    song.play(wind, CHARTER_TUNE);

    song.section(CHARTER_BRIDGE, 0.8);
    rhythm();
    song.broken(mallets, 67, work);
    song.strum(keys, 55, "x..o..o.");
    song.hold(strings, 59);
    song.play(lead, CHARTER_BRIDGE_TUNE);

    song.section(CHARTER, 0.75);
    rhythm();
    song.broken(mallets, 67, work);
    song.strum(keys, 55, "x..o..o.");
    song.hold(strings, 59, 3);
    song.play(lead, CHARTER_TUNE);

    // The opening chords again. Bass and percussion are silent as they are at the start, and D
    // leads to the first Gadd9, so the seam of the loop does not stand out.
    song.section("Gadd9 Em7 Cmaj7 D", 0.5);
    song.hold(pad, 52);
    song.broken(keys, 55, "0.2.3.2.");
    return song.round(FIELD, CALM);
}

// ---- Zavovovudiv: a choir that counts its debts and its dead.
const char* const SONG = "F#m F#m D E F#m Bm C#sus4 C#m";
// Three beats to a bar. The last chord is C#m and not C#, so its third is e. The reed plays e5
// there in the second verse and would clash with a major chord.
const char* const SONG_CHANT =
    "f#4:2 g#4:1 | a4:2 g#4:1 | f#4:1 a4:1 d5:1 | b4:2 g#4:1 | a4:2 b4:1 | d5:2 c#5:1 | c#5:3 | ~:2 -:1";
const char* const SONG_DEAD = "D A Bm F#m G D E F#m";
// Each bar begins with a note of its chord: f# over D, c# over A, d over Bm. New chords in
// SONG_DEAD would have to keep that.
const char* const SONG_DEAD_CHANT =
    "f#5:2 e5:1 | c#5:2 e5:1 | d5:2 b4:1 | c#5:3 | b4:1 d5:1 g5:1 | f#5:2 d5:1 | e5:1 d5:1 b4:1 | c#5:3";

// Eight sections, 4 + 7 × 8 = 60 bars of three beats. SONG and SONG_DEAD come back in changing
// settings, and the humming choir holds the chords in seven of the eight sections.
Stereo zavovovudivTheme() {
    Song song("Zavovovudiv theme", 63, 3);
    Part& chant = song.part(choir(true), -5);
    Part& hum = song.part(choir(false), -9);
    Part& glass = song.part(glassPad(), -14);
    Part& strings = song.part(harp(), -10);
    Part& low = song.part(celli(), -12);
    Part& bass = song.part(deepBass(), -13);
    Part& tower = song.part(bell(), -15);
    Part& wind = song.part(reed(), -8);
    Part& drum = song.part(bigDrum(), -18);

    song.section("F#m F#m D E", 0.5);
    song.hold(glass, 66, 3);
    song.hold(hum, 54);
    // The bell has a pitch, so beat() is given a note for it, unlike for the drums. The pattern is
    // four bars long: one stroke in this section, two in a section of eight bars.
    song.beat(tower, "x..|...|...|...", 54);

    song.section(SONG, 0.6);
    song.hold(hum, 54);
    song.broken(strings, 54, "0.1.2.");
    song.play(chant, SONG_CHANT);
    song.beat(tower, "x..|...|...|...", 54);

    song.section(SONG, 0.7);
    song.hold(hum, 54);
    song.broken(strings, 54, "012321");
    song.bass(bass, "1--");
    song.play(chant, SONG_CHANT);
    // A second voice around the chant. Its f#5 over C#sus4 is the suspended fourth, and the e5
    // after it is the minor third of C#m, so these two bars depend on the chords in SONG.
    song.play(wind, "-:3 | -:2 c#5:1 | f#5:2 e5:1 | e5:3 | -:3 | f#5:2 d5:1 | f#5:3 | e5:2 -:1");

    song.section(SONG_DEAD, 0.8);
    song.hold(hum, 54);
    song.bass(low, "1--", 38);
    song.bass(bass, "1--");
    song.broken(strings, 54, "012321");
    song.play(chant, SONG_DEAD_CHANT);
    song.beat(drum, "x..|..o");
    song.beat(tower, "x..|...|...|...", 57);

    // The one section in which both choirs are silent; the reed carries the tune over harp and
    // glass.
    song.section("Bm F#m G F#m Bm F#m G C#m", 0.5);
    song.hold(glass, 66, 3);
    song.broken(strings, 54, "0.2.3.|0.3.2.");
    song.beat(drum, "o..|...");
    song.play(wind, "f#5:2 d5:1 | c#5:3 | b4:1 d5:2 | c#5:3 | d5:2 f#5:1 | a5:2 f#5:1 | g5:1 d5:2 | e5:3");

    song.section(SONG_DEAD, 0.75);
    song.hold(hum, 54);
    song.bass(low, "1--", 38);
    song.bass(bass, "1--");
    song.play(chant, SONG_DEAD_CHANT);
    song.broken(strings, 54, "012321");
    song.beat(drum, "x..|..o");

    song.section(SONG, 0.65);
    song.hold(hum, 54);
    song.hold(glass, 66, 3);
    song.bass(bass, "1--");
    // The tune of the chant returns without its singers: the reed plays it, and only the humming
    // choir is left.
    song.play(wind, SONG_CHANT, 12);
    song.broken(strings, 54, "0.1.2.");

    // Two bars of E at the end lead up to the F#m of the first section when the loop begins again.
    song.section("F#m D Bm E F#m D E E", 0.5);
    song.hold(hum, 54);
    song.hold(glass, 66, 3);
    song.beat(tower, "x..|...|...|...", 54);
    return song.round(CATHEDRAL, CALM);
}

// ---- Ziriraza: hammers, strings and a dance that everybody knows. Six to a bar.
const char* const CLANS = "Dm Dm C C Dm Dm F,C Dm";
// Pairs of 2 + 1 beats give the dance its swing, and two of them fill a bar. In bar seven F,C
// divides the six beats in half: f4:2 a4:1 lies over F, g4:2 e4:1 over C.
const char* const CLANS_DANCE =
    "d4:2 e4:1 f4:2 g4:1 | a4:3 a4:2 g4:1 | e4:2 f4:1 g4:2 e4:1 | c4:3 c4:3 | d4:2 e4:1 f4:2 g4:1 |"
    " a4:2 b4:1 c5:2 a4:1 | f4:2 a4:1 g4:2 e4:1 | d4:3 d4:3";
const char* const CLANS_TOAST = "F C G Dm F C Am Dm";
// The b4 in bar three is the third of G. It has to stay natural, although D minor would usually
// have a flat there.
const char* const CLANS_TOAST_DANCE =
    "a4:2 c5:1 c5:2 a4:1 | g4:2 c5:1 e5:3 | d5:2 b4:1 g4:2 b4:1 | a4:3 f4:3 | a4:2 c5:1 c5:2 d5:1 |"
    " e5:2 d5:1 c5:3 | c5:2 b4:1 a4:2 e4:1 | d4:3 d4:3";
const char* const CLANS_NIGHT = "Dm Am F C Dm Am G A5";
// Notes of half a bar or a whole one, each taken from its chord. The last chord, A5, has no third
// and is neither major nor minor, so a3 alone is enough.
const char* const CLANS_NIGHT_SONG = "d4:3 f4:3 | e4:6 | f4:3 a4:3 | g4:6 | f4:3 d4:3 | c4:3 e4:3 | d4:3 b3:3 | a3:6";

// Sixteen sections of eight bars, counting both passes of each loop: 128 bars or 768 beats. The
// beat is a short one. Three of them make one step of the dance, so a tempo of 270 gives 90 steps
// a minute.
Stereo zirirazaTheme() {
    Song song("Ziriraza theme", 270, 6);
    Part& fiddle = song.part(hurdyGurdy(), -7);
    Part& pipe = song.part(reed(), -8);
    Part& horn = song.part(horns(), -7);
    Part& strings = song.part(lute(), -13);
    Part& low = song.part(celli(), -12);
    Part& bass = song.part(pluckedBass(), -9);
    Part& drum = song.part(bigDrum(), -12);
    Part& small = song.part(midDrum(), -17);
    Part& iron = song.part(anvil(), -20);
    // The common accompaniment of the dances, for the section opened last. The argument adds the
    // anvil, so false and then true makes a repeat grow without other changes. The anvil has a
    // pattern of four bars, is silent in the first and third, and stays off the first beat, where
    // the big drum strikes.
    auto dance = [&](bool hammers) {
        song.bass(bass, "1..5..", 38);
        song.beat(drum, "x.....|x...o.");
        song.beat(small, "...x.o|...x..");
        song.strum(strings, 57, "x.ox.o");
        if (hammers) song.beat(iron, "......|...x..|......|...x.o");
    };

    song.section(CLANS, 0.55);
    song.hold(low, 50, 2);
    song.strum(strings, 57, "x..x..");
    song.beat(drum, "x.....|......");

    song.section(CLANS, 0.65);
    dance(false);
    song.play(fiddle, CLANS_DANCE);
    song.section(CLANS, 0.75);
    dance(true);
    song.hold(low, 50, 2);
    song.play(fiddle, CLANS_DANCE);

    song.section(CLANS_TOAST, 0.75);
    dance(false);
    song.play(pipe, CLANS_TOAST_DANCE);
    song.section(CLANS_TOAST, 0.85);
    dance(true);
    song.hold(low, 50, 2);
    song.play(pipe, CLANS_TOAST_DANCE);
    song.play(fiddle, CLANS_TOAST_DANCE, -12);

    song.section(CLANS, 0.7);
    dance(true);
    song.play(fiddle, CLANS_DANCE);

    // Both passes have the same notes; only the force rises, from 0.5 to 0.6.
    for (double force : {0.5, 0.6}) {
        song.section(CLANS_NIGHT, force);
        song.hold(low, 50, 3);
        song.broken(strings, 57, "0.2.3.|0.1.2.");
        song.play(horn, CLANS_NIGHT_SONG);
        song.beat(drum, "x.....|......");
    }

    song.section(CLANS, 0.6);
    song.strum(strings, 57, "x..o.o");
    song.bass(bass, "1..5..", 38);
    song.play(pipe, CLANS_DANCE, 12);

    // The section is opened inside the loop, so each pass adds eight bars of its own. Outside it,
    // both passes would land on the same bars.
    for (bool hammers : {false, true}) {
        song.section(CLANS_TOAST, 0.8);
        dance(hammers);
        song.play(fiddle, CLANS_TOAST_DANCE);
        song.hold(low, 50, 2);
    }

    song.section(CLANS_NIGHT, 0.55);
    song.hold(low, 50, 3);
    song.play(horn, CLANS_NIGHT_SONG);
    song.broken(strings, 57, "0.2.3.|0.1.2.");

    for (bool hammers : {false, true}) {
        song.section(CLANS, 0.75);
        dance(hammers);
        song.play(fiddle, CLANS_DANCE);
        song.play(pipe, CLANS_DANCE, 12, 0.5);
    }

    song.section(CLANS_TOAST, 0.8);
    dance(true);
    song.play(pipe, CLANS_TOAST_DANCE);

    // The same accompaniment as in the first section with slightly less force, so that the end
    // runs into the beginning.
    song.section(CLANS, 0.5);
    song.hold(low, 50, 2);
    song.strum(strings, 57, "x..x..");
    song.beat(drum, "x.....|......");
    return song.round(FORGE, DANCE);
}

// ---- Castovar: the clocks still run, and the ballroom is lit every evening.
const char* const WALTZ = "Bm Bm/A Gmaj7 F# Bm Em F# Bm";
// The bass walks down B, A, G, F# in the first four bars. Bm/A supplies the A: without the slash
// the bass would stay on B. The a#4 in bar seven is the third of F#, which therefore has to be
// major.
const char* const WALTZ_TUNE =
    "f#5:2 b5:1 | a5:1 f#5:1 d5:1 | b4:2 d5:1 | c#5:3 | d5:2 f#5:1 | g5:1 f#5:1 e5:1 | c#5:2 a#4:1 | b4:3";
const char* const WALTZ_TURN = "D A/C# Bm F#m G D/F# Em F#";
// It ends on a#5 over F#, which pulls towards Bm. WALTZ gives way to that pull; the second time
// the theme goes on to the Gm of EMPTY instead, and the expected chord does not come.
const char* const WALTZ_TURN_TUNE =
    "f#5:2 a5:1 | e5:2 c#5:1 | d5:2 f#5:1 | c#5:2 a4:1 | b4:1 d5:1 g5:1 | f#5:2 d5:1 | e5:1 g5:1 b5:1 | a#5:3";
const char* const EMPTY = "Gm D Gm D Em Bm C#dim F#";
// The flat in bb4 belongs to Gm, a chord foreign to B minor. From bar five, over Em, the note is
// b4, so the two spellings are not interchangeable.
const char* const EMPTY_TUNE = "bb4:3 | a4:3 | d5:2 bb4:1 | a4:3 | g4:2 b4:1 | f#4:3 | g4:1 e4:1 g4:1 | f#4:3";

// Twelve sections, 4 + 11 × 8 = 92 bars of three beats. The clock plays in all of them except the
// three with EMPTY, where the bass takes its place under the glass.
Stereo castovarTheme() {
    Song song("Castovar theme", 100, 3);
    Part& box = song.part(musicBox(), -5);
    Part& glass = song.part(glassPad(), -12);
    Part& strings = song.part(violins(), -13);
    Part& low = song.part(celli(), -13);
    Part& plucked = song.part(harp(), -11);
    Part& wind = song.part(flute(), -8);
    Part& clock = song.part(tick(), -33);
    Part& bass = song.part(deepBass(), -14);
    // Low note on the first beat, harp on the second and third: the usual step of a waltz. It
    // works on the section opened last. The clock has six characters for the three beats, twice as
    // fine as the other two patterns.
    auto waltz = [&] {
        song.bass(low, "1..", 38);
        song.strum(plucked, 57, ".xo");
        song.beat(clock, "x-o-o-");
    };

    song.section("Bm Gmaj7 Em F#", 0.5);
    song.hold(glass, 59, 3);
    song.beat(clock, "x-o-o-");

    song.section(WALTZ, 0.55);
    song.hold(glass, 59, 3);
    song.beat(clock, "x-o-o-");
    song.play(box, WALTZ_TUNE);
    song.section(WALTZ, 0.65);
    waltz();
    song.play(box, WALTZ_TUNE);

    song.section(WALTZ_TURN, 0.7);
    waltz();
    song.hold(strings, 59, 3);
    song.play(box, WALTZ_TURN_TUNE);
    song.section(WALTZ, 0.7);
    waltz();
    song.hold(strings, 59, 3);
    song.play(box, WALTZ_TUNE);
    // Long notes that neighbouring chords have in common: d5 fits Bm, Bm/A and Gmaj7 and can last
    // for three bars, a#4 belongs to F#, and b4 to both Bm and Em.
    song.play(wind, "d5:3 | ~:3 | d5:3 | a#4:3 | b4:3 | b4:3 | a#4:3 | b4:2 -:1");

    // The first pass leaves the music box alone over glass and bass, the second adds the flute.
    // The box has one note on the last beat of bars two, four and six, then c#, f# and a#, the
    // notes of F#, in bar eight.
    for (bool alone : {true, false}) {
        song.section(EMPTY, 0.5);
        song.hold(glass, 59, 4);
        song.bass(bass, "1--");
        if (!alone) song.play(wind, EMPTY_TUNE, 12);
        song.play(box, "-:3 | -:2 a5:1 | -:3 | -:2 f#5:1 | -:3 | -:2 d5:1 | -:3 | c#5:1 f#5:1 a#5:1");
    }

    song.section(WALTZ, 0.65);
    waltz();
    song.play(wind, WALTZ_TUNE);
    song.hold(strings, 59, 3);
    song.section(WALTZ_TURN, 0.75);
    waltz();
    song.hold(strings, 59, 3);
    song.play(box, WALTZ_TURN_TUNE);
    song.play(wind, WALTZ_TURN_TUNE, -12);

    song.section(EMPTY, 0.5);
    song.hold(glass, 59, 4);
    song.bass(bass, "1--");
    song.play(wind, EMPTY_TUNE, 12);

    song.section(WALTZ, 0.65);
    waltz();
    song.hold(glass, 59, 3);
    song.play(box, WALTZ_TUNE);

    // The music box is down to one note in every second bar. The closing F# leads back to the Bm
    // of the first section.
    song.section("Bm Bm/A Gmaj7 D Em Bm Em F#", 0.45);
    song.hold(glass, 59, 3);
    song.beat(clock, "x-o-o-");
    song.play(box, "f#5:3 | -:3 | b5:3 | -:3 | g5:3 | -:3 | e5:3 | -:3");
    return song.round(BALLROOM, CALM);
}

// ---- Battle.
const char* const ATTACK = "Em Em C D Em G Am B";
// The call comes to rest on b4 over B, the chord that leads to Em. ATTACK can therefore follow
// itself, as it does in both loops below.
const char* const ATTACK_CALL =
    "e4:3 b4:1 | a4:1 g4:1 f#4:2 | g4:3 e4:1 | f#4:4 | e4:3 b4:1 | d5:2 b4:2 | c5:2 b4:1 a4:1 | b4:4";
const char* const CHARGE = "C D Em Em C D G B";
// The last note, d#5, is the third of B and leads to e, and so to the Em with which LURK begins
// after each CHARGE.
const char* const CHARGE_CALL = "g5:2 e5:2 | a5:2 f#5:2 | b5:4 | ~:2 -:2 | c5:2 e5:2 | d5:2 f#5:2 | b5:4 | f#5:2 d#5:2";
const char* const LURK = "Em Em F F Em Em F B";

// Eleven sections of eight bars, 88 in all. Two rounds of ATTACK and CHARGE are parted by the
// quieter LURK, so the force falls to 0.5 before it climbs to 0.95.
Stereo battleMusic() {
    Song song("Battle music", 128, 4);
    Part& drive = song.part(shortBows(), -9);
    Part& pulse = song.part(sequence(), -13);
    Part& horn = song.part(horns(), -5);
    Part& strings = song.part(violins(), -8);
    Part& pad = song.part(warmPad(), -15);
    Part& bass = song.part(deepBass(), -10);
    Part& drum = song.part(bigDrum(), -9);
    Part& small = song.part(midDrum(), -12);
    Part& march = song.part(snare(), -18);
    Part& swell = song.part(cymbal(), -22);
    // Eight steps to a bar. The 2 stands at the end of two groups of three, and two steps are
    // left: 3 + 3 + 2. The big drum marks the same groups with x..x..x. in drums(), so the two
    // patterns should change together.
    const std::string ostinato = "00200200|00200210";
    // Drums for the section opened last. The argument adds the snare, which is kept back in the
    // first ATTACK so that the repeat has something to gain.
    auto drums = [&](bool full) {
        song.beat(drum, "x..x..x.|x..x..oo");
        song.beat(small, "..o..o..|.o..o.xx");
        if (full) song.beat(march, "..x...x.|..x..-x-");
    };

    song.section("Em Em Em Em C C D D", 0.65);
    song.broken(drive, 40, ostinato);
    song.beat(drum, "x.......|x.....o.");
    song.hold(pad, 52);
    song.leadOver(swell, 4);

    // The same chords and call twice. The second pass adds snare and violins, and its cymbal leads
    // over to CHARGE, so it belongs to that pass alone.
    for (bool second : {false, true}) {
        song.section(ATTACK, second ? 0.85 : 0.75);
        song.broken(drive, 40, ostinato);
        song.bass(bass, "1---");
        drums(second);
        song.play(horn, ATTACK_CALL);
        if (second) song.hold(strings, 59);
        if (second) song.leadOver(swell, 4);
    }

    song.section(CHARGE, 0.9);
    song.broken(drive, 40, ostinato);
    // Sixteen steps to the bar against the eight of the ostinato, so this part moves twice as fast
    // over the same chords.
    song.broken(pulse, 52, "0123012301230123");
    song.bass(bass, "1---");
    drums(true);
    song.play(strings, CHARGE_CALL);
    // In the first three bars the horns have only root and fifth, c and g over C, d and a over D.
    // The thirds are left to the violins, which now have a tune instead of held chords.
    song.play(horn, "c4:2 g4:2 | d4:2 a4:2 | e4:2 b4:2 | g4:4 | c4:2 g4:2 | d4:2 a4:2 | g4:2 d5:2 | b4:4");

    song.section(LURK, 0.5);
    song.hold(pad, 52);
    song.broken(pulse, 52, "0.2.0.1.0.2.0.3.");
    song.bass(bass, "1---");
    song.beat(drum, "x.......|......o.");

    // LURK once more, with denser patterns and the bows added. Its last chord, B, and the cymbal
    // both prepare the return of ATTACK.
    song.section(LURK, 0.65);
    song.hold(pad, 52);
    song.broken(pulse, 52, "0120012001200123");
    song.broken(drive, 40, "0..0..0.|0..0.00.");
    song.bass(bass, "1---");
    song.beat(drum, "x..x....|x..x..o.");
    song.beat(small, "......oo|....oooo");
    song.leadOver(swell, 4);

    // Snare and violins are there from the first pass this time, so the second grows by the pulse
    // and by force.
    for (bool second : {false, true}) {
        song.section(ATTACK, second ? 0.95 : 0.85);
        song.broken(drive, 40, ostinato);
        song.bass(bass, "1---");
        song.hold(strings, 59);
        drums(true);
        song.play(horn, ATTACK_CALL);
        if (second) song.broken(pulse, 52, "0123012301230123");
    }

    song.section(CHARGE, 0.95);
    song.broken(drive, 40, ostinato);
    song.broken(pulse, 52, "0123012301230123");
    song.bass(bass, "1---");
    drums(true);
    song.play(strings, CHARGE_CALL);
    song.play(horn, "c4:2 g4:2 | d4:2 a4:2 | e4:2 b4:2 | g4:4 | c4:2 g4:2 | d4:2 a4:2 | g4:2 d5:2 | b4:4");

    song.section(LURK, 0.6);
    song.hold(pad, 52);
    song.broken(pulse, 52, "0.2.0.1.0.2.0.3.");
    song.beat(drum, "x.......|x..x....");
    song.bass(bass, "1---");

    // No tune. Like the opening it ends with two bars of D, which lead to the Em at the start of
    // the loop.
    song.section("Em Em C C Em Em D D", 0.7);
    song.broken(drive, 40, ostinato);
    song.hold(pad, 52);
    song.beat(drum, "x..x....|x..x..o.");
    song.beat(small, "..o..o..|.o..o...");
    return song.round(FIELD, BATTLE);
}

// ---- After a battle: one call each, bright or dark.
enum class Mood { BRIGHT, DARK };

// One section, played once. The call needs a bar of four beats for each entry in the chords, so "D
// G,A D" takes three bars. BRIGHT has more force, a second line of horns and a cymbal; DARK leaves
// the call single, with one drum stroke in two bars.
Stereo ending(const std::string& name, double tempo, const std::string& chords, const std::string& call, Mood mood) {
    const bool bright = mood == Mood::BRIGHT;
    Song song(name, tempo, 4);
    Part& horn = song.part(horns(), -4);
    Part& strings = song.part(violins(), -7);
    Part& low = song.part(celli(), -8);
    Part& drum = song.part(bigDrum(), -9);
    Part& swell = song.part(cymbal(), -20);
    song.section(chords, bright ? 0.9 : 0.65);
    song.hold(strings, bright ? 62 : 57);
    song.bass(low, "1---", 38);
    song.play(horn, call);
    if (bright) {
        song.play(horn, call, -12);
        song.beat(drum, "x.oox.oo|x.......|........");
        song.leadOver(swell, 6);
    } else {
        song.beat(drum, "x...|....|x...|....");
    }
    return song.once(HALL, SCENE);
}

// ---- The themes as scenes of less than a minute, which grow from a solo to the full orchestra.
struct Scene {
    // The list in music() fills these fields by position, so their order matters. Five strings
    // follow each other, and later three instruments: two that change places would still compile
    // and play the wrong music. Each tune needs as many bars as its chords, with the number of
    // beats in bar.
    std::string name;
    double tempo;
    int bar;
    std::string first, firstTune;
    std::string second, secondTune;
    std::string last;
    Instrument solo;
    Instrument full;
    Instrument colour;
    std::string wave;
    std::string drums;
    Room hall;
};

// Three sections of rising force: the solo over pad and broken chords, the second tune with
// strings, choir and drums, and a close without a tune. Only the music and the three instruments
// differ between scenes; the rest of the orchestra is fixed.
Stereo scene(const Scene& scene) {
    Song song(scene.name, scene.tempo, scene.bar);
    Part& solo = song.part(scene.solo, -5);
    // This may be an instrument that also has a part below, such as violins() or choir(true). It
    // still gets a part of its own, so tune and chords stay apart.
    Part& full = song.part(scene.full, -5);
    Part& colour = song.part(scene.colour, -11);
    Part& strings = song.part(violins(), -8);
    Part& pad = song.part(warmPad(), -12);
    Part& low = song.part(celli(), -9);
    Part& bass = song.part(deepBass(), -10);
    Part& voices = song.part(choir(true), -11);
    Part& drum = song.part(bigDrum(), -10);
    Part& swell = song.part(cymbal(), -20);
    // One bass note for a whole bar: "1--" for three beats, "1---" for four, "1-----" for six. The
    // bar must have at least one beat, or the unsigned subtraction wraps round and the string
    // cannot be made.
    const std::string whole = "1" + std::string(std::size_t(scene.bar) - 1, '-');

    song.section(scene.first, 0.55);
    song.hold(pad, 52);
    song.broken(colour, 55, scene.wave);
    song.play(solo, scene.firstTune);
    song.leadOver(swell, scene.bar);

    song.section(scene.second, 0.85);
    song.hold(strings, 57);
    song.hold(voices, 60, 3);
    song.bass(low, whole, 36);
    song.bass(bass, whole);
    song.broken(colour, 55, scene.wave);
    song.play(full, scene.secondTune);
    song.beat(drum, scene.drums);
    song.leadOver(swell, scene.bar);

    song.section(scene.last, 0.9);
    song.hold(strings, 57);
    song.hold(voices, 60, 3);
    song.bass(low, whole, 36);
    song.bass(bass, whole);
    // One stroke in two bars, "x...|...." for four beats. Over the four closing chords it falls on
    // the first and the third bar, and the third is where the final chord arrives, as in "Bb C D
    // D".
    song.beat(drum,
              "x" + std::string(std::size_t(scene.bar) - 1, '.') + "|" + std::string(std::size_t(scene.bar), '.'));
    return song.once(scene.hall, SCENE);
}

}  // namespace

// The flag is true where the function finishes with round() and false where it finishes with
// once(), and the two have to agree. The lambdas capture nothing, so they can be called long after
// this function has returned.
std::vector<Piece> music() {
    return {
        {"BGM_Main_Theme_V001A", true, mainTheme},
        {"BGM_VUR_Theme_V001A", true, vurTheme},
        {"BGM_Zavovovudiv_Theme_V001A", true, zavovovudivTheme},
        {"BGM_Ziriraza_Theme_V001A", true, zirirazaTheme},
        {"BGM_Castovar_Theme_V001A", true, castovarTheme},
        {"BGM_Combat_Music_V001A", true, battleMusic},
        {"STG_Victory_V001A", false,
         [] {
             // G and A share the second bar, two beats each: g5:2 lies over G and e5:2 over A.
             return ending("Victory 1", 112, "D G,A D", "a4:0.5 a4:0.5 d5:2 e5:1 | g5:2 e5:2 | f#5:4", Mood::BRIGHT);
         }},
        {"STG_Victory_V002A", false,
         [] { return ending("Victory 2", 108, "Bb C D", "f4:1 bb4:2 d5:1 | e5:2 g5:2 | f#5:4", Mood::BRIGHT); }},
        {"STG_Victory_V003A", false,
         [] {
             return ending("Victory 3", 118, "F Bb,C F", "c5:0.5 c5:0.5 f5:1 g5:1 a5:1 | d5:2 g5:2 | a5:4",
                           Mood::BRIGHT);
         }},
        {"STG_Victory_V004A", false,
         [] {
             // Four bars, where the other victories have three, so both chords and call have a
             // fourth entry.
             return ending("Victory 4", 104, "G Em,C D G", "d5:1.5 b4:0.5 g4:1 d5:1 | e5:2 g5:2 | f#5:2 a5:2 | g5:4",
                           Mood::BRIGHT);
         }},
        {"STG_Defeat_V001A", false,
         [] { return ending("Defeat 1", 72, "Dm Gm Dm", "a4:1 f4:2 e4:1 | d4:2 bb3:2 | a3:4", Mood::DARK); }},
        {"STG_Defeat_V002A", false,
         [] {
             // This call ends on e4, the root of Em. The other three defeats end on the fifth of
             // their last chord and sound less settled.
             return ending("Defeat 2", 70, "Em C Am Em", "b4:2 g4:2 | e4:2 g4:2 | a4:1 g4:1 e4:2 | e4:4", Mood::DARK);
         }},
        {"STG_Defeat_V003A", false,
         [] { return ending("Defeat 3", 76, "F#m D C#m", "c#5:1 a4:2 f#4:1 | a4:2 f#4:2 | g#4:4", Mood::DARK); }},
        {"STG_Defeat_V004A", false,
         [] { return ending("Defeat 4", 68, "Gm Eb Dm", "d5:2 bb4:2 | g4:2 bb4:2 | a4:4", Mood::DARK); }},
        {"CIN_Main_Theme_V001A", false,
         [] {
             return scene({"Main scene", 80, 4, REACHES, REACHES_CALL, REACHES_HOME, REACHES_ANSWER, "Bb C D D",
                           flute(), horns(), harp(), "01234321", "x...|..o.|x...|o.oo", HALL});
         }},
        {"CIN_VUR_Theme_V001A", false,
         [] {
             return scene({"VUR scene", 88, 4, CHARTER, CHARTER_TUNE, CHARTER_BRIDGE, CHARTER_BRIDGE_TUNE, "C D G G",
                           softLead(), horns(), electricPiano(), "0.23.12.", "x..o..x.|x..o.oo.", FIELD});
         }},
        {"CIN_Zavovovudiv_Theme_V001A", false,
         [] {
             return scene({"Zavovovudiv scene", 69, 3, SONG, SONG_CHANT, SONG_DEAD, SONG_DEAD_CHANT, "G E F#m F#m",
                           reed(), choir(true), harp(), "012321", "x..|..o", CATHEDRAL});
         }},
        {"CIN_Ziriraza_Theme_V001A", false,
         [] {
             // Two pieces of eight bars are joined into one section of sixteen. Chords are joined
             // by a space, tunes by a bar line, without which two bars would run together. The
             // std::string comes first because two plain character pointers cannot be added.
             return scene({"Ziriraza scene", 264, 6, std::string(CLANS_NIGHT) + " " + CLANS,
                           std::string(CLANS_NIGHT_SONG) + " | " + CLANS_DANCE,
                           std::string(CLANS_TOAST) + " " + CLANS_TOAST,
                           std::string(CLANS_TOAST_DANCE) + " | " + CLANS_TOAST_DANCE, "Bb C Dm Dm", horns(),
                           hurdyGurdy(), lute(), "0.2.3.", "x..o..|x..ooo", FORGE});
         }},
        {"CIN_Castovar_Theme_V001A", false,
         [] {
             // WALTZ_TURN stands before WALTZ, so that its a#5 over F# is resolved by the Bm that
             // follows.
             return scene({"Castovar scene", 104, 3, std::string(EMPTY) + " " + WALTZ,
                           std::string(EMPTY_TUNE) + " | " + WALTZ_TUNE, std::string(WALTZ_TURN) + " " + WALTZ,
                           std::string(WALTZ_TURN_TUNE) + " | " + WALTZ_TUNE, "Em F# Bm Bm", musicBox(), violins(),
                           harp(), ".2.3.2", "x..|...|o..|...", BALLROOM});
         }},
    };
}

}  // namespace sound
