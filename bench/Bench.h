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

    // Returns the median duration of each function in microseconds. In each round the functions take turns, so that
    // other load on the machine slows them alike. `pause` runs after each function and isn't measured. If `pause`
    // leaves the caches cold in some rounds but not in others, `part` = 0.25 (the first quartile) gives steadier
    // results than the median.
    static std::vector<double> medians(int rounds, const std::vector<std::function<void()>>& works,
                                       const std::function<void()>& pause = {}, double part = 0.5);

    // Fails if `time` is more than `most` times as long as `floor`: the least time for the same result, measured in the
    // same run. Both are microseconds.
    void ratio(const char* what, double time, double floor, double most);
    void limit(const char* what, double value, double most, const char* unit);

private:
    friend int main(int argc, char** argv);
    void report(const char* what, const char* value, bool held);

    const char* _name;
    void (*_run)(Bench&);
    bool _failed = false;
};
