/*
 * Computes reverb and echo for sounds that may loop: whatever runs past the end is added at the
 * beginning. The reverb convolves the sound with a synthetic noise response, block by block
 * through Fourier transforms. The echo is a delay line that feeds itself, with the sides swapped
 * at each repeat. Both return only the effect, which the caller mixes with the sound, and both
 * need a sound that isn't empty, as its length is used as a divisor.
 */
#include "pack/sound/Space.h"

#include <algorithm>
#include <cmath>

#include "pack/core/Fourier.h"
#include "pack/core/Random.h"
#include "pack/sound/Synth.h"

namespace sound {

namespace {

constexpr int BLOCK = 32768;
using Complex = std::complex<float>;
using Block = std::vector<Complex>;

// The impulse response of a room: noise that decays and loses its highs.
Block answer(const Room& room) {
    Random random("room");
    int length = samples(room.seconds * 1.1);
    Block answer(length);
    Filter dull[2];
    Filter lean[2];
    for (Filter& filter : lean) filter.tune(140, 0.6);
    double energy = 0;
    for (int i = 0; i < length; ++i) {
        double t = double(i) / RATE;
        if (i % 64 == 0) {
            // The cutoff falls with time: at a brightness of 5000 it goes from 5200 Hz at the
            // start to 800 Hz after room.seconds. Retuning every 64 samples is fine enough for
            // such a slow change.
            for (Filter& filter : dull) filter.tune(room.brightness * std::pow(0.12, t / room.seconds) + 200, 0.5);
        }
        // The power reaches 0.001, which is -60 dB, at room.seconds. The second factor lets the
        // noise swell from 0.15 to full strength within about 13 milliseconds.
        double strength = std::pow(0.001, t / room.seconds) * std::min(1.0, t / 0.015 + 0.15);
        float left = lean[0].high(dull[0].low(float(random.real(-1, 1) * strength)));
        float right = lean[1].high(dull[1].low(float(random.real(-1, 1) * strength)));
        answer[i] = {left, right};
        energy += std::norm(answer[i]);
    }
    // Scales the response to an energy of 1, so that a longer or brighter room isn't louder for
    // that reason alone.
    float scale = float(1 / std::sqrt(energy));
    for (Complex& value : answer) value *= scale;
    return answer;
}

}  // namespace

// Left and right are the real and imaginary part of complex numbers. The response is complex, too, so that each side
// also reaches the other ear, by a different path.
Stereo reverb(const Stereo& sound, const Room& room) {
    // Twice the block size is needed, because a block of sound convolved with a block of response
    // is almost two blocks long. In a shorter transform the tail would fold onto the start.
    static const Fourier fourier(2 * BLOCK);
    Block whole = answer(room);
    std::vector<Block> answers;
    for (std::size_t start = 0; start < whole.size(); start += BLOCK) {
        Block part(2 * BLOCK);
        std::size_t end = std::min(start + BLOCK, whole.size());
        std::copy(whole.begin() + long(start), whole.begin() + long(end), part.begin());
        fourier.run(part.data());
        answers.push_back(std::move(part));
    }

    Stereo out(sound.size());
    std::vector<Block> heard;  // the latest blocks, Fourier-transformed
    std::size_t late = std::size_t(samples(room.distance));
    std::size_t blocks = (sound.size() + BLOCK - 1) / BLOCK;
    // The additional rounds take in silence, while the last blocks of sound still pass through the
    // rest of the response.
    for (std::size_t block = 0; block < blocks + answers.size() - 1; ++block) {
        Block next(2 * BLOCK);
        std::size_t start = block * BLOCK;
        for (std::size_t i = start; i < std::min(start + BLOCK, sound.size()); ++i) {
            next[i - start] = {sound.left[i], sound.right[i]};
        }
        if (block < blocks) fourier.run(next.data());
        // The newest block goes to the front, so heard[k] is k blocks old and meets the part of
        // the response that starts k blocks late.
        heard.insert(heard.begin(), std::move(next));
        if (heard.size() > answers.size()) heard.pop_back();

        Block sum(2 * BLOCK);
        for (std::size_t k = 0; k < heard.size(); ++k) {
            for (int i = 0; i < 2 * BLOCK; ++i) {
                Complex a = heard[k][i];
                Complex b = answers[k][i];
                sum[i] += Complex{a.real() * b.real() - a.imag() * b.imag(), a.real() * b.imag() + a.imag() * b.real()};
            }
        }
        fourier.back(sum.data());
        std::size_t place = (start + late) % out.size();
        for (const Complex& value : sum) {
            out.left[place] += value.real() / (2 * BLOCK);
            out.right[place] += value.imag() / (2 * BLOCK);
            if (++place == out.size()) place = 0;
        }
    }
    return out;
}

Stereo echo(const Stereo& sound, double seconds, double strength) {
    Stereo out(sound.size());
    std::size_t count = sound.size();
    std::size_t delay = std::size_t(samples(seconds)) % count;
    Filter dull[2];
    for (Filter& filter : dull) filter.tune(3800, 0.6);
    // Start with the last seconds: their echoes are heard at the beginning of the loop.
    std::size_t before = std::min(count, delay * 8);
    for (std::size_t step = 0; step < before + count; ++step) {
        // With a count of 100 and a delay of 10, the run starts at sample 20 and reaches sample 0
        // at step 80. From there, the final pass overwrites all samples.
        std::size_t i = (step + count - before) % count;
        std::size_t from = (i + count - delay) % count;
        // During the first delay, no output has been computed yet that could be fed back.
        bool heard = step >= delay;
        // Feed the left side only: each repeat then comes from the other side.
        float left = 0.7f * (sound.left[from] + sound.right[from]) + (heard ? out.right[from] : 0);
        float right = heard ? out.left[from] : 0;
        out.left[i] = dull[0].low(left) * float(strength);
        out.right[i] = dull[1].low(right) * float(strength);
    }
    return out;
}

}  // namespace sound
