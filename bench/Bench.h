#pragma once
#include <algorithm>
#include <functional>
#include <vector>

#include "base/Clock.h"

// A measurement that registers itself, in any file of this folder:
//     static const Bench sprites("moving sprites", [](Bench& bench) { … bench.ratio("…", time, floor, 8); });
class Bench {
public:
    Bench(const char* name, void (*run)(Bench&));

    // How long each of them takes, in microseconds: the medians of many rounds in which they take turns, so that what
    // else the machine does slows them alike. The pause after each round is not measured. Where that leaves the caches
    // cold in one round and not in the next, the quicker half's median tells more: a quarter of all.
    static std::vector<double> medians(int rounds, const std::vector<std::function<void()>>& works,
                                       const std::function<void()>& pause = {}, double part = 0.5);

    // Compared with the least that the same result can cost, measured in the same run.
    void ratio(const char* what, double time, double floor, double most);
    void limit(const char* what, double value, double most, const char* unit);

private:
    friend int main(int argc, char** argv);
    void report(const char* what, const char* value, bool held);

    const char* _name;
    void (*_run)(Bench&);
    bool _failed = false;
};
