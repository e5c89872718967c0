#pragma once
#include <cstdint>

// The one source of time. While a ManualClock lives (tests), it stands still unless moved.
struct Clock {
    static std::int64_t now();  // milliseconds since the program started
    static double exact();      // the same with its fraction
    static double epoch();      // milliseconds since 1970
};

class ManualClock {
public:
    explicit ManualClock(double now = 0);
    ~ManualClock();
    void advance(double milliseconds);
};
