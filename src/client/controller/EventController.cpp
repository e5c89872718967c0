#include "controller/EventController.h"

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "base/Loop.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "service/server/incoming/data/StarbaseRecords.h"

namespace {

const Logger logger("EventController");

// Removes the events whose countdown has ended from the list, and returns them.
EventModel::Events takeDue(EventModel::Events& events) {
    auto waits = [](const EventVOPtr& event) { return event->timeRemainingMS() > 0; };
    auto first = std::stable_partition(events.begin(), events.end(), waits);
    EventModel::Events due(first, events.end());
    events.erase(first, events.end());
    return due;
}

}  // namespace

EventController::EventController() : _timer(make<Timer>(1s)) {
    _timer->tick.add(on<&EventController::onTick>(this));
}

void EventController::inject(Context& context) {
    context.fill(_eventModel, _prototypeModel, _starbaseModel);
}

void EventController::addEvents(double serverTime) {
    EventModel::Events active;
    EventModel::Events upcoming;
    for (const auto& prototype : _prototypeModel->getEventPrototypes()) {
        double begins = prototype->getUnsafeValue("eventBegins").number();
        double ends = prototype->getUnsafeValue("eventEnds").number();
        if (!std::isfinite(begins) || !std::isfinite(ends)) {
            logger.warn("{} is left out: it has no time.", prototype->name());
        } else if (begins > serverTime) {
            upcoming.push_back(std::make_shared<EventVO>(prototype, EventStateEnum::UPCOMING, begins - serverTime));
        } else if (ends >= serverTime) {
            active.push_back(std::make_shared<EventVO>(prototype, EventStateEnum::RUNNING, ends - serverTime));
            addBuffs(*active.back(), ends - serverTime);
        }
    }
    auto tracked = trackedEvent(active, upcoming);
    _eventModel->addEvents(tracked, std::move(active), std::move(upcoming));
    _timer->start();
}

void EventController::onTick() {
    EventModel::Events active = _eventModel->activeEvents();
    EventModel::Events upcoming = _eventModel->upcomingEvents();
    EventModel::Events ended = takeDue(active);
    EventModel::Events begun = takeDue(upcoming);
    if (ended.empty() && begun.empty()) return;
    for (const auto& event : ended) {
        event->state = EventStateEnum::ENDED;
        removeBuffs(*event, active);
    }
    for (const auto& event : begun) {
        event->state = EventStateEnum::RUNNING;
        // shorter than the event if the computer slept when it began
        const double remaining = event->timeRemainingMS();
        if (remaining <= 0) {
            event->state = EventStateEnum::ENDED;
            continue;
        }
        addBuffs(*event, remaining);
        active.push_back(event);
    }
    auto tracked = trackedEvent(active, upcoming);
    _eventModel->addEvents(tracked, std::move(active), std::move(upcoming), true);
    if (_starbaseModel->currentBase()) _starbaseModel->currentBase()->updateResources();
}

// Returns the event that the panels announce: the one that begins or ends next, or null. If two dates are equal, a
// current event comes before an upcoming one. Events that begin in more than four days are ignored.
EventVOPtr EventController::trackedEvent(const EventModel::Events& active, const EventModel::Events& upcoming) {
    constexpr double FOUR_DAYS = millis(4 * 24h);
    EventVOPtr next;
    // Compare dates, not countdowns: countdowns that were started one after the other are never equal.
    auto change = [](const EventVO& event) {
        return event.state == EventStateEnum::UPCOMING ? event.begins() : event.ends();
    };
    auto consider = [&](const EventVOPtr& event) {
        if (event->isUiTracking() && (!next || change(*event) < change(*next))) next = event;
    };
    for (const auto& event : active) consider(event);
    for (const auto& event : upcoming)
        if (event->timeRemainingMS() < FOUR_DAYS) consider(event);
    return next;
}

void EventController::addBuffs(const EventVO& event, double timeRemaining) {
    if (!_starbaseModel->currentBase()) return;
    for (const Value& buff : event.buffsGranted()) {
        BuffData data;
        data.id = data.prototype = buff.text();
        data.baseID = _starbaseModel->currentBaseID();
        data.playerOwnerID = currentUser().id;
        data.began = event.begins();
        data.ends = event.ends();
        data.timeRemaining = timeRemaining;
        _starbaseModel->importBuffData(data);
    }
}

// Removes the event's buffs from all bases that have them, except buffs that another current event grants as well.
void EventController::removeBuffs(const EventVO& event, const EventModel::Events& active) {
    for (const Value& buff : event.buffsGranted()) {
        auto grants = [&](const EventVOPtr& other) {
            return std::ranges::any_of(other->buffsGranted(),
                                       [&](const Value& theirs) { return theirs.text() == buff.text(); });
        };
        if (std::ranges::any_of(active, grants)) continue;
        while (_starbaseModel->removeBuffByID(buff.text())) continue;
    }
}
