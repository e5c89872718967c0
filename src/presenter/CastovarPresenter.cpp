/*
 * Gives presenters their common link to the context: six kinds of state event are passed on to the
 * presenter's own listeners, and sounds go to the sound controller. inject() must come before
 * init(), which uses the event bus it stores; destroy() undoes the listening.
 */
#include "presenter/CastovarPresenter.h"

#include "controller/sound/SoundController.h"
#include "event/StateEvent.h"

namespace {

PerClient<bool> hud([] { return true; });

constexpr const char* FORWARDED[] = {StateEvent::GAME_STARBASE_CLEANUP, StateEvent::GAME_BATTLE_CLEANUP,
                                     StateEvent::GAME_SECTOR_CLEANUP,   StateEvent::GAME_STARBASE,
                                     StateEvent::GAME_BATTLE,           StateEvent::GAME_SECTOR};

}  // namespace

bool& CastovarPresenterBase::hudIsEnabled() {
    return *hud;
}

void CastovarPresenterBase::inject(Context& context) {
    _events = &context.events;
    context.fill(_soundController);
}

void CastovarPresenterBase::init() {
    for (const char* type : FORWARDED) _events->add<StateEvent>(type, on<&CastovarPresenterBase::onStateChange>(this));
}

void CastovarPresenterBase::removeContextListeners() {
    for (const char* type : FORWARDED)
        _events->remove<StateEvent>(type, on<&CastovarPresenterBase::onStateChange>(this));
}

// The HUD flag is shared by all presenters of a client. It is switched on before the listeners
// run, so one of them can still switch it off for the new state.
void CastovarPresenterBase::onStateChange(StateEvent& event) {
    *hud = true;
    _stateChange.dispatch(event.type);
}

void CastovarPresenterBase::playSound(const std::string& url, double volume) {
    _soundController->playSound(url, volume);
}

void CastovarPresenterBase::destroy() {
    removeContextListeners();
    _stateChange.removeAll();
    dropListeners();
}
