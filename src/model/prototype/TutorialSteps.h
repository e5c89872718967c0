#pragma once
#include "base/Value.h"

// The script of the first-time tutorial, step by step.
Value::List tutorialSteps();
