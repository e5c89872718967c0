#include "presenter/shared/TransitionPresenter.h"

#include "Application.h"
#include "controller/GameController.h"
#include "controller/fte/FTEController.h"
#include "controller/toast/ToastController.h"
#include "event/LoadEvent.h"
#include "event/ServerEvent.h"
#include "event/StateEvent.h"
#include "service/language/Localization.h"
#include "service/loading/LoadService.h"

void TransitionPresenter::inject(Context& context) {
    CastovarPresenter::inject(context);
    context.fill(_gameController, _loadService, _toastController);
}

void TransitionPresenter::init() {
    CastovarPresenter::init();
    _events->add<Event>(LoadEvent::LOCALIZATION_COMPLETE, on<&TransitionPresenter::updateView>(this));
}

void TransitionPresenter::destroy() {
    _events->remove<Event>(LoadEvent::LOCALIZATION_COMPLETE, on<&TransitionPresenter::updateView>(this));
    _loadService->reset();
    CastovarPresenter::destroy();
}

void TransitionPresenter::addEvents(std::shared_ptr<StateEvent> init, std::shared_ptr<StateEvent> cleanup) {
    _initEvent = std::move(init);
    _cleanupEvent = std::move(cleanup);
}

// A listener of the cleanup event may call addEvents(): the second line then sends the new init event.
void TransitionPresenter::sendEvents() {
    _events->dispatch(_cleanupEvent);
    _events->dispatch(_initEvent);
}

void TransitionPresenter::setFailed(bool failed) {
    _failed = failed;
    _update.dispatch();
}

void TransitionPresenter::arrived() {
    _fteController->setReady();
    _gameController->announceBattle();
    _toastController->resume();
}

void TransitionPresenter::turnBack() {
    _gameController->turnBack();
}

std::string TransitionPresenter::connectingText() const {
    if (!Localization::loaded()) return "...";
    const std::string& connection = application->CONNECTION_STATE;
    if (connection == ServerEvent::CONNECT_TO_PROXY) return "CodeString.TransitionEvent.ConnectingToProxy";
    if (connection == ServerEvent::LOGIN_TO_ACCOUNT) return "CodeString.TransitionEvent.LoggingIntoAccount";
    if (!_initEvent) return "...";
    const std::string& type = _initEvent->type;
    if (type == StateEvent::GAME_BATTLE_INIT || type == StateEvent::GAME_BATTLE)
        return "CodeString.TransitionEvent.ConnectingToBattle";
    if (type == StateEvent::GAME_SECTOR_INIT || type == StateEvent::GAME_SECTOR)
        return "CodeString.TransitionEvent.ConnectingToSector";
    return "CodeString.TransitionEvent.ConnectingToStarbase";
}

double TransitionPresenter::estimatedLoadCompleted() const {
    return _loadService->estimatedLoadCompleted();
}

bool TransitionPresenter::hasWaiting() const {
    return _loadService->highPrioritiesInProgress() > 0;
}
