#pragma once
#include "model/prototype/Costs.h"

// What a purchase costs the current base, what the player lacks for it, and which ways to pay are open to him.
struct PurchaseVO {
    Costs costs = {};
    Costs missing = {};
    int seconds = 0;
    int premium = 0;              // to have it at once, with all that is missing
    int resourcePremiumCost = 0;  // of what is missing alone
    bool canPurchase = true;
    bool canPurchaseWithPremium = true;
    bool canPurchaseResourcesWithPremium = true;
    bool costExceedsMaxResources = false;  // the base can never hold so much: no way is open
};
