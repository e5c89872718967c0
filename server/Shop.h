#pragma once
#include <optional>

#include "server/Works.h"

class Alliances;

// Sells resources, buffs, ship slots, blueprint parts and new names for palladium. Works sells speed.
class Shop {
public:
    Shop(Desk& desk, Rules& rules, Works& works, World& world, const Alliances& alliances);

private:
    void buyResource(Account& captain, StarbaseBuyResourceRequest& request);
    void buyBuff(Account& captain, StarbaseBuyStoreItemRequest& request);
    void buyOther(Account& captain, StarbaseBuyOtherStoreItemRequest& request);
    void buyBlueprintParts(Account& captain, StarbaseBuyoutBlueprintRequest& request);
    void completeBlueprint(Account& captain, StarbaseCompleteBlueprintResearchRequest& request);
    void renamePlayer(Account& captain, StarbaseRenamePlayerRequest& request);
    void mint(Account& captain, StarbaseMintNFTRequest& request);
    void endBuff(Account& captain, const TransactionVO& work);

    Rules& _rules;
    Works& _works;
    World& _world;
    const Alliances& _alliances;
};

// Gives the captain a buff from now on. The time that is left of a buff with the same effect is added to it. A
// protection buff also shields the base from attacks. Without `hours`, the buff lasts as long as its record says.
void giveBuff(Account& captain, const Rules& rules, Works& works, const std::string& prototype,
              std::optional<double> hours = {});
