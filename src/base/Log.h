#pragma once
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

enum class LogLevel { DEBUG, INFO, WARN, ERROR, FATAL };

// The value for one placeholder of a log line.
class LogValue {
public:
    LogValue(std::string_view text) : text(text) {}
    LogValue(const std::string& text) : text(text) {}
    LogValue(const char* text) : text(text) {}
    LogValue(bool value) : text(value ? "true" : "false") {}
    LogValue(int value);
    LogValue(long value);
    LogValue(unsigned long value);
    LogValue(double value);
    const std::string text;
};

// Writes lines to the log. "{}" takes the next value, "{1}" the second. Never log keys, tokens or passwords.
//     static const Logger log("TinCan");
//     log.warn("Lost {0} of {1} frames", lost, all);
class Logger {
public:
    explicit Logger(std::string_view name) : _name(name) {}
    template <class... T>
    void debug(std::string_view format, const T&... values) const {
        write(LogLevel::DEBUG, format, {LogValue(values)...});
    }
    template <class... T>
    void info(std::string_view format, const T&... values) const {
        write(LogLevel::INFO, format, {LogValue(values)...});
    }
    template <class... T>
    void warn(std::string_view format, const T&... values) const {
        write(LogLevel::WARN, format, {LogValue(values)...});
    }
    template <class... T>
    void error(std::string_view format, const T&... values) const {
        write(LogLevel::ERROR, format, {LogValue(values)...});
    }
    template <class... T>
    void fatal(std::string_view format, const T&... values) const {
        write(LogLevel::FATAL, format, {LogValue(values)...});
    }

private:
    void write(LogLevel level, std::string_view format, std::initializer_list<LogValue> values) const;

    std::string _name;
};

struct LogLine {
    LogLevel level;
    std::string_view logger;
    std::string_view text;
};

// Receives all log lines while it exists: the debug console, the error output, a test's list. Worker threads log, too,
// so it may be called on any thread, but never on two at the same time.
class LogTarget {
public:
    explicit LogTarget(std::function<void(const LogLine&)> take);
    ~LogTarget();
    LogTarget(const LogTarget&) = delete;

private:
    friend class Logger;
    std::function<void(const LogLine&)> _take;
};

const char* levelName(LogLevel level);
