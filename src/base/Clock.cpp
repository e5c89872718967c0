#include "base/Clock.h"

#include <chrono>
#include <cstdlib>
#include <optional>
#include <sstream>

namespace {

using Steady = std::chrono::steady_clock;
const Steady::time_point start = Steady::now();
std::optional<double> manual;
constexpr double MANUAL_EPOCH = 1.8e12;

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

}  // namespace

std::int64_t Clock::now() {
    return std::int64_t(exact());
}

double Clock::exact() {
    return manual ? *manual : milliseconds(Steady::now() - start) * pace();
}

double Clock::epoch() {
    if (manual) return MANUAL_EPOCH + *manual;
    const double real = milliseconds(std::chrono::system_clock::now().time_since_epoch());
    return given().since + (real - given().since) * pace();
}

double Clock::pace() {
    return given().factor;
}

ManualClock::ManualClock(double now) {
    manual = now;
}
ManualClock::~ManualClock() {
    manual.reset();
}
void ManualClock::advance(double milliseconds) {
    *manual += milliseconds;
}
