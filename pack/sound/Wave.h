#pragma once
#include <vector>

namespace sound {

constexpr int RATE = 44100;  // samples a second

using Signal = std::vector<float>;

inline int samples(double seconds) {
    return int(seconds * RATE + 0.5);
}

// Two channels of equal length. A sound that is added near the end wraps around to the beginning, so that music can
// loop. Single sounds must leave room for their echo.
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
    void trim(double quiet = 0.0004);  // cuts off the silence at the end, and fades out the last 0.05 seconds
    void fade(double in, double out);  // fades both ends, over these seconds
};

// Perceived loudness in decibels relative to full scale (usually negative); highs count more than lows. loudness() is
// the mean without silent and soft parts, loudestMoment() the value of the loudest tenth of a second.
double loudness(const Stereo& sound);
double loudestMoment(const Stereo& sound);

// Changes the volume, and rounds off peaks that would exceed full scale.
void amplify(Stereo& sound, double decibels);

// For music, which the client plays far below full volume: brings it to a loudness in decibels, and lowers the gain for
// a moment wherever peaks would exceed full scale. The gain wraps around at the end, too.
void master(Stereo& sound, double decibels);

double fromDecibels(double decibels);

}  // namespace sound
