#pragma once
#include <vector>

#include "service/server/IServerData.h"

// A fleet, starbase, transgate, depot or derelict in the sector.
struct SectorEntityData : IServerData {
    std::string id;
    std::string ownerId;
    std::string name;
    int type = 0;   // SectorEntityTypeEnum
    int state = 0;  // SectorEntityStateEnum
    double locationX = 0;
    double locationY = 0;
    int travelSpeed = 10;
    double currentHealthPct = 0;   // 0 to 1
    std::string shipPrototype;     // gives a fleet its look
    std::string factionPrototype;  // FactionEnum
    bool bubbled = false;          // inside its protection shield
    bool mission = false;
    bool isPositiveWarp = false;
    double level = 0;
    double cargo = 0;
    bool cloaked = false;
    bool eventSpawn = false;
    bool alertSector = false;
    double baseRatingTech = 0;     // 0: the base's level counts
    int maxPlayersPerFaction = 0;  // who may attack a target that the server plays
    std::string additionalInfo;    // of a transgate: the group of its destinations

    void fields(Fields& f) override;
};

// What changed about one of them.
struct SectorEntityUpdateData : IServerData {
    std::string id;  // stands before the record
    bool bubbled = false;
    double cargo = 0;
    bool cloaked = false;
    double currentHealthPct = 0;
    double rating = 0;
    double baseRatingTech = 0;

    void fields(Fields& f) override;
};

// A battle in progress, marked on the map until its removal.
struct SectorBattleData : IServerData {
    std::string id;
    double locationX = 0;
    double locationY = 0;
    int mapSizeX = 0;
    int mapSizeY = 0;
    std::vector<std::string> participantPlayers;
    std::vector<std::string> participantFleets;
    std::string participantBase;
    std::vector<std::string> observerIds;
    std::string serverIdentifier;  // by which it is joined or watched
    bool joinable = false;
    int maxPlayersPerFaction = 0;
    int maxFactions = 0;
    int pvp = 0;  // 0: not between players
    std::string firstJoiningFactionPrototype;

    void fields(Fields& f) override;
};

// An entity moves in a straight line, to arrive at the finish tick.
struct SectorOrderData : IServerData {
    std::string id;
    std::string entityId;
    int orderType = 0;  // OrderEnum
    int issuedTick = 0;
    int finishTick = 0;
    double originLocationX = 0;
    double originLocationY = 0;
    double targetLocationX = 0;
    double targetLocationY = 0;
    std::string targetId;
    std::string destinationSector;

    void fields(Fields& f) override;
};

// The marker of a mission's objective.
struct SectorObjectiveData : IServerData {
    std::string missionKey;
    double locationX = 0;
    double locationY = 0;
    std::string asset;
    std::string type;  // a waypoint type of TypeEnum

    void fields(Fields& f) override;
};

// An object of the sector or of a battle is gone.
struct RemovedObjectData : IServerData {
    std::string id;
    int reason = 0;  // RemoveReasonEnum
    double x = 0;    // where an attack ended; 0 for any other reason
    double y = 0;

    void fields(Fields& f) override;
};

// A removal's reason, and the place that only some reasons have.
void removal(Fields& f, int& reason, double& x, double& y);

struct SectorData : IServerData {
    std::string id;
    std::string prototype;
    std::string sectorName;  // two sector names, shown one after the other
    std::string sectorEnum;
    double neighborhood = 0;
    int appearanceSeed = 0;
    std::string splitTestCohortPrototype;

    void fields(Fields& f) override;
};
