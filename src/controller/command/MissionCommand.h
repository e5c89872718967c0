#pragma once
#include "event/MissionEvent.h"

class Context;

// Somebody of the story has a word with the player, or his reward is told.
struct MissionCommand {
    Context& context;
    void execute(MissionEvent& event);
};
