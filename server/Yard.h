#pragma once
#include "server/Works.h"

// What is built, moved, fitted and repaired on a base, and what is researched there.
class Yard {
public:
    Yard(Desk& desk, Rules& rules, Works& works);

private:
    void build(Captain& captain, StarbaseBuildNewBuildingRequest& request);
    void upgrade(Captain& captain, StarbaseUpgradeBuildingRequest& request);
    void recycle(Captain& captain, StarbaseRecycleBuildingRequest& request);
    void refit(Captain& captain, StarbaseRefitBuildingRequest& request);
    void move(Captain& captain, StarbaseMoveBuildingRequest& request);
    void repair(Captain& captain, StarbaseRepairBaseRequest& request);
    void research(Captain& captain, StarbaseResearchRequest& request);
    void remove(Captain& captain, const std::string& id);

    Rules& _rules;
    Works& _works;
};
