#include "controller/command/TransitionCommands.h"

#include <utility>

#include "Application.h"
#include "Place.h"
#include "base/Context.h"
#include "controller/GameController.h"
#include "controller/ServerController.h"
#include "controller/sound/SoundController.h"
#include "event/ToastEvent.h"
#include "model/Transition.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/player/CurrentUser.h"
#include "model/sector/SceneModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "pavrel/ViewController.h"
#include "presenter/shared/ITransitionPresenter.h"
#include "ui/alert/ConfirmationView.h"
#include "ui/start/CharacterSelectView.h"
#include "ui/start/FactionSelectView.h"
#include "ui/start/ReconnectView.h"
#include "ui/start/TransitionView.h"

namespace {

// Type of the event that ends the present state; empty if there is nothing to end.
std::string cleanupType() {
    if (isInBattle() || isEnteringBattle()) return StateEvent::GAME_BATTLE_CLEANUP;
    if (isInSector() || isEnteringSector()) return StateEvent::GAME_SECTOR_CLEANUP;
    if (isInStarbase()) return StateEvent::GAME_STARBASE_CLEANUP;
    return application->STATE.empty() || application->STATE == StateEvent::PRELOAD ? "" : StateEvent::DEFAULT_CLEANUP;
}

void beginTransition(Context& context, const char* target) {
    std::string cleanup = cleanupType();
    TransitionEvent begin(TransitionEvent::TRANSITION_BEGIN);
    begin.addEvents(std::make_shared<StateEvent>(target, cleanup), std::make_shared<StateEvent>(cleanup, target));
    context.events.dispatch(begin);
}

}  // namespace

void TransitionCoreCommand::execute(TransitionEvent& event) {
    auto presenter = context.presenter<ITransitionPresenter>();
    if (event.type == TransitionEvent::TRANSITION_BEGIN)
        presenter->addEvents(event.initEvent, event.cleanupEvent);
    else if (event.type == TransitionEvent::TRANSITION_FAILED)
        presenter->setFailed(true);
    else
        presenter->transitionComplete();
}

// Once TransitionView is black, it sends the events that end the old state and start the new one. A TransitionView that
// is open already is used again. One that is closing has sent its events, and getView() doesn't return it.
void TransitionCommand::execute(TransitionEvent&) {
    if (auto shown = context.get<ViewController>().getView<TransitionView>()) return shown->resetEvents();
    showView<TransitionView>();
}

void CreateCharacterCommand::execute(StateEvent&) {
    context.get<Transition>().end();
    auto& views = context.get<ViewController>();
    // After a new login the player may still be choosing a character.
    if (views.getView<FactionSelectView>() || views.getView<CharacterSelectView>()) return;
    if (currentUser().avatarName.empty()) return void(showView<FactionSelectView>());
    showView<CharacterSelectView>();  // with the player's choices: only the name must change
    showView<ConfirmationView>([](auto& view) {
        view.setup("CodeString.CharacterSelect.NameAlert.Title", "CodeString.CharacterSelect.NameTaken");
    });
}

void ShutdownCommand::execute(StateEvent& event) {
    if (event.type == StateEvent::SHUTDOWN_START) {
        context.get<ServerController>().disconnect();
        context.get<GameController>().disconnect();
        return beginTransition(context, StateEvent::SHUTDOWN_FINISH);
    }
    context.get<ViewController>().destroyAllViews();
    context.get<SoundController>().stopAllSounds();
    application->PROXY_SERVER.clear();
    showView<ReconnectView>();
}

void BattleCoreCommand::execute(BattleEvent& event) {
    auto& battle = context.get<BattleModel>();
    battle.isReplay = event.type == BattleEvent::BATTLE_REPLAY;
    battle.finished = false;
    battle.battleServerAddress = event.battleServerAddress;
    // If the player goes from one battle to the next, he still returns to the place before the first one, even if that
    // battle has never opened.
    if (cleanupType() != StateEvent::GAME_BATTLE_CLEANUP) {
        battle.oldGameState = application->STATE;
        battle.focusLocation = {};
        if (isInSector()) {
            battle.oldSector = context.get<SectorModel>().sectorID();
            battle.focusLocation = context.get<SceneModel>().focus();
        }
    }
    beginTransition(context, StateEvent::GAME_BATTLE_INIT);
}

void StarbaseCoreCommand::execute(StarbaseEvent& event) {
    auto& model = context.get<StarbaseModel>();
    if (event.type == StarbaseEvent::ENTER_INSTANCED_MISSION) {
        auto home = model.homeBase();
        if (home && !home->instancedMissionAddress.empty())
            context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, home->instancedMissionAddress));
        return;
    }
    if (!event.baseID.empty()) model.switchBase(event.baseID);
    auto base = model.currentBase();
    if (base && !base->battleServerAddress.empty()) {
        context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, base->battleServerAddress));
        if (event.onArrival) {  // the player expects a window that only works in the base
            ToastEvent reason(ToastEnum::BESIEGED);
            reason.strings = {"CodeString.Refusal.under fire"};
            reason.ended = [base] { return base->battleServerAddress.empty(); };
            context.events.dispatch(reason);
        }
        return;
    }
    model.onArrival = event.onArrival;
    beginTransition(context, StateEvent::GAME_STARBASE);
}

void SectorCoreCommand::execute(SectorEvent& event) {
    auto& sector = context.get<SectorModel>();
    auto& starbases = context.get<StarbaseModel>();
    auto sectorOf = [](const std::shared_ptr<BaseVO>& base) { return base ? base->sectorID() : ""; };
    if (!event.sector.empty()) sector.targetSector = event.sector;
    sector.launchedFleet.clear();
    if (!event.focusFleetID.empty()) {
        if (auto fleet = context.get<FleetModel>().getFleet(event.focusFleetID)) {
            const bool isDocked = fleet->sector().empty();
            sector.targetSector = isDocked ? sectorOf(starbases.getBaseByID(fleet->starbaseID)) : fleet->sector();
            if (isDocked) sector.launchedFleet = fleet->id;
        }
        sector.setFocusFleetID(event.focusFleetID);
    }
    // viewBase applies to this sector change only, even if it fails.
    const auto& base = starbases.currentBase();
    const bool toBase = std::exchange(sector.viewBase, false);
    if (sector.targetSector.empty() || toBase) sector.targetSector = sectorOf(base);
    sector.focusLocation = {double(event.focusX), double(event.focusY)};
    if (toBase && base) sector.focusLocation = base->sectorLocation();
    sector.viewMission = event.toMission;
    beginTransition(context, StateEvent::GAME_SECTOR_INIT);
}
