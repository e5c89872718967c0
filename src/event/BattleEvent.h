#pragma once
#include "base/Event.h"

struct BattleHasEndedResponse;

// A battle is joined or watched, or the one on screen goes on.
class BattleEvent : public Event {
public:
    static constexpr const char* BATTLE_COUNTDOWN = "countdown";
    static constexpr const char* BATTLE_JOIN = "join";
    static constexpr const char* BATTLE_STARTED = "started";
    static constexpr const char* BATTLE_ENDED = "ended";
    static constexpr const char* BATTLE_REPLAY = "replay";

    explicit BattleEvent(std::string_view type, std::string_view battleServerAddress = "")
        : Event(type), battleServerAddress(battleServerAddress) {}

    std::string battleServerAddress;                 // or the key of a recorded battle
    int battleStartTick = 0;                         // with BATTLE_COUNTDOWN
    std::shared_ptr<BattleHasEndedResponse> result;  // with BATTLE_ENDED
};
