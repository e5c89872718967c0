#pragma once
#include "base/Signal.h"
#include "model/Model.h"
#include "model/RecordList.h"
#include "model/fleet/FleetVO.h"

class ShipVO;
class TransactionVO;
struct FleetData;
struct ShipData;

// The player's fleets and ships.
class FleetModel : public Model {
public:
    using Ships = std::vector<std::shared_ptr<ShipVO>>;
    static constexpr std::size_t MOST_FLEETS = 10;  // capacity of the dock
    static int shipSlots(int purchased);            // how many ships the player may have

    Signal<FleetVO*> onUpdatedFleetsSignal;  // null: any fleet may have changed

    void importFleetData(const FleetData& data);
    void importShipData(const ShipData& data);  // a known ship stays in its fleet
    // Removes the ships that aren't in the list, or are in another fleet or slot there. Import the list afterwards: it
    // adds moved ships again in their new places.
    void removeShipsBut(const std::vector<std::shared_ptr<ShipData>>& present);
    const RecordList<FleetVO>& fleets() const { return _fleets; }
    const Ships& ships() const { return _unassignedShips; }  // ships without a fleet
    std::shared_ptr<FleetVO> getFleet(const std::string& id) const { return _fleets.find(id); }
    std::shared_ptr<ShipVO> getShip(const std::string& id) const { return _ships.find(id); }
    std::shared_ptr<FleetVO> getFleetByBattleAddress(std::string_view address) const;

    void addShip(const std::shared_ptr<ShipVO>& ship);  // a ship that the player has just ordered
    void removeShip(const std::string& id);
    // replaces the id that the client gave the ship by the server's id
    void updateShipID(const std::string& clientID, const std::string& serverID);
    void beginRefit(const std::string& id);
    void finishRefit(const std::string& id);
    // Ends the refit. The ship stays as it was.
    void dropRefit(const std::string& id);
    void assignShipToFleet(FleetVO& fleet, const std::shared_ptr<ShipVO>& ship, int slot);  // the slot must be empty
    void removeShipFromFleet(const std::string& id, bool toUnassigned = true);
    void setShips(FleetVO& fleet, const FleetVO::Ships& ships);  // takes the ships out of their present fleets

    void renameFleet(FleetVO& fleet, const std::string& name);
    void updateFleet(FleetVO* fleet = nullptr) { onUpdatedFleetsSignal.dispatch(fleet); }

    // Repairs the fleet's ships completely (`instant`), or as far as the transaction has progressed.
    void repairFleet(FleetVO* fleet, bool instant = false, const TransactionVO* transaction = nullptr);

    int maxAvailableShipSlots = 0;
    int builtShipCount() const { return int(_ships.size()); }  // includes ships that are being built
    bool canBuildNewShips() const { return builtShipCount() < maxAvailableShipSlots; }

private:
    RecordList<FleetVO> _fleets;
    RecordList<ShipVO> _ships;
    Ships _unassignedShips;
};
