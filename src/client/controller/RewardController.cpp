#include "controller/RewardController.h"

#include "Application.h"
#include "base/Numbers.h"
#include "controller/ServerController.h"
#include "controller/transaction/TransactionController.h"
#include "enum/MissionEnum.h"
#include "event/ToastEvent.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "service/server/incoming/StarbaseResponses.h"

void RewardController::inject(Context& context) {
    _events = &context.events;
    context.fill(_battleModel, _fleetModel, _missionModel, _serverController, _transactionController);
}

void RewardController::init() {
    _serverController->receive<StarbaseAvailableRerollResponse>(on<&BattleModel::addAvailableReroll>(_battleModel));
    _serverController->receive<StarbaseUnavailableRerollResponse>(on<&BattleModel::addUnavailableReroll>(_battleModel));
    _serverController->receive<StarbaseRerollChanceResultResponse>(
        on<&BattleModel::updateRerollFromScan>(_battleModel));
    _serverController->receive<StarbaseRerollReceivedResultResponse>(
        on<&BattleModel::updateRerollFromReroll>(_battleModel));
    _serverController->receive<StarbaseFleetDockedResponse>(
        on<&RewardController::handleStarbaseFleetDockedResponse>(this));
    _serverController->receive<StarbaseMissionCompleteResponse>(
        on<&RewardController::handleStarbaseMissionCompleteResponse>(this));
    _serverController->receive<StarbaseMoveStarbaseResponse>(
        on<&RewardController::handleStarbaseMoveStarbaseResponse>(this));
}

void RewardController::handleStarbaseFleetDockedResponse(StarbaseFleetDockedResponse& docked) {
    if (docked.cargo.goods() <= 0) return;
    auto fleet = _fleetModel->getFleet(docked.fleetPersistence);
    ToastEvent toast(ToastEnum::FLEET_DOCKED);
    toast.strings = {fleet ? fleet->name() : "",      "CodeString.Toast.HasDocked",
                     numberText(docked.cargo.alloy),  "CodeString.Toast.AlreadyReceived",
                     numberText(docked.cargo.energy), numberText(docked.cargo.synthetic)};
    _events->dispatch(toast);
}

void RewardController::handleStarbaseMissionCompleteResponse(StarbaseMissionCompleteResponse& complete) {
    if (application->STATE.empty()) return;
    auto mission = _missionModel->getMissionByID(complete.missionPersistence);
    if (!mission) return;
    if (mission->isFTE()) {
        if (!mission->getUnsafeValue("automaticallyAcceptRewards"))
            _transactionController->missionAcceptRewards(mission);
        return;
    }
    if (mission->complete() || mission->category() == MissionEnum::DAILY) return;
    _missionModel->missionComplete();
    _transactionController->dataImported();
}

void RewardController::handleStarbaseMoveStarbaseResponse(StarbaseMoveStarbaseResponse& moved) {
    if (moved.status != moved.MOVED) return;
    ToastEvent toast(ToastEnum::BASE_RELOCATED);
    toast.strings = {"CodeString.Toast.BaseRelocated.Title", "CodeString.Toast.BaseRelocated.Body"};
    _events->dispatch(toast);
}
