/*
 * Copies a buff's data into it and starts its countdown.
 */
#include "model/starbase/BuffVO.h"

#include "service/server/incoming/data/StarbaseRecords.h"

bool BuffVO::doesTheSame(const BuffVO& other) const {
    return buffType() == other.buffType() && getValue("statMods").json() == other.getValue("statMods").json();
}

void BuffVO::importData(const BuffData& data, PrototypeVOPtr prototype) {
    id = data.id;
    baseID = data.baseID;
    playerOwnerID = data.playerOwnerID;
    began = data.began;
    ends = data.ends;
    setPrototype(std::move(prototype));
    // Counts from the time left in the data, so timeRemainingMS need not compare ends with a local
    // clock.
    _countdown = Countdown(data.timeRemaining);
}
