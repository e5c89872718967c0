#pragma once
#include "base/PerClient.h"

// Where the client's simulation stands: simulation->SIMULATED_TICK.
struct Simulation {
    static constexpr int TICKS_A_SECOND = 10;             // and the practice server's
    static constexpr double TICK = 1.0 / TICKS_A_SECOND;  // simulated seconds

    int SERVER_TICK = 0;       // the latest that the server has announced
    int SIMULATED_TICK = 100;  // the one that the client has reached
    int TIME_STEP = 0;         // milliseconds that the server gave it
    double INTERPOLATION = 0;  // simulated seconds in a real one
};
extern PerClient<Simulation> simulation;
