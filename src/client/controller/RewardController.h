/*
 * Declares the controller that brings rewards from the server to the player: it updates the models
 * and tells him of results that no window shows. Its private handlers are reached only through the
 * bindings made in init().
 */
#pragma once
#include "base/Context.h"

class BattleLogModel;
class BattleModel;
class BlueprintModel;
class FleetModel;
class MissionModel;
class MotDDailyRewardModel;
class ServerController;
class TransactionController;
struct Resources;
struct StarbaseDailyRewardResponse;
struct StarbaseFleetDockedResponse;
struct StarbaseMissionCompleteResponse;
struct StarbaseMoveStarbaseResponse;
struct StarbaseRerollChanceResultResponse;
struct StarbaseRerollReceivedResultResponse;

// Handles the server's messages about rewards, completed missions, docked fleets and moved bases, and announces
// palladium that the player receives.
class RewardController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;
    // Shows a notice only if the fleet has brought cargo.
    void handleStarbaseFleetDockedResponse(StarbaseFleetDockedResponse& docked);
    void handleStarbaseMissionCompleteResponse(StarbaseMissionCompleteResponse& complete);
    // Shows a notice only if the base has really moved.
    void handleStarbaseMoveStarbaseResponse(StarbaseMoveStarbaseResponse& moved);

private:
    void onDailyReward(StarbaseDailyRewardResponse& reward);
    void onScan(StarbaseRerollChanceResultResponse& result);
    void onReroll(StarbaseRerollReceivedResultResponse& result);
    // Tells the player of a find. An empty blueprint or a lack of resources skips that half; the
    // title is a key for Localization and is used only for the resources.
    void announce(const std::string& title, const Resources& found, const std::string& blueprint);
    void onPremium(bool added);

    // Set by inject() and not owned; init() uses some of them, so it must come later.
    EventDispatcher* _events = nullptr;
    BattleLogModel* _battleLogModel = nullptr;
    BattleModel* _battleModel = nullptr;
    BlueprintModel* _blueprintModel = nullptr;
    MotDDailyRewardModel* _dailyRewardModel = nullptr;
    FleetModel* _fleetModel = nullptr;
    MissionModel* _missionModel = nullptr;
    ServerController* _serverController = nullptr;
    TransactionController* _transactionController = nullptr;
};
