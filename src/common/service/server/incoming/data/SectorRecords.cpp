/*
 * Reads or writes sectors and what they contain: entities, battles, orders, objectives and
 * removals. The order of the calls is the binary format, and the names given to many values are
 * their keys in JSON. Values that the client doesn't keep are still consumed, so that the ones
 * after them are read from the right place. The removal function is shared with the battle's
 * attacks, whose removal record differs only in its id.
 */
#include "service/server/incoming/data/SectorRecords.h"

#include "base/Fields.h"
#include "enum/RemoveReasonEnum.h"

void SectorEntityData::fields(Fields& f) {
    f.token();
    f.str(id, "id");
    f.str(ownerId, "ownerId");
    f.str(name, "name");
    f.i32(type, "type");
    f.i32(state, "state");
    f.f32(locationX, "locationX");
    f.f32(locationY, "locationY");
    f.f32(travelSpeed, "travelSpeed");
    f.f32(currentHealthPct, "currentHealthPct");
    f.str(shipPrototype, "shipPrototype");
    f.str(factionPrototype, "factionPrototype");
    f.flag(bubbled, "bubbled");
    f.flag(mission, "mission");
    f.flag(isPositiveWarp, "isPositiveWarp");
    f.i64(level, "level");
    f.i64(cargo, "cargo");
    f.flag(cloaked, "cloaked");
    f.flag(eventSpawn, "eventSpawn");
    f.flag(alertSector, "alertSector");
    f.i64(baseRatingTech, "baseRatingTech");
    f.i32(maxPlayersPerFaction, "maxPlayersPerFaction");
    f.str(additionalInfo, "additionalInfo");
    // Each entry is an integer followed by a tokenized pair of integers. The list is dropped, but
    // its exact shape matters for reaching the closing token.
    f.unusedList([&] {
        f.unused(Fields::I32);
        f.token();
        f.unused(Fields::I32);
        f.unused(Fields::I32);
        f.token();
    });
    f.token();
}

// Carries only some of an entity's values, in another order than the full record, and no id.
void SectorEntityUpdateData::fields(Fields& f) {
    f.token();
    f.flag(bubbled);
    f.i64(cargo);
    f.flag(cloaked);
    f.f32(currentHealthPct);
    // Also three integers per entry, but without the inner tokens that the list in the full entity
    // has.
    f.unusedList([&] {
        f.unused(Fields::I32);
        f.unused(Fields::I32);
        f.unused(Fields::I32);
    });
    f.i64(rating);
    f.i64(baseRatingTech);
    f.token();
}

void SectorBattleData::fields(Fields& f) {
    f.token();
    f.str(id, "id");
    f.f32(locationX, "locationX");
    f.f32(locationY, "locationY");
    f.i32(mapSizeX, "mapSizeX");
    f.i32(mapSizeY, "mapSizeY");
    f.strings(participantPlayers, "participantPlayers");
    f.strings(participantFleets, "participantFleets");
    f.str(participantBase, "participantBase");
    f.strings(observerIds, "observerIds");
    f.str(serverIdentifier, "serverIdentifier");
    f.flag(joinable, "joinable");
    f.u16(maxPlayersPerFaction, "maxPlayersPerFaction");
    f.u16(maxFactions, "maxFactions");
    // A text stands between the limits and pvp. It is dropped, and without this line pvp would be
    // read from its bytes.
    f.unused(Fields::STR);
    f.i64(pvp, "pvp");
    f.str(firstJoiningFactionPrototype, "firstJoiningFactionPrototype");
    f.token();
}

void SectorOrderData::fields(Fields& f) {
    f.token();
    f.str(id, "id");
    f.str(entityId, "entityId");
    f.i32(orderType, "orderType");
    f.i32(issuedTick, "issuedTick");
    f.i32(finishTick, "finishTick");
    f.f32(originLocationX, "originLocationX");
    f.f32(originLocationY, "originLocationY");
    f.f32(targetLocationX, "targetLocationX");
    f.f32(targetLocationY, "targetLocationY");
    f.str(targetId, "targetId");
    f.str(destinationSector, "destinationSector");
    f.token();
}

void SectorObjectiveData::fields(Fields& f) {
    // The key stands before the opening token, not within the pair like the other values.
    f.str(missionKey);
    f.token();
    f.f32(locationX);
    f.f32(locationY);
    f.str(asset);
    f.str(type);
    f.token();
}

void RemovedObjectData::fields(Fields& f) {
    f.str(id);
    removal(f, reason, x, y);
}

void removal(Fields& f, RemoveReasonEnum& reason, double& x, double& y) {
    f.i32(reason);
    // The reason must be passed first, as it decides whether a position follows. An interception
    // at 120, 80 is sent as the reason, 120 and 80; Unknown is sent as the reason alone.
    bool placed = reason == RemoveReasonEnum::AttackComplete || reason == RemoveReasonEnum::ShieldComplete ||
                  reason == RemoveReasonEnum::Intercepted;
    // Without a position, x and y are left as they were, so they mean something only for the three
    // reasons above.
    if (!placed) return;
    f.f32(x);
    f.f32(y);
}

// Battle messages contain only the id, prototype and seed of a sector, so BattleData passes those
// three itself instead of calling this.
void SectorData::fields(Fields& f) {
    persisted(f, id);
    f.str(prototype);
    f.str(sectorName);
    f.str(sectorEnum);
    f.i64(neighborhood);
    f.i32(appearanceSeed);
    f.str(splitTestCohortPrototype);
    f.token();
}
