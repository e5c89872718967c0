#pragma once
#include "base/Context.h"
#include "base/Loop.h"

class ITickProvider {
public:
    virtual ~ITickProvider() = default;
    // The listener gets the seconds since the last tick. Listeners with higher priorities are called first. Adding the
    // first listener starts the ticks.
    virtual void addFrameListener(const Listener<double>& listener, int priority = 0) = 0;
    virtual void removeFrameListener(const Listener<double>& listener) = 0;
    virtual void start() = 0;
    virtual void stop() = 0;
};

// Ticks the client up to 30 times a second: each tick comes a 30th of a second after the listeners of the last one have
// finished.
class FrameTickProvider : public Injectable, public ITickProvider {
public:
    static constexpr int FRAME_RATE = 30;

    FrameTickProvider();
    void destroy() override;
    void addFrameListener(const Listener<double>& listener, int priority = 0) override;
    void removeFrameListener(const Listener<double>& listener) override;
    void start() override;
    void stop() override;

    double timeScale = 1;
    Signal<> redraw;  // sent after all listeners of a tick: the screen may have changed

private:
    void onTimer();

    std::shared_ptr<Timer> _timer = make<Timer>(Milliseconds(1000 / FRAME_RATE), 1);
    bool _started = false;
    std::int64_t _lastTime = -1;
    Signal<double> _listeners;
};
