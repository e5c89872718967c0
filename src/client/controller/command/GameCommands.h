#pragma once
#include "event/StateEvent.h"

class Context;

// Plays the music of the present place, or of the training while it runs. Music that plays already goes on.
void playMusic(Context& context);

// Begins or ends a place: builds or clears its world, talks to its server, and plays its music.
struct GameCoreCommand {
    Context& context;
    void execute(StateEvent& event);
};

// Makes a new place visible: adds the systems that draw it, and the panels around it.
struct GameCommand {
    Context& context;
    void execute(StateEvent& event);
};
