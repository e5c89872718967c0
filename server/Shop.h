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

    Rules& _rules;
    Works& _works;
    World& _world;
};

// A buff that helps from now on until its time is over, and that of what is left of one like it. Protection also
// shields the base.
void giveBuff(Account& captain, const Rules& rules, Works& works, const std::string& prototype);
