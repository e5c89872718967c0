#pragma once
#include <string>

#include "base/Object.h"

// Leads to other sectors.
struct Transgate : Object {
    std::string customDestinationPrototypeGroup;  // empty: where all gates lead
};
