#pragma once
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "base/Log.h"
#include "base/Signal.h"

// The console in the game: keeps the latest log lines, and runs commands by name. DebugConsoleView is its window.
//     debugConsole().addCommand("loc", [](const std::string& argument) {…});
class DebugConsole : public Object {
public:
    using Command = std::function<void(const std::string& argument)>;
    struct Line {
        LogLevel level;
        std::string text;
    };
    static constexpr std::size_t MOST_LINES = 500;

    DebugConsole();

    void addCommand(const std::string& name, Command command);  // replaces an earlier command of that name
    void run(const std::string& line);                          // "loc on" or "/loc on"
    // completes a command's name as far as it is unambiguous; returns `begun` if no command begins so
    std::string complete(const std::string& begun) const;

    std::vector<Line> lines() const;
    Signal<> onLines;  // lines were added; sent in a later turn, once for all of them

private:
    void addLine(const LogLine& line);
    void reportLines();

    std::map<std::string, Command> _commands;
    mutable std::mutex _lock;  // guards _lines and _reported: worker threads log, too
    std::deque<Line> _lines;
    bool _reported = true;
    LogTarget _target;
};

DebugConsole& debugConsole();
