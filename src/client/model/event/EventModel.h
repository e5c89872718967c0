/*
 * Keeps the announced event and the lists of running and coming ones, which are replaced together
 * so that readers don't see a mix of old and new.
 */
#pragma once
#include "base/Signal.h"
#include "model/Model.h"
#include "model/event/EventVO.h"

// The current and the coming events of the game.
class EventModel : public Model {
public:
    using Events = std::vector<EventVOPtr>;

    const EventVOPtr& currentActiveEvent() const { return _currentActiveEvent; }  // the event that the panels announce
    const Events& activeEvents() const { return _activeEvents; }
    const Events& upcomingEvents() const { return _upcomingEvents; }

    // The signal fires after all three members are stored, so a listener may use the getters or
    // its arguments alike. Without `announced` the data changes silently.
    void addEvents(EventVOPtr current, Events active, Events upcoming, bool announced = false) {
        _currentActiveEvent = std::move(current);
        _activeEvents = std::move(active);
        _upcomingEvents = std::move(upcoming);
        if (announced) onEventsUpdated.dispatch(_currentActiveEvent, _activeEvents, _upcomingEvents);
    }
    Signal<const EventVOPtr&, const Events&, const Events&> onEventsUpdated;

private:
    EventVOPtr _currentActiveEvent;
    Events _activeEvents;
    Events _upcomingEvents;
};
