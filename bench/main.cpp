/*
 * Registers, runs and judges the benches. Each Bench enters itself into a common list when it is
 * constructed, and main runs those whose name contains the argument, or all without one. Their
 * functions time works with medians and pass the results to ratio or limit, which print a line and
 * remember a failure for the exit status.
 */
#include <cstdio>
#include <cstring>

#include "bench/Bench.h"

namespace {

// A static inside the function exists from the first call on, so benches in other source files can
// register before main, in whatever order they are constructed.
std::vector<Bench*>& all() {
    static std::vector<Bench*> benches;
    return benches;
}

}  // namespace

Bench::Bench(const char* name, void (*run)(Bench&)) : _name(name), _run(run) {
    all().push_back(this);
}

std::vector<double> Bench::medians(int rounds, const std::vector<std::function<void()>>& works,
                                   const std::function<void()>& pause, double part) {
    std::vector<std::vector<double>> times(works.size());
    for (int round = 0; round < rounds; ++round) {
        // The works take turns within a round, so a slow spell of the machine affects them all
        // alike.
        for (std::size_t i = 0; i < works.size(); ++i) {
            double start = Clock::exact();
            works[i]();
            times[i].push_back((Clock::exact() - start) * 1000);
            if (pause) pause();
        }
    }
    std::vector<double> medians;
    for (auto& one : times) {
        std::ranges::sort(one);
        // With 15 rounds and a part of 0.5, this takes index 7, the middle one. It needs at least
        // one round and a part below 1.
        medians.push_back(one[std::size_t(double(one.size()) * part)]);
    }
    return medians;
}

void Bench::ratio(const char* what, double time, double floor, double most) {
    char value[100];
    std::snprintf(value, sizeof value, "%8.1f us  %5.2f x floor, at most %g", time, time / floor, most);
    report(what, value, time <= floor * most);
}

void Bench::limit(const char* what, double value, double most, const char* unit) {
    char text[100];
    std::snprintf(text, sizeof text, "%8.1f %s, at most %g", value, unit, most);
    report(what, text, value <= most);
}

void Bench::report(const char* what, const char* value, bool held) {
    std::printf("%-18s %-48s %s%s\n", _name, what, value, held ? "" : "   TOO MUCH");
    _failed |= !held;
}

// Usage: castovar-bench [PART OF A NAME]
int main(int argc, char** argv) {
    bool failed = false;
    for (Bench* bench : all()) {
        if (argc > 1 && !std::strstr(bench->_name, argv[1])) continue;
        bench->_run(*bench);
        failed |= bench->_failed;
    }
    return failed;
}
