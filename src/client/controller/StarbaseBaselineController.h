/*
 * Declares the import of the player's property, which reaches the models through one handler. A
 * full baseline starts a new session and removes what it no longer contains, while an update just
 * adds to or changes what is held. The private methods are steps of that handler and rely on its
 * order.
 */
#pragma once
#include "base/Context.h"

class BattleModel;
class BlueprintModel;
class BuildingSite;
class EventController;
class FTEController;
class FleetModel;
class MissionModel;
class MotDDailyRewardModel;
class PrototypeModel;
class SectorModel;
class ServerController;
class SettingsController;
class StarbaseModel;
class TransactionController;
class TransactionModel;
struct BaselinePlayerData;
struct BlueprintData;
struct BuildingData;
struct StarbaseBaselineResponse;

// Passes the server's records of the player's property to the models: bases before their buildings, fleets before their
// ships.
class StarbaseBaselineController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;
    void handleStarbaseBaselineResponse(StarbaseBaselineResponse& baseline);

private:
    // Called after the bases have been imported, since it compares the current base with the
    // sector shown.
    void showSector() const;
    void importBuilding(const BuildingData& data);
    // With `update` false, nothing is announced.
    void importBlueprint(const BlueprintData& data, bool update);
    bool isNamedElsewhere(const std::string& blueprint) const;
    void importFleets(const StarbaseBaselineResponse& baseline);
    void removeMissing(const StarbaseBaselineResponse& baseline);
    void importPlayer(const BaselinePlayerData& player, bool update);
    // Static, as it works on the current user alone.
    static void importBookmarks(const BaselinePlayerData& player);

    BattleModel* _battleModel = nullptr;
    BlueprintModel* _blueprintModel = nullptr;
    BuildingSite* _buildingSite = nullptr;
    MotDDailyRewardModel* _dailyRewardModel = nullptr;
    EventController* _eventController = nullptr;
    FTEController* _fteController = nullptr;
    FleetModel* _fleetModel = nullptr;
    MissionModel* _missionModel = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    ServerController* _serverController = nullptr;
    SettingsController* _settingsController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
    TransactionModel* _transactionModel = nullptr;
    // Lets importPlayer() find gains: if this is 100 and an update says 130, the wallet is set to
    // 100 and 30 are deposited, unless a refund may explain them.
    unsigned _premium = 0;  // palladium according to the server's last message
};
