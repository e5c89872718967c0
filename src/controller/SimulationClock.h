#pragma once
#include <deque>

#include "base/Signal.h"
#include "service/server/IResponse.h"

// Plays the server's ticks back at the pace in which they were made: a message waits here until the simulation reaches
// its tick. The client runs at most one tick ahead, and hurries when it has fallen behind.
class SimulationClock {
public:
    explicit SimulationClock(const Listener<ITickedResponse&>& apply) : _apply(apply) {}

    void arrive(const std::shared_ptr<ITickedResponse>& message);

    // The simulated step of a frame, from its real seconds; 0 while the client waits for the server.
    double update(double seconds);

    void setProtocol(int protocol);  // of the messages that are let through
    void clear();

    bool replay = false;  // a recording plays at one tick a tenth of a second, whatever the steps in it

private:
    struct Tick {
        int tick;
        int timeStep;
    };
    void announce(Tick tick);
    void next();
    void release();

    Listener<ITickedResponse&> _apply;
    int _protocol = -1;
    std::deque<std::shared_ptr<ITickedResponse>> _waiting;
    std::deque<Tick> _ticks;
    double _time = 0;  // since the last tick
};
