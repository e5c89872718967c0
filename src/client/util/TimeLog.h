#pragma once
#include <functional>
#include <string>
#include <string_view>

// The phases of starting the game. Each loaded file is timed separately; the other phases are timed once.
struct TimeLogEnum {
    static constexpr const char* GAME_INITIALIZED = "GAME_INITIALIZED";
    static constexpr const char* GAME_LOAD = "GAME_LOAD";
    static constexpr const char* CONNECT_TO_PROXY = "CONNECT_TO_PROXY";
    static constexpr const char* LOGIN_TO_ACCOUNT = "LOGIN_TO_ACCOUNT";
    static constexpr const char* PRELOAD_SCREEN = "PRELOAD_SCREEN";
    static constexpr const char* FILE_LOAD = "FILE_LOAD";
    static constexpr const char* JSON_PARSE = "JSON_PARSE";
    static constexpr const char* SPRITESHEET_PARSE = "SPRITESHEET_PARSE";
    static constexpr const char* SERVER_GAME_DATA = "SERVER_GAME_DATA";
    static constexpr const char* FACTION_SELECT = "FACTION_SELECT";
    static constexpr const char* CHARACTER_SELECT = "CHARACTER_SELECT";
};

// Measures how long each phase of the start takes on the player's computer. The log is a text that is sent to the
// server once, when the player has entered the game and the loading screen closes.
struct TimeLog {
    static void startTimeLog(const std::string& name, const std::string& message = "");
    static void endTimeLog(const std::string& name, const std::string& message = "");
    static void addLog(std::string_view text);

    // Sends the log and stops logging. Does nothing before setSender() has been called.
    static void finish();
    static void setSender(std::function<void(const std::string& log)> sender);
};
