/*
 * Mixes stereo sounds, measures how loud they seem and brings them to a wanted level. Mixing
 * treats the target as a ring, so whatever passes the end continues at the beginning, and master()
 * smooths its gain around the same ring, which suits music that loops. Loudness is measured on a
 * weighted copy of the samples in short blocks, and amplify() and master() then limit the peaks,
 * the first by bending single samples, the second by lowering the gain around them.
 */
#include "pack/sound/Wave.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sound {

namespace {

void addTo(Signal& to, const Signal& from, std::size_t start, float gain) {
    if (to.empty()) return;
    // With 10 samples in `to`, 6 new ones from place 8 on go to 8 and 9, then to 0 to 3. A longer
    // sound goes round several times. The check above avoids a remainder by zero.
    std::size_t place = start % to.size();
    for (std::size_t done = 0; done < from.size();) {
        std::size_t count = std::min(from.size() - done, to.size() - place);
        for (std::size_t i = 0; i < count; ++i) to[place + i] += from[done + i] * gain;
        done += count;
        place = 0;
    }
}

// Weights frequencies by the ear's sensitivity: lifts the highs by 4 dB, and cuts the lows below 40 Hz.
class Ear {
public:
    double hear(double value) { return _lows.step(_highs.step(value)); }

private:
    struct Stage {
        double b0, b1, b2, a1, a2;
        double first = 0;
        double second = 0;
        double step(double in) {
            double out = b0 * in + first;
            // Uses the previous value of `second`, so it must be updated before the next line
            // overwrites that.
            first = b1 * in - a1 * out + second;
            second = b2 * in - a2 * out;
            return out;
        }
    };
    // The coefficients hold for one sample rate; at another, the same numbers would shift the
    // filters' frequencies.
    Stage _highs{1.5308412, -2.6509800, 1.1690791, -1.6636551, 0.7125954};
    // 1 - 2 + 1 is 0, so a constant offset in the sound adds nothing to its loudness.
    Stage _lows{1, -2, 1, -1.9891697, 0.9891990};
};

std::vector<double> powersOf(const Stereo& sound, double seconds) {
    std::size_t block = std::size_t(samples(seconds));
    std::vector<double> powers;
    // One per channel, as the filters remember earlier samples. They run on across the blocks, so
    // no block starts with a jolt.
    Ear ears[2];
    for (std::size_t start = 0; start < sound.size(); start += block) {
        double power = 0;
        for (std::size_t i = start; i < std::min(start + block, sound.size()); ++i) {
            double left = ears[0].hear(sound.left[i]);
            double right = ears[1].hear(sound.right[i]);
            power += left * left + right * right;
        }
        // The last block may be shorter but is divided by the full length, so a brief rest counts
        // as softer.
        powers.push_back(power / double(block));
    }
    return powers;
}

double inDecibels(double power) {
    // The lower bound keeps silence finite, at about -120.7.
    return 10 * std::log10(std::max(power, 1e-12)) - 0.691;
}

}  // namespace

void Stereo::add(const Stereo& other, double seconds, double gain, double pan) {
    std::size_t start = std::size_t(samples(seconds));
    // Pan works as a balance here: 0.5 halves the left channel and leaves the right one unchanged.
    addTo(left, other.left, start, float(gain * std::min(1.0, 1 - pan)));
    addTo(right, other.right, start, float(gain * std::min(1.0, 1 + pan)));
}

void Stereo::add(const Signal& other, double seconds, double gain, double pan) {
    std::size_t start = std::size_t(samples(seconds));
    // Keeps the total power constant across the pan range from -1 to 1. In the middle both
    // channels get a gain of 1; at 1 the right one gets 1.41 and the left one 0.
    double angle = (pan + 1) * std::numbers::pi / 4;
    addTo(left, other, start, float(gain * std::cos(angle) * std::numbers::sqrt2));
    addTo(right, other, start, float(gain * std::sin(angle) * std::numbers::sqrt2));
}

void Stereo::scale(double gain) {
    for (Signal* channel : {&left, &right}) {
        for (float& value : *channel) value *= float(gain);
    }
}

void Stereo::lengthen(double seconds) {
    left.resize(left.size() + samples(seconds));
    right.resize(left.size());
}

void Stereo::trim(double quiet) {
    std::size_t end = size();
    while (end > 0 && std::max(std::abs(left[end - 1]), std::abs(right[end - 1])) < quiet) --end;
    left.resize(end);
    right.resize(end);
    // Softens the cut with a fade of 50 ms, or a quarter of what is left if that is shorter.
    fade(0, std::min(0.05, double(end) / RATE / 4));
}

void Stereo::fade(double in, double out) {
    int rise = std::min(samples(in), int(size()));
    int fall = std::min(samples(out), int(size()));
    for (Signal* channel : {&left, &right}) {
        for (int i = 0; i < rise; ++i) (*channel)[i] *= float(i) / float(rise);
        for (int i = 0; i < fall; ++i) (*channel)[size() - 1 - i] *= float(i) / float(fall);
    }
}

double loudness(const Stereo& sound) {
    std::vector<double> powers = powersOf(sound, 0.2);
    // The first pass leaves out silence, the second everything much softer than the mean.
    double floor = 1e-7;
    double mean = 0;
    for (int pass = 0; pass < 2; ++pass) {
        double total = 0;
        int count = 0;
        for (double power : powers) {
            // For powers of 1, 0.5 and 0.01, the first mean is 0.503, which raises the floor to
            // 0.05; the second pass drops 0.01 and yields 0.75. Pauses between words thus don't
            // lower the result.
            if (power < floor) continue;
            total += power;
            ++count;
        }
        mean = count ? total / count : 0;
        floor = std::max(floor, mean / 10);
    }
    return inDecibels(mean);
}

// The highest loudness of any tenth of a second, which is about as long as the ear averages.
double loudestMoment(const Stereo& sound) {
    std::vector<double> powers = powersOf(sound, 0.1);
    return inDecibels(*std::ranges::max_element(powers));
}

void amplify(Stereo& sound, double decibels) {
    sound.scale(fromDecibels(decibels));
    constexpr float KNEE = 0.6f;
    constexpr float TOP = 0.92f;  // below 1, as MP3 encoding adds a little to peaks
    for (Signal* channel : {&sound.left, &sound.right}) {
        for (float& value : *channel) {
            float size = std::abs(value);
            if (size > KNEE)
                value = std::copysign(KNEE + (TOP - KNEE) * std::tanh((size - KNEE) / (TOP - KNEE)), value);
        }
    }
}

void master(Stereo& sound, double decibels) {
    constexpr double TOP = 0.84;
    constexpr std::size_t STEP = 64;
    constexpr int REACH = 24;  // steps to either side: longer than the wave of a deep tone
    int count = int((sound.size() + STEP - 1) / STEP);
    // Wraps steps around the loop. The remainder of a negative number is negative, so count is
    // added: with 16 steps, -3 becomes 13.
    auto round = [count](int i) { return std::size_t((i % count + count) % count); };
    // Limiting lowers the loudness, so each pass raises it again and limits what then sticks out.
    // Ending with the limiter keeps the peaks within TOP.
    for (int pass = 0; pass < 4; ++pass) {
        sound.scale(fromDecibels(decibels - loudness(sound)));
        std::vector<double> needed(count, 1);
        for (std::size_t i = 0; i < sound.size(); ++i) {
            double size = std::max(std::abs(sound.left[i]), std::abs(sound.right[i]));
            if (size > TOP) needed[i / STEP] = std::min(needed[i / STEP], TOP / size);
        }
        // Take the minimum of the neighbourhood, then its mean: a smooth gain that never exceeds the limit.
        std::vector<double> least(count);
        for (int i = 0; i < count; ++i) {
            least[i] = 1;
            for (int k = -REACH; k <= REACH; ++k) least[i] = std::min(least[i], needed[round(i + k)]);
        }
        std::vector<double> gain(count + 1);
        for (int i = 0; i <= count; ++i) {
            // The mean reaches one step less far than the minimum. A sample is scaled by a blend
            // of the gains at its own step and the next, and this way both include nothing but
            // minimums that already know its peak.
            for (int k = 1 - REACH; k < REACH; ++k) gain[i] += least[round(i + k)] / (2 * REACH - 1);
        }
        for (std::size_t i = 0; i < sound.size(); ++i) {
            double part = double(i % STEP) / STEP;
            float now = float(gain[i / STEP] * (1 - part) + gain[i / STEP + 1] * part);
            sound.left[i] *= now;
            sound.right[i] *= now;
        }
    }
}

double fromDecibels(double decibels) {
    // Divides by 20 because the result is a factor for amplitudes, not powers: 20 dB gives 10, and
    // 6 dB about 2.
    return std::pow(10.0, decibels / 20);
}

}  // namespace sound
