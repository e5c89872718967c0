/*
 * Passes changes of the game's state on to the screens that use a presenter, and offers them
 * sound, the HUD switch and the check for guests. inject() has to come first, because init()
 * registers onStateChange() with the dispatcher that inject() stores. From then on each forwarded
 * event goes to the screens in `_screens`, until destroy() takes the registration back and empties
 * the list.
 */
#include "presenter/CastovarPresenter.h"

#include <algorithm>

#include "Application.h"
#include "base/Error.h"
#include "controller/fte/FTEController.h"
#include "controller/sound/SoundController.h"
#include "event/ServerEvent.h"
#include "event/StateEvent.h"
#include "service/ExternalInterfaceAPI.h"

namespace {

PerClient<bool> hud([] { return true; });

constexpr const char* FORWARDED[] = {StateEvent::GAME_STARBASE_CLEANUP, StateEvent::GAME_BATTLE_CLEANUP,
                                     StateEvent::GAME_SECTOR_CLEANUP,   StateEvent::GAME_STARBASE,
                                     StateEvent::GAME_BATTLE,           StateEvent::GAME_SECTOR};

}  // namespace

bool& CastovarPresenterBase::hudIsEnabled() {
    return *hud;
}

bool CastovarPresenterBase::fteIsRunning() const {
    return _fteController->running();
}

void CastovarPresenterBase::inject(Context& context) {
    _events = &context.events;
    context.fill(_fteController, _soundController);
}

void CastovarPresenterBase::init() {
    for (const char* type : FORWARDED) _events->add<StateEvent>(type, on<&CastovarPresenterBase::onStateChange>(this));
}

// Goes through the same list as init(), so that each listener added there is removed again.
void CastovarPresenterBase::removeContextListeners() {
    for (const char* type : FORWARDED)
        _events->remove<StateEvent>(type, on<&CastovarPresenterBase::onStateChange>(this));
}

// Adding a listener twice has no effect: it keeps its first entry and the event count stored
// there.
void CastovarPresenterBase::addStateListener(const ICastovarPresenter::StateListener& listener) {
    if (std::ranges::find(_screens, listener, &Screen::listener) == _screens.end())
        _screens.push_back({listener, _events->sent()});
}

void CastovarPresenterBase::removeStateListener(const ICastovarPresenter::StateListener& listener) {
    std::erase_if(_screens, [&](const Screen& screen) { return screen.listener == listener; });
}

// A screen that a listener of this event has just opened isn't told of the event.
void CastovarPresenterBase::onStateChange(StateEvent& event) {
    *hud = true;
    // Listeners may open or close screens, which changes `_screens`. The loop therefore runs over
    // a copy, and looks in the real list to skip screens that an earlier listener has removed.
    const auto screens = _screens;
    for (const Screen& screen : screens) {
        bool there = std::ranges::find(_screens, screen.listener, &Screen::listener) != _screens.end();
        // A screen with `joined` 8 skips events up to number 8 and hears number 9 first.
        if (there && screen.joined < event.number()) guarded([&] { screen.listener(event.type); });
    }
}

void CastovarPresenterBase::playSound(const std::string& url, double volume) {
    _soundController->playSound(url, volume);
}

void CastovarPresenterBase::destroy() {
    removeContextListeners();
    _screens.clear();
    dropListeners();
}

// Callers should stop when this returns true. For other players it has no side effects.
bool CastovarPresenterBase::refusesGuest(const char* what) {
    if (application->NETWORK != Application::NETWORK_GUEST) return false;
    ExternalInterfaceAPI::logConsole(std::string("Guest ") + what + " Restriction");
    _events->dispatch(ServerEvent(ServerEvent::GUEST_RESTRICTION));
    return true;
}
