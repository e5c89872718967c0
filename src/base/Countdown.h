#pragma once
#include <algorithm>

#include "base/Arrival.h"

// Milliseconds that run out, also while the machine sleeps, whatever its clock is set to. Those of which a message
// tells have done so since it came.
class Countdown {
public:
    explicit Countdown(double milliseconds = 0) : _ends(Arrival::time() + milliseconds) {}
    double left() const { return std::max(0.0, _ends - Clock::lasting()); }

private:
    double _ends;
};
