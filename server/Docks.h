#pragma once
#include "platform/Geometry.h"
#include "server/Works.h"

// Ships and fleets at home. What fleets do in the sector is the sector's business.
class Docks {
public:
    Docks(Desk& desk, Rules& rules, Works& works);
    void dock(Account& captain, const std::shared_ptr<FleetData>& fleet);
    void comeToRest(Account& captain, FleetData& fleet) const;  // summed up anew; one that has fallen is at home

private:
    void build(Account& captain, StarbaseBuildShipRequest& request);
    void refit(Account& captain, StarbaseRefitShipRequest& request);
    void leaveYard(Account& captain, const std::shared_ptr<ShipData>& ship) const;
    void recycle(Account& captain, StarbaseRecycleShipRequest& request);
    void assemble(Account& captain, StarbaseUpdateFleetRequest& request);
    void rename(Account& captain, StarbaseRenameFleetRequest& request);
    void repair(Account& captain, StarbaseRepairFleetRequest& request);
    void launch(Account& captain, StarbaseLaunchFleetRequest& request);

    Rules& _rules;
    Works& _works;
};

// It has come home, or has fallen: its orders are over. Gives back what was in its holds.
Resources takeIn(Account& captain, FleetData& fleet, const Rules& rules);

// A fleet appears in a sector: beside a base or a gate, and never on another of its captain's.
void comeOut(const Account& captain, FleetData& fleet, const std::string& sector, Point from);

// A hold of wreckage, sorted: the more of it, the more of everything.
Resources cargoOf(double amount);

// What a fleet's ships come to together: its rating, health, hold.
void sumUp(const Account& captain, FleetData& fleet, const Rules& rules);

// A new one, docked and without ships.
std::shared_ptr<FleetData> newFleet(Account& captain, const std::string& name);

// The slowest ship's, with what her modules do to it.
double mapSpeedOf(const Account& captain, const FleetData& fleet, const Rules& rules);
