#pragma once
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "base/Log.h"
#include "base/Signal.h"

// The console in the game: the latest log lines, and commands by name. DebugConsoleView shows it.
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

    void addCommand(const std::string& name, Command command);  // in place of an earlier one of that name
    void run(const std::string& line);                          // "loc on"; a slash before it may stand
    std::string complete(const std::string& begun) const;       // as far as all commands that begin so agree

    std::vector<Line> lines() const;
    Signal<> onLines;  // in a later turn, once for many lines

private:
    void addLine(const LogLine& line);
    void reportLines();

    std::map<std::string, Command> _commands;
    mutable std::mutex _lock;  // workers log too
    std::deque<Line> _lines;
    bool _reported = true;
    LogTarget _target;
};

DebugConsole& debugConsole();
