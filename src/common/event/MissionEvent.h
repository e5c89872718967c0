/*
 * Names the event types for a mission's four dialogues and its rewards. The constructors are
 * inherited, and the class adds no data of its own.
 */
#pragma once
#include "base/Event.h"

// Requests to show a mission's dialogue or rewards.
class MissionEvent : public Event {
public:
    static constexpr const char* MISSION_FAILED = "MissionFailed";
    static constexpr const char* MISSION_GREETING = "MissionGreeting";
    static constexpr const char* MISSION_SITUATIONAL = "MissionSituational";
    static constexpr const char* MISSION_VICTORY = "MissionVictory";
    static constexpr const char* SHOW_REWARDS = "ShowRewards";

    using Event::Event;
};
