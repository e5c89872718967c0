#pragma once
#include "base/Clock.h"
#include "base/Object.h"

class Journeys;
class Raids;
class Sectors;
class Timer;

// Lets time pass in the sectors: in each tick the fleets move, and clients are sent what has changed.
class SectorClock : public Object {
public:
    SectorClock(Sectors& sectors, Journeys& journeys, Raids& raids);
    void start();  // first resumes everything that was saved

private:
    void onTick();
    bool wakeUp();

    Sectors& _sectors;
    Journeys& _journeys;
    Raids& _raids;
    std::shared_ptr<Timer> _timer;
    // Milliseconds of the machine's sleep, plus a constant.
    double _sleepTime = millis(Clock::lasting()) - Clock::exact();
};
