#pragma once
#include "event/BattleEvent.h"
#include "event/StarbaseEvent.h"

class Context;

// One of the player's fleets or bases is in a battle. Asks whether he wants to go there. If it is a mission that he has
// started, or the attacked base is on the screen, he joins the battle at once.
struct StarbaseCommand {
    Context& context;
    void execute(StarbaseEvent& event);
};

// The battle on the screen is about to begin, begins or has ended.
struct BattleAlertCommand {
    Context& context;
    void execute(BattleEvent& event);
};
