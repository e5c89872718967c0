#pragma once
#include <string>
#include <vector>

#include "pack/base/Style.h"

// One kind of building on a base, and how to model it.
struct BuildingPlan {
    std::string name;
    int cells;    // of its footprint, in each direction
    double half;  // half the width of its foundation, in units of its model
    bool levels;  // whether its look changes with its level
    Solid (*make)(const Style& style, int level);

    // Pixels per unit: the foundation fills 95 % of its cells, which leaves a lane between neighbours.
    double scale() const { return cells * 9 * 0.95 / half; }
};
const std::vector<BuildingPlan>& buildingPlans();
