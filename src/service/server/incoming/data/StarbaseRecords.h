#pragma once
#include "model/prototype/Resources.h"
#include "service/server/BookmarkData.h"
#include "service/server/IServerData.h"
#include "service/server/ModuleSlot.h"
#include "service/server/incoming/data/SectorRecords.h"

// What a player owns, as the starbase baseline brings it. Times are the server's, in milliseconds.

struct BaseData : IServerData {
    std::string id;
    std::shared_ptr<SectorData> sector = make<SectorData>();  // its id, prototype and seed
    std::string ownerID;
    Resources stock;
    double lastUpdateTimeUTCMillis = 0;  // of the resources; the baseline turns it into the client's own clock
    double bubbleEnds = 0;
    double bubbleTimeRemaining = 0;  // worked out by the baseline
    int baseRating = 0;              // the signed-in player's
    int sectorLocationX = 0;
    double sectorLocationY = 0;

    void fields(Fields& f) override;
};

struct BuildingData : IServerData {
    std::string id;
    std::string type;  // its prototype
    std::string baseID;
    std::string playerOwnerID;
    int baseX = 0;  // on the build grid
    int baseY = 0;
    double currentHealth = 0;              // 0 to 1
    int buildState = 0;                    // StarbaseBuildStateEnum
    std::vector<ModuleSlot> modules;       // none: the building keeps what it has
    std::vector<ModuleSlot> refitModules;  // likewise

    void fields(Fields& f) override;
};

struct ResearchData : IServerData {
    std::string id;
    std::string prototype;
    std::string baseID;  // the id says them
    std::string playerOwnerID;
    int buildState = 0;

    void fields(Fields& f) override;
};

struct BuffData : IServerData {
    std::string id;
    std::string prototype;
    std::string baseID;
    std::string playerOwnerID;
    double began = 0;
    double ends = 0;
    double timeRemaining = 0;  // worked out by the baseline; below 0 once it has ended

    void fields(Fields& f) override;
};

// The contract of a base with one corporation.
struct TradeRouteData : IServerData {
    std::string id;
    std::string factionPrototype;  // the corporation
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
    unsigned end = 0;  // 0 while no contract runs
    double bribe = 0;
    bool offerRejected = false;

    void fields(Fields& f) override;
};

struct FleetData : IServerData {
    std::string id;
    std::string ownerID;
    std::string sector;  // empty while docked
    std::string starbaseID;
    std::string name;
    double sectorLocationX = 0;
    double sectorLocationY = 0;
    double currentHealth = 0;
    int level = 0;
    double currentCargo = 0;  // of all resources together
    double cargoCapacity = 0;
    double loadSpeed = 0;
    std::string defendTarget;

    void fields(Fields& f) override;
};

struct ShipData : IServerData {
    std::string id;
    std::string prototype;  // the hull
    std::string ownerID;
    std::string fleetOwner;  // empty: in no fleet
    int positionIndex = 0;   // in that fleet, 0 to 5
    std::string shipName;
    double currentHealth = 0;
    int buildState = 0;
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

// The player's sector bookmarks, one JSON text on the wire.
struct BookmarksData : IServerData {
    std::vector<BookmarkData> bookmarks;

    std::string text() const;
    void fields(Fields& f) override;
};

// Crew members are part of some messages, but the client has no use for them.
void unusedCrewMember(Fields& f);
void unusedCrewInfo(Fields& f);
