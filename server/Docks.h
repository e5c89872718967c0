#pragma once
#include "server/Works.h"

// Ships and fleets at home. What fleets do in the sector is the sector's business.
class Docks {
public:
    Docks(Desk& desk, Rules& rules, Works& works);

private:
    void build(Captain& captain, StarbaseBuildShipRequest& request);
    void refit(Captain& captain, StarbaseRefitShipRequest& request);
    void recycle(Captain& captain, StarbaseRecycleShipRequest& request);
    void assemble(Captain& captain, StarbaseUpdateFleetRequest& request);
    void rename(Captain& captain, StarbaseRenameFleetRequest& request);
    void repair(Captain& captain, StarbaseRepairFleetRequest& request);
    void launch(Captain& captain, StarbaseLaunchFleetRequest& request);
    void recall(Captain& captain, StarbaseRecallFleetRequest& request);

    Rules& _rules;
    Works& _works;
};

// What a fleet's ships come to together: its rating, health, hold.
void sumUp(const Captain& captain, FleetData& fleet, const Rules& rules);
