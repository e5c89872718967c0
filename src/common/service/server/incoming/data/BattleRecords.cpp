/*
 * Reads or writes the ships, buildings, modules and debuffs of a battle, and also participants and
 * debug lines. The fields methods pass whole records in the order of the format, and the change
 * methods pass single properties by number. An entity's modules travel as three separate lists and
 * are joined again into one, which shares its objects with the lists of weapons and active
 * defenses. Those two lists and the debuffs decode their own later changes.
 */
#include "service/server/incoming/data/BattleRecords.h"

#include <algorithm>

#include "service/server/incoming/data/BattleValues.h"

namespace {

// Passes a 0xRRGGBB color as three bytes, red first: the shift runs through 16, 8 and 0.
void color(Fields& f, int& color) {
    for (int shift = 16; shift >= 0; shift -= 8) {
        int part = color >> shift & 0xFF;
        f.u8(part);
        // Replaces one byte and keeps the others. If 0xFF is read at shift 8, 0x102030 becomes
        // 0x10FF30. When writing, the same byte is put back and the color stays as it is.
        color = (color & ~(0xFF << shift)) | part << shift;
    }
}

}  // namespace

void ModuleData::fields(Fields& f) {
    f.token();
    f.i32(moduleIdx);
    f.i32(type);
    f.flag(isActive);
    // The format has real numbers here, but the record holds ints, which can't keep a fraction.
    f.f32(offsetX);
    f.f32(offsetY);
    f.str(modulePrototype);
    f.str(weaponPrototype);
    f.str(activeDefensePrototype);
    f.str(slotPrototype);
    f.str(attachPointPrototype);
    f.token();
}

void WeaponData::fields(Fields& f) {
    f.token();
    ModuleData::fields(f);
    change(WEAPON_STATE, f);
    change(ROTATION, f);
    f.token();
}

int WeaponData::change(int property, Fields& f) {
    switch (property) {
        case WEAPON_STATE:
            f.i32(weaponState);
            return 0;
        case ROTATION:
            // Kept as the raw step from 0 to 255, not as radians like the rotation of an attack:
            // 64 is a quarter turn.
            f.u8(rotation);
            return 0;
        default:
            return ModuleData::change(property, f);
    }
}

// Adds no values, but the extra pair of tokens is part of the format and must stay.
void ActiveDefenseData::fields(Fields& f) {
    f.token();
    ModuleData::fields(f);
    f.token();
}

void BattleDebuff::fields(Fields& f) {
    f.token();
    f.str(prototype);
    change(BEGIN_TICK, f);
    change(END_TICK, f);
    change(STACK_COUNT, f);
    change(MAGNITUDE, f);
    f.token();
}

int BattleDebuff::change(int property, Fields& f) {
    switch (property) {
        case BEGIN_TICK:
            f.i32(beginTick);
            return 0;
        case END_TICK:
            f.i32(endTick);
            return 0;
        case STACK_COUNT:
            f.i32(stackCount);
            return 0;
        case MAGNITUDE:
            f.f32(magnitude);
            return 0;
        default:
            return IReplicable::change(property, f);
    }
}

void BattleEntityData::fields(Fields& f) {
    f.token();
    f.str(id);
    f.str(ownerId);
    f.str(factionId);
    f.i32(type);
    change(LOCATION, f);
    f.i32(gridLocationX);
    f.i32(gridLocationY);
    change(TARGET_LOCATION, f);
    change(ROTATION, f);
    change(VELOCITY, f);
    change(RADIUS, f);
    change(CURRENT_HEALTH, f);
    // A negative health in a full record becomes 0: -5 is stored as 0.
    currentHealth = std::max(currentHealth, 0);
    change(MAX_HEALTH, f);
    change(SHIELDS_ENABLED, f);
    // The shields' health is property 10 but is passed before property 8, the selected target. The
    // order here is that of the format and must not be sorted by number.
    change(SHIELDS_HEALTH, f);
    change(SELECTED_TARGET, f);
    change(ORGANIC_TARGET, f);
    f.i32(subsystemTarget);
    f.str(shipPrototype);
    f.str(buildingPrototype);
    f.str(factionPrototype);
    // When writing, modules also contains the weapons and active defenses, which have lists of
    // their own below. They are taken out here so that none is sent twice: of 5 modules with 2
    // weapons and 1 active defense, 2 remain.
    std::vector<std::shared_ptr<ModuleData>> plain = modules;
    std::erase_if(plain, [](auto& module) {
        return !module->weaponPrototype.empty() || !module->activeDefensePrototype.empty();
    });
    f.records(plain);
    f.records(weapons.records);
    f.records(activeDefenses.records);
    // Joins the lists again: plain modules first, then weapons, then active defenses. The pointers
    // are shared, so a weapon changed in place is also changed here. Later additions to weapons or
    // activeDefenses don't reach this list, as change doesn't rebuild it.
    modules = plain;
    modules.insert(modules.end(), weapons.records.begin(), weapons.records.end());
    modules.insert(modules.end(), activeDefenses.records.begin(), activeDefenses.records.end());
    // Each subsystem has its own pair of tokens, unlike the pylons below, which are a plain list
    // of texts.
    f.list(subsystems, [&](std::string& prototype) {
        f.token();
        f.str(prototype);
        f.token();
    });
    f.strings(connectedPylons);
    debuffs.fields(f);
    f.token();
}

int BattleEntityData::change(int property, Fields& f) {
    switch (property) {
        case LOCATION:
            point(f, location);
            return 0;
        case TARGET_LOCATION:
            point(f, targetLocation);
            return 0;
        case ROTATION:
            // Sent in degrees but held in radians: 90 is stored as about 1.571.
            degrees(f, rotation);
            return 0;
        case VELOCITY:
            point(f, velocity);
            return 0;
        case RADIUS:
            f.f32(radius);
            return 0;
        case CURRENT_HEALTH:
            f.i32(currentHealth);
            return 0;
        case MAX_HEALTH:
            f.i32(maxHealth);
            return 0;
        case SHIELDS_ENABLED:
            f.flag(shieldsEnabled);
            return 0;
        case SELECTED_TARGET:
            f.str(selectedTargetId);
            return 0;
        case ORGANIC_TARGET:
            f.str(organicTargetId);
            return 0;
        case SHIELDS_HEALTH:
            f.i32(shieldsCurrentHealth);
            return 0;
        case WEAPONS:
            return weapons.decode(f);
        case ACTIVE_DEFENSES:
            return activeDefenses.decode(f);
        case DEBUFFS:
            return debuffs.decode(f);
        default:
            return IReplicable::change(property, f);
    }
}

// Covers the three collections that change lets decode themselves. Another collection of that kind
// would have to be reset here too, or its old deltas would remain.
void BattleEntityData::resetDeltas() {
    weapons.resetDeltas();
    activeDefenses.resetDeltas();
    debuffs.resetDeltas();
}

void BattleParticipantInfo::fields(Fields& f) {
    f.str(id);
    f.i32(level);
}

void DebugLineData::fields(Fields& f) {
    f.token();
    f.i32(id);
    f.f32(startX);
    f.f32(startY);
    f.f32(endX);
    f.f32(endY);
    color(f, startColor);
    color(f, endColor);
    f.str(relativeToKey);
    f.token();
}
