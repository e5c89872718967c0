#pragma once
#include "model/starbase/BuildingVO.h"

// What buildings stand on: a piece of the base, or the foot of a pylon.
struct Platform : Object {
    std::shared_ptr<BuildingVO> buildingVO;
};
