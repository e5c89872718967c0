/*
 * Lists the contents of the battle requests in the order in which they are sent; orders start with
 * the entity and a tick.
 */
#include "service/server/outgoing/BattleRequests.h"

#include "base/Fields.h"

void BattleMoveOrderRequest::fields(Fields& f) {
    f.str(entityID);
    f.i32(startTick);
    // The coordinates are whole numbers in memory but travel as doubles, which hold every 32-bit
    // integer exactly.
    f.f64(targetX);
    f.f64(targetY);
}

void BattleAttackOrderRequest::fields(Fields& f) {
    f.str(entityID);
    f.i32(issuedTick);
    f.str(targetID);
    f.i32(subSystemTarget);
    f.flag(moveToTarget);
}

void BattleToggleModuleOrderRequest::fields(Fields& f) {
    f.str(entityID);
    f.i32(issuedTick);
    f.str(targetID);
    f.i32(moduleID);
}

void BattlePauseRequest::fields(Fields& f) {
    f.flag(pause);
}
