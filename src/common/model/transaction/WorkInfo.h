#pragma once
#include <string>

// Describes the subject of a transaction, for all screens that list work under way.
struct WorkInfo {
    // NONE: screens don't list the transaction, or its subject is unknown. Research has a kind for each laboratory.
    enum Kind {
        NONE = -1,
        FLEET_REPAIR,
        BASE_REPAIR,
        BASE,
        DEFENSE,
        SHIP,
        DEFENSE_RESEARCH,
        SHIP_RESEARCH,
        WEAPON_RESEARCH,
        TECH_RESEARCH,
        KINDS  // their number
    };
    Kind kind = NONE;
    bool isPlatform = false;  // platforms are of the kind DEFENSE, as the store lists them there
    std::string name;         // of the fleet, hull, building or research, in the player's language
    std::string ship;         // the name that the player has given to the ship, or empty
    std::string detail;       // "Repair", "Level 3", or the class of the ship or research
    std::string module;       // name of the module that a refit brings into a building; empty for other works
    std::string image;        // below "assets/", or empty
};
