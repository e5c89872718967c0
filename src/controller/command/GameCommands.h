#pragma once
#include "event/StateEvent.h"

class Context;

// A new state of the game has begun, or the old one ends: its world, its messages and its music.
struct GameCoreCommand {
    Context& context;
    void execute(StateEvent& event);
};

// What of it is seen.
struct GameCommand {
    Context& context;
    void execute(StateEvent& event);
};
