#pragma once
#include "base/PerClient.h"

// Where the client's simulation stands: simulation->SIMULATED_TICK. A tick lasts a tenth of a simulated second.
struct Simulation {
    int SERVER_TICK = 0;       // the latest that the server has announced
    int SIMULATED_TICK = 100;  // the one that the client has reached
    int TIME_STEP = 0;         // milliseconds that the server gave it
    double INTERPOLATION = 0;  // simulated seconds in a real one
};
extern PerClient<Simulation> simulation;
