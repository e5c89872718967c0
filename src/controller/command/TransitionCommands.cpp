/*
 * Takes the game from one state to the next. StarbaseCoreCommand decides between a battle and the
 * base; for the base, beginTransition pairs the new state with the cleanup of the old one. The
 * presenter gets that pair from TransitionCoreCommand and is told by TransitionCommand to send it.
 * GameCoreCommand records the type of each state event it gets in application->STATE, from which
 * cleanupType finds the next cleanup.
 */
#include "controller/command/TransitionCommands.h"

#include "Application.h"
#include "base/Context.h"
#include "base/Log.h"
#include "controller/ServerController.h"
#include "enum/server/ProtocolEnum.h"
#include "event/BattleEvent.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "presenter/shared/ITransitionPresenter.h"

namespace {

const Logger theLog("GameCoreCommand");

// What ends the present state.
std::string cleanupType() {
    const std::string& state = application->STATE;
    if (state == StateEvent::GAME_BATTLE_INIT || state == StateEvent::GAME_BATTLE)
        return StateEvent::GAME_BATTLE_CLEANUP;
    if (state == StateEvent::GAME_SECTOR_INIT || state == StateEvent::GAME_SECTOR)
        return StateEvent::GAME_SECTOR_CLEANUP;
    if (state == StateEvent::GAME_STARBASE) return StateEvent::GAME_STARBASE_CLEANUP;
    // Before any state, or during preloading, there is no place to leave, and the name is empty.
    return state.empty() || state == StateEvent::PRELOAD ? "" : StateEvent::DEFAULT_CLEANUP;
}

void beginTransition(Context& context, const char* target) {
    std::string cleanup = cleanupType();
    TransitionEvent begin(TransitionEvent::TRANSITION_BEGIN);
    // Each event also names its counterpart. From GAME_BATTLE to the base, the pair is
    // GAME_STARBASE with GAME_BATTLE_CLEANUP, and the reverse.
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

void TransitionCommand::execute(TransitionEvent& event) {
    // Without a screen that covers the change, it happens at once.
    if (event.type == TransitionEvent::TRANSITION_BEGIN) context.presenter<ITransitionPresenter>()->sendEvents();
}

void StarbaseCoreCommand::execute(StarbaseEvent& event) {
    auto& model = context.get<StarbaseModel>();
    if (event.type == StarbaseEvent::ENTER_INSTANCED_MISSION) {
        // The mission's address is read from the home base, whichever base is current. Without an
        // address nothing happens.
        auto home = model.homeBase();
        if (home && !home->instancedMissionAddress.empty())
            context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, home->instancedMissionAddress));
        return;
    }
    if (!event.baseID.empty()) model.switchBase(event.baseID);
    auto base = model.currentBase();
    // A battle for the base goes first; onArrival is then left as it was.
    if (base && !base->battleServerAddress.empty())
        return context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, base->battleServerAddress));
    model.onArrival = event.onArrival;
    beginTransition(context, StateEvent::GAME_STARBASE);
}

void GameCoreCommand::execute(StateEvent& event) {
    application->STATE = event.type;
    theLog.info("The state of the game is {}", event.type);
    if (event.type == StateEvent::GAME_STARBASE)
        context.get<ServerController>().setProtocolListener(ProtocolEnum::STARBASE_CLIENT);
}
