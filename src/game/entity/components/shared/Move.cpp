/*
 * Starts a leg of movement, straight to a place or from the next queued update.
 */
#include "game/entity/components/shared/Move.h"

#include <algorithm>

#include "model/Simulation.h"

void Move::begin(int startTick, int endTick) {
    this->startTick = startTick;
    this->endTick = endTick;
    // A leg told late starts partway: for ticks 10 to 20 at tick 14, time covers 4 ticks.
    int now = std::min(simulation->SIMULATED_TICK, endTick);
    time = std::max(0.0, double(now) - startTick) * Simulation::TICK;
    totalTime = std::max(1.0, double(endTick) - startTick) * Simulation::TICK;
    moving = true;
    directionChanged = true;
}

void Move::setPointToPoint(double x, double y, int startTick, int endTick, bool relative) {
    destination = target = {x, y};
    this->relative = relative;
    begin(startTick, endTick);
}

// Needs hasUpdate() to be true; update refers into the queue, so it is popped last.
void Move::setNextUpdate() {
    const Update& update = _updates.front();
    target = update.place;
    velocity = update.velocity;
    rotation = update.rotation;
    begin(update.startTick, update.endTick);
    lerping = true;
    _updates.pop_front();
}
