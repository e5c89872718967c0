/*
 * Makes a chain of ticks from a timer that is restarted after each one, passing the scaled time
 * since the last tick to the listeners.
 */
#include "orv/FrameTickProvider.h"

#include "base/Clock.h"
#include "base/Log.h"

namespace {
const Logger theLog("TickProvider");
}

FrameTickProvider::FrameTickProvider() {
    _timer->tick.add(on<&FrameTickProvider::onTimer>(this));
}

void FrameTickProvider::destroy() {
    if (_started) stop();
}

void FrameTickProvider::addFrameListener(const Listener<double>& listener, int priority) {
    if (!_started) start();
    _listeners.add(listener, priority);
}

void FrameTickProvider::removeFrameListener(const Listener<double>& listener) {
    _listeners.remove(listener);
}

void FrameTickProvider::start() {
    if (_started) return theLog.warn("The ProcessManager is already started.");
    _started = true;
    // Marks that there is no earlier tick: the first one only records the time, so a pause isn't
    // counted.
    _lastTime = -1;
    _timer->reset();
    _timer->start();
}

void FrameTickProvider::stop() {
    if (!_started) return theLog.warn("The TimeManager isn't started.");
    _started = false;
    _timer->stop();
}

void FrameTickProvider::onTimer() {
    std::int64_t now = Clock::now();
    if (_lastTime >= 0) {
        _listeners.dispatch(double(now - _lastTime) * timeScale / 1000);
        redraw.dispatch();
    }
    // This time was taken before the listeners ran, so their work counts towards the next tick.
    _lastTime = now;
    // A listener may have called stop().
    if (!_started) return;
    _timer->reset();
    _timer->start();
}
