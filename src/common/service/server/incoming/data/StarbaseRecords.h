#pragma once
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/prototype/Resources.h"
#include "service/server/BookmarkData.h"
#include "service/server/IServerData.h"
#include "service/server/ModuleSlot.h"
#include "service/server/incoming/data/SectorRecords.h"

// Records of the things that a player owns, as in the starbase baseline. Times are in milliseconds by the server's
// clock.

struct BaseData : IServerData {
    std::string id;
    std::shared_ptr<SectorData> sector = make<SectorData>();  // only id, prototype and seed are set
    std::string ownerID;
    Resources stock;
    // when the resources were last computed; the baseline converts it to the client's clock
    double lastUpdateTimeUTCMillis = 0;
    double bubbleEnds = 0;
    double bubbleTimeRemaining = 0;  // not sent: computed when the baseline is read
    int baseRating = 0;              // rating of the signed-in player's base
    int sectorLocationX = 0;
    double sectorLocationY = 0;

    Point sectorLocation() const { return {double(sectorLocationX), sectorLocationY}; }
    void fields(Fields& f) override;
};

struct BuildingData : IServerData {
    std::string id;
    std::string type;  // key of its prototype
    std::string baseID;
    std::string playerOwnerID;
    int baseX = 0;  // on the build grid
    int baseY = 0;
    double currentHealth = 0;  // 0 to 1
    StarbaseBuildStateEnum buildState = StarbaseBuildStateEnum::UNKNOWN;
    std::vector<ModuleSlot> modules;       // empty: the building keeps its modules
    std::vector<ModuleSlot> refitModules;  // empty: the building keeps the modules of its refit

    void fields(Fields& f) override;
};

struct ResearchData : IServerData {
    std::string id;
    std::string prototype;
    std::string baseID;  // this and the owner are parsed from the id
    std::string playerOwnerID;
    StarbaseBuildStateEnum buildState = StarbaseBuildStateEnum::UNKNOWN;

    void fields(Fields& f) override;
};

struct BuffData : IServerData {
    std::string id;
    std::string prototype;
    std::string baseID;
    std::string playerOwnerID;
    double began = 0;
    double ends = 0;
    double timeRemaining = 0;  // not sent: computed when the baseline is read; below 0 once it has ended

    void fields(Fields& f) override;
};

// The contract of a base with one corporation.
struct TradeRouteData : IServerData {
    std::string id;
    std::string factionPrototype;  // key of the corporation
    std::string baseID;
    double reputation = 0;
    unsigned offerExpires = 0;
    std::string contractPrototype;
    double productivity = 0;
    double payout = 0;
    double duration = 0;
    double frequency = 0;
    double security = 0;
    double reputationWhenBegun = 0;
    unsigned began = 0;
    unsigned end = 0;  // low 32 bits of the time; 0 if there is no contract
    double bribe = 0;
    bool offerRejected = false;

    void fields(Fields& f) override;
};

struct FleetData : IServerData {
    std::string id;
    std::string ownerID;
    std::string sector;  // empty while the fleet is docked
    std::string starbaseID;
    std::string name;
    double sectorLocationX = 0;
    double sectorLocationY = 0;
    double currentHealth = 0;
    int level = 0;
    double currentCargo = 0;  // sum of all resources
    double cargoCapacity = 0;
    double loadSpeed = 0;
    std::string defendTarget;

    Point sectorLocation() const { return {sectorLocationX, sectorLocationY}; }
    void fields(Fields& f) override;
};

struct ShipData : IServerData {
    std::string id;
    std::string prototype;  // key of the hull
    std::string ownerID;
    std::string fleetOwner;  // id of its fleet; empty for none
    int positionIndex = 0;   // position in that fleet, 0 to 5
    std::string shipName;
    double currentHealth = 0;
    StarbaseBuildStateEnum buildState = StarbaseBuildStateEnum::UNKNOWN;
    std::vector<ModuleSlot> modules;
    std::vector<ModuleSlot> refitModules;

    void fields(Fields& f) override;
};

struct MissionData : IServerData {
    std::string id;
    std::string missionPrototype;
    std::string playerOwner;
    std::string transgate;
    std::string sector;
    int progress = 0;
    bool accepted = false;
    bool rewardAccepted = false;
    double transGateSectorLocationX = 0;
    double transGateSectorLocationY = 0;

    void fields(Fields& f) override;
};

struct BlueprintData : IServerData {
    std::string id;
    std::string blueprintPrototype;
    std::string playerOwner;
    int partsCollected = 0;
    int partsCollectedBank = 0;

    void fields(Fields& f) override;
};

// The player's bookmarks, sent as a single JSON text.
struct BookmarksData : IServerData {
    std::vector<BookmarkData> bookmarks;

    std::string text() const;
    void fields(Fields& f) override;
};

// Skip the crew members in some messages, which the client doesn't use.
void unusedCrewMember(Fields& f);
void unusedCrewInfo(Fields& f);
