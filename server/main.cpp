#include <iostream>

#include "base/Error.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "server/GameServer.h"

// Saves the state after each turn of the loop, so that the server may be ended at any moment.
int main(int count, char** words) {
    constexpr int FAILURE = 2;
    constexpr double LONGEST_SLEEP = millis(1s);
    try {
        ServerOptions options = ServerOptions::read(count, words);
        if (options.help) {
            std::cout << ServerOptions::USAGE;
            return 0;
        }
        LogTarget output([](const LogLine& line) {
            if (line.level != LogLevel::DEBUG)
                std::cerr << levelName(line.level) << " " << line.logger << ": " << line.text << std::endl;
        });
        auto server = make<GameServer>(options);
        for (;;) {
            server->save();
            Loop::wait(Loop::idle(LONGEST_SLEEP));
            Loop::turn();
        }
    } catch (const std::exception& error) {
        std::cerr << "Castovar's server: " << error.what() << std::endl;
        return FAILURE;
    }
}
