#pragma once
#include "base/Event.h"

struct BattleHasEndedResponse;

// Requests to join a battle or to play a recording, and news of the battle on screen.
class BattleEvent : public Event {
public:
    static constexpr const char* BATTLE_COUNTDOWN = "countdown";
    static constexpr const char* BATTLE_JOIN = "join";
    static constexpr const char* BATTLE_STARTED = "started";
    static constexpr const char* BATTLE_ENDED = "ended";
    static constexpr const char* BATTLE_REPLAY = "replay";

    explicit BattleEvent(std::string_view type, std::string_view battleServerAddress = "")
        : Event(type), battleServerAddress(battleServerAddress) {}

    std::string battleServerAddress;                 // for recordings, the battle's key
    int battleStartTick = 0;                         // for BATTLE_COUNTDOWN
    std::shared_ptr<BattleHasEndedResponse> result;  // for BATTLE_ENDED
};
