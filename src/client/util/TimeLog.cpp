/*
 * Collects start and end times by key and turns each finished phase into one piece of text, such
 * as "[GAME_LOAD] START:120 -- END:450 -- TOTAL:330;". The state is held per client. finish()
 * hands the text to the sender and disables logging, after which later calls have no effect.
 */
#include "util/TimeLog.h"

#include <map>
#include <utility>

#include "base/Clock.h"
#include "base/PerClient.h"

namespace {

struct Mark {
    std::string message;
    std::int64_t time;
};
struct State {
    bool enabled = true;
    std::string log;
    std::map<std::string, Mark> marks;
    std::function<void(const std::string&)> sender;
};
PerClient<State> state;

// Times count from the client's start, for the first client from the program's start.
PerClient<std::int64_t> begun([] {
    // The first call gets false and hence 0; later clients get the current time.
    static bool again = false;
    return std::exchange(again, true) ? Clock::now() : 0;
});

std::int64_t elapsed() {
    return Clock::now() - *begun;
}

std::string keyOf(const std::string& name, const std::string& message) {
    // Loads of several files may overlap, so each file has a key of its own.
    return name == TimeLogEnum::FILE_LOAD ? name + message : name;
}

std::string inBrackets(const std::string& message) {
    return message.empty() ? "" : "(" + message + ")";
}

}  // namespace

void TimeLog::startTimeLog(const std::string& name, const std::string& message) {
    if (state->enabled) state->marks[keyOf(name, message)] = {message, elapsed()};
}

void TimeLog::endTimeLog(const std::string& name, const std::string& message) {
    if (!state->enabled) return;
    std::int64_t now = elapsed();
    auto found = state->marks.find(keyOf(name, message));
    bool started = found != state->marks.end();
    // Without a start, the phase counts from 0, so TOTAL equals END.
    Mark start = started ? found->second : Mark{"", 0};
    std::string end = started && name == TimeLogEnum::FILE_LOAD ? "" : inBrackets(message);
    addLog("[" + name + "] START" + inBrackets(start.message) + ":" + std::to_string(start.time) + " -- END" + end +
           ":" + std::to_string(now) + " -- TOTAL:" + std::to_string(now - start.time));
}

void TimeLog::addLog(std::string_view text) {
    if (!state->enabled) return;
    state->log += text;
    state->log += ';';
}

void TimeLog::finish() {
    if (!state->enabled || !state->sender) return;
    auto finished = std::exchange(*state, {});
    // A fresh state is enabled by default; without this line, logging would go on after the log
    // was handed over.
    state->enabled = false;
    finished.sender(finished.log);
}

void TimeLog::setSender(std::function<void(const std::string&)> sender) {
    if (state->enabled) state->sender = std::move(sender);
}
