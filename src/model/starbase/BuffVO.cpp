#include "model/starbase/BuffVO.h"

#include "service/server/incoming/data/StarbaseRecords.h"

void BuffVO::importData(const BuffData& data, PrototypeVOPtr prototype) {
    id = data.id;
    baseID = data.baseID;
    playerOwnerID = data.playerOwnerID;
    began = data.began;
    ends = data.ends;
    setPrototype(std::move(prototype));
    _countdown = Countdown(data.timeRemaining);
}
