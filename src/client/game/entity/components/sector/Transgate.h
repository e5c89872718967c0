#pragma once
#include <string>

#include "base/Object.h"

// A gate that leads to other sectors.
struct Transgate : Object {
    std::string customDestinationPrototypeGroup;  // prototype that lists its destinations; empty for the usual ones
};
