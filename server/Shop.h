#pragma once
#include "server/Works.h"

// What palladium buys, but for speed: that is sold with the works themselves.
class Shop {
public:
    Shop(Desk& desk, Rules& rules, Works& works, World& world);

private:
    void buyResource(Captain& captain, StarbaseBuyResourceRequest& request);
    void buyBuff(Captain& captain, StarbaseBuyStoreItemRequest& request);
    void buyOther(Captain& captain, StarbaseBuyOtherStoreItemRequest& request);
    void buyBlueprintParts(Captain& captain, StarbaseBuyoutBlueprintRequest& request);
    void completeBlueprint(Captain& captain, StarbaseCompleteBlueprintResearchRequest& request);
    void renamePlayer(Captain& captain, StarbaseRenamePlayerRequest& request);
    void moveToPlayer(Captain& captain, StarbaseMoveStarbaseRequest& request);
    void moveToGate(Captain& captain, StarbaseMoveStarbaseToTransgateRequest& request);
    void mint(Captain& captain, StarbaseMintNFTRequest& request);
    void payouts(Captain& captain, StarbaseGetPaywallPayoutsRequest& request);
    void verifyPayment(Captain& captain, StarbaseVerifyPaymentRequest& request);

    void relocate(Captain& captain, const TransactionRequest& request, const SectorData* sector);

    Rules& _rules;
    Works& _works;
    World& _world;
};

// A buff that helps from now on until its time is over. Protection also shields the base.
void giveBuff(Captain& captain, const Rules& rules, Works& works, const std::string& prototype);
