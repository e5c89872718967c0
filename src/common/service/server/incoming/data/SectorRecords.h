#pragma once
#include <vector>

#include "base/Geometry.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityStateEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "service/server/IServerData.h"

// A fleet, starbase, transgate, depot or derelict in the sector.
struct SectorEntityData : IServerData {
    std::string id;
    std::string ownerId;
    std::string name;
    SectorEntityTypeEnum type = SectorEntityTypeEnum::UNKNOWN;
    SectorEntityStateEnum state = SectorEntityStateEnum::UNKNOWN;
    double locationX = 0;
    double locationY = 0;
    int travelSpeed = 10;
    double currentHealthPct = 0;   // 0 to 1
    std::string shipPrototype;     // decides how a fleet looks
    std::string factionPrototype;  // FactionEnum
    bool bubbled = false;          // whether it is protected from attacks
    bool mission = false;
    bool isPositiveWarp = false;
    double level = 0;
    double cargo = 0;
    bool cloaked = false;
    bool eventSpawn = false;
    bool alertSector = false;
    double baseRatingTech = 0;  // 0: the base's level is used instead
    // how many players of a faction may attack this target; for targets that the server plays
    int maxPlayersPerFaction = 0;
    std::string additionalInfo;  // for a transgate: the group of its destinations

    Point location() const { return {locationX, locationY}; }
    void setLocation(Point place) {
        locationX = place.x;
        locationY = place.y;
    }
    void fields(Fields& f) override;
};

// Changes to a SectorEntityData.
struct SectorEntityUpdateData : IServerData {
    std::string id;  // sent before the record
    bool bubbled = false;
    double cargo = 0;
    bool cloaked = false;
    double currentHealthPct = 0;
    double rating = 0;
    double baseRatingTech = 0;

    void fields(Fields& f) override;
};

// A battle in progress. The map shows it until it is removed.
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
    std::string serverIdentifier;  // address for joining or watching the battle
    bool joinable = false;
    int maxPlayersPerFaction = 0;
    int maxFactions = 0;
    int pvp = 0;  // 0 if no players fight each other
    std::string firstJoiningFactionPrototype;

    void fields(Fields& f) override;
};

// The course of an entity: it moves in a straight line and arrives at finishTick.
struct SectorOrderData : IServerData {
    std::string id;
    std::string entityId;
    OrderEnum orderType = OrderEnum::UNKNOWN;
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

// A marker for a mission's objective.
struct SectorObjectiveData : IServerData {
    std::string missionKey;
    double locationX = 0;
    double locationY = 0;
    std::string asset;
    std::string type;  // one of TypeEnum's waypoint types

    void fields(Fields& f) override;
};

// An object that was removed from the sector or a battle.
struct RemovedObjectData : IServerData {
    std::string id;
    RemoveReasonEnum reason = RemoveReasonEnum::Unknown;
    double x = 0;  // where an attack ended; 0 for other reasons
    double y = 0;

    void fields(Fields& f) override;
};

// Reads or writes the reason of a removal, and the position that some reasons have.
void removal(Fields& f, RemoveReasonEnum& reason, double& x, double& y);

struct SectorData : IServerData {
    std::string id;
    std::string prototype;
    std::string sectorName;  // keys of two SectorNamePrototypes, whose names are shown one after the other
    std::string sectorEnum;
    double neighborhood = 0;
    int appearanceSeed = 0;
    std::string splitTestCohortPrototype;

    void fields(Fields& f) override;
};
