/*
 * Turns the server's ticks into a steady flow of simulated time and applies messages at the tick
 * they belong to. arrive() queues ticks and messages, while update() is fed the real seconds of a
 * frame and moves on by one tick whenever enough simulated time has gathered. Both paths meet in
 * advanceTick(), which sets the tick and speed in the shared Simulation and then applies what has
 * become due. A baseline restarts all of this from its own tick.
 */
#include "controller/SimulationClock.h"

#include <algorithm>
#include <cstdint>

#include "model/Simulation.h"
#include "service/server/incoming/BattleResponses.h"

namespace {
constexpr double TICK = Simulation::TICK;
// The length of a tick in the unit of Tick::timeStep. advanceTick() divides it by the time step,
// so a step half as long doubles the speed.
constexpr double TARGET_TIME_STEP = 1000 * TICK;
constexpr double HASTE = 0.09;  // added to the speed for each tick of backlog
}  // namespace

void SimulationClock::clear() {
    _waiting.clear();
    _ticks.clear();
    _time = 0;
}

void SimulationClock::setProtocol(int protocol) {
    if (protocol != _protocol) _waiting.clear();
    _protocol = protocol;
}

void SimulationClock::arrive(const std::shared_ptr<ITickedResponse>& message) {
    if (message->isBaseline()) {
        if (message->protocolID != _protocol) return;  // from a place that the player has left
        clear();
        _ticks.push_back({message->tick, message->timeStep});
        simulation->SERVER_TICK = message->tick;
        // _waiting is empty here, so this just sets the clock. The baseline itself is applied
        // last, when the new tick is already in place.
        advanceTick();
        simulation->INTERPOLATION = 0.5;
        _apply(*message);
        return;
    }
    // The tick comes first: if the client stood still, this advances the simulation, and the
    // message can then be applied at once instead of being queued.
    if (message->addTick()) addServerTick({message->tick, message->timeStep});
    if (message->tick <= simulation->SIMULATED_TICK)
        _apply(*message);
    else
        _waiting.push_back(message);
}

bool SimulationClock::awaitsEndOf(const std::string& battle) const {
    return std::ranges::any_of(_waiting, [&](auto& message) {
        auto end = std::dynamic_pointer_cast<BattleHasEndedResponse>(message);
        return end && end->battleKey == battle;
    });
}

void SimulationClock::addServerTick(Tick tick) {
    if (tick.tick <= simulation->SERVER_TICK) return;
    _ticks.push_back(tick);
    // Must be read before SERVER_TICK changes, as the new value would hide that the simulation was
    // ahead.
    bool stoodStill = simulation->SIMULATED_TICK > simulation->SERVER_TICK;
    simulation->SERVER_TICK = tick.tick;
    if (stoodStill) advanceTick();
}

void SimulationClock::advanceTick() {
    if (_ticks.empty()) {
        // The end of a battle sets the highest possible tick, so the next one wraps around.
        simulation->SIMULATED_TICK = int(std::uint32_t(simulation->SIMULATED_TICK) + 1);
        return;
    }
    if (simulation->SIMULATED_TICK >= simulation->SERVER_TICK) _time = 0;
    Tick tick = _ticks.front();
    _ticks.pop_front();
    simulation->SIMULATED_TICK = tick.tick;
    simulation->TIME_STEP = tick.timeStep;
    double backlog = double(simulation->SERVER_TICK) - tick.tick;
    if (backlog <= 1) backlog = 0;
    // With a time step equal to the target and a backlog of 3, the speed is 1 + 0.09 * 3 = 1.27. A
    // backlog of 1 counts as none, and max() prevents a division by zero.
    simulation->INTERPOLATION = replay ? 1 : TARGET_TIME_STEP / std::max(1, tick.timeStep) + HASTE * backlog;
    applyDueMessages();
}

// _apply may change the game's state, and with it _protocol and _waiting: take each message out before applying it.
void SimulationClock::applyDueMessages() {
    while (!_waiting.empty() && _waiting.front()->tick <= simulation->SIMULATED_TICK) {
        auto message = _waiting.front();
        _waiting.pop_front();
        if (message->protocolID == _protocol) _apply(*message);
    }
}

double SimulationClock::update(double seconds) {
    if (simulation->SIMULATED_TICK > simulation->SERVER_TICK || seconds <= 0) return 0;
    // The cap means that a long frame crosses at most one tick, so a single call of advanceTick()
    // is enough.
    double step = std::min(seconds * simulation->INTERPOLATION, TICK);
    _time += step;
    if (_time >= TICK) {
        _time -= TICK;
        advanceTick();
    }
    return step;
}
