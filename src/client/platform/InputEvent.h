#pragma once
#include <string>

#include "base/Geometry.h"
#include "base/Signal.h"

class Interactive;

// An event of the mouse or the keyboard. It goes to an object and then to its parents, up to the stage, unless a
// listener stops it.
class InputEvent {
public:
    // The parents don't get the event; the other listeners of the current object still do.
    void stop() { _stopped = true; }
    // No other listener gets the event.
    void stopAtOnce() { _stopped = _stoppedAtOnce = true; }
    bool stopped() const { return _stopped; }

    Interactive* target = nullptr;         // the first object that gets the event
    Interactive* currentTarget = nullptr;  // the object whose listeners are called now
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
    double delta = 0;                // movement of the wheel: NOTCH for each notch, positive upwards
    bool buttonDown = false;         // the left button is down
    Interactive* related = nullptr;  // for over and out: the object from which the pointer came or to which it goes
};

struct KeyEvent : InputEvent {
    int keyCode = 0;
    bool repeated = false;  // sent again because the key is still held
};

// Used like any other signal:
//     button->click.add(on<&StoreView::refresh>(this));
template <class E>
class InputSignal : public Signal<E&> {
public:
    void dispatch(E& event) const {
        this->dispatchUntil([&] { return event._stoppedAtOnce; }, event);
    }
};
