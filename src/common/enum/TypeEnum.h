/*
 * Gathers the texts that name objects, buildings, hulls, art, visual components, effects and
 * waypoints, and numbers the kinds of tooltips. A constant's name often differs from its text, and
 * it is the text that has to agree with the tables and the asset list, letter for letter. Names of
 * faction art are a base name followed directly by the faction's full name from FactionEnum.
 * Compare the constants as text, because == on two const char* compares addresses.
 */
#pragma once

// Types of objects, as in the game's tables and asset list.
struct TypeEnum {
    // The parallax background.
    static constexpr const char* BACKGROUND = "Background";
    // Starts with the whole text of BACKGROUND, as does the next one, so a test for the prefix
    // "Background" would match all three.
    static constexpr const char* BACKGROUND_ELEMENTS = "BackgroundElements";
    static constexpr const char* BACKGROUND_FOG_STARS = "BackgroundFogStars";

    // Active defence modules.
    static constexpr const char* ANTI_MISSILE_SYSTEM = "AntiMissileSystem";
    static constexpr const char* DEFLECTOR_SCREEN = "DeflectorScreen";
    static constexpr const char* DISTORTION_WEB = "DistortionWeb";

    // Turret modules, by the names of their art.
    static constexpr const char* TURRET_BOMBARDMENT_CANNON = "BombardmentCannon";
    static constexpr const char* TURRET_SENTINEL_MOUNT = "SentinelMount";
    static constexpr const char* TURRET_MISSILE_POD = "MissilePod";
    // The text is much shorter than the constant's name. Search the data for "PDBeam".
    static constexpr const char* TURRET_BEAM_POINT_DEFENSE_CLUSTER = "PDBeam";
    // The same text as ROZ_DRONE below. Code that has only the text "Drone" can't tell the turret
    // module from the drone.
    static constexpr const char* TURRET_DRONE = "Drone";

    // Drones and missiles, by faction.
    static constexpr const char* VUR_DRONE = "VUR_Drone";
    // VUR and SOV are the codes that FactionEnum::getFactionShort returns, so code + "_Drone"
    // gives the right text for these two factions.
    static constexpr const char* SOV_DRONE = "SOV_Drone";
    // Has no faction prefix. Joining the code "ROZ" with "_Drone" would give "ROZ_Drone", which
    // isn't this text, so this faction needs the constant itself.
    static constexpr const char* ROZ_DRONE = "Drone";
    static constexpr const char* VUR_MISSILE = "VUR_Missile";
    static constexpr const char* SOV_MISSILE = "SOV_Missile";
    // Another exception to the pattern: the prefix is "TY", not the "ROZ" of getFactionShort.
    static constexpr const char* ROZ_MISSILE = "TY_Missile";

    // Buildings. Damaged ones use the animation of BUILDINGS_DAMAGED.
    static constexpr const char* ADVANCED_TECH = "AdvancedTechFacility";
    static constexpr const char* BUILDINGS_DAMAGED = "BuildingsDamaged";
    static constexpr const char* COMMAND_CENTER = "CommandCenter";
    static constexpr const char* CONDUIT = "Conduit";
    static constexpr const char* CONSTRUCTION_BAY = "ConstructionBay";
    // This text, like those of SHIPYARD and WEAPONS_FACILITY, ends in "DesignFacility";
    // ADVANCED_TECH ends in "TechFacility".
    static constexpr const char* DEFENSE_DESIGN = "DefenseDesignFacility";
    static constexpr const char* DOCK = "Dock";
    static constexpr const char* OFFICERS_LOUNGE = "OfficersLounge";
    static constexpr const char* ACADEMY = "Academy";
    static constexpr const char* POINT_DEFENSE_PLATFORM = "PointDefensePlatform";
    // The building itself. The PYLON_BASE constants below name separate art for each faction and
    // start with this same text.
    static constexpr const char* PYLON = "Pylon";
    static constexpr const char* REACTOR_STATION = "ReactorStation";
    static constexpr const char* RESOURCE_DEPOT = "ResourceDepot";
    static constexpr const char* SHIELD_GENERATOR = "ShieldGenerator";
    // The text says "ShipDesignFacility"; "Shipyard" occurs only in the constant's name.
    static constexpr const char* SHIPYARD = "ShipDesignFacility";
    static constexpr const char* SURVEILLANCE = "Surveillance";
    static constexpr const char* WEAPONS_FACILITY = "WeaponsDesignFacility";

    // Ship hulls.
    static constexpr const char* FIGHTER = "Fighter";
    // The space is part of the text, unlike in the other constants of this struct, where words are
    // joined or separated by underscores.
    static constexpr const char* HEAVY_FIGHTER = "Heavy Fighter";
    static constexpr const char* CORVETTE = "Corvette";
    static constexpr const char* DESTROYER = "Destroyer";
    static constexpr const char* BATTLESHIP = "Battleship";
    static constexpr const char* DREADNOUGHT = "Dreadnought";
    static constexpr const char* TRANSPORT = "Transport";

    // The floors and walls of a starbase.
    static constexpr const char* STARBASE_WALL = "StarbaseWall";
    // This name and the two platforms' are also the base names of faction art further down:
    // "StarbaseArm" + "VUR" gives STARBASE_ARM_VUR. The wall has no such variants here.
    static constexpr const char* STARBASE_ARM = "StarbaseArm";
    static constexpr const char* STARBASE_PLATFORMA = "StarbasePlatformA";
    static constexpr const char* STARBASE_PLATFORMB = "StarbasePlatformB";

    // Art that differs from faction to faction.
    static constexpr const char* DERELICT_VUR = "DerelictVUR";
    // Derelicts are the one group here with art for Castovar. For the others, pass the faction
    // through FactionEnum::playable first: Castovar becomes Ziriraza, and "Outpost" + "Ziriraza"
    // is OUTPOST_ZIRIRAZA.
    static constexpr const char* DERELICT_CASTOVAR = "DerelictCastovar";
    static constexpr const char* DERELICT_ZAVOVOVUDIV = "DerelictZavovovudiv";
    static constexpr const char* DERELICT_ZIRIRAZA = "DerelictZiriraza";
    static constexpr const char* OUTPOST_VUR = "OutpostVUR";
    static constexpr const char* OUTPOST_ZAVOVOVUDIV = "OutpostZavovovudiv";
    static constexpr const char* OUTPOST_ZIRIRAZA = "OutpostZiriraza";
    static constexpr const char* SELECTOR_VUR = "SelectorVUR";
    static constexpr const char* SELECTOR_ZAVOVOVUDIV = "SelectorZavovovudiv";
    static constexpr const char* SELECTOR_ZIRIRAZA = "SelectorZiriraza";
    static constexpr const char* STARBASE_SECTOR_VUR = "StarbaseSectorVUR";
    static constexpr const char* STARBASE_SECTOR_ZAVOVOVUDIV = "StarbaseSectorZavovovudiv";
    static constexpr const char* STARBASE_SECTOR_ZIRIRAZA = "StarbaseSectorZiriraza";
    // Built with the full faction name, not the short code: "StarbaseShield" + "Zavovovudiv"
    // matches the next constant, while "StarbaseShield" + "SOV" matches none.
    static constexpr const char* STARBASE_SHIELD_VUR = "StarbaseShieldVUR";
    static constexpr const char* STARBASE_SHIELD_ZAVOVOVUDIV = "StarbaseShieldZavovovudiv";
    static constexpr const char* STARBASE_SHIELD_ZIRIRAZA = "StarbaseShieldZiriraza";
    static constexpr const char* TRADEDEPOT_VUR = "TradeDepotVUR";
    static constexpr const char* TRADEDEPOT_ZAVOVOVUDIV = "TradeDepotZavovovudiv";
    static constexpr const char* TRADEDEPOT_ZIRIRAZA = "TradeDepotZiriraza";
    static constexpr const char* TRANSGATE_VUR = "TransgateVUR";
    static constexpr const char* TRANSGATE_ZAVOVOVUDIV = "TransgateZavovovudiv";
    static constexpr const char* TRANSGATE_ZIRIRAZA = "TransgateZiriraza";
    static constexpr const char* STARBASE_VUR = "StarbaseVUR";
    static constexpr const char* STARBASE_ZAVOVOVUDIV = "StarbaseZavovovudiv";
    static constexpr const char* STARBASE_ZIRIRAZA = "StarbaseZiriraza";
    static constexpr const char* STARBASE_ARM_VUR = "StarbaseArmVUR";
    static constexpr const char* STARBASE_ARM_ZAVOVOVUDIV = "StarbaseArmZavovovudiv";
    static constexpr const char* STARBASE_ARM_ZIRIRAZA = "StarbaseArmZiriraza";
    // The A belongs to the platform, not to the faction: "StarbasePlatformA" + "VUR". Platform B
    // follows the same pattern.
    static constexpr const char* STARBASE_PLATFORMA_VUR = "StarbasePlatformAVUR";
    static constexpr const char* STARBASE_PLATFORMA_ZAVOVOVUDIV = "StarbasePlatformAZavovovudiv";
    static constexpr const char* STARBASE_PLATFORMA_ZIRIRAZA = "StarbasePlatformAZiriraza";
    static constexpr const char* STARBASE_PLATFORMB_VUR = "StarbasePlatformBVUR";
    static constexpr const char* STARBASE_PLATFORMB_ZAVOVOVUDIV = "StarbasePlatformBZavovovudiv";
    static constexpr const char* STARBASE_PLATFORMB_ZIRIRAZA = "StarbasePlatformBZiriraza";
    // The size comes before the faction, so a name can be put together from both: "Iso" + "1x1" +
    // "VUR". Sizes 1x1, 2x2 and 3x3 have names here for three factions each.
    static constexpr const char* ISO_1x1_VUR = "Iso1x1VUR";
    static constexpr const char* ISO_1x1_ZAVOVOVUDIV = "Iso1x1Zavovovudiv";
    static constexpr const char* ISO_1x1_ZIRIRAZA = "Iso1x1Ziriraza";
    static constexpr const char* ISO_2x2_VUR = "Iso2x2VUR";
    static constexpr const char* ISO_2x2_ZAVOVOVUDIV = "Iso2x2Zavovovudiv";
    static constexpr const char* ISO_2x2_ZIRIRAZA = "Iso2x2Ziriraza";
    static constexpr const char* ISO_3x3_VUR = "Iso3x3VUR";
    static constexpr const char* ISO_3x3_ZAVOVOVUDIV = "Iso3x3Zavovovudiv";
    static constexpr const char* ISO_3x3_ZIRIRAZA = "Iso3x3Ziriraza";
    static constexpr const char* PYLON_BASE_VUR = "PylonBaseVUR";
    static constexpr const char* PYLON_BASE_ZAVOVOVUDIV = "PylonBaseZavovovudiv";
    static constexpr const char* PYLON_BASE_ZIRIRAZA = "PylonBaseZiriraza";

    // Visual components.
    static constexpr const char* BASE_RANGE = "BaseRange";
    static constexpr const char* BUILDING_ANIMATION = "BuildingAnimation";
    static constexpr const char* BUILDING_CONSTRUCTION = "Construction";
    static constexpr const char* BUILDING_SHIELD = "BuildingShield";
    static constexpr const char* RESOURCE_DEPOT_CANISTER = "ResourceDepotCanister";
    static constexpr const char* NAME = "EntityName";
    static constexpr const char* STATE_BAR = "StateBar";
    static constexpr const char* HEALTH_BAR = "HealthBar";
    static constexpr const char* SHIELD = "Shield";
    static constexpr const char* SHIP_RANGE = "ShipRange";
    static constexpr const char* SHIP_SELECTION_RANGE = "ShipSelectionBox";
    // Plural, unlike the slot type "BaseTurret" in SlotComponentEnum. The two texts aren't
    // interchangeable.
    static constexpr const char* STARBASE_TURRET = "BaseTurrets";
    static constexpr const char* TURRET_SHIELD = "TurretShield";
    static constexpr const char* ATTACK_DEBUFF = "General_Attack";
    static constexpr const char* DEFENSE_DEBUFF = "General_Defense";
    // The text names the effect, "Slow", where the other two debuffs name the stat they concern.
    static constexpr const char* SPEED_DEBUFF = "General_Slow";
    static constexpr const char* DEBUFF_TRAY = "DebuffTray";

    // Effects and lines.
    static constexpr const char* ATTACK_ICON = "AttackIcon";
    static constexpr const char* MISSILE_TRAIL = "MissileTrail";
    static constexpr const char* THRUSTER = "Thruster";
    // The text is "WeaponCharge", so a search of the assets for "Muzzle" won't lead to it.
    static constexpr const char* MUZZLE = "WeaponCharge";
    static constexpr const char* DAMAGE = "EXPshipdamage";
    static constexpr const char* FORCEFIELD = "Forcefield";
    static constexpr const char* EXPLOSION_SMALL = "ExplosionSmall";
    static constexpr const char* EXPLOSION_MEDIUM = "ExplosionMedium";
    static constexpr const char* EXPLOSION_LARGE = "ExplosionLarge";
    // Explosion names follow no single pattern: this one starts with "EXP", the sized ones with
    // "Explosion", the missile hit with "Explosion_", and the flare and shock wave have no prefix.
    // Use the constants rather than building the text.
    static constexpr const char* EXPLOSION_LASERHIT = "EXPlaserdamage";
    static constexpr const char* EXPLOSION_FLARE = "Flare";
    static constexpr const char* EXPLOSION_SHOCKWAVE = "ShockWave";
    static constexpr const char* EXPLOSION_MISSILEHIT = "Explosion_MissileHit";
    static constexpr const char* HIT = "Hit";
    static constexpr const char* SHIELD_HIT = "ShieldHit";
    static constexpr const char* ROUTE_LINE = "RouteLine";
    static constexpr const char* DEBUG_LINE = "DebugLine";

    // Kinds of stat tooltips, from a record's "type". NO_STATS_TT lists only what the item improves.
    enum TooltipKind : int {
        // The numbers come from the records, so existing ones must keep their values. A new kind
        // needs an unused number, such as 17.
        NO_STATS_TT = 0,
        SHIP_RESEARCH_TT = 1,
        PROJECTILE_TT = 2,
        // Turret weapons have kinds of their own, but TooltipEnum has no separate lists for them.
        PROJECTILE_TURRET_TT = 3,
        BEAM_TT = 4,
        BEAM_TURRET_TT = 5,
        AREA_TT = 6,
        DRONE_TT = 7,
        DRONE_TURRET_TT = 8,
        DEFENSE_TT = 9,
        SHIELD_TT = 10,
        ARMOR_TT = 11,
        TECH_TT = 12,
        BUILDING_TT = 13,
        BASE_SHIELD_TT = 14,
        BASE_TURRET_TT = 15,
        // Unlike SHIP_RESEARCH_TT, which has a full and a short list in TooltipEnum, a built ship
        // has one list of three stats.
        SHIP_BUILT_TT = 16,
    };

    // What the player has to do at a mission's waypoint.
    static constexpr const char* WAYPOINT_TYPE_COLLECT = "collect";
    // Waypoint types are written in lowercase, unlike the object types above, and a comparison of
    // the text is case-sensitive.
    static constexpr const char* WAYPOINT_TYPE_ESCORT = "escort";
    static constexpr const char* WAYPOINT_TYPE_SCAN = "scan";
};
