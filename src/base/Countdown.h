#pragma once
#include <algorithm>

#include "base/Clock.h"

// Milliseconds that run out on the client's clock.
class Countdown {
public:
    explicit Countdown(double milliseconds = 0) : _ends(Clock::exact() + milliseconds) {}
    double left() const { return std::max(0.0, _ends - Clock::exact()); }

private:
    double _ends;
};
