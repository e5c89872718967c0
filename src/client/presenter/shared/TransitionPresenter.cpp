/*
 * Stands between the loading screen and the transition from one game state to the next. It picks
 * the text to show from the connection state and the destination, reads the load's progress from
 * the load service, and signals its views when something they show has changed or the transition
 * is over.
 */
#include "presenter/shared/TransitionPresenter.h"

#include "Application.h"
#include "controller/GameController.h"
#include "event/LoadEvent.h"
#include "event/ServerEvent.h"
#include "event/StateEvent.h"
#include "service/language/Localization.h"
#include "service/loading/LoadService.h"

void TransitionPresenter::inject(Context& context) {
    CastovarPresenter::inject(context);
    context.fill(_gameController, _loadService, _transition);
}

void TransitionPresenter::init() {
    CastovarPresenter::init();
    // Until the texts are loaded connectingText gives only dots, so the views must ask again at
    // this point.
    _events->add<Event>(LoadEvent::LOCALIZATION_COMPLETE, on<&TransitionPresenter::updateView>(this));
}

void TransitionPresenter::destroy() {
    _events->remove<Event>(LoadEvent::LOCALIZATION_COMPLETE, on<&TransitionPresenter::updateView>(this));
    _loadService->reset();
    CastovarPresenter::destroy();
}

void TransitionPresenter::transitionComplete() {
    // The transition is told first, so those who hear the signal find it already informed.
    _transition->arrive();
    _complete.dispatch();
}

void TransitionPresenter::setFailed(bool failed) {
    _failed = failed;
    _update.dispatch();
}

void TransitionPresenter::turnBack() {
    _gameController->turnBack();
}

std::string TransitionPresenter::connectingText() const {
    if (!Localization::loaded()) return "...";
    // The connection comes before the destination: during a login on the way to a battle, the text
    // is the one for the login.
    const std::string& connection = application->CONNECTION_STATE;
    if (connection == ServerEvent::CONNECT_TO_PROXY) return "CodeString.TransitionEvent.ConnectingToProxy";
    if (connection == ServerEvent::LOGIN_TO_ACCOUNT) return "CodeString.TransitionEvent.LoggingIntoAccount";
    const std::string type = _transition->destination();
    if (type.empty()) return "...";
    if (type == StateEvent::GAME_BATTLE_INIT || type == StateEvent::GAME_BATTLE)
        return "CodeString.TransitionEvent.ConnectingToBattle";
    if (type == StateEvent::GAME_SECTOR_INIT || type == StateEvent::GAME_SECTOR)
        return "CodeString.TransitionEvent.ConnectingToSector";
    // Any destination that is neither battle nor sector ends up here.
    return "CodeString.TransitionEvent.ConnectingToStarbase";
}

double TransitionPresenter::estimatedLoadCompleted() const {
    return _loadService->estimatedLoadCompleted();
}

bool TransitionPresenter::hasWaiting() const {
    return _loadService->highPrioritiesInProgress() > 0;
}
