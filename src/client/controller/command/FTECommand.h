#pragma once
#include "event/FTEEvent.h"

class Context;

// FTE_STEP shows a step of the training: the guide speaks, only the object that the step points at takes clicks, and
// the step's triggers run. FTE_COMPLETE removes all of this.
struct FTECommand {
    Context& context;
    void execute(FTEEvent& event);
};
