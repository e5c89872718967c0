#pragma once
#include <vector>

#include "orv/Entity.h"

// A fleet in the sector, drawn as its largest ship.
struct Fleet : Object {
    std::vector<std::shared_ptr<Entity>> thrusters;  // flames of its engines during long movements
};
