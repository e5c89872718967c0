/*
 * Lists a saved battle's fields in their stored order, handing the state's version down to parties
 * and units.
 */
#include "server/battle/SavedBattle.h"

#include "server/Saved.h"

void SavedBattle::Party::fields(Fields& f, int version) {
    body->fields(f);
    player->fields(f);
    f.flag(lent);
    f.i32(side);
    f.i32(leaves);
    f.flag(gone);
    // Older states lack this flag: reading it from them would shift everything after it.
    if (version >= 7) f.flag(awaited);
}

void SavedBattle::Unit::fields(Fields& f, int version) {
    f.str(id);
    f.str(body);
    for (double* field : {&place.x, &place.y, &heading, &health, &shield, &goal.x, &goal.y}) f.f32(*field);
    for (bool* field : {&heart, &moves, &gone}) f.flag(*field);
    f.i32(fell);
    // Not stored but derived: version 6 gives true, 7 false.
    inPoints = version < 7;
}

void SavedBattle::fields(Fields& f, int version) {
    f.str(key);
    f.str(sector);
    f.i64(startTime);
    f.str(mission);
    f.flag(simulated);
    f.i32(now);
    f.i32(begins);
    saved(f, parties, version);
    saved(f, units, version);
}
