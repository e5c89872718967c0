#include "controller/fte/FTEController.h"

#include <algorithm>

#include "Place.h"
#include "base/Loop.h"
#include "controller/ServerController.h"
#include "controller/fte/FTEStepVO.h"
#include "controller/sound/SoundController.h"
#include "controller/toast/ToastController.h"
#include "enum/AudioEnum.h"
#include "enum/ToastEnum.h"
#include "event/FTEEvent.h"
#include "event/SectorEvent.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "pavrel/View.h"
#include "platform/Stage.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "ui/kit/ContextMenu.h"

void FTEController::inject(Context& context) {
    _events = &context.events;
    context.fill(_fleetModel, _missionModel, _prototypeModel, _serverController, _soundController, _toastController,
                 _viewController);
}

void FTEController::init() {
    _delay = make<Timer>(0s, 1);
    _delay->complete.add(on<&FTEController::dispatchStep>(this));
    _soundController->musicEnded.add(on<&FTEController::playMusic>(this));  // the battle report interrupts the theme
}

bool FTEController::running() const {
    const auto& mission = _missionModel->currentMission();
    return !_complete && (_ready || (mission && mission->isFTE()));
}

bool FTEController::startInSector() const {
    constexpr const char* IN_SPACE[] = {"Intro", "Starting_Mission", "Dock", "Upgrade_Shipyard_Begin", "Reward"};
    return running() && std::ranges::count(IN_SPACE, MissionVO::lessonOf(_missionModel->currentMission()->name()));
}

int FTEController::step() const {
    return _step ? _step->currentStep() : 0;
}

void FTEController::playMusic() {
    constexpr int LOOPS = 100;
    if (hasMusic()) _soundController->playSound(AudioEnum::AFX_BG_MAIN_THEME, 0.07, 0, LOOPS);
}

void FTEController::setReady() {
    if (std::exchange(_ready, true)) {
        missBattle();
        if (progressStepOnStateChange) nextStep();
        return;
    }
    const auto mission = _missionModel->currentMission();
    if (!mission || !mission->isFTE()) return finish();  // the player has completed the training earlier
    _step = make<FTEStepVO>(_prototypeModel->getFTEStepsByPlatform("Browser"));
    stage().tabChildren = false;
    jumpTo(*mission);
    scheduleStep();
}

// After a new login, the training begins again at the player's current mission.
void FTEController::beginSession() {
    if (_complete) return;
    _ready = _skipped = progressStepOnStateChange = false;
    _delay->stop();
    _toastController->withdraw(ToastEnum::FTE_REWARD);  // its step shows it again
}

void FTEController::checkMissionRequired(const MissionVO& mission) {
    if (!_step || !_ready) return;
    if (_step->waitsFor(mission.name()))
        nextStep();
    else if (jumpTo(mission))
        scheduleStep();
}

bool FTEController::inBattle() const {
    return isInBattle() || isEnteringBattle();
}

// Like catchUp(), but leaves an anchor only if the player skips the training.
bool FTEController::jumpTo(const MissionVO& mission) {
    return (!_step->anchor() || _skipped) && catchUp(mission);
}

// Skips to the step after the one that waits for this mission, and returns whether it did. It never goes back. A battle
// isn't interrupted: its end continues the training.
bool FTEController::catchUp(const MissionVO& mission) {
    const int gate = _step->gateOf(mission.name());
    if (_step->currentStep() > gate || inBattle()) return false;
    moveTo(gate + 1);
    return true;
}

// Closes the windows that this step doesn't need.
void FTEController::moveTo(int step) {
    _step->updateStep(step);
    for (const auto& view : std::vector(_viewController->currentViews()))
        if (view->type() == ViewEnum::MODAL && view != _viewController->getView(_step->viewClass())) view->destroy();
}

// If a fleet is still in the training's battle, the training returns to the step that asks the player to join it.
// Otherwise it returns to the step before, which tells the server that the battle's mission is done.
void FTEController::missBattle() {
    const auto mission = _missionModel->currentMission();
    if (!_step || !_ready || inBattle() || !mission || !MissionVO::isFirstBattle(mission->name())) return;
    progressStepOnStateChange = false;
    _toastController->withdraw(ToastEnum::FTE_REWARD);
    const bool goesOn = std::ranges::any_of(_fleetModel->fleets(), &FleetVO::inBattle);
    _step->updateStep(_step->gateOf(mission->name()) + goesOn);
    scheduleStep();
}

// Leaves anchors, too, as the player has nothing to click there. If he misses the menu or window of an object in the
// world, the training asks him again to click this object: the menu of another one wouldn't lead on.
void FTEController::missTarget() {
    const auto mission = _missionModel->currentMission();
    if (!_step || !_ready || !mission) return;
    if (catchUp(*mission)) return scheduleStep();
    auto isOfObject = [this] {
        constexpr const char* SCREENS[] = {"com.ui.core.component.contextmenu.ContextMenu",
                                           "com.ui.modal.construction.ConstructionInfoView"};
        return std::ranges::count(SCREENS, _step->viewClass()) != 0;
    };
    if (inBattle() || !isOfObject()) return;
    while (isOfObject()) moveTo(_step->currentStep() - 1);
    scheduleStep();
}

void FTEController::nextStep() {
    if (!_step) return;
    report(_step->stepId());
    progressStepOnStateChange = false;
    if (_step->currentStep() + 1 == _step->totalSteps()) return finish();
    _step->updateStep(_step->currentStep() + 1);
    // The player's current mission may belong to a later step.
    const auto mission = _missionModel->currentMission();
    if (mission && !_step->waitsFor(mission->name())) jumpTo(*mission);
    scheduleStep();
}

void FTEController::scheduleStep() {
    if (auto menu = closeContext.lock()) menu->destroy();
    _delay->reset();
    _delay->delay = Milliseconds(_step->timeDelay());
    if (_delay->delay <= 0s) return dispatchStep();
    _delay->start();
}

void FTEController::dispatchStep() {
    _events->dispatch(FTEEvent(FTEEvent::FTE_STEP, _step));
}

void FTEController::report(int stepId) {
    ProxyTutorialStepCompletedMessage message;
    message.stepId = stepId;
    message.pelgoNaid = currentUser().naid;
    _serverController->send(message);
}

// Asks the server to skip the training. It answers with the story's first mission, which leads to the last steps.
void FTEController::skipFTE() {
    constexpr int SKIPPED = 411060;
    if (!_step || std::exchange(_skipped, true)) return;
    ExternalInterfaceAPI::logConsole("Skip Tutorial");
    report(SKIPPED);
    StarbaseSkipTrainingRequest skip;
    _serverController->send(skip);
    for (const auto& view : std::vector(_viewController->currentViews()))
        if (view->type() == ViewEnum::MODAL || view->type() == ViewEnum::ALERT) view->destroy();
    _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR));
}

void FTEController::finish() {
    const auto last = std::exchange(_step, nullptr);
    _complete = true;
    _delay->stop();
    stage().tabChildren = true;
    if (last) _events->dispatch(FTEEvent(FTEEvent::FTE_COMPLETE, last));
}
