/*
 * Catches the exceptions of guarded work, logs them, and passes the first of each kind with its
 * stack trace to a receiver. guarded() catches, report() counts by the result of kindOfError(),
 * and takeErrors() sets the receiver. Until there is one, up to 20 texts wait in a list that
 * report() fills and takeErrors() empties.
 */
#include "base/Error.h"

#include <algorithm>
#include <bit>
#include <cctype>
#include <map>
#include <vector>

#include "base/Log.h"
#include "base/StackTrace.h"

namespace {

constexpr int PLAIN_ERROR = 1000;
constexpr std::size_t MOST_KEPT = 20;

const Logger theLog("Error");
std::function<void(const std::string&)> errorTaker;
std::vector<std::string> kept;

// How often each kind of error has occurred. Each is reported once: a fault in every frame would be reported 30 times a
// second.
std::map<std::string, unsigned> times;
constexpr std::size_t MOST_KINDS = 100;

void report(const std::string& text) {
    const std::string kind = kindOfError(text);
    // Once 100 kinds are counted, new ones share a single entry, so the map stays bounded however
    // much the texts vary.
    unsigned count = ++times[times.size() < MOST_KINDS || times.contains(kind) ? kind : ""];
    // Logs occurrences 1, 2, 4, 8 and so on, so that a repeating fault doesn't flood the log.
    if (std::has_single_bit(count))
        theLog.error("{}{}", text, count == 1 ? "" : ", " + std::to_string(count) + " times");
    if (count > 1) return;
    std::string all = text + stackOfCaught();
    if (errorTaker)
        errorTaker(all);
    else if (kept.size() < MOST_KEPT)
        kept.push_back(all);
}

}  // namespace

Error::Error(int number, const std::string& text)
    : std::runtime_error("Error #" + std::to_string(number) + ": " + text), number(number) {}

// Anything thrown that doesn't derive from std::exception passes through to the caller.
bool guarded(const std::function<void()>& work) {
    try {
        work();
        return true;
    } catch (const std::exception& error) {
        bool numbered = dynamic_cast<const Error*>(&error);
        try {
            report(numbered ? error.what() : Error(PLAIN_ERROR, error.what()).what());
        } catch (const std::exception& failure) {  // reporting itself has failed: only the log is left
            theLog.fatal("Reporting an error failed: {}", failure.what());
        }
        return false;
    }
}

// Drops each word that contains a digit, together with its space: "Error #2004: Bad id 7" becomes
// "Error Bad id ".
std::string kindOfError(const std::string& text) {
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
    return kind;
}

void takeErrors(std::function<void(const std::string&)> taker) {
    errorTaker = std::move(taker);
    // Without the old counts, kinds that occurred before can reach the new receiver too.
    times.clear();
    if (!errorTaker) return;
    auto early = std::move(kept);
    kept.clear();
    for (auto& text : early) errorTaker(text);
}
