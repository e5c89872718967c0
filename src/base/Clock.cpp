#include "base/Clock.h"

#include <chrono>
#include <optional>

namespace {

using Steady = std::chrono::steady_clock;
const Steady::time_point start = Steady::now();
std::optional<double> manual;
constexpr double MANUAL_EPOCH = 1.8e12;

template <class Duration>
double milliseconds(Duration duration) {
    return std::chrono::duration<double, std::milli>(duration).count();
}

}  // namespace

std::int64_t Clock::now() {
    return std::int64_t(exact());
}

double Clock::exact() {
    return manual ? *manual : milliseconds(Steady::now() - start);
}

double Clock::epoch() {
    return manual ? MANUAL_EPOCH + *manual : milliseconds(std::chrono::system_clock::now().time_since_epoch());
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
