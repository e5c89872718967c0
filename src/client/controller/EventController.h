#pragma once
#include "base/Context.h"
#include "model/event/EventModel.h"

class PrototypeModel;
class StarbaseModel;
class Timer;

// Begins and ends the timed events of the game. While an event runs, the player's base has the event's buffs.
class EventController : public Injectable {
public:
    EventController();
    void inject(Context& context) override;
    void addEvents(double serverTime);  // reads current and upcoming events from the game data; time in ms since 1970

private:
    void onTick();
    void addBuffs(const EventVO& event, double timeRemaining);
    void removeBuffs(const EventVO& event, const EventModel::Events& active);
    static EventVOPtr trackedEvent(const EventModel::Events& active, const EventModel::Events& upcoming);

    EventModel* _eventModel = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    std::shared_ptr<Timer> _timer;
};
