#pragma once
#include "event/StarbaseEvent.h"
#include "event/TransitionEvent.h"

class Context;

// Hands a transition's pair of events to the loading screen's presenter.
struct TransitionCoreCommand {
    Context& context;
    void execute(TransitionEvent& event);
};

struct TransitionCommand {
    Context& context;
    void execute(TransitionEvent& event);
};

// Enters a base, or the battle that is fought there.
struct StarbaseCoreCommand {
    Context& context;
    void execute(StarbaseEvent& event);
};

// A new state of the game has begun, or the old one ends.
struct GameCoreCommand {
    Context& context;
    void execute(StateEvent& event);
};
