#pragma once
#include "server/Works.h"

// Answers requests about the buildings of a base (build, upgrade, move, refit, repair, recycle) and about research.
class Buildings {
public:
    Buildings(Desk& desk, Rules& rules, Works& works);

private:
    void build(Account& captain, StarbaseBuildNewBuildingRequest& request);
    void upgrade(Account& captain, StarbaseUpgradeBuildingRequest& request);
    void recycle(Account& captain, StarbaseRecycleBuildingRequest& request);
    void refit(Account& captain, StarbaseRefitBuildingRequest& request);
    void move(Account& captain, StarbaseMoveBuildingRequest& request);
    void repair(Account& captain, StarbaseRepairBaseRequest& request);
    void research(Account& captain, StarbaseResearchRequest& request);
    bool hasLaboratory(const Account& captain, const IPrototype& research) const;
    void remove(Account& captain, const std::string& id);

    // The ends of works, and their cancellations.
    void built(Account& captain, const TransactionVO& work);
    void dropBuilding(Account& captain, const TransactionVO& work);
    bool canDropBuilding(const Account& captain, const TransactionVO& work) const;
    void upgraded(Account& captain, const TransactionVO& work);
    void refitted(Account& captain, const TransactionVO& work);
    void dropRefit(Account& captain, const TransactionVO& work);
    void repaired(Account& captain, const TransactionVO& work);
    void leaveAsItIs(Account& captain, const TransactionVO& work);  // of upgrades and repairs that were cancelled
    void researched(Account& captain, const TransactionVO& work);
    void dropResearch(Account& captain, const TransactionVO& work);

    Rules& _rules;
    Works& _works;
};
