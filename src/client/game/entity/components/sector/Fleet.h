#pragma once
#include <vector>

#include "orv/Entity.h"

// A fleet in the sector. It is drawn as a single ship, which the server chooses.
struct Fleet : Object {
    std::vector<std::shared_ptr<Entity>> thrusters;  // flames of its engines during long movements
};
