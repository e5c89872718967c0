#pragma once
#include "event/FTEEvent.h"

class Context;

// A step of the training on the screen: its guide speaks, all but one thing is out of reach, and what the step's
// triggers name happens. At the end all of it goes.
struct FTECommand {
    Context& context;
    void execute(FTEEvent& event);
};
