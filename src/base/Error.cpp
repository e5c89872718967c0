#include "base/Error.h"

#include <algorithm>
#include <bit>
#include <cctype>
#include <map>
#include <vector>

#include "base/Log.h"

namespace {

constexpr int PLAIN_ERROR = 1000;
constexpr std::size_t MOST_KEPT = 20;

const Logger theLog("Error");
std::function<void(const std::string&)> errorTaker;
std::vector<std::string> kept;

// What fails in every frame would be told thirty times a second, each time with another id or number in its text.
std::map<std::string, unsigned> times;
constexpr std::size_t MOST_KINDS = 100;

std::string kindOf(const std::string& text) {
    std::string kind, word;
    auto end = [&] {
        if (std::ranges::none_of(word, [](unsigned char c) { return std::isdigit(c); })) kind += word;
        word.clear();
    };
    for (char c : text) {
        word += c;
        if (c == ' ') end();
    }
    end();
    return times.size() < MOST_KINDS || times.contains(kind) ? kind : "";
}

void report(const std::string& text) {
    unsigned count = ++times[kindOf(text)];
    if (std::has_single_bit(count))
        theLog.error("{}{}", text, count == 1 ? "" : ", " + std::to_string(count) + " times");
    if (count > 1) return;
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
    times.clear();
    if (!errorTaker) return;
    auto early = std::move(kept);
    kept.clear();
    for (auto& text : early) errorTaker(text);
}
