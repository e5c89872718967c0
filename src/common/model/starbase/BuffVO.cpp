/*
 * Fills a buff from the server's record and tells whether two prototypes have the same effect.
 */
#include "model/starbase/BuffVO.h"

#include "service/server/incoming/data/StarbaseRecords.h"

bool BuffVO::doTheSame(const IPrototype& one, const IPrototype& other) {
    auto alike = [&](const char* field) {
        return one.getUnsafeValue(field).json() == other.getUnsafeValue(field).json();
    };
    // Only these two fields count: prototypes that differ in anything else, such as their name,
    // still match.
    return alike("buffType") && alike("statMods");
}

void BuffVO::importData(const BuffData& data, PrototypeVOPtr prototype) {
    id = data.id;
    baseID = data.baseID;
    playerOwnerID = data.playerOwnerID;
    began = data.began;
    ends = data.ends;
    setPrototype(std::move(prototype));
    _countdown = Countdown(data.timeRemaining);
}
