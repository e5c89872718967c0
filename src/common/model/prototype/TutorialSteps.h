#pragma once
#include "base/Value.h"

// The steps of the tutorial, as records like those of the data files.
Value::List tutorialSteps();
