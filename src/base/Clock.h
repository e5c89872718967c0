#pragma once
#include <cstdint>

// The one source of time. While a ManualClock lives (tests), it stands still unless moved. Where tests play against a
// server, it runs faster for both: by the number in PACE, since the milliseconds of 1970 that follow it.
struct Clock {
    static constexpr const char* PACE = "CASTOVAR_PACE";

    // For what moves and waits here: milliseconds since the program started, without those in which the machine slept.
    static std::int64_t now();
    static double exact();  // the same with its fraction
    static double pace();   // how much faster it runs than life

    // For how long something lasts: milliseconds that go by also while the machine sleeps, and never jump.
    static double lasting();

    // What time it is: milliseconds since 1970. Where somebody sets the machine's clock, it jumps as soon as `follow`
    // is called, which tells by how much; the programs do so between two turns.
    static double epoch();
    static double follow();
};

class ManualClock {
public:
    explicit ManualClock(double now = 0);
    ~ManualClock();
    void advance(double milliseconds);
    void sleep(double milliseconds);   // the machine does
    void setDay(double milliseconds);  // somebody sets its clock, forward or back
};
