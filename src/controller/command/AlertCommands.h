#pragma once
#include "event/BattleEvent.h"
#include "event/StarbaseEvent.h"

class Context;

// Something of the player's is being fought: he is asked whether he wants to go there, or is brought there at once.
struct StarbaseCommand {
    Context& context;
    void execute(StarbaseEvent& event);
};

// The battle on the screen is about to begin, begins or has ended.
struct BattleAlertCommand {
    Context& context;
    void execute(BattleEvent& event);
};
