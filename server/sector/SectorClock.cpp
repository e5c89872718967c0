#include "server/sector/SectorClock.h"

#include "base/Loop.h"
#include "server/sector/Journeys.h"
#include "server/sector/Raids.h"
#include "server/sector/Sectors.h"

SectorClock::SectorClock(Sectors& sectors, Journeys& journeys, Raids& raids)
    : _sectors(sectors), _journeys(journeys), _raids(raids), _timer(make<Timer>(Milliseconds(Sectors::TICK))) {
    _timer->tick.add(on<&SectorClock::onTick>(this));
}

void SectorClock::start() {
    _sectors.resume();
    _raids.resume();
    _journeys.resume();
    _timer->start();
}

void SectorClock::onTick() {
    constexpr int SECOND = Simulation::TICKS_A_SECOND, BETWEEN_ARRIVALS = 60 * SECOND;
    ++_sectors.tick;
    const bool slept = wakeUp();
    _sectors.showCaptains();
    if (_sectors.tick % SECOND == 0) {
        _sectors.everySecond();
        _journeys.everySecond();
        _raids.everySecond();
    }
    for (const auto& sector : _sectors.all()) {
        _journeys.advance(*sector);
        if (_sectors.tick % BETWEEN_ARRIVALS == 0) _sectors.renew(*sector);
        if (slept) sector->tellAll(_sectors.tick);  // first, as it sets the clients' clocks
        sector->tell(_sectors.tick);
    }
}

// There are no ticks while the machine sleeps. Afterwards captains' fleets catch up, but raiders stop, as nobody could
// have prepared for them. Returns whether the machine has slept.
bool SectorClock::wakeUp() {
    const double slept = millis(Clock::lasting()) - Clock::exact();
    const int missed = int((slept - std::exchange(_sleepTime, slept)) / Sectors::TICK);
    if (missed <= 0) return false;
    for (const auto& place : _sectors.all())
        for (const auto& body : place->bodies)
            if (body->raids) place->stop(*body, _sectors.tick);
    _journeys.catchUp(_sectors.tick, _sectors.tick + missed);
    return true;
}
