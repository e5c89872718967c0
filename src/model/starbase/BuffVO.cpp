#include "model/starbase/BuffVO.h"

#include <algorithm>

#include "base/Clock.h"
#include "service/server/incoming/data/StarbaseRecords.h"

void BuffVO::importData(const BuffData& data, PrototypeVOPtr prototype) {
    id = data.id;
    baseID = data.baseID;
    playerOwnerID = data.playerOwnerID;
    began = data.began;
    ends = data.ends;
    setPrototype(std::move(prototype));
    _timeRemaining = data.timeRemaining;
    _clientTime = Clock::exact();
}

double BuffVO::timeRemainingMS() const {
    return std::max(0.0, _timeRemaining - (Clock::exact() - _clientTime));
}
