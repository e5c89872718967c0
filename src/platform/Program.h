#pragma once
#include <functional>
#include <string>

#include "base/Signal.h"

class Context;

// Everything around the client: options, window, page, the turns of the loop, and a new client in the same process
// when the page asks for one.
struct Program {
    // Gives the exit code: 0, or 2 after one line that says what is wrong.
    static int run(int count, char** words, const std::string& title, std::function<void(Context&)> start);

    // Both take effect between two turns of the loop.
    static void restart();
    static void quit();
    static Signal<>& onEnd();  // of this client, by either: the last moment to save what has changed
};
