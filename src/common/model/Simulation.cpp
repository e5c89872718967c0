/*
 * Defines the global clock, held in a PerClient wrapper.
 */
#include "model/Simulation.h"

PerClient<Simulation> simulation;
