#pragma once
#include <functional>

#include "base/Event.h"

// A starbase is entered, or one of the player's own is in trouble.
class StarbaseEvent : public Event {
public:
    static constexpr const char* ALERT_FLEET_BATTLE = "alertFleetBattle";
    static constexpr const char* ALERT_STARBASE_BATTLE = "alertStarbaseBattle";
    static constexpr const char* ALERT_INSTANCED_MISSION_BATTLE = "alertInstancedMissionBattle";
    static constexpr const char* ENTER_BASE = "EnterBase";
    static constexpr const char* ENTER_INSTANCED_MISSION = "EnterInstancedMission";
    static constexpr const char* WELCOME_BACK = "WelcomeBack";

    explicit StarbaseEvent(std::string_view type, std::string_view baseID = "") : Event(type), baseID(baseID) {}

    std::string baseID;
    std::string battleServerAddress;
    std::string fleetID;
    std::function<void()> onArrival;  // opens a screen once the base is entered
};
