#include "controller/command/AlertCommands.h"

#include "Place.h"
#include "base/Context.h"
#include "model/Simulation.h"
#include "model/battle/BattleModel.h"
#include "model/battlelog/BattleLogModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "service/server/incoming/BattleResponses.h"
#include "ui/alert/AttackAlert.h"
#include "ui/modal/battle/BattleEndView.h"
#include "ui/modal/battle/BattleStartView.h"
#include "ui/start/TransitionView.h"

void StarbaseCommand::execute(StarbaseEvent& event) {
    const std::string& battle = event.battleServerAddress;
    auto shown = context.get<StarbaseModel>().currentBase();
    const bool sees = isInStarbase() && !TransitionView::leaves() && shown && shown->id == event.baseID;
    if (event.type == StarbaseEvent::ALERT_INSTANCED_MISSION_BATTLE ||
        (event.type == StarbaseEvent::ALERT_STARBASE_BATTLE && sees))
        return context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, battle));
    showView<AttackAlert>([&](auto& alert) {
        alert.battleServerAddress = battle;
        alert.fleetID = event.fleetID;
    });
}

void BattleAlertCommand::execute(BattleEvent& event) {
    auto presenter = context.presenter<IBattlePresenter>();
    if (event.type == BattleEvent::BATTLE_COUNTDOWN) {
        auto shown = ViewController::instance().getView<BattleStartView>();
        auto view = shown ? shown : make<BattleStartView>();
        view->update(simulation->SIMULATED_TICK, event.battleStartTick);
        if (!shown) ViewController::instance().notify(view);
        return;
    }
    if (event.type == BattleEvent::BATTLE_STARTED) return presenter->onBattleStarted();
    presenter->onBattleEnded();
    const BattleHasEndedResponse& result = *event.result;
    const BattleModel& battle = context.get<BattleModel>();
    showView<BattleEndView>([&](auto& view) {
        view.battleID = result.battleKey;
        view.victors = {result.victors.begin(), result.victors.end()};
        view.looted = battle.isReplay ? context.get<BattleLogModel>().lootOf(battle.battleServerAddress) : result.loot;
        view.blueprintProtoName = result.blueprintReward;
        view.cargoFull = result.cargoFull;
    });
}
