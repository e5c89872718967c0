/*
 * Reads or writes attacks, their removals and their hits in the field order of the battle format.
 * Each fields method handles a whole record, and a derived record passes its base part before its
 * own values. A change method handles one property by its number and hands numbers that it doesn't
 * know to its base class. Where fields calls change for a value, both share one format.
 */
#include "service/server/incoming/data/AttackRecords.h"

#include "base/Fields.h"
#include "service/server/incoming/data/BattleValues.h"
#include "service/server/incoming/data/SectorRecords.h"

std::string attackId(int id) {
    // The conversion to unsigned makes a negative id a large number: with 32-bit ints, -1 gives
    // "Attack4294967295", without a minus sign.
    return "Attack" + std::to_string(unsigned(id));
}

void AttackData::fields(Fields& f) {
    f.token();
    f.str(playerOwnerId);
    f.str(entityOwnerId);
    f.i32(id);
    point(f, start);
    f.i32(startTick);
    f.str(targetEntityId);
    f.str(weaponPrototype);
    f.i32(subsystemTarget);
    turnOf256(f, rotation);
    f.token();
}

void AreaAttackData::fields(Fields& f) {
    f.token();
    AttackData::fields(f);
    f.f32(endX);
    f.f32(endY);
    f.f32(reloadTime);
    f.i32(finishTick);
    f.i32(nextFireTick);
    f.str(sourceAttachPoint);
    f.token();
}

void BeamAttackData::fields(Fields& f) {
    f.token();
    AttackData::fields(f);
    f.str(sourceAttachPoint);
    // From here on the order is that of the format, not of the property numbers alone: maxRange,
    // which has no number, stands between SCATTER_Y and ATTACK_HIT.
    change(TARGET_ATTACH_POINT, f);
    change(SCATTER_X, f);
    change(SCATTER_Y, f);
    f.f32(maxRange);
    change(ATTACK_HIT, f);
    change(HIT_LOCATION, f);
    change(HIT_TARGET, f);
    f.token();
}

int BeamAttackData::change(int property, Fields& f) {
    switch (property) {
        case TARGET:
            f.str(targetEntityId);
            return 0;
        case ROTATION:
            turnOf256(f, rotation);
            return 0;
        case TARGET_ATTACH_POINT:
            f.str(targetAttachPoint);
            return 0;
        case SCATTER_X:
            f.f32(targetScatterX);
            return 0;
        case SCATTER_Y:
            f.f32(targetScatterY);
            return 0;
        case ATTACK_HIT:
            f.flag(attackHit);
            return 0;
        case HIT_LOCATION:
            point(f, hitLocation);
            return 0;
        case HIT_TARGET:
            f.str(hitTarget);
            return 0;
        default:
            return AttackData::change(property, f);
    }
}

void FlyingAttackData::fields(Fields& f) {
    // Unlike its neighbours, this level adds no tokens of its own. An extra pair here would shift
    // what drones and projectiles read after it.
    AttackData::fields(f);
    change(LOCATION, f);
}

int FlyingAttackData::change(int property, Fields& f) {
    switch (property) {
        case LOCATION:
            point(f, location);
            return 0;
        case ROTATION:
            turnOf256(f, rotation);
            return 0;
        case TARGET:
            f.str(targetEntityId);
            return 0;
        default:
            return AttackData::change(property, f);
    }
}

void DroneAttackData::fields(Fields& f) {
    f.token();
    FlyingAttackData::fields(f);
    change(ORBITING, f);
    f.token();
}

int DroneAttackData::change(int property, Fields& f) {
    // ORBITING is 3 because 0 to 2 are taken by the flying attack, which gets all other numbers.
    if (property != ORBITING) return FlyingAttackData::change(property, f);
    f.flag(isOrbiting);
    return 0;
}

void ProjectileAttackData::fields(Fields& f) {
    f.token();
    FlyingAttackData::fields(f);
    // The destination comes before the guided flag, so it is present for guided shots too.
    point(f, end);
    f.i32(finishTick);
    f.flag(guided);
    f.token();
}

void RemovedAttackData::fields(Fields& f) {
    f.i32(id);
    // For many reasons no position follows; x and y then keep their values, which are 0 in a new
    // record.
    removal(f, reason, x, y);
}

void AreaAttackHitData::fields(Fields& f) {
    f.token();
    f.i32(attack);
    f.str(target);
    f.f32(locationX);
    f.f32(locationY);
    f.token();
}
