#pragma once
#include "model/starbase/BuildingVO.h"

// A piece of the base on which buildings stand, or the foot of a pylon.
struct Platform : Object {
    std::shared_ptr<BuildingVO> buildingVO;
};
