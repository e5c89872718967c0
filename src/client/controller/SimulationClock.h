#pragma once
#include <deque>
#include <string>

#include "base/Signal.h"
#include "service/server/IResponse.h"

// Runs the simulation at the server's pace: each message is held back until the simulation has reached its tick. The
// client is at most one tick ahead of the server, and runs faster when it has fallen behind.
class SimulationClock {
public:
    explicit SimulationClock(const Listener<ITickedResponse&>& apply) : _apply(apply) {}

    void arrive(const std::shared_ptr<ITickedResponse>& message);

    // Returns the simulated seconds of a frame from its real seconds; 0 while the client waits for the server.
    double update(double seconds);

    // Whether the end of this battle has arrived, but waits for its tick.
    bool awaitsEndOf(const std::string& battle) const;

    void setProtocol(int protocol);  // ProtocolEnum of the messages that are applied; others are dropped
    void clear();

    bool replay = false;  // a recording plays ten ticks a second, whatever time steps it contains

private:
    struct Tick {
        int tick;
        int timeStep;
    };
    void addServerTick(Tick tick);
    void advanceTick();
    void applyDueMessages();

    Listener<ITickedResponse&> _apply;
    int _protocol = -1;
    std::deque<std::shared_ptr<ITickedResponse>> _waiting;
    std::deque<Tick> _ticks;
    double _time = 0;  // simulated seconds since the last tick
};
