#pragma once
#include <algorithm>

#include "base/Clock.h"

// Milliseconds that run out on the day's clock, also while the machine sleeps.
class Countdown {
public:
    explicit Countdown(double milliseconds = 0) : _ends(Clock::epoch() + milliseconds) {}
    double left() const { return std::max(0.0, _ends - Clock::epoch()); }

private:
    double _ends;
};
