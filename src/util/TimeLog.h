#pragma once
#include <functional>
#include <string>
#include <string_view>

// The phases of getting into the game. A file has a mark of its own, the others one each.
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

// How long each phase takes on the player's machine: one text, sent to the server once, when the first loading screen
// has gone.
struct TimeLog {
    static void startTimeLog(const std::string& name, const std::string& message = "");
    static void endTimeLog(const std::string& name, const std::string& message = "");
    static void addLog(std::string_view text);

    // Sends the log and ends it for good; without a sender nothing happens yet.
    static void finish();
    static void setSender(std::function<void(const std::string& log)> sender);
};
