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

// Shows the loading screen, or tells the one that is shown of another way.
struct TransitionCommand {
    Context& context;
    void execute(TransitionEvent& event);
};

// The server knows no captain of this player yet, or doesn't take the one that he has made.
struct CreateCharacterCommand {
    Context& context;
    void execute(StateEvent& event);
};

// Ends the session: the present place is left like any other, and only the way back into the game remains.
struct ShutdownCommand {
    Context& context;
    void execute(StateEvent& event);
};

// Joins a battle, or watches a recorded one.
struct BattleCoreCommand {
    Context& context;
    void execute(BattleEvent& event);
};

// Enters a base, or the battle that is fought there.
struct StarbaseCoreCommand {
    Context& context;
    void execute(StarbaseEvent& event);
};

// Leaves for a sector: a named one, that of a fleet, or the last one again.
struct SectorCoreCommand {
    Context& context;
    void execute(SectorEvent& event);
};
