/*
 * Checks timers, error reports, the loop's queues, the log and countdowns, mostly against a clock
 * that the test moves by hand. Time and work are separate steps: the clock is advanced first, and
 * a turn of the loop then runs what has become due. Handlers given to takeErrors() refer to local
 * variables of a test, so both tests that set one remove it before they end.
 */
#include <doctest/doctest.h>

#include <thread>

#include "base/Clock.h"
#include "base/Countdown.h"
#include "base/Error.h"
#include "base/Log.h"
#include "base/Loop.h"

namespace {

struct Counter : Object {
    int ticks = 0;
    int ends = 0;
    void onTick() { ++ticks; }
    void onEnd() { ++ends; }
    void fail() { throw std::runtime_error("broken"); }
};

// Takes steps of 10 ms with a turn after each, so a 100 ms timer gets a turn for every tick. Other
// lengths are rounded up: 25 becomes 30.
void pass(ManualClock& clock, int milliseconds) {
    for (int i = 0; i < milliseconds; i += 10) {
        clock.advance(10);
        Loop::turn();
    }
}

}  // namespace

TEST_CASE("timer: ticks as often as it should, also with a failing listener, and stops when destroyed") {
    ManualClock clock;
    std::vector<std::string> errors;
    takeErrors([&](const std::string& text) { errors.push_back(text); });
    auto counter = make<Counter>();
    auto timer = make<Timer>(100ms, 3);
    timer->tick.add(on<&Counter::onTick>(counter.get()));
    timer->tick.add(on<&Counter::fail>(counter.get()));
    timer->complete.add(on<&Counter::onEnd>(counter.get()));
    timer->start();
    // The result is the time until the next thing is due, with the argument as its upper limit.
    // Once the timer has completed, the same call gives 1000.
    CHECK(Loop::idle(1000) == 100);
    pass(clock, 250);
    CHECK(counter->ticks == 2);
    // The third tick, at 300 ms, is the last one. The remaining 950 ms must add neither a tick nor
    // a second completion.
    pass(clock, 1000);
    CHECK(counter->ticks == 3);
    CHECK(counter->ends == 1);
    REQUIRE(errors.size() == 1);  // one report, not one for each tick
    CHECK(errors[0].starts_with("Error #1000: broken\n"));
    CHECK(errors[0].find("Counter::fail()\n") != std::string::npos);  // the function that threw the error
    CHECK(Loop::idle(1000) == 1000);
    timer->reset();
    timer->start();
    timer = nullptr;  // a destroyed timer stops
    pass(clock, 200);
    CHECK(counter->ticks == 3);
    takeErrors(nullptr);
}

TEST_CASE("errors: a repeated failure is reported once, even if the numbers in its text differ") {
    std::vector<std::string> errors;
    auto fail = [](const std::string& text) { guarded([&] { throw Error(7, text); }); };
    takeErrors([&](const std::string& text) {
        errors.push_back(text);
        // The handler fails too, which would go on forever if repeated failures weren't held back.
        // Hence two reports below: one for all the fleets and one for this text.
        fail("nor can it be told");
    });
    int logged = 0;
    LogTarget log([&](const LogLine&) { ++logged; });
    for (int i = 0; i < 1000; ++i) fail("fleet a" + std::to_string(i) + "-7f is lost");
    CHECK(errors.size() == 2);
    CHECK(logged < 20);
    // These texts differ in length and not in a number, so they count as different failures. The
    // total must stay limited all the same.
    for (int i = 0; i < 1000; ++i) fail("lost " + std::string(std::size_t(i), 'x'));
    CHECK(errors.size() < 150);
    takeErrors(nullptr);
}

TEST_CASE("loop: postponed and delayed functions, and results of worker threads, come in later turns") {
    ManualClock clock;
    std::vector<int> order;
    Loop::later([&] {
        order.push_back(1);
        Loop::later([&] { order.push_back(2); });
    });
    Loop::after(50ms, [&] { order.push_back(3); });
    CHECK(order.empty());
    Loop::turn();
    CHECK(order == std::vector{1});
    pass(clock, 100);
    CHECK(order == std::vector{1, 2, 3});

    auto here = std::this_thread::get_id();
    bool done = false;
    // The first function runs on a worker thread, and its result is handed to the second one on
    // this thread. That is why `done` needs no lock.
    Loop::work([] { return std::this_thread::get_id(); },
               [&](std::thread::id there) {
                   CHECK(there != here);
                   CHECK(std::this_thread::get_id() == here);
                   done = true;
               });
    while (!done) {
        Loop::wait(1000);
        Loop::turn();
    }
}

TEST_CASE("log: placeholders are filled by order and by number") {
    std::vector<std::string> lines;
    LogTarget target([&](const LogLine& line) {
        lines.push_back(std::string(levelName(line.level)) + " " + std::string(line.logger) + ": " +
                        std::string(line.text));
    });
    Logger log("TinCan");
    // A numbered placeholder doesn't move the count of the unnumbered ones, so {} still takes the
    // first argument, 3. Braces that form no placeholder stay as they are.
    log.warn("{1} of {0}, {} {x} {", 3, "two");
    CHECK(lines == std::vector<std::string>{"WARN TinCan: two of 3, 3 {x} {"});
}

TEST_CASE("countdown: goes on while the computer sleeps, and ignores changes of the system clock") {
    constexpr double HOUR = 3'600'000, YEAR = 365 * 24 * HOUR;
    ManualClock clock;
    const Countdown countdown(10 * HOUR);
    const double begin = Clock::epoch();
    clock.sleep(8 * HOUR);
    CHECK(countdown.left() == 2 * HOUR);
    CHECK(Clock::follow() == 0);
    for (const double set : {-YEAR, YEAR + 2 * HOUR}) {
        clock.setDay(set);
        CHECK(Clock::follow() == set);
        CHECK(countdown.left() == 2 * HOUR);
    }
    // The two changes add up to -YEAR + YEAR + 2 hours, and the sleep took 8 hours, which makes
    // 10.
    CHECK(Clock::epoch() == begin + 10 * HOUR);
}
