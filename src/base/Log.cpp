/*
 * Fills the values into a log line and hands it to every LogTarget that exists at that moment.
 * Targets enter and remove themselves in a shared list. One lock covers the list and the delivery,
 * so lines from several threads reach the targets one after another.
 */
#include "base/Log.h"

#include <mutex>
#include <vector>

#include "base/Numbers.h"

namespace {

std::recursive_mutex lock;  // recursive: a log target may log, too

std::vector<LogTarget*>& targets() {
    // Created at first use and never deleted, so that the list still exists while static objects
    // are destroyed at exit.
    static auto& all = *new std::vector<LogTarget*>;
    return all;
}

std::string fill(std::string_view format, std::initializer_list<LogValue> values) {
    std::string line;
    std::size_t next = 0;
    while (!format.empty()) {
        std::size_t open = format.find('{');
        std::size_t close = format.find('}', open);
        if (close == std::string_view::npos) break;
        std::string_view number = format.substr(open + 1, close - open - 1);
        // "{}" and "{12}" are placeholders, while "{name}" and "{123}" stay in the line as they
        // are.
        bool placeholder = number.find_first_not_of("0123456789") == std::string_view::npos && number.size() < 3;
        line += format.substr(0, open);
        if (placeholder) {
            // A numbered placeholder doesn't move the count on: "{} {0} {}" with a and b gives "a
            // a b". One without a value leaves nothing.
            std::size_t index = number.empty() ? next++ : std::size_t(textNumber(number));
            if (index < values.size()) line += values.begin()[index].text;
        } else {
            line += format.substr(open, close + 1 - open);
        }
        format.remove_prefix(close + 1);
    }
    line += format;
    return line;
}

}  // namespace

LogValue::LogValue(int value) : text(std::to_string(value)) {}
LogValue::LogValue(long value) : text(std::to_string(value)) {}
LogValue::LogValue(unsigned long value) : text(std::to_string(value)) {}
LogValue::LogValue(double value) : text(numberText(value)) {}

const char* levelName(LogLevel level) {
    constexpr const char* NAMES[] = {"DEBUG", "INFO", "WARN", "ERROR", "FATAL"};
    return NAMES[int(level)];
}

void Logger::write(LogLevel level, std::string_view format, std::initializer_list<LogValue> values) const {
    std::lock_guard guard(lock);
    if (targets().empty()) return;
    std::string text = fill(format, values);
    // Walks through a copy, because a target may create another while it takes the line.
    const auto all = targets();
    for (LogTarget* target : all) target->_take({level, _name, text});
}

LogTarget::LogTarget(std::function<void(const LogLine&)> take) : _take(std::move(take)) {
    std::lock_guard guard(lock);
    targets().push_back(this);
}

LogTarget::~LogTarget() {
    // Waits while another thread delivers a line, so _take isn't destroyed during a call there.
    std::lock_guard guard(lock);
    std::erase(targets(), this);
}
