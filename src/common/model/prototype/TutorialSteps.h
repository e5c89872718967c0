#pragma once
#include "base/Value.h"

// The steps of the tutorial, as records like those of the data files.
Value::List tutorialSteps();

// Numbers of the steps that the code treats differently, from 0.
struct TutorialStep {
    static const int FIRST_ORDER, BATTLE, RECALL, PALLADIUM, SHIPYARD, TRAYS, JOB, FLEETS_OUT, REWARD, FAREWELL;
};
