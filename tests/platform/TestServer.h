#pragma once
#include <doctest/doctest.h>

#include <algorithm>
#include <functional>
#include <string>
#include <thread>

#include "base/Loop.h"

// A server on this machine. Whoever connects is served by the function, one after the other, on a thread of its own.
class TestServer {
public:
    class Peer {
    public:
        explicit Peer(int file) : _file(file) {}
        std::string read(std::size_t count);  // shorter when the client has gone
        std::string readRequest();            // of HTTP, with its body
        void write(std::string bytes);        // a copy: the client may read it all before this returns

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

// An answer of HTTP.
std::string answer(const std::string& status, const std::string& body);

// Lets the client run until it has come that far: runUntil([&] { return socket->connected(); }). Where that never
// comes, the test fails and says what it has waited for.
#define runUntil(...) runUntilDone(#__VA_ARGS__, __VA_ARGS__)

template <class Done>
void runUntilDone(const char* condition, Done done) {
    constexpr int MOST_TURNS = 40'000;  // seven minutes with nothing to do: a battle lasts up to five
    for (int turn = 0; !done(); ++turn) {
        if (turn == MOST_TURNS) FAIL("In vain: ", std::string(condition));
        Loop::turn();
        Loop::wait(std::max(1.0, Loop::idle(10)));
    }
}
