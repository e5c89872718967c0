#pragma once
#include "model/starbase/BuildingVO.h"

// A building in a base or a battle, or the force field between two pylons.
struct Building : Object {
    std::shared_ptr<BuildingVO> buildingVO;
    std::string faction;
};
