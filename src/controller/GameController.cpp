#include "controller/GameController.h"

#include <set>

#include "Application.h"
#include "base/Error.h"
#include "base/Loop.h"
#include "base/Numbers.h"
#include "controller/ChatController.h"
#include "controller/ServerController.h"
#include "controller/fte/FTEController.h"
#include "controller/sound/SoundController.h"
#include "controller/transaction/TransactionController.h"
#include "enum/AudioEnum.h"
#include "event/BattleEvent.h"
#include "event/SectorEvent.h"
#include "event/ServerEvent.h"
#include "event/StarbaseEvent.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "orv/Entity.h"
#include "orv/FrameTickProvider.h"
#include "orv/Game.h"
#include "service/language/Localization.h"
#include "service/server/incoming/ProxyResponses.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/incoming/UniverseResponses.h"
#include "ui/start/ErrorViews.h"
#include "ui/start/ReconnectView.h"
#include "ui/start/TransitionView.h"
#include "util/TimeLog.h"

void GameController::inject(Context& context) {
    _events = &context.events;
    context.fill(_battleModel, _chatController, _fteController, _fleetModel, _game, _tickProvider, _sectorModel,
                 _serverController, _soundController, _starbaseModel, _transactionController);
    context.get<ViewController>();  // for what it has to tell
}

void GameController::init() {
    application->onError.add(on<&GameController::onError>(this));
    _serverController->onConnectionLost.add(on<&GameController::onConnectionLost>(this));
    _serverController->receive<UniverseNeedCharacterCreateResponse>(on<&GameController::onNeedCharacterCreate>(this));
    _serverController->receive<ProxyBattleDisconnectedResponse>(
        on<&GameController::handleProxyBattleDisconnected>(this));
    _serverController->receive<ProxySectorDisconnectedResponse>(
        on<&GameController::handleProxySectorDisconnected>(this));
    _serverController->receive<ProxyStarbaseDisconnectedResponse>(
        on<&GameController::handleProxyStarbaseDisconnected>(this));
    _serverController->receive<StarbaseBattleAlertResponse>(on<&GameController::starbaseBattleAlert>(this));
    _serverController->receive<StarbaseInstancedMissionAlertResponse>(
        on<&GameController::starbaseInstancedMissionAlert>(this));
    _events->add<BattleEvent>(BattleEvent::BATTLE_ENDED, on<&GameController::progressFTE>(this));
    _tickProvider->addFrameListener(on<&GameController::onTick>(this));
}

void GameController::onTick(double seconds) {
    constexpr double STARBASE_STEP = 0.033;
    bool inStarbase = application->STATE == StateEvent::GAME_STARBASE;
    _game->update(inStarbase ? STARBASE_STEP : _serverController->updateSimulationTime(seconds));
    if (!_trouble.empty()) helpWaiting(seconds);
}

// Nobody knows in what state it leaves the game, so it begins anew. One that comes back would only lead to the next new
// start: then the game goes on as well as it can.
void GameController::onError(const std::string& text) {
    constexpr std::size_t MOST_STARTS = 20;
    static std::set<std::string> struck;  // since the program runs
    _serverController->reportCrash(text);
    const std::string kind = kindOfError(text.substr(0, text.find('\n')));
    const bool isNew = struck.size() < MOST_STARTS && struck.insert(kind).second;
    if (!isNew) {
        if (_trouble.empty()) _since = 0;
        _trouble = text;
    } else if (!ViewController::instance().getView<ClientCrashView>()) {
        showView<ClientCrashView>([&](auto& view) { view.errorMsg = text; });
    }
}

// He is on his way to a place, and has no window in which he could do something; or the game hears nothing any more.
bool GameController::playerWaits() const {
    bool loading = false, asked = false;
    for (auto& view : ViewController::instance().currentViews()) {
        loading |= view->type() == ViewEnum::LOADING;
        asked |= view->type() == ViewEnum::MODAL || view->type() == ViewEnum::ALERT;
    }
    return loading || (application->STATE.empty() ? !asked : _serverController->cutOff());
}

void GameController::helpWaiting(double seconds) {
    constexpr double PATIENCE = 5;
    auto& views = ViewController::instance();
    auto told = views.getView<ClientCrashView>();
    const bool waits = playerWaits();
    _since = std::exchange(_waits, waits) == waits ? _since + seconds : 0;
    if (told && told->again && !waits) told->destroy();         // he has come through after all
    if (!waits && _since >= PATIENCE) return _trouble.clear();  // the game goes on: what takes long later is no crash
    if (told || !waits || _since < PATIENCE || views.getView<DisconnectedView>() || views.getView<ReconnectView>())
        return;
    showView<ClientCrashView>([&](auto& view) {
        view.errorMsg = _trouble;
        view.again = true;
    });
}

// Whoever doesn't answer for a minute isn't there: he finds the way back in, not a world that has long gone on.
void GameController::onConnectionLost() {
    constexpr double MINUTE = 60000;
    auto& views = ViewController::instance();
    if (views.getView<DisconnectedView>() || views.getView<ClientCrashView>()) return;
    showDisconnect("3025 Proxy Error");
    auto told = views.getView<DisconnectedView>();
    Loop::after(MINUTE, whileAlive(told.get(), [this] { _events->dispatch(StateEvent(StateEvent::SHUTDOWN_START)); }));
}

void GameController::showDisconnect(const char* reason) {
    if (ViewController::instance().getView<DisconnectedView>()) return;
    showView<DisconnectedView>([&](auto& view) {
        view.messageText =
            "Your connection was no match for the Castovar!\nPlease refresh your browser.\n\nError Message: " +
            std::string(reason);
    });
}

// Called when the server has answered the login.
void GameController::closeDisconnect() {
    if (auto lost = ViewController::instance().getView<DisconnectedView>()) lost->destroy();
}

void GameController::onNeedCharacterCreate() {
    closeDisconnect();
    _events->dispatch(ServerEvent(ServerEvent::NEED_CHARACTER_CREATE));
}

void GameController::handleProxyBattleDisconnected() {
    if (!inBattle() || TransitionView::leaves()) return;
    const bool onTheWay = application->STATE == StateEvent::GAME_BATTLE_INIT;
    inFTE = false;  // its end won't come
    Point focus = _battleModel->focusLocation;
    const auto base = _starbaseModel->currentBase();
    const std::string siege = base ? base->battleServerAddress : "";
    // ENTER_BASE would join the same battle again.
    const bool besieged = !siege.empty() && siege == _battleModel->battleServerAddress;
    if (_battleModel->oldGameState == StateEvent::GAME_STARBASE && !besieged)
        _events->dispatch(StarbaseEvent(StarbaseEvent::ENTER_BASE));
    else
        _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, "", "", toInt(focus.x), toInt(focus.y)));
    tellLoss("Your Battle was terminated.", onTheWay);
}

void GameController::handleProxySectorDisconnected() {
    if (application->STATE != StateEvent::GAME_SECTOR && application->STATE != StateEvent::GAME_SECTOR_INIT) return;
    if (TransitionView::leaves()) return;
    const bool onTheWay = application->STATE == StateEvent::GAME_SECTOR_INIT;
    _events->dispatch(StarbaseEvent(StarbaseEvent::ENTER_BASE));
    tellLoss("The Sector is restarting.", onTheWay);
    if (inFTE) showDisconnect("3027 Sector Error");
}

void GameController::handleProxyStarbaseDisconnected() {
    if (inFTE)
        showDisconnect("3026 Starbase Error");
    else if (application->STATE == StateEvent::GAME_STARBASE && !TransitionView::leaves())
        _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, _sectorModel->sectorID()));
}

void GameController::turnBack() {
    if (_serverController->cutOff()) return;  // he reads that, and begins anew
    if (application->STATE == StateEvent::GAME_BATTLE_INIT) return handleProxyBattleDisconnected();
    if (application->STATE == StateEvent::GAME_SECTOR_INIT) return handleProxySectorDisconnected();
    if (TransitionView::stay()) warn("CodeString.Refusal.other");
}

// Whoever has set out for a place wonders why he isn't there: he may not look into the chat.
void GameController::tellLoss(const char* words, bool onTheWay) {
    _chatController->addSystemMessage(Localization::translate(words));
    if (onTheWay) warn(words);
}

void GameController::warn(const char* key) {
    ToastEvent toast(ToastEnum::NEWS);
    toast.strings = {key};
    _events->dispatch(toast);
}

bool GameController::inBattle() const {
    const std::string& state = application->STATE;
    return !_battleModel->finished && (state == StateEvent::GAME_BATTLE || state == StateEvent::GAME_BATTLE_INIT);
}

// Whoever is still on his way into the game, in the middle of a battle or in his training, is not called away. A
// recording can wait.
bool GameController::mayAlert() const {
    const bool fights = inBattle() && !_battleModel->isReplay;
    return !_firstTimeInit && !application->STATE.empty() && !fights && !_fteController->running();
}

void GameController::alert(const char* type, const std::string& baseID, const std::string& battle,
                           const std::string& fleetID) {
    StarbaseEvent event(type, baseID);
    event.battleServerAddress = battle;
    event.fleetID = fleetID;
    _events->dispatch(event);
}

void GameController::starbaseBattleAlert(StarbaseBattleAlertResponse& message) {
    bool mayAlert = this->mayAlert();
    bool alarm = false, over = false;
    std::shared_ptr<FleetVO> attacked;
    auto* hand = _game->getSystem<ISectorInteractSystem>();
    const auto selected = hand ? hand->selected() : nullptr;  // its battle is offered in the sector itself
    for (const auto& fleet : _fleetModel->fleets()) {
        const std::string& battle = message.fleetBattles[fleet->id];
        // The player also follows a fleet from the battle that he has been watching into its next one.
        bool followed = fleet->inBattle && fleet->battleServerAddress == _battleModel->battleServerAddress;
        const bool isNew = followed ? battle != fleet->battleServerAddress : !fleet->inBattle;
        const bool helps = battle == message.homeBaseBattle || battle == message.centerSpaceBaseBattle;
        const bool isKnown = helps || (selected && selected->id == fleet->id);
        if (!battle.empty() && isNew && !isKnown) attacked = fleet;
        alarm |= !battle.empty() && !fleet->inBattle;
        over |= battle.empty() && fleet->inBattle;
        fleet->inBattle = !battle.empty();
        fleet->battleServerAddress = battle;
        if (fleet->inBattle && fleet->state == FleetStateEnum::DOCKING) fleet->state = FleetStateEnum::OUT;
    }
    std::vector<std::shared_ptr<BaseVO>> besieged;  // since the last alert
    auto keep = [&](const std::shared_ptr<BaseVO>& base, const std::string& battle) {
        if (base && std::exchange(base->battleServerAddress, battle).empty() && !battle.empty())
            besieged.push_back(base);
    };
    keep(_starbaseModel->centerSpaceBase(), message.centerSpaceBaseBattle == "0" ? "" : message.centerSpaceBaseBattle);
    keep(_starbaseModel->homeBase(), message.homeBaseBattle);
    if (!message.homeBaseBattle.empty()) _transactionController->holdBaseRepairs();

    if (mayAlert && besieged.empty() && attacked)
        alert(StarbaseEvent::ALERT_FLEET_BATTLE, "", attacked->battleServerAddress, attacked->id);
    for (const auto& base : besieged)
        if (mayAlert) alert(StarbaseEvent::ALERT_STARBASE_BATTLE, base->id, base->battleServerAddress);
    finishAlert(alarm || !besieged.empty());
    if (over) _fteController->missBattle();
}

void GameController::starbaseInstancedMissionAlert(StarbaseInstancedMissionAlertResponse& message) {
    const std::string& battle = message.instancedMissionBattle;
    auto home = _starbaseModel->homeBase();
    bool begun = home && home->instancedMissionAddress.empty() && !battle.empty();
    if (home) home->instancedMissionAddress = battle;
    // After a new login the player is leaving the battle in which the connection was lost: he may go back to it.
    const bool lost = !_firstTimeInit && inBattle() && battle == _battleModel->battleServerAddress;
    if (begun && (lost || mayAlert())) alert(StarbaseEvent::ALERT_INSTANCED_MISSION_BATTLE, home->id, battle);
    finishAlert(begun);
}

void GameController::finishAlert(bool alarm) {
    // The first alert of a connection is the server's word that the player is signed in.
    if (std::exchange(_firstTimeInit, false)) {
        TimeLog::endTimeLog(TimeLogEnum::SERVER_GAME_DATA, "starbase");
        closeDisconnect();
        _events->dispatch(ServerEvent(ServerEvent::AUTHORIZED));
    } else if (alarm) {
        _soundController->playSound(AudioEnum::AFX_GLOBAL_ALARM);
    }
    _fleetModel->updateFleet();
    if (alarm) progressFTE();
}

void GameController::progressFTE() {
    if (std::exchange(inFTE, false)) _fteController->nextStep();
}
