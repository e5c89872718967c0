#pragma once
#include <cstdint>

// The one source of time. While a ManualClock lives (tests), it stands still unless moved. Where tests play against a
// server, it runs faster for both: by the number in PACE, since the milliseconds of 1970 that follow it.
struct Clock {
    static constexpr const char* PACE = "CASTOVAR_PACE";
    static std::int64_t now();  // milliseconds since the program started
    static double exact();      // the same with its fraction
    static double pace();       // how much faster it runs than life

    // Milliseconds since 1970, by the day's clock: it runs on while the machine sleeps. Where that clock is set back,
    // time goes on from where it was.
    static double epoch();
    static void reach(double epoch);  // it was as late as that in an earlier run
};

class ManualClock {
public:
    explicit ManualClock(double now = 0);
    ~ManualClock();
    void advance(double milliseconds);
    void setDay(double milliseconds);  // the day's clock alone, forward (as in a night's sleep) or back
};
