/*
 * Derives its times from the steady, boot-time and system clocks, all sped up by one factor, or
 * from the counters of a ManualClock. epoch() adds lasting() to a stored beginning, so a change of
 * the system clock reaches it only when follow() shifts that beginning.
 */
#include "base/Clock.h"

#include <time.h>

#include <cmath>
#include <cstdlib>
#include <optional>
#include <sstream>

namespace {

using Steady = std::chrono::steady_clock;
const Steady::time_point start = Steady::now();

struct Manual {
    double now = 0;
    double slept = 0;
    double set = 0;
};
std::optional<Manual> manual;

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

// Milliseconds since 1970 by the system clock, which may be set at any time.
double day() {
    constexpr double MANUAL_EPOCH = 1.8e12;
    if (manual) return MANUAL_EPOCH + millis(Clock::lasting()) + manual->set;
    const double real = millis(std::chrono::system_clock::now().time_since_epoch());
    // With factor 10 and `since` 1000, a real time of 1005 becomes 1050.
    return given().since + (real - given().since) * Clock::pace();
}

// The epoch() at which lasting() was 0.
double& beginning() {
    static double epoch = day() - millis(Clock::lasting());
    return epoch;
}

}  // namespace

std::int64_t Clock::now() {
    return std::int64_t(exact());
}

double Clock::exact() {
    return manual ? manual->now : millis(Steady::now() - start) * pace();
}

Milliseconds Clock::lasting() {
    if (manual) return Milliseconds(manual->now + manual->slept);
    // This clock counts the time asleep too.
    timespec time{};
    ::clock_gettime(CLOCK_BOOTTIME, &time);
    return Milliseconds((double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1e6) * pace());
}

double Clock::epoch() {
    return beginning() + millis(lasting());
}

double Clock::follow() {
    // smaller differences are ignored: the system corrects both clocks by small steps all the time
    constexpr double NOTICED = millis(1s);
    const double set = day() - epoch();
    // The limit grows with the pace: at factor 10, one real second shows up here as ten.
    if (std::abs(set) < NOTICED * pace()) return 0;
    beginning() += set;
    return set;
}

double Clock::pace() {
    return given().factor;
}

ManualClock::ManualClock(double now) {
    manual = Manual{.now = now};
    // day() and lasting() have just changed their source, so the old beginning no longer fits; the
    // destructor does the same on the way back.
    beginning() = day() - millis(Clock::lasting());
}
ManualClock::~ManualClock() {
    manual.reset();
    beginning() = day() - millis(Clock::lasting());
}
void ManualClock::advance(double milliseconds) {
    manual->now += milliseconds;
}
void ManualClock::sleep(double milliseconds) {
    // Moves lasting() and epoch() but not exact(): with now 100 and slept 50, they differ by 50.
    manual->slept += milliseconds;
}
void ManualClock::setDay(double milliseconds) {
    manual->set += milliseconds;
}
