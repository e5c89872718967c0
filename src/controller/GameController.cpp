#include "controller/GameController.h"

#include "Application.h"
#include "controller/ServerController.h"
#include "event/ServerEvent.h"
#include "event/StateEvent.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "orv/FrameTickProvider.h"
#include "orv/Game.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/incoming/UniverseResponses.h"
#include "service/server/outgoing/ProxyRequests.h"

void GameController::inject(Context& context) {
    _events = &context.events;
    context.fill(_game, _tickProvider, _serverController, _starbaseModel);
}

void GameController::init() {
    application->onError.add(on<&GameController::onError>(this));
    _serverController->receive<UniverseNeedCharacterCreateResponse>(on<&GameController::onNeedCharacterCreate>(this));
    _serverController->receive<StarbaseBattleAlertResponse>(on<&GameController::starbaseBattleAlert>(this));
    _serverController->receive<StarbaseInstancedMissionAlertResponse>(
        on<&GameController::starbaseInstancedMissionAlert>(this));
    _tickProvider->addFrameListener(on<&GameController::onTick>(this));
}

void GameController::onTick(double seconds) {
    constexpr double STARBASE_STEP = 0.033;
    bool inStarbase = application->STATE == StateEvent::GAME_STARBASE;
    _game->update(inStarbase ? STARBASE_STEP : _serverController->updateSimulationTime(seconds));
}

void GameController::onError(const std::string& text) {
    ProxyReportCrashRequest report;
    report.dataStr = text;
    _serverController->send(report);
}

void GameController::onNeedCharacterCreate() {
    _events->dispatch(ServerEvent(ServerEvent::NEED_CHARACTER_CREATE));
}

void GameController::starbaseBattleAlert(StarbaseBattleAlertResponse& alert) {
    if (auto home = _starbaseModel->homeBase()) home->battleServerAddress = alert.homeBaseBattle;
    authorize();
}

void GameController::starbaseInstancedMissionAlert(StarbaseInstancedMissionAlertResponse& alert) {
    if (auto home = _starbaseModel->homeBase()) home->instancedMissionAddress = alert.instancedMissionBattle;
    authorize();
}

// The first alert of a connection is the server's word that the player is signed in.
void GameController::authorize() {
    if (!std::exchange(_firstTimeInit, false)) return;
    _events->dispatch(ServerEvent(ServerEvent::AUTHORIZED));
}
