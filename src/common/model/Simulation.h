#pragma once
#include "base/PerClient.h"

// The clock of the client's simulation. Read it through the global `simulation`.
struct Simulation {
    static constexpr int TICKS_A_SECOND = 10;             // also used by the practice server
    static constexpr double TICK = 1.0 / TICKS_A_SECOND;  // simulated seconds

    int SERVER_TICK = 0;       // the latest tick that the server has announced
    int SIMULATED_TICK = 100;  // the tick that the client has reached
    int TIME_STEP = 0;         // milliseconds that the latest tick lasts, as sent by the server
    double INTERPOLATION = 0;  // simulated seconds per real second
};
extern PerClient<Simulation> simulation;
