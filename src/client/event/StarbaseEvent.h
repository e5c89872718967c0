#pragma once
#include <functional>

#include "base/Event.h"

// Requests to enter a starbase or the battle of a simulation, and alerts that the player's base or fleet is in a
// battle. WELCOME_BACK announces the next battle that the player doesn't know yet, or shows the next greeting in the
// base.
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
    std::function<void()> onArrival;  // called when the base has been entered, for example to open a screen there
};
