#pragma once
#include <algorithm>

#include "base/Clock.h"

// Milliseconds that run out, also while the machine sleeps, whatever its clock is set to.
class Countdown {
public:
    explicit Countdown(double milliseconds = 0) : _ends(Clock::lasting() + milliseconds) {}
    double left() const { return std::max(0.0, _ends - Clock::lasting()); }

private:
    double _ends;
};
