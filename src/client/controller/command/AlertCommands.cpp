/*
 * Turns events about battles into windows and notices. StarbaseCommand either dispatches
 * BATTLE_JOIN itself or shows an AttackAlert, and for a siege it hands offerHelp() to that window
 * as a callback. SiegeCommand and offerHelp() dispatch the same kind of notice, each with an
 * `ended` function that reads the live models again and so tells when the notice is out of date.
 * BattleAlertCommand keeps one countdown window up to date and, when a battle is over, withdraws
 * these notices before it shows the result.
 */
#include "controller/command/AlertCommands.h"

#include <algorithm>

#include "Place.h"
#include "base/Context.h"
#include "controller/toast/ToastController.h"
#include "controller/transaction/TransactionController.h"
#include "event/ToastEvent.h"
#include "model/Simulation.h"
#include "model/battle/BattleEntityVO.h"
#include "model/battle/BattleModel.h"
#include "model/battlelog/BattleLogModel.h"
#include "model/fleet/FleetModel.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "requirements/Requirements.h"
#include "service/language/Localization.h"
#include "service/server/incoming/BattleResponses.h"
#include "ui/alert/AttackAlert.h"
#include "ui/modal/battle/BattleEndView.h"
#include "ui/modal/battle/BattleStartView.h"

namespace {

// Whether a fleet can come to the aid of an attacked base from that sector, or from the base's dock if `sector` is
// empty.
bool canBeHelped(Context& context, const BaseVO& base, const std::string& sector) {
    const auto repair = context.get<TransactionController>().getDockTransaction();
    return std::ranges::any_of(context.get<FleetModel>().fleets(), [&](auto& fleet) {
        // Fleets docked at different bases all have an empty sector, so the dock case must compare
        // the base as well. Out in a sector, a fleet from another base counts too.
        const bool isThere = fleet->sector() == sector && (!sector.empty() || fleet->starbaseID == base.id);
        const bool isBusy = fleet->inBattle || (repair && repair->id == fleet->id);
        return isThere && !isBusy && Requirements::toLaunch(*fleet, base.maxPower()) == Hindrance::NONE;
    });
}

// Tells the player, who is on his way into the battle at his base, how to send a fleet there. Only on his arrival does
// the client know whether one can help: the server reports the siege first, and the fleets that defend the base later.
void offerHelp(Context& context, const std::shared_ptr<BaseVO>& base) {
    const bool fromDock = canBeHelped(context, *base, "");
    ToastEvent toast(ToastEnum::SIEGE_ADVICE);
    toast.strings = {fromDock ? "CodeString.Toast.SendHelp" : "CodeString.Toast.BringFleet"};
    // If no fleet in the sector can help either, this is true from the start. For a docked fleet
    // the empty sector is kept, so the notice also ends once the last suitable fleet has left the
    // dock.
    toast.ended = [&context, base, sector = fromDock ? "" : base->sectorID()] {
        return base->battleServerAddress.empty() || !canBeHelped(context, *base, sector);
    };
    context.events.dispatch(toast);
}

// Whether the player has ships in an attack on another captain's base.
bool attacksBase(Context& context) {
    const auto& battle = context.get<BattleModel>();
    const auto owner = context.get<PlayerModel>().getPlayer(battle.baseOwnerID);
    const bool isEnemy = owner && owner->faction != currentUser().battleFaction;
    // An unknown owner doesn't count as an enemy, and a player whose ships all have 0 health no
    // longer counts as attacking.
    return battle.isBaseCombat && !battle.isReplay && isEnemy &&
           std::ranges::any_of(battle.getBattleEntitiesByPlayer(currentUser().id),
                               [](auto& ship) { return ship->healthPercent > 0; });
}

}  // namespace

void StarbaseCommand::execute(StarbaseEvent& event) {
    const std::string& battle = event.battleServerAddress;
    const auto& bases = context.get<StarbaseModel>();
    const bool isHere = isInStarbase() && bases.currentBaseID() == event.baseID;
    const bool isSiege = event.type == StarbaseEvent::ALERT_STARBASE_BATTLE;
    // A battle of a mission takes this way wherever the player is, but gets no advice about
    // sending a fleet.
    if ((isSiege && isHere) || event.type == StarbaseEvent::ALERT_INSTANCED_MISSION_BATTLE) {
        context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, battle));
        if (isSiege) offerHelp(context, bases.getBaseByID(event.baseID));
        return;
    }
    showView<AttackAlert>([&](auto& alert) {
        alert.battleServerAddress = battle;
        alert.fleetID = event.fleetID;
        // The base is looked up now and kept by the callback, so the window needs no access to the
        // model later.
        if (isSiege)
            alert.joined = [&client = context, base = bases.getBaseByID(event.baseID)] { offerHelp(client, base); };
        alert.afterwards = [&events = context.events] { events.dispatch(StarbaseEvent(StarbaseEvent::WELCOME_BACK)); };
    });
}

void SiegeCommand::execute(StateEvent&) {
    BattleModel& battle = context.get<BattleModel>();
    const std::string& key = battle.battleServerAddress;
    const char* rules = "CodeString.Toast.TakeBase";  // only some servers have this text
    if (Localization::getString(rules).empty() || !attacksBase(context)) return;
    // Comes after the other checks, so that a battle is marked as explained only when the notice
    // is really shown. insert() reports false for an address that is already in the set.
    if (!battle.explainedSieges.insert(key).second) return;
    ToastEvent toast(ToastEnum::SIEGE_ADVICE);
    toast.strings = {rules};
    // `key` refers to the model's own string, but capturing it by copy stores its present value.
    // Captured by reference, it would be compared with itself and the notice would not end.
    toast.ended = [&battle, key] { return battle.battleServerAddress != key; };
    context.events.dispatch(toast);
}

void BattleAlertCommand::execute(BattleEvent& event) {
    auto presenter = context.presenter<IBattlePresenter>();
    if (event.type == BattleEvent::BATTLE_COUNTDOWN) {
        // A repeated countdown event updates the window that is already open instead of queuing a
        // second one. A new window gets its ticks before it is shown.
        auto shown = ViewController::instance().getView<BattleStartView>();
        auto view = shown ? shown : make<BattleStartView>();
        view->update(simulation->SIMULATED_TICK, event.battleStartTick);
        if (!shown) ViewController::instance().notify(view);
        return;
    }
    if (event.type == BattleEvent::BATTLE_STARTED) return presenter->onBattleStarted();
    for (const ToastKind* kind : {&ToastEnum::BESIEGED, &ToastEnum::SIEGE_ADVICE})
        context.get<ToastController>().withdraw(*kind);
    presenter->onBattleEnded();
    // Whatever is neither countdown nor start arrives here, so such an event must carry a result.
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
