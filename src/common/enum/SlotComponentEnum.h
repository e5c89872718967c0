#pragma once

// A module's "slotType". The names of the slots that take the module contain the same text.
struct SlotComponentEnum {
    static constexpr const char* SLOT_TYPE_ARC = "Arc";
    static constexpr const char* SLOT_TYPE_DEFENSE = "Defense";
    static constexpr const char* SLOT_TYPE_DRONE = "DroneBay";
    static constexpr const char* SLOT_TYPE_SHIELD = "BaseShield";
    static constexpr const char* SLOT_TYPE_SPECIAL = "Special";
    static constexpr const char* SLOT_TYPE_SPINAL = "Spinal";
    static constexpr const char* SLOT_TYPE_TECH = "Tech";
    static constexpr const char* SLOT_TYPE_WEAPON = "Weapon";
    static constexpr const char* SLOT_TYPE_STRUCTURE = "Structure";
    static constexpr const char* SLOT_TYPE_TURRET = "BaseTurret";
};
