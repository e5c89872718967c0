#pragma once
#include "model/prototype/Resources.h"

// What a purchase costs the current base, what the player lacks for it, and which ways to pay are open to him.
struct PurchaseVO {
    Resources costs = {};
    Resources missing = {};
    int seconds = 0;
    int premium = 0;              // to have it at once, with all that is missing
    int resourcePremiumCost = 0;  // of what is missing alone
    bool canPurchase = true;
    bool canPurchaseWithPremium = true;
    bool canPurchaseResourcesWithPremium = true;
    bool costExceedsMaxResources = false;  // the base can never hold so much: the other flags are false then
};
