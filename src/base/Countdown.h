#pragma once
#include <algorithm>

#include "base/Arrival.h"

// Milliseconds that run out, also while the computer sleeps, and whatever its clock is set to. A countdown that a
// message mentions has been running since the message arrived.
class Countdown {
public:
    explicit Countdown(double milliseconds = 0) : _ends(Arrival::time() + Milliseconds(milliseconds)) {}
    double left() const { return std::max(0.0, millis(_ends - Clock::lasting())); }

private:
    Milliseconds _ends;
};
