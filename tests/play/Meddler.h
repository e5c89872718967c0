#pragma once
#include <random>
#include <vector>

#include "platform/Network.h"

// What whoever starts a test wants of it: CASTOVAR_SEED plays another game, CASTOVAR_MINUTES a longer one.
double setting(const char* name, double usual);

// While it lives, the client's connections run through it, and suffer what bad lines and bad servers do.
class Meddler : public Network {
public:
    explicit Meddler(unsigned seed, Network& real = network()) : _chance(seed), _real(real) {}

    bool down = false;                     // new connections fail
    bool stalls = false;                   // what the server says is lost
    double lies = 0;                       // the share of its messages in which one thing is changed
    double slow = 0;                       // milliseconds that they are late
    double refuses = 0;                    // the share of the player's orders that it can't but refuse
    void breakLines(bool orderly = true);  // else the client tries again by itself

    std::shared_ptr<Socket> connect(const std::string& host, int port) override;
    std::shared_ptr<Transfer> load(HttpRequest request) override;

private:
    class Line;
    std::mt19937 _chance;
    Network& _real;
    std::vector<std::weak_ptr<Line>> _lines;
};
