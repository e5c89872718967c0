#pragma once
#include "model/player/PlayerVO.h"
#include "model/prototype/Resources.h"
#include "service/server/incoming/data/AttackRecords.h"
#include "service/server/incoming/data/BattleRecords.h"
#include "service/server/incoming/data/SectorRecords.h"
#include "service/server/replicable/ReplicableSet.h"

struct BattleDataResponse;

// The battle that the client takes part in or watches. Every BattleDataResponse is decoded into this object; its sets
// then list what the last message added, modified and removed.
struct BattleData : IReplicable {
    enum {
        BATTLE_START_TICK = 0,
        BATTLE_END_TICK = 1,
        BATTLE_STATE = 2,
        PLAYERS = 3,
        ENTITIES = 4,
        DEAD_ENTITIES = 5,
        AREA_ATTACKS = 6,
        BEAM_ATTACKS = 7,
        DRONE_ATTACKS = 8,
        PROJECTILE_ATTACKS = 9,
        PARTICIPANTS = 10,
        AREA_ATTACK_HITS = 11,
        AD_MISSES = 12,
        AD_HITS = 13
    };
    enum State : int { COUNTDOWN = 3, LAST_COUNTDOWN = 4, RUNNING = 5 };

    bool hasBeenBaselined = false;  // updates before the first baseline are ignored
    int tick = 0;
    int timeStep = 0;

    std::shared_ptr<SectorData> sector = make<SectorData>();  // only id, prototype and seed are set
    int maxSizeX = 0;
    int maxSizeY = 0;

    // The background.
    std::string galacticName;
    int backgroundId = 0;
    int planetId = 0;
    int moonQuantity = 0;
    int asteroidQuantity = 0;
    int appearanceSeed = 0;

    int battleStartTick = 0;
    int battleEndTick = 0;
    State battleState{};              // other values than those of State have no meaning for clients
    bool battleStateChanged = false;  // the last message contained the state, even if it is the same as before
    bool isBaseCombat = false;
    bool isInstancedMission = false;
    std::string baseOwner;

    Resources stock;  // resources of the base under attack
    std::string missionPersistence;

    ReplicableSet<PlayerVO, RemovedObjectData> players;
    ReplicableSet<BattleEntityData, RemovedObjectData> entities;
    ReplicableSet<BattleEntityData, RemovedObjectData> deadEntities;
    ReplicableSet<AreaAttackData, RemovedAttackData> areaAttacks;
    ReplicableSet<BeamAttackData, RemovedAttackData> beamAttacks;
    ReplicableSet<DroneAttackData, RemovedAttackData> droneAttacks;
    ReplicableSet<ProjectileAttackData, RemovedAttackData> projectileAttacks;
    ReplicableSet<BattleParticipantInfo, RemovedObjectData> participants;
    static constexpr std::size_t MOST_HITS = 6;     // with more hits at once, none is shown: they would blur
    std::vector<AreaAttackHitData> areaAttackHits;  // of the last message only
    std::map<int, ActiveDefenseHitData> adHits;     // by attack id; kept for the whole battle

    // Must be called in the order in which the server sent the messages, as they share a text cache.
    void decodeResponse(BattleDataResponse& response);

    void fields(Fields& f) override;
    int change(int property, Fields& f) override;
    void resetDeltas() override;
    void destroy() override;  // resets the object for the next battle

private:
    StringInputCache _texts;
};
