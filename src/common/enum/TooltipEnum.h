/*
 * Lists, for each kind of item, the keys of the stats to show, with the position in the list
 * giving the order. Where a short list exists, it is a selection from the full list in the same
 * order, so a change to one usually calls for a look at the other. The keys are plain text: the
 * compiler doesn't notice a misspelt one.
 */
#pragma once
#include <initializer_list>

// The stats in the tooltip of each kind of item, in order. The short lists are for short tooltips.
struct TooltipEnum {
    using Stats = std::initializer_list<const char*>;

    // An initializer_list only refers to its elements. These lists are static, so their arrays
    // last as long as the program and a Stats can be copied cheaply. Areas have outerWidth,
    // outerDistance and radius where beams and projectiles have minRange and maxRange.
    static constexpr Stats AREA = {"itemClass",     "powerCost",  "activated",  "damage",     "outerWidth",
                                   "outerDistance", "radius",     "targeting",  "resolution", "penetration",
                                   "tracking",      "attackType", "damageType", "chargeTime", "fireTime",
                                   "reloadTime",    "duration",   "tickRate"};
    static constexpr Stats AREA_ABBR = {"damage", "outerWidth", "outerDistance", "radius", "damageType"};
    static constexpr Stats ARMOR = {"itemClass", "powerCost", "forceArmor", "explosiveArmor", "energyArmor"};
    static constexpr Stats ARMOR_ABBR = {"forceArmor", "explosiveArmor", "energyArmor"};
    // These 16 keys are also the first 16 of PROJECTILE, in the same order. Keep the two in step
    // so that both kinds of weapon read alike.
    static constexpr Stats BEAM = {"itemClass",  "powerCost",  "activated",   "damage",   "minRange",   "maxRange",
                                   "targeting",  "resolution", "penetration", "tracking", "attackType", "damageType",
                                   "chargeTime", "fireTime",   "reloadTime",  "burstSize"};
    static constexpr Stats BEAM_ABBR = {"damage", "minRange", "maxRange", "damageType"};
    static constexpr Stats BUILDING = {"health", "profile", "armor", "masking", "canBeRecycled"};
    static constexpr Stats BUILDING_ABBR = {"health", "armor"};
    static constexpr Stats DEFENSE = {"itemClass",     "powerCost",      "guidedIntercept", "projectileIntercept",
                                      "beamIntercept", "droneIntercept", "fireDelay",       "fireRange",
                                      "droneDamage",   "smartTargeting"};
    // DEFENSE without its first two keys, itemClass and powerCost: 10 - 2 = 8. The short lists for
    // armor and shields are made the same way.
    static constexpr Stats DEFENSE_ABBR = {"guidedIntercept", "projectileIntercept", "beamIntercept", "droneIntercept",
                                           "fireDelay",       "fireRange",           "droneDamage",   "smartTargeting"};
    // Drones have a maxRange but no minRange, and launchTime and rebuildTime instead of
    // chargeTime, fireTime and reloadTime.
    static constexpr Stats DRONE = {"itemClass",  "powerCost",  "activated",   "damage",    "maxRange",
                                    "targeting",  "resolution", "penetration", "tracking",  "attackType",
                                    "damageType", "launchTime", "rebuildTime", "maxDrones", "damageTime",
                                    "speed",      "lifeTime",   "droneHealth"};
    static constexpr Stats DRONE_ABBR = {"damage", "maxRange", "damageType", "maxDrones"};
    // After the 16 keys shared with BEAM come six that beams lack, from volleySize to fuseRadius.
    static constexpr Stats PROJECTILE = {"itemClass",    "powerCost",  "activated",  "damage",      "minRange",
                                         "maxRange",     "targeting",  "resolution", "penetration", "tracking",
                                         "attackType",   "damageType", "chargeTime", "fireTime",    "reloadTime",
                                         "burstSize",    "volleySize", "speed",      "turnSpeed",   "splashRadius",
                                         "splashDamage", "fuseRadius"};
    static constexpr Stats PROJECTILE_ABBR = {"damage", "minRange", "maxRange", "damageType"};
    static constexpr Stats SHIELD = {"itemClass", "powerCost", "forceShielding", "explosiveShielding",
                                     "energyShielding"};
    static constexpr Stats SHIELD_ABBR = {"forceShielding", "explosiveShielding", "energyShielding"};
    static constexpr Stats SHIP_RESEARCH = {"health",       "mapSpeed",        "maxSpeed",        "rotationSpeed",
                                            "allowPivot",   "shieldThreshold", "shieldResetTime", "profile",
                                            "evasion",      "armor",           "masking",         "loadSpeed",
                                            "cargo",        "power",           "specialSlots",    "weaponSlots",
                                            "defenseSlots", "techSlots",       "structureSlots"};
    static constexpr Stats SHIP_RESEARCH_ABBR = {"health", "maxSpeed", "cargo", "power"};
    // shipDps and shipRange occur in no other list here. This kind has no short list.
    static constexpr Stats SHIP_BUILT = {"health", "shipDps", "shipRange"};
    static constexpr Stats TECH = {"itemClass", "powerCost"};
    // Empty because TECH has only itemClass and powerCost, which the other short lists leave out
    // too. A loop over it runs zero times.
    static constexpr Stats TECH_ABBR = {};
};
