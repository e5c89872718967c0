#pragma once
#include "model/prototype/Resources.h"

// What a purchase costs the current base, what the player lacks for it, and which ways to pay are open to him.
struct PurchaseVO {
    Resources costs = {};
    Resources missing = {};
    int seconds = 0;
    int premium = 0;              // palladium for having the item at once, including the missing resources
    int resourcePremiumCost = 0;  // palladium for the missing resources alone
    bool canPurchase = true;
    bool canPurchaseWithPremium = true;
    bool canPurchaseResourcesWithPremium = true;
    bool costExceedsMaxResources = false;  // more than the base can store now: the other flags are false then
    bool isBarredBySiege = false;          // the base is under attack: no work on its buildings may end at once
};
