#pragma once
#include "model/prototype/PrototypeVO.h"

// A ship, building or pylon of the battle, as the battle's panels show it.
struct BattleEntityVO {
    std::string id;
    std::string ownerID;
    std::string category;      // CategoryEnum: a ship, or else a building
    PrototypeVOPtr prototype;  // null if the key is unknown
    double healthPercent = 1;  // 0 to 1
};
