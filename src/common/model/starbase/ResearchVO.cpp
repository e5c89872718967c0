/*
 * Copies the ids of a research record and takes over the prototype passed with it.
 */
#include "model/starbase/ResearchVO.h"

#include "service/server/incoming/data/StarbaseRecords.h"

void ResearchVO::importData(const ResearchData& data, PrototypeVOPtr prototype) {
    id = data.id;
    baseID = data.baseID;
    playerOwnerID = data.playerOwnerID;
    setPrototype(std::move(prototype));
}
