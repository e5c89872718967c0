#pragma once
#include "base/Geometry.h"
#include "server/Works.h"

// Answers requests about the ships and fleets at a base: build, refit, repair, launch. Fleets in space belong to
// Journeys.
class Docks {
public:
    Docks(Desk& desk, Rules& rules, Works& works);

private:
    void build(Account& captain, StarbaseBuildShipRequest& request);
    void refit(Account& captain, StarbaseRefitShipRequest& request);
    void leaveYard(Account& captain, const std::shared_ptr<ShipData>& ship) const;
    void recycle(Account& captain, StarbaseRecycleShipRequest& request);
    void assemble(Account& captain, StarbaseUpdateFleetRequest& request);
    void rename(Account& captain, StarbaseRenameFleetRequest& request);
    void repair(Account& captain, StarbaseRepairFleetRequest& request);
    void launch(Account& captain, StarbaseLaunchFleetRequest& request);

    // The ends of works, and their cancellations.
    void built(Account& captain, const TransactionVO& work);
    void dropShip(Account& captain, const TransactionVO& work);
    void refitted(Account& captain, const TransactionVO& work);
    void dropRefit(Account& captain, const TransactionVO& work);
    void repaired(Account& captain, const TransactionVO& work);
    void stopRepair(Account& captain, const TransactionVO& work);

    Rules& _rules;
    Works& _works;
};

// A fleet has come home: puts it into the dock, and its cargo into the depots.
void dock(Account& captain, const std::shared_ptr<FleetData>& fleet, const Rules& rules);

// After a restart: updates a fleet's totals, and returns the fleet to the dock if all its ships are destroyed.
void comeToRest(Account& captain, FleetData& fleet, const Rules& rules);

// Puts a fleet into the dock, after its return or its destruction. Returns the cargo that was in its hold.
Resources takeIn(Account& captain, FleetData& fleet, const Rules& rules);

// Places a fleet in a sector, beside the base or gate at `from` and apart from the captain's other fleets.
void comeOut(const Account& captain, FleetData& fleet, const std::string& sector, Point from);

// Divides an amount of salvage among alloy, energy and synthetic, in fixed shares.
Resources cargoOf(double amount);

// Recomputes a fleet's totals from its ships: level, health, cargo capacity and loading speed. Also stores the highest
// level so far, for the rankings.
void sumUp(Account& captain, FleetData& fleet, const Rules& rules);

constexpr double BEATABLE = 0.8;  // share of its own level that a fleet's enemies may have, so that good orders win

// The highest level of enemies that suits the captain: BEATABLE for the best fleet at hand. Fleets in other sectors
// count less: without them, nothing could happen to a base that is left alone. Turrets and shields don't count, as they
// would bring stronger raiders and so make the base less safe.
int beatableLevel(const Account& captain);

// Adds an empty fleet in the dock.
std::shared_ptr<FleetData> newFleet(Account& captain, const std::string& name);

// The fleet's speed on the sector map: that of its slowest ship, with the effect of modules.
double mapSpeedOf(const Account& captain, const FleetData& fleet, const Rules& rules);
