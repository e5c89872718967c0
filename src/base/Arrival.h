#pragma once
#include <utility>

#include "base/Clock.h"

// While a message is read, time() is the Clock::lasting() at which the message arrived: it may have waited since, and
// the countdowns that it mentions have run on meanwhile. Otherwise time() is the current Clock::lasting().
class Arrival {
public:
    explicit Arrival(Milliseconds time) : _before(std::exchange(_time, time)) {}
    ~Arrival() { _time = _before; }
    Arrival(const Arrival&) = delete;
    Arrival& operator=(const Arrival&) = delete;

    static Milliseconds time() { return _time < 0s ? Clock::lasting() : _time; }

private:
    static inline Milliseconds _time = -1ms;  // -1 while no message is read
    const Milliseconds _before;
};
