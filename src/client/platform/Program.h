#pragma once
#include <functional>
#include <string>

#include "base/Signal.h"

class Context;

// Runs the client: reads the options, opens the window, runs the loop, and starts a new client in the same process
// after restart().
struct Program {
    // Returns the exit code: 0, or 2 after printing what is wrong.
    static int run(int count, char** words, const std::string& title, std::function<void(Context&)> start);

    // restart() and quit() take effect between two turns of the loop.
    static void restart();
    static void quit();
    static Signal<>& onEnd();  // the client ends, by restart() or quit(): the last moment to save changes
};
