/*
 * Gathers log lines from all threads in a bounded queue and runs typed commands by name. The log
 * target feeds addLine(), which posts a single task to the loop; that task calls reportLines(),
 * and listeners then fetch a copy through lines(). The lock covers only the lines and their report
 * flag, so commands must be added, completed and run on one thread.
 */
#include "platform/DebugConsole.h"

#include <algorithm>
#include <utility>

#include "base/Loop.h"
#include "base/PerClient.h"

namespace {
const Logger theLog("DebugConsole");
}

DebugConsole& debugConsole() {
    static PerClient<std::shared_ptr<DebugConsole>> current;
    if (!*current) *current = make<DebugConsole>();
    return **current;
}

DebugConsole::DebugConsole() : _target([this](const LogLine& line) { addLine(line); }) {}

void DebugConsole::addLine(const LogLine& line) {
    std::lock_guard guard(_lock);
    _lines.push_back({line.level, std::string(line.logger) + ": " + std::string(line.text)});
    if (_lines.size() > MOST_LINES) _lines.pop_front();
    // The flag is true only while no report is pending. Ten lines logged before the loop's next
    // turn thus post one task: the first clears the flag, the other nine return here.
    if (!std::exchange(_reported, false)) return;
    Loop::post([] { debugConsole().reportLines(); });
}

void DebugConsole::reportLines() {
    {
        std::lock_guard guard(_lock);
        // Set before the listeners run, so that a line logged meanwhile posts a new report. The
        // lock must be released by then, as listeners call lines(), which takes it again.
        _reported = true;
    }
    onLines.dispatch();
}

std::vector<DebugConsole::Line> DebugConsole::lines() const {
    std::lock_guard guard(_lock);
    return {_lines.begin(), _lines.end()};
}

void DebugConsole::addCommand(const std::string& name, Command command) {
    _commands[name] = std::move(command);
}

void DebugConsole::run(const std::string& line) {
    // For "/loc on", begin is 1, end is 4 and the argument starts at 5. For "loc" alone, both
    // searches find nothing and are cut to the line's size, which leaves an empty argument.
    std::size_t begin = line.find_first_not_of(" /");
    if (begin == std::string::npos) return;
    std::size_t end = std::min(line.find(' ', begin), line.size());
    std::string name = line.substr(begin, end - begin);
    std::size_t argument = std::min(line.find_first_not_of(' ', end), line.size());
    theLog.info("> {}", line.substr(begin));
    auto command = _commands.find(name);
    if (command == _commands.end()) return theLog.warn("There is no command {}", name);
    auto run = command->second;  // a copy, as the command may replace itself
    run(line.substr(argument));
}

std::string DebugConsole::complete(const std::string& begun) const {
    std::string longest;
    bool found = false;
    for (auto& [name, command] : _commands) {
        if (!name.starts_with(begun)) continue;
        if (!std::exchange(found, true)) longest = name;
        // Cuts the candidate down to what it shares with this name: "lock" and "load" leave "lo".
        auto apart = std::ranges::mismatch(longest, name);
        longest.erase(apart.in1, longest.end());
    }
    return found ? longest : begun;
}
