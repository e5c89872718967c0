#pragma once
#include <map>
#include <string>

#include "base/PerClient.h"
#include "model/prototype/EquippedVO.h"

// What the player has chosen for a refit in its window. It is kept if he is led away, for example into a battle, and
// forgotten when he closes the window himself.
struct RefitPlan {
    SlotModules modules;
    std::string shipName;
};

inline PerClient<std::map<std::string, RefitPlan>> refitPlans;  // by id of the ship or building
