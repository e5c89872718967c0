/*
 * Builds a catalogue of sound effects that are computed when their function is called, not when
 * they are listed. A recipe makes mono layers from tones, noise and rumble, shapes them with
 * curves over time, weighs them in mixed() and delays them with late(). Nearly all recipes end in
 * placed(), which adds reverb and sets the level; the ambience is a stereo loop and does this
 * itself. A recipe with a Random draws from it in sequence, so adding or moving one draw changes
 * the random values that follow.
 */
#include "pack/sound/Effects.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "pack/sound/Space.h"
#include "pack/sound/Synth.h"

namespace sound {

namespace {

const Timbre& SINE = Timbre::sine();
const Timbre& TRIANGLE = Timbre::triangle();
const Timbre& SQUARE = Timbre::square();
const Timbre& SAW = Timbre::saw();

// A level that rises over `in`, holds, and falls over `out` (seconds).
Curve swell(double in, double hold, double out) {
    return [=](double t) {
        // The lower of two ramps wins: t / in going up, and a fall that starts at in + hold. For
        // swell(0.05, 0.8, 0.45) the level is 0.35 at 0.025 s and 0 from 1.3 s on. The clamp must
        // come before the power, as a negative base would give NaN. Neither `in` nor `out` may be
        // 0.
        double level = std::min(1 - (t - in - hold) / out, t / in);
        return std::pow(std::clamp(level, 0.0, 1.0), 1.5);
    };
}

// The lambda copies both curves, so the product stays valid after temporaries passed as arguments
// are gone.
Curve times(const Curve& a, const Curve& b) {
    return [=](double t) { return a(t) * b(t); };
}

// Swings around `middle` by the fraction `depth`, `rate` times a second: wobble(2400, 0.35, 13)
// runs between 1560 and 3240. It serves for pitches, filter frequencies and levels alike.
Curve wobble(double middle, double depth, double rate) {
    return [=](double t) { return middle * (1 + depth * std::sin(2 * std::numbers::pi * rate * t)); };
}

// Crackling sparks: `sparks` short bursts of noise a second.
Signal crackle(double seconds, Random& random, double sparks, const Curve& strength) {
    Signal out(samples(seconds));
    // The number of sparks is rounded down: 1.3 s at 70 a second makes 91. They are scattered at
    // random and may overlap.
    for (int i = 0; i < int(seconds * sparks); ++i) {
        double at = random.real(0, seconds);
        Signal spark = filtered(noise(0.03, random, strike(0.0005, random.real(0.004, 0.025))), Pass::BAND,
                                steady(random.real(1500, 6000)), 1.5);
        int start = samples(at);
        // A spark that starts near the end is cut off there, so the result keeps the requested
        // length.
        for (int k = 0; k < int(spark.size()) && start + k < int(out.size()); ++k) out[start + k] += spark[k];
    }
    // The strength acts on the sum, so sparks follow the level of the whole effect and not one of
    // their own.
    return shaped(out, strength);
}

// A heavy blow: a deep tone that falls in pitch.
Signal thump(double from, double to, double seconds) {
    // The slide in pitch gets 45 per cent of the length, or 0.225 s for thump(170, 48, 0.5). The
    // decay gets 1.1 times the length, a little more than the tone itself.
    return tone(SINE, seconds, slide(from, to, seconds * 0.45), strike(0.003, seconds * 1.1));
}

// The partials are not whole multiples of the pitch, so they ring like metal instead of merging
// into one musical note. Higher ones are weaker and are given less time.
Signal metal(double pitch, double seconds) {
    return struck({{1, 0.6, seconds},
                   {1.53, 0.5, seconds * 0.8},
                   {2.37, 0.45, seconds * 0.6},
                   {3.18, 0.3, seconds * 0.5},
                   {4.41, 0.25, seconds * 0.35},
                   {6.07, 0.15, seconds * 0.2}},
                  pitch, seconds);
}

// Finishes an effect: adds reverb (`space`), and brings its loudest moment to `decibels`.
Stereo placed(const Signal& dry, double decibels, double space = 0.18, double seconds = 0.9) {
    // The high-pass at 28 Hz comes first, so that rumble too deep to hear does not count when the
    // level is measured.
    Stereo sound{filtered(dry, Pass::HIGH, steady(28))};
    if (space > 0) {
        // The tail of the reverb needs room after the dry sound, so the sound is lengthened before
        // the reverb is mixed in.
        sound.lengthen(seconds);
        sound.add(reverb(sound, {seconds, 5500, 0.008}), 0, space);
    }
    // The gain is the target minus the measured value: a sound at -22 with target -15 is raised by
    // 7 dB. Measuring after the reverb includes its share, and trimming follows at the final
    // level.
    amplify(sound, decibels - loudestMoment(sound));
    sound.trim(0.0015);
    return sound;
}

// Target levels in decibels for placed(), from loudest to softest. Recipes shift them by a few
// decibels, as in SHOT + 3 for -12, so changing one constant moves its whole group and keeps the
// balance within it.
constexpr double BLAST = -10;
constexpr double SHOT = -15;
constexpr double MACHINE = -17;
constexpr double SIGN = -20;
constexpr double TOUCH = -23;

// ---- Weapons

Stereo pulseLaser() {
    // The sine runs about an octave below the square wave and gives the thin pulse some weight.
    Signal pulse = tone(SQUARE, 0.13, slide(1650, 430, 0.09), strike(0.002, 0.13));
    Signal body = tone(SINE, 0.13, slide(820, 210, 0.09), strike(0.002, 0.14));
    Signal one = filtered(mixed({{0.45, pulse}, {0.8, body}}), Pass::LOW, slide(6500, 1400, 0.1));
    // One shot is computed and used three times, 85 ms apart and weaker each time. A shot lasts
    // 130 ms, so the next begins before the last has ended.
    return placed(mixed({{1, one}, {0.85, late(0.085, one)}, {0.7, late(0.17, one)}}), SHOT);
}

Stereo disintegrationRay(Random& random) {
    // Rise, hold and fall add up to 1.3 s, the length of the layers below. If one is changed, the
    // others must follow, or the sound is cut off or ends in silence.
    Curve level = swell(0.05, 0.8, 0.45);
    // 168.6 is slightly more than a fifth above 112: the third harmonic of the lower tone (336)
    // and the second of the upper (337.2) beat slowly against each other.
    Signal hum = mixed(
        {{0.5, tone(SAW, 1.3, wobble(112, 0.01, 7), level)}, {0.5, tone(SAW, 1.3, wobble(168.6, 0.012, 9), level)}});
    Signal edge = ringing(hum, slide(900, 520, 1.3));
    Signal beam = filtered(mixed({{1, hum}, {0.8, edge}}), Pass::LOW, wobble(2400, 0.35, 13));
    return placed(mixed({{1, beam}, {0.5, crackle(1.3, random, 70, level)}}), SHOT);
}

Stereo gravitonBeam(Random& random) {
    Curve level = swell(0.12, 0.7, 0.6);
    // The sine takes its phase from 5t + 3t², so its rate is the derivative, 5 + 6t: the pitch
    // sways between 62 and 94 Hz, 5 times a second at first and about 13.5 times at the end.
    Signal deep = tone(
        TRIANGLE, 1.42, [](double t) { return 78 + 16 * std::sin(2 * std::numbers::pi * (5 * t + 3 * t * t)); }, level);
    // Pitch and level swing at the same 11 Hz, so the tone is loudest when it is highest. The
    // level runs from 0.07 to 0.63.
    Signal above = tone(SINE, 1.42, wobble(312, 0.05, 11), times(level, wobble(0.35, 0.8, 11)));
    Signal air = filtered(noise(1.42, random, level), Pass::BAND, wobble(520, 0.5, 5), 2.5);
    return placed(mixed({{1, deep}, {0.6, above}, {0.5, air}}), SHOT, 0.25);
}

Stereo particleBlaster(Random& random) {
    // The tone and the noise band both sweep down within 0.12 s, so they are heard as one event.
    Signal zap = tone(TRIANGLE, 0.28, slide(980, 130, 0.12), strike(0.001, 0.26));
    Signal spit = filtered(noise(0.16, random, strike(0.001, 0.12)), Pass::BAND, slide(3800, 700, 0.12), 0.9);
    return placed(mixed({{0.9, zap}, {0.9, spit}, {0.6, thump(190, 70, 0.25)}}), SHOT);
}

Stereo strikeCannon(Random& random) {
    Signal blast = filtered(noise(0.4, random, strike(0.001, 0.32)), Pass::LOW, slide(3600, 350, 0.25));
    // The parts are mixed before driven(), so that it works on their sum and binds blow, blast and
    // metal together.
    return placed(driven(mixed({{1, thump(170, 48, 0.5)}, {1.1, blast}, {0.22, metal(340, 0.35)}}), 1.6), SHOT + 1, 0.3,
                  1.2);
}

Stereo railgun(Random& random) {
    Signal load = tone(SINE, 0.09, slide(900, 5200, 0.09), line(0.05, 0.35, 0.09));
    Signal crack = filtered(noise(0.05, random, strike(0.0004, 0.04)), Pass::HIGH, steady(1200));
    Signal tear = filtered(noise(0.6, random, strike(0.004, 0.55)), Pass::BAND, slide(5200, 600, 0.4), 1.6);
    Signal shot = mixed({{1.3, crack}, {1, tear}, {1, thump(230, 52, 0.35)}});
    // The loading tone lasts 90 ms and the shot enters at 85 ms: the short overlap leaves no gap
    // before the crack.
    return placed(mixed({{0.5, load}, {1, late(0.085, shot)}}), SHOT + 1, 0.28, 1.3);
}

// A building block for missiles and drones, returned dry so that the caller can mix and place it.
// `seconds` must be above 0.18: rise and hold take that much, and the fall gets the rest, 0.42 s
// of 0.6.
Signal launch(Random& random, double low, double high, double seconds) {
    Curve level = swell(0.06, 0.12, seconds - 0.18);
    Signal jet = filtered(noise(seconds, random, level), Pass::BAND, slide(low, high, seconds * 0.5), 0.9);
    return mixed({{1, jet}, {0.6, thump(140, 60, 0.25)}});
}

Stereo plasmaMissile(Random& random) {
    // The middle pitch sinks from 420 to 276 Hz over 0.8 s, while a fast warble of 60 Hz either
    // way runs 26 times a second.
    Signal glow = tone(
        TRIANGLE, 0.8, [](double t) { return 420 - 180 * t + 60 * std::sin(2 * std::numbers::pi * 26 * t); },
        swell(0.03, 0.1, 0.65));
    return placed(mixed({{1, launch(random, 500, 2100, 0.85)}, {0.45, glow}}), SHOT);
}

Stereo antimatterTorpedo(Random& random) {
    Curve level = swell(0.02, 0.2, 0.85);
    // The two voices lie about a fifth apart. Their levels tremble at 17 and 19 Hz, so the tremors
    // drift in and out of step twice a second.
    Signal song = mixed({{0.5, tone(SINE, 1.07, slide(520, 240, 1), times(level, wobble(0.7, 0.4, 17)))},
                         {0.4, tone(SINE, 1.07, slide(779, 358, 1), times(level, wobble(0.7, 0.4, 19)))}});
    return placed(mixed({{1, song}, {1, thump(130, 38, 0.7)}, {0.35, launch(random, 300, 900, 0.9)}}), SHOT, 0.3, 1.2);
}

Stereo gravitonBomb(Random& random) {
    // Grows from 0 to 1 at 0.35 s, with just 0.18 at half time, so the swell seems to rush in. It
    // has no upper limit; the layers that use it are 0.35 s long and stop there.
    Curve pull = [](double t) { return std::pow(t / 0.35, 2.5); };
    Signal inward = mixed({{0.5, tone(SINE, 0.35, slide(90, 420, 0.35), pull)},
                           {0.7, filtered(noise(0.35, random, pull), Pass::BAND, slide(250, 1600, 0.35), 1.4)}});
    Signal drop = mixed(
        {{1.3, thump(150, 32, 1.1)}, {0.5, filtered(rumble(0.9, random, strike(0.005, 0.9)), Pass::LOW, steady(400))}});
    // The drop is delayed by the length of the inward pull and so strikes the moment the pull is
    // at its peak and stops.
    return placed(mixed({{0.8, inward}, {1, late(0.35, drop)}}), SHOT + 2, 0.25, 1.2);
}

Stereo missileBattery(Random& random) {
    std::vector<std::pair<double, Signal>> all;
    for (int i = 0; i < 4; ++i)
        all.emplace_back(1 - 0.12 * i, late(0.1 * i, launch(random, 600 + 90 * i, 1900 + 150 * i, 0.6)));
    return placed(mixed(all), SHOT, 0.22);
}

// A weapon that charges: higher, faster and brighter until it stops abruptly.
Stereo charge(Random& random, double from, double to, double slowest, double fastest) {
    constexpr double SECONDS = 2;
    // Climbs to full level at 2 s, passing 0.41 at half time, and then drops to 0 within 0.15 s.
    // This is why the layers last 2.15 s.
    Curve rise = [](double t) {
        return std::pow(std::min(t / SECONDS, 1.0), 1.3) * std::clamp((2.15 - t) / 0.15, 0.0, 1.0);
    };
    Curve beat = [=](double t) {
        // The phase is the integral of a rate that grows evenly from `slowest` to `fastest`. For 7
        // and 30 the rate is 7 + 11.5t, which gives 30 at 2 s; multiplying the momentary rate by t
        // would make it rise too fast.
        double turns = slowest * t + (fastest - slowest) * t * t / (2 * SECONDS);
        return 0.65 + 0.35 * std::sin(2 * std::numbers::pi * turns);
    };
    Curve level = times(rise, beat);
    // The two saws differ by 0.6 per cent, so they beat faster as the pitch climbs: 0.4 times a
    // second at 70 Hz, twice at 330 Hz. The sine an octave below follows `rise` without the beat
    // and holds the sound together between pulses.
    Signal power = mixed({{0.4, tone(SAW, 2.15, slide(from, to, SECONDS), level)},
                          {0.4, tone(SAW, 2.15, slide(from * 1.006, to * 1.006, SECONDS), level)},
                          {0.5, tone(SINE, 2.15, slide(from / 2, to / 2, SECONDS), rise)}});
    Signal air = filtered(noise(2.15, random, rise), Pass::BAND, slide(700, 4200, SECONDS), 1.5);
    return placed(mixed({{1, filtered(power, Pass::LOW, slide(400, 3800, SECONDS))}, {0.25, air}}), SHOT - 1, 0.2);
}

Stereo fusionBeam(Random& random) {
    Curve level = swell(0.015, 0.95, 0.75);
    // The pitches are close to 1 : 2 : 3 but not exact, and wobble at different rates, so the roar
    // stays in motion instead of locking into one tone.
    Signal roar = mixed({{0.5, tone(SAW, 1.72, wobble(55, 0.008, 6), level)},
                         {0.4, tone(SAW, 1.72, wobble(110.6, 0.01, 8), level)},
                         {0.3, tone(SAW, 1.72, wobble(165.3, 0.01, 11), level)}});
    Signal fire = filtered(noise(1.72, random, level), Pass::BAND, wobble(1100, 0.3, 9), 0.8);
    Signal beam = driven(mixed({{1.2, filtered(roar, Pass::LOW, slide(5200, 1400, 1.5))}, {0.7, fire}}), 1.8);
    // The thump joins after driven(), so it does not change how the beam is distorted.
    return placed(mixed({{0.8, beam}, {1, thump(120, 36, 0.8)}}), SHOT + 3, 0.3, 1.4);
}

Stereo gravitonPulse(Random& random) {
    // Noise passes through a resonance whose pitch falls from 420 to 70 Hz, alongside the falling
    // thump.
    Signal ring = ringing(filtered(noise(0.9, random, strike(0.004, 0.9)), Pass::LOW, slide(2600, 200, 0.7)),
                          slide(420, 70, 0.8));
    return placed(mixed({{1.2, thump(240, 36, 1)}, {0.8, ring}}), SHOT + 2, 0.3, 1.3);
}

Stereo gravitonWave(Random& random) {
    Signal wave = filtered(rumble(1.9, random, swell(0.08, 0.25, 1.5)), Pass::BAND, slide(1300, 90, 1.6), 0.8);
    Signal glass = ringing(tone(TRIANGLE, 1.6, slide(600, 150, 1.5), strike(0.01, 1.5)), wobble(95, 0.2, 3));
    // At -11 dB this has the highest target of all the weapons, and with 1.8 s the longest reverb
    // among them.
    return placed(mixed({{1.3, thump(130, 30, 1.4)}, {1.2, wave}, {0.3, glass}}), BLAST - 1, 0.35, 1.8);
}

Stereo drones(Random& random, double pitch, int count) {
    std::vector<std::pair<double, Signal>> all;
    for (int i = 0; i < count; ++i) {
        // Each drone gets its own pitch, from 8 per cent below to 10 per cent above the given one.
        // Motor and jet both derive from it: at 200 Hz the motor climbs to 520 and the jet sweeps
        // from 600 to 1400.
        double own = pitch * random.real(0.92, 1.1);
        Signal motor = filtered(tone(SAW, 0.7, slide(own, own * 2.6, 0.5), swell(0.08, 0.12, 0.5)), Pass::LOW,
                                slide(900, 3000, 0.4));
        all.emplace_back(0.7, late(0.13 * i, mixed({{0.7, motor}, {0.4, launch(random, own * 3, own * 7, 0.6)}})));
    }
    return placed(mixed(all), SHOT - 1, 0.2);
}

Stereo droneBay(Random& random) {
    Signal rail = filtered(noise(0.6, random, swell(0.05, 0.4, 0.15)), Pass::BAND, wobble(900, 0.3, 31), 2.5);
    Signal motor = filtered(tone(SAW, 0.6, slide(70, 120, 0.5), swell(0.05, 0.4, 0.15)), Pass::LOW, steady(700));
    Signal stop = mixed({{1, thump(150, 60, 0.25)}, {0.5, metal(280, 0.4)}});
    // The layers tell a sequence: rail and motor run for 0.6 s, the stop strikes at 0.58 s just
    // before they end, and the drone leaves at 0.7 s.
    return placed(
        mixed({{0.4, rail}, {0.6, motor}, {0.9, late(0.58, stop)}, {0.5, late(0.7, launch(random, 500, 1500, 0.6))}}),
        SHOT - 1, 0.3, 1.1);
}

Stereo droneBeam(Random& random) {
    Signal zip = tone(TRIANGLE, 0.15, slide(2300, 900, 0.11), strike(0.002, 0.16));
    // At -19 dB this is the softest target among the weapons, and its reverb is the shortest.
    return placed(
        mixed({{1, zip}, {0.25, filtered(noise(0.08, random, strike(0.001, 0.06)), Pass::HIGH, steady(3500))}}),
        SHOT - 4, 0.15, 0.6);
}

Stereo photonBurst(Random& random) {
    Signal light;
    for (double ratio : {1.0, 1.5, 2.25, 3.0}) {
        // Higher rays are weaker and decay sooner: ratio 2.25 gets level 0.22 and 0.43 s, against
        // 0.5 and 0.65 s for the lowest. `light` starts empty and collects one ray on each pass.
        Signal ray = tone(SINE, 0.7, slide(760 * ratio, 330 * ratio, 0.5), strike(0.004, 0.65 / std::sqrt(ratio)));
        light = mixed({{1, light}, {0.5 / ratio, ray}});
    }
    Signal flash = filtered(noise(0.3, random, strike(0.001, 0.25)), Pass::BAND, slide(5200, 1200, 0.25), 0.8);
    return placed(mixed({{1, light}, {0.6, flash}, {0.7, thump(160, 60, 0.3)}}), SHOT, 0.3);
}

Stereo disintegratorArc(Random& random) {
    Curve level = swell(0.01, 0.35, 0.4);
    // Pitch wobbles 23 times a second and level 47 times. The rates share no simple ratio, so the
    // buzz sounds ragged.
    Signal buzz =
        filtered(tone(SAW, 0.76, wobble(97, 0.06, 23), times(level, wobble(0.7, 0.5, 47))), Pass::LOW, steady(2600));
    return placed(driven(mixed({{0.7, buzz}, {1.3, crackle(0.76, random, 160, level)}}), 1.5), SHOT, 0.2);
}

Stereo kineticPulse(Random& random) {
    Signal push = filtered(rumble(0.6, random, strike(0.01, 0.55)), Pass::LOW, slide(2400, 180, 0.45));
    // A second, lower thump follows after 0.12 s, like an echo of the push.
    return placed(mixed({{1, thump(210, 44, 0.5)}, {1.2, push}, {0.5, late(0.12, thump(170, 44, 0.4))}}), SHOT + 1,
                  0.25);
}

Stereo deflector(Random& random) {
    Signal plate = struck({{1, 0.8, 0.7}, {1.41, 0.5, 0.6}, {2.1, 0.3, 0.4}, {3.7, 0.2, 0.2}}, 392, 0.8);
    Signal field = tone(TRIANGLE, 0.6, slide(180, 380, 0.3), strike(0.02, 0.6));
    Signal air = filtered(noise(0.4, random, strike(0.01, 0.35)), Pass::BAND, slide(900, 2600, 0.3), 2);
    return placed(mixed({{0.7, plate}, {0.6, field}, {0.4, air}}), SHOT - 1, 0.3);
}

Stereo antiMissile(Random& random) {
    std::vector<std::pair<double, Signal>> all;
    for (int i = 0; i < 6; ++i) {
        // Built inside the loop so that every shot has fresh noise. With the random level below,
        // the six shots, 55 ms apart, do not sound like one repeated sample.
        Signal shot = mixed({{1, filtered(noise(0.05, random, strike(0.0006, 0.04)), Pass::BAND, steady(1900), 0.7)},
                             {0.7, thump(260, 110, 0.06)}});
        all.emplace_back(random.real(0.8, 1), late(0.055 * i, shot));
    }
    return placed(mixed(all), SHOT - 1, 0.2, 0.7);
}

Stereo distortionWeb(Random& random) {
    Signal threads;
    for (double pitch : {311.0, 329.6, 466.0, 622.0}) {
        // The phase is drawn once, when the lambda is made, and not at every call, so the curve
        // stays smooth and each thread has its own. The factor (1 + t) widens the bend from 5 per
        // cent at the start to about 10 at the end.
        Curve bent = [=, phase = random.real(0, 6)](double t) {
            return pitch * (1 + 0.05 * std::sin(phase + 9 * t) * (1 + t));
        };
        threads = mixed({{1, threads}, {0.35, tone(TRIANGLE, 1.1, bent, swell(0.06, 0.25, 0.8))}});
    }
    return placed(
        mixed({{1, threads},
               {0.4, filtered(noise(1.1, random, swell(0.1, 0.3, 0.7)), Pass::BAND, wobble(1500, 0.5, 4), 3)}}),
        SHOT - 1, 0.4, 1.4);
}

// ---- Shields and force fields

Stereo field(Random& random, double from, double to, double seconds, double decibels) {
    // Rise, hold and fall add up to seconds + 0.05, which is the length given to the tones below.
    Curve level = swell(0.05, seconds * 0.45, seconds * 0.55);
    Signal hum = mixed({{0.4, tone(SAW, seconds + 0.05, slide(from, to, seconds * 0.7), level)},
                        {0.4, tone(SAW, seconds + 0.05, slide(from * 1.5, to * 1.5, seconds * 0.7), level)},
                        {0.6, tone(SINE, seconds + 0.05, slide(from / 2, to / 2, seconds * 0.7), level)}});
    // The filter follows the direction of the pitch. For shields going up, 130 to 390, it opens
    // from 390 to 1755 Hz; going down, 370 to 90, it closes from 1110 to 405. One recipe thus
    // serves both.
    Signal opened = filtered(hum, Pass::LOW, slide(from * 3, to * 4.5, seconds * 0.7), 1.1);
    Signal air = filtered(noise(seconds, random, level), Pass::BAND, slide(from * 5, to * 5, seconds * 0.7), 2);
    return placed(mixed({{1, opened}, {0.3, air}}), decibels, 0.3, 1.1);
}

Stereo shieldHit(Random& random, double pitch) {
    // The pitch trembles by up to 12 per cent, 38 times a second, and the tremor dies away: after
    // 0.25 s a tenth of it is left, and the skin comes to rest on `pitch`.
    Signal skin = tone(
        TRIANGLE, 0.5,
        [=](double t) { return pitch * (1 + 0.12 * std::exp(-t * 9) * std::sin(2 * std::numbers::pi * 38 * t)); },
        strike(0.003, 0.5));
    Signal hiss = filtered(noise(0.35, random, strike(0.002, 0.3)), Pass::BAND, slide(3400, 900, 0.25), 1.2);
    return placed(mixed({{0.9, skin}, {0.7, hiss}, {0.5, thump(180, 80, 0.2)}}), MACHINE, 0.25);
}

// ---- Engines: from the whine of a small engine to the thunder of a large one.

Stereo engine(Random& random, double size, double seconds) {
    Curve level = swell(0.12 + 0.15 * size, seconds * 0.3, seconds * 0.6);
    // `size` runs from 0 to 1, and pitch falls by equal ratios for equal steps: 190 Hz at 0, 89 at
    // 0.5 and 42 at 1.
    double pitch = 190 * std::pow(0.22, size);
    Signal motor = mixed({{0.5, tone(SAW, seconds, slide(pitch * 0.7, pitch * 1.35, seconds * 0.6), level)},
                          {0.4, tone(SAW, seconds, slide(pitch * 1.06, pitch * 2.04, seconds * 0.6), level)}});
    // The whine fades with size, from 0.4 down to 0.15, while the thunder's weight of 1.2 * size
    // below grows from nothing. The balance between them makes an engine sound small or large.
    Signal whine =
        tone(SINE, seconds, slide(pitch * 4, pitch * 7.5, seconds * 0.6), times(level, steady(0.4 - 0.25 * size)));
    // The band sinks as engines grow: 500 to 1900 Hz at size 0, but 220 to 600 at size 1.
    Signal jet = filtered(noise(seconds, random, level), Pass::BAND,
                          slide(500 - 280 * size, 1900 - 1300 * size, seconds * 0.5), 0.6);
    Signal thunder = filtered(rumble(seconds, random, level), Pass::LOW, steady(260));
    return placed(mixed({{0.5, filtered(motor, Pass::LOW, slide(500, 1800 - 900 * size, seconds * 0.5))},
                         {0.35, whine},
                         {0.9, jet},
                         {1.2 * size, thunder}}),
                  MACHINE, 0.2, 1.1);
}

// ---- Hits and explosions

Stereo mediumHit(Random& random) {
    Signal blow = filtered(noise(0.2, random, strike(0.0008, 0.16)), Pass::LOW, slide(4200, 600, 0.12));
    // Dull noise, a short thump and a little metal: the ring of the hull is kept weak, so that the
    // hit stays softer in character than a shot.
    return placed(mixed({{1, blow}, {0.9, thump(190, 62, 0.3)}, {0.3, metal(410, 0.4)}}), SHOT - 1, 0.25);
}

// First the crack, then the fireball, then falling debris.
Stereo explosion(Random& random, double size, double debris) {
    // Size 0.5 gives 1.85 s. The other lengths, sweeps and levels here derive from this and from
    // `size`, so one number scales the whole explosion.
    double seconds = 0.9 + 1.9 * size;
    Signal crack = filtered(noise(0.08, random, strike(0.0005, 0.06)), Pass::HIGH, steady(700));
    Signal fire = filtered(noise(seconds, random, strike(0.006, seconds)), Pass::LOW,
                           slide(4800 - 1800 * size, 130, seconds * 0.8));
    Signal deep = filtered(rumble(seconds, random, times(strike(0.02, seconds * 1.1), wobble(0.8, 0.25, 7))), Pass::LOW,
                           slide(700, 90, seconds));
    std::vector<std::pair<double, Signal>> all{
        {0.8, crack}, {1, fire}, {1.5, deep}, {1.2, thump(150 - 50 * size, 42 - 14 * size, 0.5 + 0.9 * size)}};
    // Rounded down: a large building with debris 1.8 drops 25 pieces, a small ship with 0.5 just
    // 2, and 0 gives none.
    int pieces = int(debris * (5 + 9 * size));
    for (int i = 0; i < pieces; ++i) {
        double at = random.real(0.1, seconds * 0.7);
        // Later pieces are softer: the weight sinks from just under 0.1 to 0.03 at the latest
        // possible moment, 70 per cent of the length.
        all.emplace_back(0.10 * (1 - at / seconds), late(at, metal(random.real(260, 900), random.real(0.1, 0.4))));
    }
    // Large explosions get a second, duller burst after 0.28 s.
    if (size > 0.6)
        all.emplace_back(0.7, late(0.28, filtered(noise(seconds * 0.7, random, strike(0.01, seconds * 0.6)), Pass::LOW,
                                                  slide(2200, 120, seconds * 0.5))));
    // The target rises with size, from -13.6 dB for the small ship to -10 for the large building,
    // and so does the length of the reverb.
    return placed(driven(mixed(all), 1.5), BLAST - 4 + 4 * size, 0.3, 1 + size);
}

// ---- Building

// The client plays this sound once, when the construction beam starts to descend. It lasts about as long as the
// descent.
Stereo constructionStart(Random& random) {
    constexpr double SECONDS = 1.6;
    // Adds up to SECONDS: 0.15 + 1.1 + 0.35. Keep the sum equal if the length changes.
    Curve level = swell(0.15, 1.1, 0.35);
    // The triangle falls by an octave while the quieter saw climbs from 82 to 110 Hz, so the beam
    // seems to close in from both sides.
    Signal beam = mixed({{0.5, tone(TRIANGLE, SECONDS, slide(330, 165, SECONDS), times(level, wobble(0.75, 0.3, 9)))},
                         {0.3, tone(SAW, SECONDS, slide(82, 110, SECONDS), level)}});
    std::vector<std::pair<double, Signal>> all{{0.8, filtered(beam, Pass::LOW, steady(1300))},
                                               {0.5, crackle(SECONDS, random, 45, swell(0.6, 0.5, 0.5))}};
    // Four clinks at 0.5, 0.71, 0.92 and 1.13 s, each 40 Hz higher than the last, before the thump
    // at 1.5 s.
    for (int i = 0; i < 4; ++i) all.emplace_back(0.22, late(0.5 + 0.21 * i, metal(520 + 40 * i, 0.1)));
    all.emplace_back(0.8, late(1.5, thump(140, 60, 0.25)));
    return placed(mixed(all), MACHINE, 0.25);
}

Stereo constructionComplete(Random& random) {
    Signal lock = mixed({{1, thump(170, 70, 0.22)},
                         {0.4, metal(360, 0.3)},
                         {0.4, filtered(noise(0.15, random, strike(0.001, 0.1)), Pass::LOW, steady(2500))}});
    // The chime waits 0.16 s, so that the lock's impact does not cover its first note. The two
    // notes are a fifth apart.
    return placed(mixed({{0.8, lock}, {0.55, late(0.16, chime({523.25, 783.99}, 0.12, 0.8))}}), MACHINE, 0.3, 1.2);
}

// ---- Interface: soft, short and low, as players hear them all the time.

Stereo touch(double pitch, double seconds, double decibels) {
    // The tap starts a quarter higher and settles in the first 30 per cent: for 880 Hz and 45 ms
    // it drops from 1100 Hz in 13.5 ms, too quick to hear as a melody.
    Signal tap = tone(SINE, seconds, slide(pitch * 1.25, pitch, seconds * 0.3), strike(0.0015, seconds * 0.9));
    // The partials are given as finished pitches, hence the base of 1, where metal() passes ratios
    // and a pitch.
    Signal edge = struck({{pitch * 3.1, 0.25, seconds * 0.3}, {pitch * 4.7, 0.12, seconds * 0.2}}, 1, seconds);
    return placed(mixed({{1, tap}, {0.5, edge}}), decibels, 0.08, 0.35);
}

Stereo window(Random& random, bool opens) {
    double low = 420;
    double high = 1500;
    // Opening and closing share one recipe with the sweeps reversed, so the two are heard as a
    // pair.
    Signal air = filtered(noise(0.26, random, swell(0.07, 0.02, 0.17)), Pass::BAND,
                          opens ? slide(low, high, 0.2) : slide(high, low, 0.2), 1.3);
    Signal glass = tone(SINE, 0.26, opens ? slide(392, 587, 0.12) : slide(587, 392, 0.12), strike(0.01, 0.26));
    return placed(mixed({{1, air}, {0.35, glass}}), TOUCH + 2, 0.15, 0.6);
}

Stereo wrong() {
    Signal low = filtered(tone(SQUARE, 0.13, steady(164.8), swell(0.008, 0.09, 0.03)), Pass::LOW, steady(900));
    // The second note is a minor third lower and starts at 0.15 s, 20 ms after the first has
    // ended. The low-pass takes the harsh edge off the square waves.
    Signal lower = filtered(tone(SQUARE, 0.22, steady(138.6), swell(0.008, 0.12, 0.09)), Pass::LOW, steady(800));
    return placed(mixed({{1, low}, {1, late(0.15, lower)}}), SIGN, 0.1, 0.5);
}

Stereo palladium(Random& random) {
    Signal crystals = chime({1046.5, 1318.5, 1568, 2093, 2637}, 0.065, 1.1);
    Signal dust = filtered(noise(0.8, random, swell(0.1, 0.1, 0.6)), Pass::BAND, slide(5000, 8000, 0.6), 3);
    // The extra chime lies an octave below the first crystal and gives the bright notes a
    // foundation.
    return placed(mixed({{0.7, crystals}, {0.2, dust}, {0.3, chime({523.25}, 0, 1)}}), SIGN, 0.4, 1.6);
}

// ---- The world

Stereo transgate(Random& random) {
    // Rises with the square of time to full level at 1.3 s, then falls to 0 at 1.5 s. The leap
    // below enters at 1.35 s, while the opening fades, so there is no hole between them.
    Curve rise = [](double t) { return std::pow(std::min(t / 1.3, 1.0), 2.0) * std::clamp((1.5 - t) / 0.2, 0.0, 1.0); };
    Signal opening = mixed({{0.4, tone(SAW, 1.5, slide(60, 260, 1.4), rise)},
                            {0.4, tone(SAW, 1.5, slide(60.7, 262, 1.4), rise)},
                            {0.5, filtered(noise(1.5, random, rise), Pass::BAND, slide(300, 3200, 1.4), 1.2)}});
    Signal leap = mixed({{1.2, thump(160, 30, 1.2)},
                         {1, filtered(noise(1.9, random, strike(0.01, 1.8)), Pass::BAND, slide(3600, 160, 1.5), 0.8)},
                         {0.4, tone(TRIANGLE, 1.6, slide(880, 110, 1.4), strike(0.01, 1.5))}});
    return placed(mixed({{1, filtered(opening, Pass::LOW, slide(500, 5000, 1.4))}, {1, late(1.35, leap)}}), SHOT + 2,
                  0.45, 2.4);
}

Stereo alarm() {
    Signal horn;
    for (int i = 0; i < 3; ++i) {
        // A call lasts 0.03 + 0.42 + 0.12 = 0.57 s and a new one starts every 0.72 s, which leaves
        // a pause of 0.15 s.
        Curve level = swell(0.03, 0.42, 0.12);
        Curve pitch = slide(466, 622, 0.4);
        // The saw runs 0.5 per cent above the square wave, about 3 Hz at the top, which makes the
        // horn sound rough and thick. The lambda holds its own copy of `pitch`.
        Signal call = mixed({{0.5, tone(SQUARE, 0.57, pitch, level)},
                             {0.5, tone(
                                       SAW, 0.57, [=](double t) { return pitch(t) * 1.005; }, level)}});
        horn = mixed({{1, horn}, {1, late(0.72 * i, filtered(call, Pass::BAND, steady(1100), 0.6))}});
    }
    return placed(horn, SHOT, 0.3, 1.1);
}

Stereo cargo(Random& random) {
    Signal beam = tone(TRIANGLE, 0.55, slide(240, 620, 0.5), times(swell(0.08, 0.3, 0.17), wobble(0.7, 0.4, 24)));
    Signal box = mixed({{1, thump(160, 70, 0.2)},
                        {0.35, metal(450, 0.2)},
                        {0.4, filtered(noise(0.1, random, strike(0.001, 0.07)), Pass::LOW, steady(2000))}});
    // The beam lasts 0.55 s; the box lands at 0.5 s, just before it ends, and the chime confirms
    // at 0.62 s.
    return placed(mixed({{0.5, beam}, {0.9, late(0.5, box)}, {0.35, late(0.62, chime({659.3, 987.8}, 0.09, 0.6))}}),
                  MACHINE, 0.25);
}

// Background of space, as an endless loop: a distant hum, solar wind, and now and then a signal.
Stereo ambience(Random& random) {
    constexpr int SECONDS = 40;
    constexpr int BLEND = 4;
    Stereo sound(std::size_t(samples(SECONDS)));
    // A slow swell between 1 - depth and 1 with whole turns in 40 s, so its value at 40 + t equals
    // that at t and the loop closes. The phase is drawn once per call, which keeps the layers out
    // of step.
    auto waves = [&](int turns, double depth) {
        double phase = random.real(0, 6.28);
        return [=](double t) {
            return 1 - depth / 2 + depth / 2 * std::sin(phase + 2 * std::numbers::pi * turns * t / SECONDS);
        };
    };
    // The noises run 4 s longer than the loop and fade at both ends along a quarter sine. Where
    // the tail overlaps the head, the squares of the two fades add up to 1 (at 1 s they are 0.38
    // and 0.92), so the power of unrelated noises stays even.
    Curve blend = [](double t) {
        double edge = std::clamp(std::min(t, SECONDS + BLEND - t) / BLEND, 0.0, 1.0);
        return std::sin(edge * std::numbers::pi / 2);
    };
    for (double pan : {-0.8, 0.8}) {
        // Drawn anew for either side, so left and right are unrelated and the wind sounds wide.
        Signal wind = noise(SECONDS + BLEND, random, times(blend, waves(3, 0.8)));
        // Moves the centre of the wind's band between 312 and 780 Hz, twice per loop.
        Curve height = waves(2, 0.9);
        sound.add(filtered(
                      wind, Pass::BAND, [=](double t) { return 260 + 520 * height(t); }, 1.1),
                  0, 0.25, pan);
        sound.add(filtered(rumble(SECONDS + BLEND, random, times(blend, waves(2, 0.5))), Pass::LOW, steady(120)), 0,
                  0.7, pan);
        // Whole numbers of waves in the whole length, so that the loop has no click.
        for (double pitch : {55.0, 82.5, 110.25}) {
            // The rounding makes whole cycles, and adding `pan` sets the sides apart: 82.5 Hz
            // becomes 3299 cycles (82.475 Hz) on one side and 3301 (82.525 Hz) on the other, a
            // beat of 20 s that also fits the loop twice.
            sound.add(tone(SINE, SECONDS, steady(std::round(pitch * SECONDS + pan) / SECONDS), waves(3, 0.9)), 0, 0.05,
                      pan);
        }
    }
    for (double at : {5.5, 16.0, 23.5, 34.0}) {
        // Steps of three semitones up from 440 Hz: one step gives 523, two give 622.
        double pitch = 440 * std::exp2(double(random.below(4)) * 3 / 12.0);
        Signal call = tone(SINE, 1.2, wobble(pitch, 0.004, 5), swell(0.3, 0.2, 0.7));
        sound.add(call, at, 0.012, random.real(-0.7, 0.7));
    }
    sound.add(reverb(sound, {5, 3000, 0.05}), 0, 0.5);
    // The level is set by loudness() and not by the loudest moment as in placed(), and -38 lies
    // far below the other targets, as this sound runs behind everything else.
    amplify(sound, -38 - loudness(sound));
    return sound;
}

}  // namespace

std::vector<Effect> effects() {
    std::vector<Effect> all;
    // For recipes without random numbers. The prefix is added here, so names below are given
    // without it.
    auto plain = [&](const std::string& name, std::function<Stereo()> make) {
        all.push_back({"AFX_" + name, std::move(make)});
    };
    // The file's name seeds the random numbers.
    auto add = [&](const std::string& name, std::function<Stereo(Random&)> make) {
        plain(name, [=] {
            // The generator is made inside the lambda, so each call starts from the same seed: an
            // effect sounds the same however often and in whatever order it is made. The seed is
            // the name without the prefix, so renaming an effect also changes its sound.
            Random random(name);
            return make(random);
        });
    };
    const std::string weapon = "Ship_Weapon_";
    plain(weapon + "Beam_Pulse_V001A", pulseLaser);
    add(weapon + "Beam_Disintergration_V001A", disintegrationRay);
    add(weapon + "Beam_Graviton_V001A", gravitonBeam);
    add(weapon + "Project_Particle_V001A", particleBlaster);
    add(weapon + "Project_Strike_V001A", strikeCannon);
    add(weapon + "Project_Railgun_V001A", railgun);
    add(weapon + "Guided_Plasma_V001A", plasmaMissile);
    add(weapon + "Guided_Antimatter_V001A", antimatterTorpedo);
    add(weapon + "Guided_Gbomb_V001A", gravitonBomb);
    add(weapon + "Spinal_Guided_Missile_V001A", missileBattery);
    // Lambdas fix the settings of recipes that several effects share; here the pitch goes from 70
    // to 330 Hz and the beat from 7 to 30 a second.
    add(weapon + "Spinal_Beam_Fusion_Charge_V001A", [](Random& random) { return charge(random, 70, 330, 7, 30); });
    add(weapon + "Spinal_Beam_Fusion_V001A", fusionBeam);
    add(weapon + "Spinal_Projectile_GPNode_Charge_V001A",
        [](Random& random) { return charge(random, 48, 150, 3, 16); });
    add(weapon + "Spinal_Projectile_GPNode_V001A", gravitonPulse);
    add(weapon + "Spinal_Projectile_GPNode_AOE_V001A", gravitonWave);
    add(weapon + "Drone_Assault _V001A", [](Random& random) { return drones(random, 210, 4); });
    add(weapon + "Drone_Bombardier_V001A", [](Random& random) { return drones(random, 120, 3); });
    add(weapon + "Drone_Bay_V001A", droneBay);
    add(weapon + "Drone_Beam_V001A", droneBeam);
    add(weapon + "Arc_Photon_V001A", photonBurst);
    add(weapon + "Arc_Disintergrator_V001A", disintegratorArc);
    add(weapon + "Arc_Kinetic_V001A", kineticPulse);
    add(weapon + "Defense_Deflector_V001A", deflector);
    add(weapon + "Defense_Anti-Missile_V001A", antiMissile);
    add(weapon + "Defense_Distortion_V001A", distortionWeb);

    add("Ship_Misc_ShieldsUp_V001A", [](Random& random) { return field(random, 130, 390, 0.9, MACHINE); });
    add("Ship_Misc_ShieldsDown_V001A", [](Random& random) { return field(random, 370, 90, 0.9, MACHINE); });
    add("Ship_Misc_Shield_V001A", [](Random& random) { return shieldHit(random, 330); });
    add("Ship_Misc_MediumHit_V001A", mediumHit);
    add("Base_Misc_Barrier_Up_v001A", [](Random& random) { return field(random, 80, 240, 1.3, MACHINE + 1); });
    add("Base_Misc_Barrier_Down_v001A", [](Random& random) { return field(random, 230, 50, 1.3, MACHINE + 1); });
    add("Base_Misc_Barrier_Hit_V001A", [](Random& random) { return shieldHit(random, 196); });

    // Serves two tables: `more` is the length in seconds for engines and the amount of debris for
    // explosions, as the names in the loops show.
    struct Size {
        const char* name;
        double size;
        double more;
    };
    constexpr Size ENGINES[] = {{"Small_Thruster", 0, 0.7},         {"Small_Ion", 0.1, 1.3},
                                {"Small_HeavyIon", 0.25, 1.4},      {"Medium_Impulse", 0.42, 1.6},
                                {"Medium_HeavyImpulse", 0.58, 1.8}, {"Large_Fusion", 0.8, 2.1},
                                {"Large_HeavyFusion", 1, 2.4}};
    for (const auto& [name, size, seconds] : ENGINES) {
        // Size and seconds are captured by value, because the recipe runs after this function and
        // its table are gone.
        add("Engine_" + std::string(name) + "_V001A", [=](Random& random) { return engine(random, size, seconds); });
    }
    constexpr Size EXPLOSIONS[] = {
        {"AOE", 0.5, 0},           {"Ship_Small", 0.1, 0.5},     {"Ship_Medium", 0.45, 0.7},
        {"Ship_Large", 0.95, 0.8}, {"Building_Small", 0.2, 1.4}, {"Building_Medium", 0.55, 1.6},
        {"Building_Large", 1, 1.8}};
    for (const auto& [name, size, debris] : EXPLOSIONS) {
        add("Explosion_" + std::string(name) + "_V001A",
            [=](Random& random) { return explosion(random, size, debris); });
    }

    add("Base_Construction_Start_V001A", constructionStart);
    add("Base_Construction_Complete_V001A", constructionComplete);

    // The click heard most gets the lowest target here, -29 dB, and the shortest length.
    plain("UI_Mouse1_V001A", [] { return touch(880, 0.045, TOUCH - 6); });
    plain("UI_Mouse2_V001A", [] { return touch(560, 0.07, TOUCH); });
    plain("UI_Mouse3_V001A", [] { return touch(420, 0.09, TOUCH); });
    plain("UI_Confirm_V001A", [] { return placed(chime({587.3, 880}, 0.09, 0.5), SIGN - 2, 0.25, 0.9); });
    plain("UI_Message_V001A", [] { return placed(chime({659.3, 830.6, 987.8}, 0.11, 0.7), SIGN, 0.3, 1.1); });
    add("UI_Window_Open_V001A", [](Random& random) { return window(random, true); });
    add("UI_Window_Close_V001A", [](Random& random) { return window(random, false); });
    plain("UI_Wrong", wrong);
    add("Transaction_Palladium_Added", palladium);

    add("Global_Transgate_V001A", transgate);
    plain("Global_Alarm_V001A", alarm);
    add("Global_Cargo_Collection_V001A", cargo);
    add("Global_Ambient_V001A", ambience);
    // Marks the entry added last, so this line must directly follow the ambience; an effect added
    // in between would be flagged as the loop instead.
    all.back().goesRound = true;
    return all;
}

}  // namespace sound
