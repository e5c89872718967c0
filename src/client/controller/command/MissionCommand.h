#pragma once
#include "event/MissionEvent.h"

class Context;

// Shows a character of the story who speaks to the player, or a notice about a mission's reward.
struct MissionCommand {
    Context& context;
    void execute(MissionEvent& event);
};
