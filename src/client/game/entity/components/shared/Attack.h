#pragma once
#include <string>

#include "base/Object.h"

struct SectorBattleData;

// The target of an entity; in a sector, also the battle in which the entity is.
struct Attack : Object {
    std::string targetID;  // empty for none

    // In a sector.
    std::shared_ptr<SectorBattleData> battle;  // the battle in which the fleet or base is; for a battle icon, its own
    bool inBattle = false;
    std::string battleServerAddress;  // of the entity's latest battle
    bool bubbled = false;             // protected from attacks
};
