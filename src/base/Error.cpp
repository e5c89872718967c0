#include "base/Error.h"

#include <vector>

#include "base/Log.h"

namespace {

constexpr int PLAIN_ERROR = 1000;
constexpr std::size_t MOST_KEPT = 20;

const Logger theLog("Error");
std::function<void(const std::string&)> errorTaker;
std::vector<std::string> kept;

void report(const std::string& text) {
    theLog.error("{}", text);
    if (errorTaker)
        errorTaker(text);
    else if (kept.size() < MOST_KEPT)
        kept.push_back(text);
}

}  // namespace

Error::Error(int number, const std::string& text)
    : std::runtime_error("Error #" + std::to_string(number) + ": " + text), number(number) {}

bool guarded(const std::function<void()>& work) {
    std::string text;
    try {
        work();
        return true;
    } catch (const Error& error) {
        text = error.what();
    } catch (const std::exception& error) {
        text = Error(PLAIN_ERROR, error.what()).what();
    }
    try {
        report(text);
    } catch (const std::exception& error) {  // the report itself fails: the log is all that is left
        theLog.fatal("Reporting an error failed: {}", error.what());
    }
    return false;
}

void takeErrors(std::function<void(const std::string&)> taker) {
    errorTaker = std::move(taker);
    if (!errorTaker) return;
    auto early = std::move(kept);
    kept.clear();
    for (auto& text : early) errorTaker(text);
}
