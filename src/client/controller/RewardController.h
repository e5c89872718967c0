#pragma once
#include "base/Context.h"

class BattleModel;
class FleetModel;
class MissionModel;
class ServerController;
class TransactionController;
struct StarbaseFleetDockedResponse;
struct StarbaseMissionCompleteResponse;
struct StarbaseMoveStarbaseResponse;

// Handles the server's messages about rewards, completed missions, docked fleets and moved bases.
class RewardController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;
    void handleStarbaseFleetDockedResponse(StarbaseFleetDockedResponse& docked);
    void handleStarbaseMissionCompleteResponse(StarbaseMissionCompleteResponse& complete);
    void handleStarbaseMoveStarbaseResponse(StarbaseMoveStarbaseResponse& moved);

private:
    EventDispatcher* _events = nullptr;
    BattleModel* _battleModel = nullptr;
    FleetModel* _fleetModel = nullptr;
    MissionModel* _missionModel = nullptr;
    ServerController* _serverController = nullptr;
    TransactionController* _transactionController = nullptr;
};
