#pragma once
#include "event/BattleEvent.h"
#include "event/SectorEvent.h"
#include "event/StarbaseEvent.h"
#include "event/TransitionEvent.h"

class Context;

// Hands a transition's pair of events to the loading screen's presenter.
struct TransitionCoreCommand {
    Context& context;
    void execute(TransitionEvent& event);
};

// Shows the loading screen. If it is open already, tells it that the destination has changed.
struct TransitionCommand {
    Context& context;
    void execute(TransitionEvent& event);
};

// Lets the player create a character: he has none yet, or the server refuses the one that he has made.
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

// Enters a base, or joins the battle for it.
struct StarbaseCoreCommand {
    Context& context;
    void execute(StarbaseEvent& event);
};

// Goes to a sector: a given one, that of a fleet, or the previous one again.
struct SectorCoreCommand {
    Context& context;
    void execute(SectorEvent& event);
};
