/*
 * Holds the decoded sector messages until they are applied. Four of them share SectorResponse and
 * carry a tick and a time step, while the fleet alert derives from IResponse and reads neither. A
 * baseline gives lists of entities, battles and orders; an update adds lists of removed objects
 * and of entity changes. fields() fills the lists, and isBaseline(), addTick() and isTicked() tell
 * the receiver how to treat the message.
 */
#pragma once
#include <string>
#include <vector>

#include "enum/server/ProtocolEnum.h"
#include "enum/server/ResponseEnum.h"
#include "model/player/PlayerVO.h"
#include "service/server/IResponse.h"
#include "service/server/Message.h"
#include "service/server/incoming/data/SectorRecords.h"

// A sector is described by two pairs of baseline and update: one for what is near the view, one for what the player
// always sees, including everything of his own. They overlap: for the player's own things the second pair counts.
template <int HEADER>
using SectorResponse = Message<ITickedResponse, ProtocolEnum::SECTOR_CLIENT, HEADER>;

// The starting state of what is near the view; later SectorUpdateResponse messages build on it.
struct SectorBaselineResponse : SectorResponse<ResponseEnum::SECTOR_BASELINE> {
    std::vector<std::shared_ptr<SectorEntityData>> entities;
    std::vector<std::shared_ptr<SectorBattleData>> battles;
    std::vector<std::shared_ptr<SectorOrderData>> orders;

    void fields(Fields& f) override;
    bool isBaseline() const override { return true; }
};

// Groups are merged list by list, so an entity added in group 1 and removed in group 2 ends up in
// both entities and removedEntities.
struct SectorUpdateResponse : SectorResponse<ResponseEnum::SECTOR_UPDATE> {
    std::vector<std::shared_ptr<SectorEntityData>> entities;
    std::vector<std::shared_ptr<SectorBattleData>> battles;
    std::vector<std::shared_ptr<SectorOrderData>> orders;
    std::vector<std::shared_ptr<RemovedObjectData>> removedEntities;
    std::vector<std::shared_ptr<RemovedObjectData>> removedBattles;
    std::vector<std::shared_ptr<RemovedObjectData>> removedOrders;
    std::vector<std::shared_ptr<SectorEntityUpdateData>> entityUpdates;

    void fields(Fields& f) override;
    bool addTick() const override { return true; }
};

struct SectorAlwaysVisibleBaselineResponse : SectorResponse<ResponseEnum::SECTOR_ALWAYS_VISIBLE_BASELINE> {
    // The sector's id, prototype and name come with this message and aren't repeated in the
    // updates.
    std::shared_ptr<SectorData> sector = make<SectorData>();
    std::vector<std::string> activeSplitPrototypes;
    // Without the nameless players, which fields() removes.
    std::vector<std::shared_ptr<PlayerVO>> players;
    std::vector<std::shared_ptr<SectorEntityData>> entities;
    std::vector<std::shared_ptr<SectorBattleData>> battles;
    std::vector<std::shared_ptr<SectorOrderData>> orders;
    std::vector<std::shared_ptr<SectorObjectiveData>> objectives;

    void fields(Fields& f) override;
    // Although it derives from ITickedResponse and carries a tick, this message reports itself as
    // not ticked.
    bool isTicked() const override { return false; }
};

// Unlike SectorUpdateResponse it also covers players and objectives, and its records come in one
// group.
struct SectorAlwaysVisibleUpdateResponse : SectorResponse<ResponseEnum::SECTOR_ALWAYS_VISIBLE_UPDATE> {
    std::vector<std::shared_ptr<PlayerVO>> players;
    std::vector<std::shared_ptr<SectorEntityData>> entities;
    std::vector<std::shared_ptr<SectorBattleData>> battles;
    std::vector<std::shared_ptr<SectorOrderData>> orders;
    std::vector<std::shared_ptr<SectorObjectiveData>> objectives;
    std::vector<std::shared_ptr<RemovedObjectData>> removedPlayers;
    std::vector<std::shared_ptr<RemovedObjectData>> removedEntities;
    std::vector<std::shared_ptr<RemovedObjectData>> removedBattles;
    std::vector<std::shared_ptr<RemovedObjectData>> removedOrders;
    std::vector<std::shared_ptr<RemovedObjectData>> removedObjectives;
    std::vector<std::shared_ptr<SectorEntityUpdateData>> entityUpdates;

    void fields(Fields& f) override;
};

// One of the player's fleets leaves for another sector. Only the JSON form names the fleet and the sector.
struct SectorFleetTravelAlertResponse
    : Message<IResponse, ProtocolEnum::SECTOR_CLIENT, ResponseEnum::SECTOR_FLEET_TRAVEL_ALERT> {
    std::string entityId;
    std::string sectorKey;

    void fields(Fields& f) override;
};
