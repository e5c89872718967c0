#pragma once
#include "event/BattleEvent.h"
#include "event/SectorEvent.h"
#include "event/StarbaseEvent.h"
#include "event/TransitionEvent.h"

class Context;

// Tells the loading screen's presenter that a transition begins, with its pair of events, or that it has failed or is
// complete.
struct TransitionCoreCommand {
    Context& context;
    void execute(TransitionEvent& event);
};

// Shows the loading screen. If it is open already, tells it that the destination has changed.
struct TransitionCommand {
    Context& context;
    void execute(TransitionEvent& event);
};

// Lets the player create a character, if he has none yet, or if the server has refused the name of his new one.
struct CreateCharacterCommand {
    Context& context;
    void execute(StateEvent& event);
};

// Ends the session: disconnects, leaves the present place, and finally shows nothing but ReconnectView.
struct ShutdownCommand {
    Context& context;
    void execute(StateEvent& event);
};

// Joins a battle, or watches a recorded one.
struct BattleCoreCommand {
    Context& context;
    void execute(BattleEvent& event);
};

// Enters a base, or joins the battle for it. ENTER_INSTANCED_MISSION joins the battle of the player's instanced
// mission.
struct StarbaseCoreCommand {
    Context& context;
    void execute(StarbaseEvent& event);
};

// Goes to a sector: the event's, that of the event's fleet, the previous target, or that of the current base.
struct SectorCoreCommand {
    Context& context;
    void execute(SectorEvent& event);
};
