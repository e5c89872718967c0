/*
 * Draws a sound column by column: a windowed Fourier transform around the column's start gives the
 * spectrogram, and the peak of the column's samples gives the wave below it. Both read the sound
 * through one mono helper that returns silence outside its range.
 */
#include "pack/sound/Drawing.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "pack/core/Fourier.h"

namespace sound {

namespace {

constexpr int WIDTH = 320;
constexpr int HEIGHT = 140;
constexpr int WAVE = 44;
constexpr int WINDOW = 4096;
constexpr double LOWEST = 40;
constexpr double HIGHEST = 16000;

// Blue rises first, red from 0.2 and green from 0.5, while blue bends down above 0.5: full light
// is a warm yellow.
void paint(std::uint8_t* pixel, double light) {
    light = std::clamp(light, 0.0, 1.0);
    pixel[0] = std::uint8_t(255 * std::clamp(light * 2 - 0.4, 0.0, 1.0));
    pixel[1] = std::uint8_t(255 * std::clamp(light * 2 - 1, 0.0, 1.0));
    pixel[2] = std::uint8_t(255 * std::clamp(light * 1.4 - std::max(light - 0.5, 0.0) * 1.6, 0.0, 1.0));
}

}  // namespace

Image drawn(const Stereo& sound) {
    static const Fourier fourier(WINDOW);
    Image image(WIDTH, HEIGHT + WAVE);
    for (int y = 0; y < HEIGHT + WAVE; ++y) {
        for (int x = 0; x < WIDTH; ++x) image.at(x, y)[3] = 255;
    }
    double step = double(std::max(sound.size(), std::size_t(samples(3)))) / WIDTH;
    auto at = [&](long i) { return i < 0 || i >= long(sound.size()) ? 0 : (sound.left[i] + sound.right[i]) / 2; };
    for (int x = 0; x < WIDTH; ++x) {
        long start = long(x * step);
        std::vector<std::complex<float>> part(WINDOW);
        for (int i = 0; i < WINDOW; ++i) {
            // The Hann window fades both ends of the excerpt, which would otherwise smear energy
            // over all pitches.
            part[i] = at(start + i - WINDOW / 2) * float(0.5 - 0.5 * std::cos(2 * std::numbers::pi * i / WINDOW));
        }
        fourier.run(part.data());
        for (int y = 0; y < HEIGHT; ++y) {
            double pitch = LOWEST * std::pow(HIGHEST / LOWEST, 1 - double(y) / HEIGHT);
            double above = pitch * std::pow(HIGHEST / LOWEST, 1.0 / HEIGHT);
            int low = int(pitch * WINDOW / RATE);
            // A row spans about 4.4 per cent in pitch. Low rows are narrower than one bin, so at
            // least one is read; high rows show their strongest bin.
            int high = std::max(low + 1, int(above * WINDOW / RATE));
            double power = 0;
            for (int i = low; i < high; ++i) power = std::max(power, double(std::abs(part[i])) * 4 / WINDOW);
            // Maps -90 dB to black and -10 dB to full light; 1e-6 keeps the logarithm finite in
            // silence.
            paint(image.at(x, y), (20 * std::log10(power + 1e-6) + 90) / 80);
        }
        float reach = 0;
        for (long i = start; i < long(start + step); ++i) reach = std::max(reach, std::abs(at(i)));
        for (int y = 0; y < WAVE; ++y) {
            if (std::abs(y - WAVE / 2) > reach * WAVE / 2) continue;
            std::uint8_t* pixel = image.at(x, HEIGHT + y);
            pixel[0] = 110;
            pixel[1] = 200;
            pixel[2] = 255;
        }
    }
    return image;
}

}  // namespace sound
