/*
 * Feeds ticked messages into a SimulationClock and checks when they are applied and how much time
 * each update() lets pass. The fixture records the tick of every applied message, so one list
 * shows both order and loss. Messages ahead of the simulated tick wait in the clock, others are
 * applied on arrival, and a baseline sets the tick anew.
 */
#include <doctest/doctest.h>

#include <utility>

#include "controller/SimulationClock.h"
#include "model/Simulation.h"

namespace {

struct Update : ITickedResponse {
    bool baseline = false;
    bool announces = true;
    void fields(Fields&) override {}
    bool isBaseline() const override { return baseline; }
    bool addTick() const override { return announces; }
};

struct Fixture : Object {
    SimulationClock clock{on<&Fixture::apply>(this)};
    std::vector<int> applied;
    int timeStep = 100;  // milliseconds

    // The simulation is global and keeps its tick between test cases, so each one starts by
    // resetting it. Protocol 2 is also the default of send().
    Fixture() {
        *simulation = {};
        clock.setProtocol(2);
    }
    void apply(ITickedResponse& message) { applied.push_back(message.tick); }
    enum Kind { UPDATE, BASELINE, WITHOUT_TICK };
    void send(int tick, Kind kind = UPDATE, int protocol = 2) {
        auto message = make<Update>();
        message->protocolID = protocol;
        message->tick = tick;
        message->timeStep = timeStep;
        message->announces = kind != WITHOUT_TICK;
        message->baseline = kind == BASELINE;
        clock.arrive(message);
    }
    std::vector<int> take() { return std::exchange(applied, {}); }
};

}  // namespace

TEST_CASE_FIXTURE(Fixture,
                  "simulation clock: messages wait for their tick, and time stops one tick after the last one") {
    send(0);
    CHECK(take() == std::vector{0});  // not ahead: applied at once
    CHECK(clock.update(1) == 0);
    send(1000, BASELINE);
    CHECK(take() == std::vector{1000});
    CHECK(clock.update(0.04) == 0.02);  // half speed after a baseline
    send(1001);
    send(1001, WITHOUT_TICK);
    CHECK(take().empty());
    // With the update before, these make five steps of 0.02 s: exactly one tick of 100 ms, so both
    // messages for 1001 are due.
    for (int i = 0; i < 4; ++i) clock.update(0.04);
    CHECK(take() == std::vector{1001, 1001});
    CHECK(clock.update(0.04) == doctest::Approx(0.04));
    CHECK(clock.update(0.5) == 0.1);  // one tick a frame at the most
    CHECK(simulation->SIMULATED_TICK == 1002);
    CHECK(clock.update(0.04) == 0);
    send(1002);
    CHECK(take() == std::vector{1002});
    CHECK(clock.update(0) == 0);
}

TEST_CASE_FIXTURE(Fixture,
                  "simulation clock: a client that lags runs faster, and another protocol's messages are dropped") {
    send(10, BASELINE);
    for (int tick = 11; tick <= 16; ++tick) send(tick, UPDATE, tick == 12 ? 1 : 2);
    // Even ten seconds in one call move the tick only from 10 to 11.
    clock.update(10);
    CHECK(simulation->SIMULATED_TICK == 11);
    CHECK(simulation->INTERPOLATION == 1.45);
    take();
    send(1, BASELINE, 1);  // the baseline of a place that the player has left
    CHECK(simulation->SIMULATED_TICK == 11);
    for (int i = 0; i < 10; ++i) clock.update(1);
    CHECK(take() == std::vector{13, 14, 15, 16});
    send(20);
    clock.setProtocol(1);
    for (int i = 0; i < 10; ++i) clock.update(1);
    CHECK(take() == std::vector{20});  // the simulation stood still, so the message was applied at once
}

TEST_CASE_FIXTURE(Fixture, "simulation clock: ticks pass even if the server's time step is zero or negative") {
    for (int claimed : {0, -50}) {
        CAPTURE(claimed);
        timeStep = claimed;
        // In the second round the baseline takes the tick back to 10, although it had already
        // passed 13.
        send(10, BASELINE);
        for (int tick : {11, 12, 13}) send(tick);
        for (int i = 0; i < 10; ++i) clock.update(0.1);
        CHECK(take() == std::vector{10, 11, 12, 13});
    }
}

TEST_CASE_FIXTURE(Fixture,
                  "simulation clock: the end of a live battle releases all messages, and the tick may wrap around") {
    send(10, BASELINE);
    send(11);
    // The largest 32-bit tick can't be reached by waiting, so the clock has to jump to it. The
    // tick after it is negative, and time must still go on.
    send(2147483647);
    for (int i = 0; i < 6; ++i) clock.update(0.1);
    CHECK(take() == std::vector{10, 11, 2147483647});
    CHECK(simulation->SIMULATED_TICK < 0);
    CHECK(clock.update(0.01) > 0);
}
