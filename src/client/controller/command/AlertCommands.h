#pragma once
#include "event/BattleEvent.h"
#include "event/StarbaseEvent.h"
#include "event/StateEvent.h"

class Context;

// Called when one of the player's fleets or bases is in a battle: asks whether he wants to go there. If it is a mission
// that he has started, or the attacked base is on the screen, he joins the battle at once. If he joins the battle at a
// base, a notice tells how to send a fleet, if one can help.
struct StarbaseCommand {
    Context& context;
    void execute(StarbaseEvent& event);
};

// Called when the player has entered a battle. If he attacks a base there, a notice tells once what decides the battle.
struct SiegeCommand {
    Context& context;
    void execute(StateEvent& event);
};

// Shows the countdown, the beginning and the result of the battle on the screen.
struct BattleAlertCommand {
    Context& context;
    void execute(BattleEvent& event);
};
