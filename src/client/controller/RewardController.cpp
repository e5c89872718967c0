/*
 * Turns the server's news about winnings into changes of models and notices for the player.
 * Results of scans, rerolls and daily rewards go to their models first, and announce() speaks up
 * only if no window shows them. Docked fleets, a moved base and added palladium cause notices
 * directly, while completed missions are passed to MissionModel or TransactionController. After
 * init() the class is driven by the messages and by the signal of the player's wallet.
 */
#include "controller/RewardController.h"

#include "Application.h"
#include "base/Numbers.h"
#include "controller/ServerController.h"
#include "controller/transaction/TransactionController.h"
#include "enum/MissionEnum.h"
#include "event/ToastEvent.h"
#include "model/battle/BattleModel.h"
#include "model/battlelog/BattleLogModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/motd/MotDDailyRewardModel.h"
#include "model/player/CurrentUser.h"
#include "service/language/Localization.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "util/StringUtil.h"

void RewardController::inject(Context& context) {
    _events = &context.events;
    context.fill(_battleLogModel, _battleModel, _blueprintModel, _dailyRewardModel, _fleetModel, _missionModel,
                 _serverController, _transactionController);
}

void RewardController::init() {
    _serverController->receive<StarbaseAvailableRerollResponse>(on<&BattleModel::addAvailableReroll>(_battleModel));
    _serverController->receive<StarbaseUnavailableRerollResponse>(on<&BattleModel::addUnavailableReroll>(_battleModel));
    _serverController->receive<StarbaseRerollChanceResultResponse>(on<&RewardController::onScan>(this));
    _serverController->receive<StarbaseRerollReceivedResultResponse>(on<&RewardController::onReroll>(this));
    _serverController->receive<StarbaseDailyRewardResponse>(on<&RewardController::onDailyReward>(this));
    _serverController->receive<StarbaseFleetDockedResponse>(
        on<&RewardController::handleStarbaseFleetDockedResponse>(this));
    _serverController->receive<StarbaseMissionCompleteResponse>(
        on<&RewardController::handleStarbaseMissionCompleteResponse>(this));
    _serverController->receive<StarbaseMoveStarbaseResponse>(
        on<&RewardController::handleStarbaseMoveStarbaseResponse>(this));
    // This is a signal of the current user's wallet, not a message of the server. onPremium()
    // hears of other changes too, but announces only additions.
    currentUser().wallet.onPremiumChange.add(on<&RewardController::onPremium>(this));
}

void RewardController::onPremium(bool added) {
    if (added) _events->dispatch(ToastEvent(ToastEnum::PALLADIUM_ADDED));
}

// The windows that show these results listen to the models. If none shows a result, a notice tells the player.
void RewardController::onScan(StarbaseRerollChanceResultResponse& result) {
    // A scan may bring no blueprint; the battle log gets an entry only if one is named.
    if (!result.blueprintPrototype.empty()) _battleLogModel->enterFind(result.battleKey, result.blueprintPrototype);
    // The call in the condition also updates the model, so it must run whether or not a notice
    // follows.
    if (!_battleModel->updateRerollFromScan(result))
        announce("CodeString.GameOfChance.DeepScanBtn", result.reward, result.blueprintPrototype);
}

void RewardController::onReroll(StarbaseRerollReceivedResultResponse& result) {
    _battleLogModel->enterFind(result.battleKey, result.blueprintPrototype);
    // No resources are handed over, so announce() stops after the blueprint and has no use for a
    // title.
    if (!_battleModel->updateRerollFromReroll(result)) announce("", {}, result.blueprintPrototype);
}

void RewardController::onDailyReward(StarbaseDailyRewardResponse& reward) {
    // Asked before addRewardData(), because listeners may come or go while the model passes the
    // reward on. What counts is whether one was there to receive it.
    const bool isShown = _dailyRewardModel->rewardResponse.numListeners() > 0;
    _dailyRewardModel->addRewardData(reward);
    if (!isShown) announce("CodeString.RewardView.Title", reward.reward, reward.blueprintPrototype);
}

void RewardController::announce(const std::string& title, const Resources& found, const std::string& blueprint) {
    // Blueprint and resources are handled apart: a result may announce both, one of them or
    // neither.
    if (!blueprint.empty()) _blueprintModel->announceFirstPart(blueprint);
    // With 200 credits and no goods the notice appears; with 0 of both it doesn't.
    if (found.credits + found.goods() <= 0) return;
    ToastEvent toast(ToastEnum::FOUND);
    // The strings are told apart by their position: title, text, alloy, credits, energy,
    // synthetic. Keep this order when changing them.
    toast.strings = {Localization::getString(title), "CodeString.Toast.Reward",
                     numberText(found.alloy),        StringUtil::commaFormatNumber(found.credits),
                     numberText(found.energy),       numberText(found.synthetic)};
    _events->dispatch(toast);
}

void RewardController::handleStarbaseFleetDockedResponse(StarbaseFleetDockedResponse& docked) {
    // A fleet that comes home without cargo causes no notice.
    if (docked.cargo.goods() <= 0) return;
    auto fleet = _fleetModel->getFleet(docked.fleetPersistence);
    ToastEvent toast(ToastEnum::FLEET_DOCKED);
    // A fleet that FleetModel doesn't know still gets its notice, only without a name, because the
    // cargo has been received all the same.
    toast.strings = {fleet ? fleet->name() : "",      "CodeString.Toast.HasDocked",
                     numberText(docked.cargo.alloy),  "CodeString.Toast.AlreadyReceived",
                     numberText(docked.cargo.energy), numberText(docked.cargo.synthetic)};
    _events->dispatch(toast);
}

void RewardController::handleStarbaseMissionCompleteResponse(StarbaseMissionCompleteResponse& complete) {
    // Completions are ignored as long as the application has no state.
    if (application->STATE.empty()) return;
    auto mission = _missionModel->getMissionByID(complete.missionPersistence);
    if (!mission) return;
    // Such a mission never reaches the code below. Its rewards are accepted from here, unless the
    // mission has automaticallyAcceptRewards set; then nothing is sent.
    if (mission->isFTE()) {
        if (!mission->getUnsafeValue("automaticallyAcceptRewards"))
            _transactionController->missionAcceptRewards(mission);
        return;
    }
    // A message about a mission that is already complete changes nothing, and neither does one
    // about a daily mission.
    if (mission->complete() || mission->category() == MissionEnum::DAILY) return;
    _missionModel->missionComplete();
    _transactionController->dataImported();
}

void RewardController::handleStarbaseMoveStarbaseResponse(StarbaseMoveStarbaseResponse& moved) {
    // Any other status ends here without a notice.
    if (moved.status != moved.MOVED) return;
    ToastEvent toast(ToastEnum::BASE_RELOCATED);
    toast.strings = {"CodeString.Toast.BaseRelocated.Title", "CodeString.Toast.BaseRelocated.Body"};
    _events->dispatch(toast);
}
