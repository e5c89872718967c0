#pragma once
#include <doctest/doctest.h>

#include <algorithm>
#include <functional>
#include <string>
#include <thread>

#include "base/Loop.h"

// A server on this computer. `serve` handles one connection after the other, on a thread of its own.
class TestServer {
public:
    class Peer {
    public:
        explicit Peer(int file) : _file(file) {}
        std::string read(std::size_t count);  // fewer bytes if the client has closed the connection
        std::string readRequest();            // an HTTP request with its body
        void write(std::string bytes);  // by value: the test may change its text as soon as the client has read it

    private:
        int _file;
    };
    explicit TestServer(std::function<void(Peer&)> serve);
    ~TestServer();
    const std::string& address() const { return _address; }  // http://…

    int port = 0;

private:
    int _listener;
    std::string _address;
    std::thread _thread;
};

// An HTTP answer.
std::string answer(const std::string& status, const std::string& body);

// Runs the client's loop until the condition is true: runUntil([&] { return socket->connected(); }). If that takes too
// long, the test fails and prints the condition.
#define runUntil(...) runUntilDone(#__VA_ARGS__, __VA_ARGS__)

template <class Done>
void runUntilDone(const char* condition, Done done) {
    constexpr int MOST_TURNS = 40'000;  // about seven minutes if the loop has nothing to do: a battle takes up to five
    for (int turn = 0; !done(); ++turn) {
        if (turn == MOST_TURNS) FAIL("In vain: ", std::string(condition));
        Loop::turn();
        Loop::wait(std::max(1.0, Loop::idle(10)));
    }
}
