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
    static constexpr std::size_t MOST_FLEETS = 10;  // that the dock has room for

    Signal<FleetVO*> onUpdatedFleetsSignal;  // none: any of them may have changed

    void importFleetData(const FleetData& data);
    void importShipData(const ShipData& data);                                   // a known one keeps its place
    void removeShipsBut(const std::vector<std::shared_ptr<ShipData>>& present);  // each in the place that it names
    const RecordList<FleetVO>& fleets() const { return _fleets; }
    const Ships& ships() const { return _unassignedShips; }  // those in no fleet
    std::shared_ptr<FleetVO> getFleet(const std::string& id) const { return _fleets.find(id); }
    std::shared_ptr<ShipVO> getShip(const std::string& id) const { return _ships.find(id); }
    std::shared_ptr<FleetVO> getFleetByBattleAddress(std::string_view address) const;

    void addShip(const std::shared_ptr<ShipVO>& ship);  // one that the player has just ordered
    void removeShip(const std::string& id);
    void updateShipID(const std::string& clientID, const std::string& serverID);  // the server has saved it
    void updateShipFromRefit(const std::string& id, bool built, bool refiting, bool applyRefit);
    void assignShipToFleet(FleetVO& fleet, const std::shared_ptr<ShipVO>& ship, int slot);  // which must be empty
    void removeShipFromFleet(const std::string& id, bool toUnassigned = true);
    void setShips(FleetVO& fleet, const FleetVO::Ships& ships);  // wherever they have been

    void renameFleet(FleetVO& fleet, const std::string& name);
    void updateFleet(FleetVO* fleet = nullptr) { onUpdatedFleetsSignal.dispatch(fleet); }

    // All at once, or as far as the transaction has come.
    void repairFleet(FleetVO* fleet, bool instant = false, const TransactionVO* transaction = nullptr);

    int maxAvailableShipSlots = 0;
    int builtShipCount() const { return int(_ships.size()); }  // also those still being built
    bool canBuildNewShips() const { return builtShipCount() < maxAvailableShipSlots; }

private:
    RecordList<FleetVO> _fleets;
    RecordList<ShipVO> _ships;
    Ships _unassignedShips;
};
