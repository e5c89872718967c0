/*
 * Leads a change of place through its phases: begin() stores the events, change() sends them,
 * arrive() notes that loading is done, and end() returns to rest from any phase.
 */
#include "model/Transition.h"

#include <utility>

#include "Application.h"
#include "event/StateEvent.h"

std::string Transition::destination() const {
    return _initEvent ? _initEvent->type : "";
}

void Transition::begin(std::shared_ptr<StateEvent> init, std::shared_ptr<StateEvent> cleanup) {
    _phase = init || cleanup ? Phase::LEAVING : Phase::WAITING;
    _initEvent = std::move(init);
    _cleanupEvent = std::move(cleanup);
}

// A listener of the cleanup event may begin another change: the last line then sends the new init event.
void Transition::change() {
    _events->dispatch(_cleanupEvent);
    // Skipped if a listener has ended the change or begun one without a destination.
    if (leaves()) _phase = Phase::ENTERING;
    _events->dispatch(_initEvent);
}

void Transition::arrive() {
    if (_phase == Phase::ENTERING) _phase = Phase::ARRIVED;
}

void Transition::end() {
    // Reset before the signals, so that a listener may call end() again without effect or begin a
    // new change.
    const Phase last = std::exchange(_phase, Phase::RESTING);
    if (last == Phase::RESTING) return;
    _initEvent = _cleanupEvent = nullptr;
    onEnd.dispatch();
    // A change given up while leaving or entering sends no onRest.
    const bool stays = last == Phase::WAITING && !application->STATE.empty();
    if (stays || last == Phase::ARRIVED) onRest.dispatch();
}

bool Transition::stay() {
    if (_phase != Phase::WAITING) return false;
    end();
    return true;
}
