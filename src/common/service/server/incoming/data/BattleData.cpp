/*
 * Decodes a stream of battle messages into one lasting object. For each message, decodeResponse
 * clears the deltas and then decodes: fields passes the full state, while change passes one
 * numbered property or lets a set decode its own changes. What the last message changed can be
 * read from the object until the next one arrives. Finally, destroy empties it for another battle.
 */
#include "service/server/incoming/data/BattleData.h"

#include "service/server/incoming/BattleResponses.h"

void BattleData::decodeResponse(BattleDataResponse& response) {
    // This must come before decoding, which fills the deltas anew. Otherwise the additions and
    // removals of earlier messages would show up again.
    resetDeltas();
    tick = response.tick;
    timeStep = response.timeStep;
    // The cache belongs to this object, not to the response, so it lasts from one message to the
    // next. It has to be attached before the first text is read.
    response.input.setStringInputCache(&_texts);
    Fields in = Fields::reading(response.input);
    if (response.isBaseline()) in.cacheBaseline();
    decode(in);
    in.unused(Fields::I32);
}

void BattleData::fields(Fields& f) {
    f.token();
    f.unusedList([&] { f.unused(Fields::STR); });  // split tests
    f.str(sector->id);
    f.str(sector->prototype);
    f.i32(sector->appearanceSeed);
    f.i32(maxSizeX);
    f.i32(maxSizeY);
    f.str(galacticName);
    f.i32(backgroundId);
    f.i32(planetId);
    f.i32(moonQuantity);
    f.i32(asteroidQuantity);
    // This seed belongs to the background. The sector has its own, which is passed further up as
    // 32 bits.
    f.i64(appearanceSeed);
    change(BATTLE_START_TICK, f);
    change(BATTLE_END_TICK, f);
    f.unused(Fields::I32);  // deadline for loading
    change(BATTLE_STATE, f);
    f.flag(isBaseCombat);
    f.flag(isInstancedMission);
    f.str(baseOwner);
    f.i64(stock.alloy);
    f.i64(stock.synthetic);
    f.i64(stock.energy);
    f.i64(stock.credits);
    f.str(missionPersistence);
    players.fields(f);
    entities.fields(f);
    deadEntities.fields(f);
    areaAttacks.fields(f);
    beamAttacks.fields(f);
    droneAttacks.fields(f);
    f.token();
    projectileAttacks.fields(f);
    f.token();
    participants.fields(f);
    change(AREA_ATTACK_HITS, f);
    change(AD_MISSES, f);
    change(AD_HITS, f);
    f.token();
    // Comes last, so that the flag isn't set before the whole state has been passed.
    hasBeenBaselined = true;
}

int BattleData::change(int property, Fields& f) {
    switch (property) {
        case BATTLE_START_TICK:
            f.i32(battleStartTick);
            return 0;
        case BATTLE_END_TICK:
            f.i32(battleEndTick);
            return 0;
        case BATTLE_STATE:
            f.i32(battleState);
            // A full state also sets this, because fields passes the battle state through change.
            battleStateChanged = true;
            return 0;
        case PLAYERS:
            return players.decode(f);
        case ENTITIES:
            return entities.decode(f);
        case DEAD_ENTITIES:
            return deadEntities.decode(f);
        case AREA_ATTACKS:
            return areaAttacks.decode(f);
        case BEAM_ATTACKS:
            return beamAttacks.decode(f);
        case DRONE_ATTACKS:
            return droneAttacks.decode(f);
        case PROJECTILE_ATTACKS:
            return projectileAttacks.decode(f);
        case PARTICIPANTS:
            return participants.decode(f);
        case AREA_ATTACK_HITS:
            f.list(areaAttackHits, [&](AreaAttackHitData& hit) { hit.fields(f); });
            return 0;
        case AD_MISSES:
            // The misses aren't kept, but an integer and two texts per entry must still be
            // consumed to reach what follows.
            f.unusedList([&] {
                f.unused(Fields::I32);
                f.unused(Fields::STR);
                f.unused(Fields::STR);
            });
            return 0;
        case AD_HITS: {
            std::vector<std::pair<int, ActiveDefenseHitData>> hits;
            // The map goes through a list of pairs, whose keys can be assigned while reading. It
            // is copied only for writing; when reading, the list starts empty.
            if (!f.reads()) hits.assign(adHits.begin(), adHits.end());
            f.list(hits, [&](auto& hit) {
                f.i32(hit.first);
                f.str(hit.second.attachPoint);
                f.str(hit.second.owningShip);
            });
            // A hit without an attach point is dropped. Any other replaces the entry with the same
            // attack id: a second hit on attack 7 overwrites the first, and the entries of other
            // attacks stay.
            for (auto& [attack, hit] : hits)
                if (!hit.attachPoint.empty()) adHits[attack] = hit;
            return 0;
        }
        default:
            return IReplicable::change(property, f);
    }
}

// Clears what describes a single message. adHits is left alone, as its entries must outlast the
// message that brought them.
void BattleData::resetDeltas() {
    battleStateChanged = false;
    players.resetDeltas();
    entities.resetDeltas();
    deadEntities.resetDeltas();
    areaAttacks.resetDeltas();
    beamAttacks.resetDeltas();
    droneAttacks.resetDeltas();
    projectileAttacks.resetDeltas();
    participants.resetDeltas();
    areaAttackHits.clear();
}

void BattleData::destroy() {
    hasBeenBaselined = false;
    // A new object is made instead of changing the old one, so whoever still holds the old sector
    // sees no change.
    sector = make<SectorData>();
    resetDeltas();
    players.clear();
    entities.clear();
    deadEntities.clear();
    areaAttacks.clear();
    beamAttacks.clear();
    droneAttacks.clear();
    projectileAttacks.clear();
    participants.clear();
    adHits.clear();
}
