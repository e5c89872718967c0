#pragma once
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
        void write(const std::string& bytes);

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

// Lets the client run until it has come that far.
template <class Done>
void runUntil(Done done) {
    while (!done()) {
        Loop::turn();
        Loop::wait(Loop::idle(10));
    }
}
