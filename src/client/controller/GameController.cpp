#include "controller/GameController.h"

#include <algorithm>
#include <set>

#include "Application.h"
#include "Place.h"
#include "base/Error.h"
#include "base/Loop.h"
#include "base/Numbers.h"
#include "controller/ChatController.h"
#include "controller/ServerController.h"
#include "controller/fte/FTEController.h"
#include "controller/sound/SoundController.h"
#include "controller/toast/ToastController.h"
#include "controller/transaction/TransactionController.h"
#include "enum/AudioEnum.h"
#include "event/BattleEvent.h"
#include "event/SectorEvent.h"
#include "event/ServerEvent.h"
#include "event/StarbaseEvent.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/Transition.h"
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
#include "ui/alert/AttackAlert.h"
#include "ui/start/ErrorViews.h"
#include "ui/start/ReconnectView.h"
#include "util/TimeLog.h"

void GameController::inject(Context& context) {
    _events = &context.events;
    context.fill(_battleModel, _chatController, _display, _fteController, _fleetModel, _game, _tickProvider,
                 _sectorModel, _serverController, _soundController, _starbaseModel, _toastController,
                 _transactionController, _transition);
    context.get<ViewController>();  // created now, as screens are shown without injection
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
    _transactionController->addListener(TransactionSignal::DATA_IMPORTED, on<&GameController::handleEarlyAlerts>(this));
    _events->add<BattleEvent>(BattleEvent::BATTLE_ENDED, on<&GameController::progressFTE>(this));
    _events->add<StateEvent>(StateEvent::GAME_BATTLE_INIT, on<&GameController::onEnterBattle>(this));
    _transition->onRest.add(on<&GameController::onRest>(this));
    _tickProvider->addFrameListener(on<&GameController::onTick>(this));
}

void GameController::onTick(double seconds) {
    constexpr double STARBASE_STEP = 0.033;
    if (isInStarbase())
        _game->update(STARBASE_STEP);
    else
        simulate(seconds);
    _display->update(seconds);
    if (!_recurringError.empty()) helpWaiting(seconds);
}

// Advances the sector or battle. The simulation takes at most one tick in each update, so a long frame counts as
// several of the usual length. Otherwise the client would fall behind the server when it is drawn slowly: some desktops
// draw a covered window only once a second.
void GameController::simulate(double seconds) {
    constexpr double LONGEST = 2;  // of a longer frame, the simulation makes up for the rest in the next ones
    seconds = std::min(seconds, LONGEST);
    const int updates = std::max(1, int(seconds * FrameTickProvider::FRAME_RATE));
    for (int i = 0; i < updates && !isInStarbase(); ++i)
        _game->update(_serverController->updateSimulationTime(seconds / updates));
}

// An uncaught error may leave the game in any state, so the client restarts. If an error of the same kind returns,
// another restart wouldn't help: the game goes on, and helpWaiting() offers a restart if the player is stuck.
void GameController::onError(const std::string& text) {
    constexpr std::size_t MOST_STARTS = 20;
    // kinds of errors since the program was started; kept when the client restarts
    static std::set<std::string> knownErrors;
    _serverController->reportCrash(text);
    const std::string kind = kindOfError(text.substr(0, text.find('\n')));
    const bool isNew = knownErrors.size() < MOST_STARTS && knownErrors.insert(kind).second;
    if (!isNew) {
        if (_recurringError.empty()) _secondsUnchanged = 0;
        _recurringError = text;
    } else if (!ViewController::instance().getView<ClientCrashView>()) {
        showView<ClientCrashView>([&](auto& view) { view.errorMsg = text; });
    }
}

// Whether the player can only wait: there is a loading screen, the game hasn't begun and no window is open, or there is
// no connection.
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
    _secondsUnchanged = std::exchange(_wasWaiting, waits) == waits ? _secondsUnchanged + seconds : 0;
    if (told && told->again && !waits) told->destroy();  // the player can go on after all
    if (!waits && _secondsUnchanged >= PATIENCE)
        return _recurringError.clear();  // later waits have other reasons than this error
    if (told || !waits || _secondsUnchanged < PATIENCE || views.getView<DisconnectedView>() ||
        views.getView<ReconnectView>())
        return;
    showView<ClientCrashView>([&](auto& view) {
        view.errorMsg = _recurringError;
        view.again = true;
    });
}

// Tells the player that the connection is lost. If he doesn't react within a minute, he is probably away: the session
// ends, and he finds ReconnectView when he returns.
void GameController::onConnectionLost() {
    auto& views = ViewController::instance();
    if (views.getView<DisconnectedView>() || views.getView<ClientCrashView>()) return;
    showDisconnect("3025 Proxy Error");
    auto told = views.getView<DisconnectedView>();
    Loop::after(1min, whileAlive(told.get(), [this] { _events->dispatch(StateEvent(StateEvent::SHUTDOWN_START)); }));
}

void GameController::showDisconnect(const char* reason) {
    if (ViewController::instance().getView<DisconnectedView>()) return;
    showView<DisconnectedView>([&](auto& view) {
        view.messageText =
            "Your connection was no match for the Castovar!\nPlease refresh your browser.\n\nError Message: " +
            std::string(reason);
    });
}

// Called when the server has answered the login: error screens would block the game. Only ClientCrashView stays, as it
// has other reasons than the connection.
void GameController::closeDisconnect() {
    for (const auto& error : ViewController::instance().errors())
        if (!std::dynamic_pointer_cast<ClientCrashView>(error)) error->destroy();
}

void GameController::onNeedCharacterCreate() {
    closeDisconnect();
    _events->dispatch(ServerEvent(ServerEvent::NEED_CHARACTER_CREATE));
}

void GameController::handleProxyBattleDisconnected() {
    if (!inBattle() || _transition->leaves()) return;
    // the player stays for the report
    if (isInBattle() && _serverController->awaitsEndOf(_battleModel->battleServerAddress)) return;
    const bool onTheWay = isEnteringBattle();
    inFTE = false;  // the training waits for the battle's end, which won't come
    Point focus = _battleModel->focusLocation;
    const auto base = _starbaseModel->currentBase();
    const std::string siege = base ? base->battleServerAddress : "";
    // ENTER_BASE would join the same battle again.
    const bool besieged = !siege.empty() && siege == _battleModel->battleServerAddress;
    const bool cameFromBase = _battleModel->oldGameState == StateEvent::GAME_STARBASE;
    if (cameFromBase && !besieged) {
        _events->dispatch(StarbaseEvent(StarbaseEvent::ENTER_BASE));
    } else {
        _sectorModel->viewBase = cameFromBase;
        _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, "", "", toInt(focus.x), toInt(focus.y)));
    }
    explainReturn("Your Battle was terminated.", onTheWay);
}

void GameController::handleProxySectorDisconnected() {
    if (!isInSector() && !isEnteringSector()) return;
    if (_transition->leaves()) return;
    const bool onTheWay = isEnteringSector();
    _events->dispatch(StarbaseEvent(StarbaseEvent::ENTER_BASE));
    explainReturn("The Sector is restarting.", onTheWay);
    if (inFTE) showDisconnect("3027 Sector Error");
}

void GameController::handleProxyStarbaseDisconnected() {
    _transactionController->loseAnswers();
    if (inFTE)
        showDisconnect("3026 Starbase Error");
    else if (isInStarbase() && !_transition->leaves())
        _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, _sectorModel->sectorID()));
}

void GameController::turnBack() {
    if (_serverController->cutOff()) return;  // DisconnectedView tells the player to restart
    // The login hasn't been answered, so there is no place to return to: ReconnectView offers another login.
    if (application->STATE.empty()) return _events->dispatch(StateEvent(StateEvent::SHUTDOWN_START));
    if (isEnteringBattle()) return handleProxyBattleDisconnected();
    if (isEnteringSector()) return handleProxySectorDisconnected();
    if (_transition->stay()) warn("CodeString.Refusal.other");
}

// Explains in the chat why the player has been led back. If he was still on his way to the place, he also gets a
// notice, as he may not look at the chat.
void GameController::explainReturn(const char* words, bool onTheWay) {
    _chatController->addSystemMessage(Localization::translate(words));
    if (onTheWay) warn(words);
}

void GameController::warn(const char* key) {
    ToastEvent toast(ToastEnum::NEWS);
    toast.strings = {key};
    _events->dispatch(toast);
}

bool GameController::inBattle() const {
    return !_battleModel->finished && (isInBattle() || isEnteringBattle());
}

void GameController::alert(const char* type, const std::string& baseID, const std::string& battle,
                           const std::string& fleetID) {
    StarbaseEvent event(type, baseID);
    event.battleServerAddress = battle;
    event.fleetID = fleetID;
    _events->dispatch(event);
}

// Without the player's base, no battle could be stored, and the game couldn't begin. Later alerts wait behind the early
// ones, so that the latest is handled last.
bool GameController::mustWait() const {
    return !_starbaseModel->homeBase() || !_earlyAlerts.empty();
}

void GameController::handleEarlyAlerts() {
    if (_earlyAlerts.empty() || !_starbaseModel->homeBase()) return;
    Loop::later(whileAlive(this, [this] {
        for (const auto& handle : std::exchange(_earlyAlerts, {})) handle();
    }));
}

void GameController::starbaseBattleAlert(StarbaseBattleAlertResponse& message) {
    if (mustWait()) return _earlyAlerts.push_back([this, early = shared(message)] { starbaseBattleAlert(*early); });
    bool begun = false, over = false;  // whether a battle has begun, or a fleet's battle has ended
    const std::set<std::string> before = ownBattles();
    auto keep = [&begun](std::string& known, const std::string& battle) {
        begun |= !battle.empty() && battle != known;
        known = battle;
    };
    for (const auto& fleet : _fleetModel->fleets()) {
        keep(fleet->battleServerAddress, message.fleetBattles[fleet->id]);
        const bool fights = !fleet->battleServerAddress.empty();
        over |= std::exchange(fleet->inBattle, fights) && !fights;
        if (fights && fleet->state == FleetStateEnum::DOCKING) fleet->state = FleetStateEnum::OUT;
    }
    const auto home = _starbaseModel->homeBase(), center = _starbaseModel->centerSpaceBase();
    const std::string& centerBattle = message.centerSpaceBaseBattle;
    if (center) keep(center->battleServerAddress, centerBattle == "0" ? "" : centerBattle);
    keep(home->battleServerAddress, message.homeBaseBattle);
    forgetAddresses(before);
    _transactionController->holdBaseRepairs(home->siegeStopsWork());
    finishAlert(begun);
    if (over) _fteController->missBattle();
}

void GameController::starbaseInstancedMissionAlert(StarbaseInstancedMissionAlertResponse& message) {
    if (mustWait())
        return _earlyAlerts.push_back([this, early = shared(message)] { starbaseInstancedMissionAlert(*early); });
    const std::string& battle = message.instancedMissionBattle;
    auto home = _starbaseModel->homeBase();
    const bool begun = !battle.empty() && battle != home->instancedMissionAddress;
    const std::set<std::string> before = ownBattles();
    home->instancedMissionAddress = battle;
    forgetAddresses(before);
    finishAlert(begun);
}

std::set<std::string> GameController::ownBattles() const {
    std::set<std::string> all{_starbaseModel->homeBase()->instancedMissionAddress};
    for (const auto& base : _starbaseModel->bases()) all.insert(base->battleServerAddress);
    for (const auto& fleet : _fleetModel->fleets()) all.insert(fleet->battleServerAddress);
    return all;
}

// A battle that has just begun is new, though an earlier one may have had its address. The player may be there already.
void GameController::forgetAddresses(const std::set<std::string>& before) {
    const bool fights = inBattle() && !_battleModel->isReplay;
    for (const std::string& battle : ownBattles())
        if (!before.contains(battle) && !(fights && battle == _battleModel->battleServerAddress))
            _knownBattles.erase(battle);
}

// The player is led into a simulation and into the battle for the base that he sees. He is asked about others, one by
// one. A live battle and the training aren't interrupted, a recorded battle may be.
void GameController::announceBattle() {
    const bool fights = inBattle() && !_battleModel->isReplay;
    if (_firstTimeInit || _transition->leaves() || fights || _fteController->running()) return;
    const bool asks =
        _transition->phase() == Transition::Phase::RESTING && !ViewController::instance().getView<AttackAlert>();
    const auto home = _starbaseModel->homeBase();
    for (const auto& base : {_starbaseModel->centerSpaceBase(), home}) {
        const bool isHere = base && isInStarbase() && base == _starbaseModel->currentBase();
        if (base && (isHere || asks) && isNew(base->battleServerAddress))
            return alert(StarbaseEvent::ALERT_STARBASE_BATTLE, base->id, base->battleServerAddress);
    }
    if (isNew(home->instancedMissionAddress))
        return alert(StarbaseEvent::ALERT_INSTANCED_MISSION_BATTLE, home->id, home->instancedMissionAddress);
    if (!asks) return;
    auto* hand = _game->getSystem<ISectorInteractSystem>();
    const auto selected = hand ? hand->selected() : nullptr;
    for (const auto& fleet : _fleetModel->fleets()) {
        if (!isNew(fleet->battleServerAddress)) continue;
        if (!selected || selected->id != fleet->id)
            return alert(StarbaseEvent::ALERT_FLEET_BATTLE, "", fleet->battleServerAddress, fleet->id);
        _knownBattles.insert(fleet->battleServerAddress);  // SectorView shows a join button for the selected fleet
    }
}

bool GameController::isNew(const std::string& battle) const {
    return !battle.empty() && !_knownBattles.contains(battle);
}

bool GameController::hasNewBattle() const {
    return std::ranges::any_of(_starbaseModel->bases(),
                               [this](auto& one) { return isNew(one->battleServerAddress); }) ||
           std::ranges::any_of(_fleetModel->fleets(), [this](auto& one) { return isNew(one->battleServerAddress); });
}

// The player has arrived, or stays after all.
void GameController::onRest() {
    _fteController->setReady();
    announceBattle();
    if (std::exchange(greetingsWait, false) && !hasNewBattle())
        _events->dispatch(StarbaseEvent(StarbaseEvent::WELCOME_BACK));
    _toastController->resume();
}

void GameController::onEnterBattle() {
    _knownBattles.insert(_battleModel->battleServerAddress);
}

void GameController::finishAlert(bool alarm) {
    // The first alert after a login tells that the player is signed in.
    if (std::exchange(_firstTimeInit, false)) {
        TimeLog::endTimeLog(TimeLogEnum::SERVER_GAME_DATA, "starbase");
        closeDisconnect();
        _events->dispatch(ServerEvent(ServerEvent::AUTHORIZED));
    } else if (alarm) {
        announceBattle();
        _soundController->playSound(AudioEnum::AFX_GLOBAL_ALARM);
    }
    _fleetModel->updateFleet();
    if (alarm) progressFTE();
}

void GameController::progressFTE() {
    if (std::exchange(inFTE, false)) _fteController->nextStep();
}
