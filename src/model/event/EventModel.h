/*
 * Keeps one current event and two lists of events, and hands them out by const reference. The
 * three change only together, in addEvents, which can also signal the new state to listeners.
 */
#pragma once
#include "base/Signal.h"
#include "model/Model.h"
#include "model/event/EventVO.h"

// The events that run and those that are to come.
class EventModel : public Model {
public:
    using Event = std::shared_ptr<EventVO>;
    using Events = std::vector<Event>;

    const Event& currentActiveEvent() const { return _currentActiveEvent; }  // the one that the display tells of
    const Events& activeEvents() const { return _activeEvents; }
    const Events& upcomingEvents() const { return _upcomingEvents; }

    // Replaces rather than appends: an empty list clears the old one. Unless announced is true,
    // listeners hear nothing.
    void addEvents(Event current, Events active, Events upcoming, bool announced = false) {
        _currentActiveEvent = std::move(current);
        _activeEvents = std::move(active);
        _upcomingEvents = std::move(upcoming);
        if (announced) onEventsUpdated.dispatch(_currentActiveEvent, _activeEvents, _upcomingEvents);
    }
    Signal<const Event&, const Events&, const Events&> onEventsUpdated;

private:
    Event _currentActiveEvent;
    Events _activeEvents;
    Events _upcomingEvents;
};
