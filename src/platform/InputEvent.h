#pragma once
#include <string>

#include "base/Signal.h"
#include "platform/Geometry.h"

class Interactive;

// What the player does goes to an object and then up through its parents to the stage, unless somebody stops it.
class InputEvent {
public:
    // No object further up hears it; the others that listen to this one do.
    void stop() { _stopped = true; }
    // Nobody else hears it.
    void stopAtOnce() { _stopped = _stoppedAtOnce = true; }
    bool stopped() const { return _stopped; }

    Interactive* target = nullptr;         // where it happened
    Interactive* currentTarget = nullptr;  // whose listeners are called now
    bool ctrl = false;
    bool shift = false;
    bool alt = false;

private:
    template <class E>
    friend class InputSignal;
    bool _stopped = false;
    bool _stoppedAtOnce = false;
};

struct MouseEvent : InputEvent {
    static constexpr double NOTCH = 3;
    Point global;                    // on the stage
    double delta = 0;                // of the wheel, NOTCH for each; up is positive
    bool buttonDown = false;         // the left one
    Interactive* related = nullptr;  // over and out: where the pointer came from or goes to
};

struct KeyEvent : InputEvent {
    int keyCode = 0;
    bool repeated = false;  // the key is still held, from before
};

// As any signal: button->click.add(on<&StoreView::onBuy>(this));
template <class E>
class InputSignal : public Signal<E&> {
public:
    void dispatch(E& event) const {
        this->dispatchUntil([&] { return event._stoppedAtOnce; }, event);
    }
};
