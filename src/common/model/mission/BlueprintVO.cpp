/*
 * Copies a server record into the player's blueprint, keeping completed parts and parts in the
 * bank as separate counts.
 */
#include "model/mission/BlueprintVO.h"

#include "service/server/incoming/data/StarbaseRecords.h"

void BlueprintVO::importData(const BlueprintData& data, PrototypeVOPtr prototype) {
    id = data.id;
    _partsCompleted = data.partsCollected;
    _partsInBank = data.partsCollectedBank;
    setPrototype(std::move(prototype));
}
