#pragma once
#include "model/player/PlayerVO.h"
#include "model/prototype/Resources.h"
#include "service/server/incoming/data/AttackRecords.h"
#include "service/server/incoming/data/BattleRecords.h"
#include "service/server/incoming/data/SectorRecords.h"
#include "service/server/replicable/ReplicableSet.h"

struct BattleDataResponse;

// The one battle that the client is in. Every message of the battle server is decoded into it; its sets then tell what
// that message added, modified and removed.
struct BattleData : IReplicable {
    enum {
        BATTLE_START_TICK,
        BATTLE_END_TICK,
        BATTLE_STATE,
        PLAYERS,
        ENTITIES,
        DEAD_ENTITIES,
        AREA_ATTACKS,
        BEAM_ATTACKS,
        DRONE_ATTACKS,
        PROJECTILE_ATTACKS,
        PARTICIPANTS,
        AREA_ATTACK_HITS,
        AD_MISSES,
        AD_HITS
    };
    enum State { COUNTDOWN = 3, LAST_COUNTDOWN, RUNNING };

    bool hasBeenBaselined = false;  // until then updates mean nothing
    int tick = 0;
    int timeStep = 0;

    std::shared_ptr<SectorData> sector = make<SectorData>();  // its id, prototype and seed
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
    int battleState = 0;              // State, or one that means nothing to clients
    bool battleStateChanged = false;  // named by the last message, even with the value that it had
    bool isBaseCombat = false;
    bool isInstancedMission = false;
    std::string baseOwner;

    Resources stock;  // what the base under attack holds
    std::string missionPersistence;

    ReplicableSet<PlayerVO, RemovedObjectData> players;
    ReplicableSet<BattleEntityData, RemovedObjectData> entities;
    ReplicableSet<BattleEntityData, RemovedObjectData> deadEntities;
    ReplicableSet<AreaAttackData, RemovedAttackData> areaAttacks;
    ReplicableSet<BeamAttackData, RemovedAttackData> beamAttacks;
    ReplicableSet<DroneAttackData, RemovedAttackData> droneAttacks;
    ReplicableSet<ProjectileAttackData, RemovedAttackData> projectileAttacks;
    ReplicableSet<BattleParticipantInfo, RemovedObjectData> participants;
    static constexpr std::size_t MOST_HITS = 6;     // more at once would only be a blur
    std::vector<AreaAttackHitData> areaAttackHits;  // the last message's alone
    std::map<int, ActiveDefenseHitData> adHits;     // by attack; they stay

    // Messages must come in the order in which they were sent: they share their texts.
    void decodeResponse(BattleDataResponse& response);

    void fields(Fields& f) override;
    int change(int property, Fields& f) override;
    void resetDeltas() override;
    void destroy() override;  // ready for the next battle

private:
    StringInputCache _texts;
};
