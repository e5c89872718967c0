#pragma once
#include <string>
#include <vector>

#include "pack/base/Style.h"

// The buildings of a base.
struct BuildingPlan {
    std::string name;
    int cells;    // of its footprint, in each direction
    double half;  // of its foundation, in units of its model
    bool levels;  // whether it changes its looks with its level
    Solid (*make)(const Style& style, int level);

    // Pixels a unit, so that the foundation fills its cells and leaves a lane between neighbours.
    double scale() const { return cells * 9 * 0.95 / half; }
};
const std::vector<BuildingPlan>& buildingPlans();
