#pragma once
#include <utility>

#include "base/Clock.h"

// When that came which is being read, by Clock::lasting: a message may have waited long, and what it tells of has gone
// on meanwhile.
class Arrival {
public:
    explicit Arrival(double time) : _before(std::exchange(_time, time)) {}
    ~Arrival() { _time = _before; }
    Arrival(const Arrival&) = delete;
    Arrival& operator=(const Arrival&) = delete;

    static double time() { return _time < 0 ? Clock::lasting() : _time; }

private:
    static inline double _time = -1;  // nothing is being read
    const double _before;
};
