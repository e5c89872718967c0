#pragma once
#include "model/prototype/PrototypeVO.h"

// What the screens show of one ship, building or pylon in the battle.
struct BattleEntityVO {
    std::string id;
    std::string ownerID;
    std::string category;      // CategoryEnum: a ship, or else a building
    PrototypeVOPtr prototype;  // none for what nobody knows
    double healthPercent = 1;  // 0 to 1
};
