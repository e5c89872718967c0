/*
 * Gives code one shared spelling for the filter categories that records carry as text. A value has
 * to match the record's text exactly, including case, and the compiler can't notice a mismatch
 * because these are ordinary strings.
 */
#pragma once

// Values of "filterCategory" in records of modules and research.
struct FilterEnum {
    static constexpr const char* ACTIVE_DEFENSES = "ActiveDefenses";
    static constexpr const char* ARC_WEAPONS = "ArcWeapons";
    static constexpr const char* ARMOR = "Armor";
    static constexpr const char* BASE_SHIELDS = "BaseShields";
    static constexpr const char* BASE_WEAPONS = "BaseWeapons";
    static constexpr const char* BEAM_WEAPONS = "BeamWeapons";
    static constexpr const char* DRONE_WEAPONS = "DroneWeapons";
    static constexpr const char* FACTION_TECH = "FactionTech";
    // The constant is singular but its text is plural, as with INTEGRITY_FIELD, so the text can't
    // be derived from the constant's name.
    static constexpr const char* GUIDED_WEAPON = "GuidedWeapons";
    static constexpr const char* CASTOVAR_TECH = "CastovarTech";
    static constexpr const char* INTEGRITY_FIELD = "IntegrityFields";
    static constexpr const char* PROJECTILE_WEAPONS = "ProjectileWeapons";
    static constexpr const char* SHIP_HULLS = "ShipHulls";
    // Compare whole texts: this one begins with the text of SHIP_HULLS, so a prefix test would put
    // special hulls among the ordinary ones.
    static constexpr const char* SHIP_HULLS_SPECIAL = "ShipHullsSpecial";
    static constexpr const char* SHIP_SHIELDS = "ShipShields";
    static constexpr const char* SHIP_TECH = "ShipTech";
    static constexpr const char* SPINAL_WEAPONS = "SpinalWeapons";
    static constexpr const char* WEAPONS_TECH = "WeaponsTech";
    static constexpr const char* BEAM_TECH = "BeamTech";
    static constexpr const char* PROJECTILE_TECH = "ProjectileTech";
    static constexpr const char* GUIDED_TECH = "GuidedTech";
    static constexpr const char* SECONDARY_TECH = "SecondaryTech";
    static constexpr const char* LEGACY_WEAPONS = "LegacyWeapons";
    static constexpr const char* LEGACY_TECH = "LegacyTech";
    static constexpr const char* LEGACY_DEFENSE = "LegacyDefense";
    static constexpr const char* LEGACY_BASE_WEAPONS = "LegacyBaseWeapons";
    static constexpr const char* LEGACY_BASE_SHIELDS = "LegacyBaseShields";
};
