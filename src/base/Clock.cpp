#include "base/Clock.h"

#include <time.h>

#include <chrono>
#include <cstdlib>
#include <optional>
#include <sstream>

namespace {

using Steady = std::chrono::steady_clock;
const Steady::time_point start = Steady::now();
std::optional<double> manual;
constexpr double MANUAL_EPOCH = 1.8e12;
double manualDay = MANUAL_EPOCH;  // when the manual clock stood at 0

template <class Duration>
double milliseconds(Duration duration) {
    return std::chrono::duration<double, std::milli>(duration).count();
}

struct Pace {
    double factor = 1;
    double since = 0;
};
const Pace& given() {
    static const Pace pace = [] {
        Pace read;
        if (const char* text = std::getenv(Clock::PACE)) std::istringstream(text) >> read.factor >> read.since;
        return read;
    }();
    return pace;
}

// Unlike the day's clock it can't be set, unlike Steady it counts on while the machine sleeps.
double sleepless() {
    timespec time{};
    ::clock_gettime(CLOCK_BOOTTIME, &time);
    return double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1e6;
}

struct Moment {
    double epoch = 0;
    double counted = 0;
} latest;

}  // namespace

std::int64_t Clock::now() {
    return std::int64_t(exact());
}

double Clock::exact() {
    return manual ? *manual : milliseconds(Steady::now() - start) * pace();
}

double Clock::epoch() {
    const double real = milliseconds(std::chrono::system_clock::now().time_since_epoch());
    const double counted = manual ? *manual : sleepless() * pace();
    double now = manual ? manualDay + *manual : given().since + (real - given().since) * pace();
    if (now < latest.epoch) now = latest.epoch + counted - latest.counted;
    latest = {now, counted};
    return now;
}

void Clock::reach(double epoch) {
    if (Clock::epoch() < epoch) latest.epoch = epoch;
}

double Clock::pace() {
    return given().factor;
}

ManualClock::ManualClock(double now) {
    manual = now;
    manualDay = MANUAL_EPOCH;
    latest = {};
}
ManualClock::~ManualClock() {
    manual.reset();
    latest = {};
}
void ManualClock::advance(double milliseconds) {
    *manual += milliseconds;
}
void ManualClock::setDay(double milliseconds) {
    manualDay += milliseconds;
}
