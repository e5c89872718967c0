#pragma once
#include "base/Context.h"
#include "base/Signal.h"

class StateEvent;

// The player's change from one place to the next, while TransitionView covers the screen.
class Transition : public Injectable {
public:
    // How far the change has come, and what a message of the server may do meanwhile.
    enum class Phase {
        RESTING,   // No loading screen is open. Every message takes effect.
        WAITING,   // The server is to name the destination, such as a simulation's battle. The old place goes on as in
                   // RESTING, but questions wait until the loading screen has gone.
        LEAVING,   // The destination is known, but the loading screen hasn't covered the old place yet. No message
                   // changes the destination: new battles are announced on arrival.
        ENTERING,  // The old place has ended, the next one is being loaded. If its server is lost, the player is led
                   // back. Battles that need no question replace the destination.
        ARRIVED,   // As in ENTERING, but the next place can be shown.
    };

    void inject(Context& context) override { _events = &context.events; }

    Phase phase() const { return _phase; }
    bool leaves() const { return _phase == Phase::LEAVING; }
    std::string destination() const;  // type of the event that starts the next state; empty if it isn't known

    // Both events are null as long as the server hasn't named the destination.
    void begin(std::shared_ptr<StateEvent> init, std::shared_ptr<StateEvent> cleanup);
    void change();  // ends the old place and starts the new one
    void arrive();  // the new place has been loaded
    void end();     // closes the loading screen
    bool stay();    // ends the change if its destination isn't known yet, and returns whether it did

    Signal<> onEnd;   // the loading screen closes
    Signal<> onRest;  // sent after onEnd if the player is in a place that he can play

private:
    EventDispatcher* _events = nullptr;
    Phase _phase = Phase::RESTING;
    std::shared_ptr<StateEvent> _initEvent;
    std::shared_ptr<StateEvent> _cleanupEvent;
};
