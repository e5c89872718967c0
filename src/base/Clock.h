#pragma once
#include <chrono>
#include <cstdint>

using namespace std::chrono_literals;  // 15min, 30s, 500ms
using Milliseconds = std::chrono::duration<double, std::milli>;

// For constants that are compared with plain numbers, as messages and saved worlds hold them: millis(15min).
constexpr double millis(Milliseconds time) {
    return time.count();
}

// The only source of time. While a ManualClock exists (tests), time stands still unless the test moves it. In tests
// that play against a server, client and server run faster than real time: the environment variable CASTOVAR_PACE then
// holds the factor, a blank, and the time (milliseconds since 1970) at which the fast clock and the real one agree.
struct Clock {
    static constexpr const char* PACE = "CASTOVAR_PACE";

    // For animations and waiting: milliseconds since the program started, without the time during which the computer
    // slept.
    static std::int64_t now();
    static double exact();  // now() with its fraction
    static double pace();   // how many times faster than real time the clock runs

    // For measuring durations: also passes while the computer sleeps, and never jumps.
    static Milliseconds lasting();

    // For dates: milliseconds since 1970. If the system clock is set, epoch() jumps only when follow() is called, which
    // returns the difference. The programs call it between two turns of the loop.
    static double epoch();
    static double follow();
};

class ManualClock {
public:
    explicit ManualClock(double now = 0);
    ~ManualClock();
    void advance(double milliseconds);
    void sleep(double milliseconds);   // simulates that the computer sleeps
    void setDay(double milliseconds);  // simulates that the system clock is set, forward or back
};
