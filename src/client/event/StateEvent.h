#pragma once
#include "base/Event.h"

// The client changes its state: starting, preloading, starbase, sector, battle.
class StateEvent : public Event {
public:
    static constexpr const char* STARTUP_COMPLETE = "startupComplete";
    static constexpr const char* PRELOAD = "preload";
    static constexpr const char* PRELOAD_COMPLETE = "preloadComplete";
    static constexpr const char* CREATE_CHARACTER = "createCharacter";
    static constexpr const char* GAME_STARBASE = "gameStarbase";
    static constexpr const char* GAME_STARBASE_CLEANUP = "gameStarbaseCleanup";
    static constexpr const char* GAME_BATTLE_INIT = "gameBattleInit";
    static constexpr const char* GAME_BATTLE = "gameBattle";
    static constexpr const char* GAME_BATTLE_CLEANUP = "gameBattleCleanup";
    static constexpr const char* GAME_SECTOR_INIT = "gameSectorInit";
    static constexpr const char* GAME_SECTOR = "gameSector";
    static constexpr const char* GAME_SECTOR_CLEANUP = "gameSectorCleanup";
    static constexpr const char* LOST_CONTEXT = "gameLostContext";
    static constexpr const char* DEFAULT_CLEANUP = "defaultCleanup";
    static constexpr const char* SHUTDOWN_START = "shutdownStart";
    static constexpr const char* SHUTDOWN_FINISH = "shutdownFinish";

    static bool isCleanup(std::string_view type) { return type.ends_with("Cleanup"); }  // whether a state ends

    explicit StateEvent(std::string_view type, std::string_view nextState = "") : Event(type), nextState(nextState) {}

    // Each change of state sends an event that ends the old state and one that starts the new state. Each of them holds
    // the other's type here.
    std::string nextState;
};
