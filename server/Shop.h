#pragma once
#include "server/Works.h"

// What palladium buys, but for speed: that is sold with the works themselves.
class Shop {
public:
    Shop(Desk& desk, Rules& rules, Works& works, World& world);

private:
    void buyResource(Account& captain, StarbaseBuyResourceRequest& request);
    void buyBuff(Account& captain, StarbaseBuyStoreItemRequest& request);
    void buyOther(Account& captain, StarbaseBuyOtherStoreItemRequest& request);
    void buyBlueprintParts(Account& captain, StarbaseBuyoutBlueprintRequest& request);
    void completeBlueprint(Account& captain, StarbaseCompleteBlueprintResearchRequest& request);
    void renamePlayer(Account& captain, StarbaseRenamePlayerRequest& request);
    void mint(Account& captain, StarbaseMintNFTRequest& request);
    void payouts(Account& captain, StarbaseGetPaywallPayoutsRequest& request);
    void verifyPayment(Account& captain, StarbaseVerifyPaymentRequest& request);
    int giftWith(const OfferVO* offer) const;  // palladium; there may be none
    void redeem(Account& captain, const std::shared_ptr<OfferVO>& offer);

    Rules& _rules;
    Works& _works;
    World& _world;
};

// Comes on top of his next gift of palladium, for two days.
void makeOffer(Account& captain, const std::string& prototype);

// A buff that helps from now on until its time is over, and that of what is left of one like it. Protection also
// shields the base.
void giveBuff(Account& captain, const Rules& rules, Works& works, const std::string& prototype);
