#pragma once
#include "base/Clock.h"
#include "enum/AudioEnum.h"

// How notices ("toasts") of one kind are queued and shown. Kinds are compared by address.
struct ToastKind {
    Milliseconds duration;
    int limit;     // how many may wait or be visible at once; 0 for any number
    int priority;  // lower numbers are shown first
    const char* sound = "";
    const char* state = "";  // the only game state in which it is shown; if empty, all states but a live battle
};

struct ToastEnum {
    static constexpr ToastKind FLEET_DOCKED{2500ms, 0, 5, AudioEnum::VO_ALERT_FLEET_DOCKED};
    static constexpr ToastKind FLEET_REPAIRED{2s, 0, 4};
    static constexpr ToastKind REFUND{2800ms, 0, 4};
    static constexpr ToastKind FOUND{2800ms, 0, 4};
    static constexpr ToastKind FTE_REWARD{100s, 0, 3, "", "gameBattle"};
    static constexpr ToastKind LEVEL_UP{5s, 0, 1, AudioEnum::VO_ALERT_LEVEL_UP};
    static constexpr ToastKind MISSION_NEW{2s, 0, 3, AudioEnum::VO_ALERT_INCOMING_MESSAGE};
    static constexpr ToastKind MISSION_REWARD{3s, 0, 2};
    static constexpr ToastKind TRANSACTION_COMPLETE{2s, 0, 4, "", "gameStarbase"};
    static constexpr ToastKind WRONG{2800ms, 1, 5, AudioEnum::AFX_WRONG};
    static constexpr ToastKind NEWS{5s, 0, 1, AudioEnum::AFX_WRONG};
    static constexpr ToastKind GOOD_NEWS{5s, 0, 5, AudioEnum::AFX_INCOMING_MESSAGE};
    static constexpr ToastKind RAIDERS{5s, 0, 1, AudioEnum::AFX_GLOBAL_ALARM};
    static constexpr ToastKind PALLADIUM_ADDED{2800ms, 0, 1, AudioEnum::AFX_TRANSACTION_PALLADIUM_ADDED};
    static constexpr ToastKind ALLIANCE{2800ms, 1, 5};
    static constexpr ToastKind BLUEPRINT{4s, 0, 5};
    static constexpr ToastKind BUBBLE_ALERT{4s, 0, 1, "", "gameBattle"};
    static constexpr ToastKind BESIEGED{10s, 1, 1, AudioEnum::AFX_WRONG, "gameBattle"};  // refuses an order
    static constexpr ToastKind SIEGE_ADVICE{10s, 1, 1, AudioEnum::AFX_INCOMING_MESSAGE, "gameBattle"};
    static constexpr ToastKind BASE_RELOCATED{4s, 1, 1};
    static constexpr ToastKind BOOKMARK{2s, 1, 5};
    static constexpr ToastKind ACHIEVEMENT{4s, 1, 1};
};
