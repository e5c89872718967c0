#pragma once
#include "model/starbase/BuildingVO.h"

// A building of a base or of a battle, or the wall between two pylons.
struct Building : Object {
    std::shared_ptr<BuildingVO> buildingVO;
    std::string faction;
};
