#pragma once
#include "event/StateEvent.h"

// The change from one state to another behind the transition screen: the old state is cleaned up, then the new one
// begins.
class TransitionEvent : public Event {
public:
    static constexpr const char* TRANSITION_BEGIN = "transitionBegin";
    static constexpr const char* TRANSITION_FAILED = "transitionFailed";
    static constexpr const char* TRANSITION_COMPLETE = "transitionComplete";

    using Event::Event;
    void addEvents(std::shared_ptr<StateEvent> init, std::shared_ptr<StateEvent> cleanup) {
        initEvent = std::move(init);
        cleanupEvent = std::move(cleanup);
    }

    std::shared_ptr<StateEvent> initEvent;
    std::shared_ptr<StateEvent> cleanupEvent;
};
