#pragma once
#include <string>

#include "base/Object.h"

struct SectorBattleData;

// What something fights, or who fights for it.
struct Attack : Object {
    std::string targetID;  // empty: none

    // In a sector.
    std::shared_ptr<SectorBattleData> battle;  // the one that it is in, or that an icon stands for
    bool inBattle = false;
    std::string battleServerAddress;  // of the last one
    bool bubbled = false;             // protected
};
