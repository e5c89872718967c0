#pragma once
#include <random>
#include <vector>

#include "platform/Network.h"

// A number from an environment variable, or `usual` if it isn't set. CASTOVAR_SEED changes the random choices of a
// test, CASTOVAR_MINUTES its length.
double setting(const char* name, double usual);

// While a Meddler exists, all connections of the client go through it. It can delay, change and drop messages, and cut
// connections.
class Meddler : public Network {
public:
    explicit Meddler(unsigned seed, Network& real = network()) : _chance(seed), _real(real) {}

    bool down = false;    // new connections fail
    bool stalls = false;  // messages from the server are dropped
    double lies = 0;      // share of the server's messages in which a value is changed
    double slow = 0;      // delay of the server's messages in milliseconds
    double refuses = 0;   // share of the player's orders that are changed so that the server refuses them
    void breakLines(bool orderly = true);  // the client reconnects by itself only if `orderly` is false

    std::shared_ptr<Socket> connect(const std::string& host, int port) override;
    std::shared_ptr<Transfer> load(HttpRequest request) override;

private:
    class Line;
    std::mt19937 _chance;
    Network& _real;
    std::vector<std::weak_ptr<Line>> _lines;
};
