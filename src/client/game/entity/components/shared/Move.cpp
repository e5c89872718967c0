/*
 * Keeps the times of one movement and decides what counts as a new one. Straight movements and the
 * server's positions both end in begin(), which derives the times from the simulation clock and
 * raises directionChanged. sendTo() only records the order and leaves the present movement as it
 * is.
 */
#include "game/entity/components/shared/Move.h"

#include <algorithm>
#include <cmath>

#include "model/Simulation.h"

bool Move::sendTo(Point place) {
    constexpr double LONGEST_ANSWER = 1;
    auto isSame = [&](Point other) {
        return std::abs(other.x - place.x) <= SAME_PLACE && std::abs(other.y - place.y) <= SAME_PLACE;
    };
    if (isSame(destination)) return false;
    const bool liesThere = !underWay && isSame(reached);  // the server may not move the ship, then
    answerTimeout = liesThere ? LONGEST_ANSWER : 0;
    destination = place;
    return true;
}

void Move::reckon() {
    // With ticks 100 to 110, tick 104 counts 4 ticks, tick 130 counts 10 and tick 95 counts 0.
    int now = std::min(simulation->SIMULATED_TICK, endTick);
    time = std::max(0.0, double(now) - startTick) * Simulation::TICK;
}

void Move::begin(int startTick, int endTick) {
    this->startTick = startTick;
    this->endTick = endTick;
    reckon();
    totalTime = std::max(1.0, double(endTick) - startTick) * Simulation::TICK;
    moving = true;
    directionChanged = true;
}

void Move::setPointToPoint(double x, double y, int startTick, int endTick, bool relative) {
    const bool underWay = totalTime > 0 && !directionChanged && target == Point{x, y} && this->startTick == startTick &&
                          this->endTick == endTick;
    destination = target = {x, y};
    this->relative = relative;
    begin(startTick, endTick);
    // begin() has just raised the flag. It is lowered only if the same movement had already been
    // taken up.
    if (underWay) directionChanged = false;
}

void Move::setNextUpdate() {
    // The queue must not be empty, and the reference is valid only until pop_front().
    const Update& update = _updates.front();
    target = update.place;
    velocity = update.velocity;
    rotation = update.rotation;
    begin(update.startTick, update.endTick);
    lerping = true;
    _updates.pop_front();
}
