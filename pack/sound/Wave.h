#pragma once
#include <vector>

namespace sound {

constexpr int RATE = 44100;  // samples a second

using Signal = std::vector<float>;

inline int samples(double seconds) {
    return int(seconds * RATE + 0.5);
}

// Two channels of one length. Whatever is added goes on at the beginning when it runs over the end, so that music can
// be played round and round; single sounds need room for their last echo.
struct Stereo {
    Signal left;
    Signal right;

    explicit Stereo(std::size_t size = 0) : left(size), right(size) {}
    explicit Stereo(const Signal& both) : left(both), right(both) {}
    std::size_t size() const { return left.size(); }

    void add(const Stereo& other, double seconds = 0, double gain = 1, double pan = 0);  // pan: -1 left, 1 right
    void add(const Signal& other, double seconds = 0, double gain = 1, double pan = 0);
    void scale(double gain);
    void lengthen(double seconds);
    void trim(double quiet = 0.0004);  // cuts silence off the end, and fades what is left there
    void fade(double in, double out);  // seconds at either end
};

// As loud as people hear it, in decibels below full scale: highs count more than lows, silence does not count.
double loudness(const Stereo& sound);
double loudestMoment(const Stereo& sound);

// Turns it up or down, and rounds off the peaks that would leave the scale.
void amplify(Stereo& sound, double decibels);

// Music plays far below full volume, so its files are loud: brings it to a loudness, and turns it down for a moment
// wherever it would leave the scale. The moments go round the end as well.
void master(Stereo& sound, double decibels);

double fromDecibels(double decibels);

}  // namespace sound
