/*
 * Holds the player's fleets and ships and keeps three places in step: _ships has the ships by id,
 * and each of them is also either in a fleet's slot or in _unassignedShips. Server records come in
 * through the import methods, fleets first, since a ship is placed by looking up its fleet. Moves
 * go through removeShipFromFleet() and assignShipToFleet(), which let FleetVO change the slot and
 * then tell listeners through updateFleet().
 */
#include "model/fleet/FleetModel.h"

#include "base/Log.h"
#include "model/fleet/ShipVO.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "model/transaction/TransactionVO.h"
#include "service/server/incoming/data/StarbaseRecords.h"

namespace {
const Logger logger("FleetModel");
}

int FleetModel::shipSlots(int purchased) {
    return toInt(constant("MaxAvailabeShipSlotsBase") + purchased);
}

// Updates a known fleet in place, so pointers to it stay valid and its ships keep their slots.
void FleetModel::importFleetData(const FleetData& data) {
    auto fleet = getFleet(data.id);
    if (!fleet) {
        fleet = make<FleetVO>();
        fleet->id = data.id;
        _fleets.add(fleet);
    }
    fleet->importData(data);
}

void FleetModel::importShipData(const ShipData& data) {
    auto hull = PrototypeModel::instance().getShipPrototype(data.prototype);
    if (!hull) return logger.warn("{} is left out: nobody knows what {} is.", data.id, data.prototype);
    // A known ship only gets new data here. Its slot doesn't change, even if the record names
    // another one, which is why removeShipsBut() has to run first.
    if (auto ship = getShip(data.id)) return ship->importData(data, hull);
    auto ship = make<ShipVO>();
    ship->importData(data, hull);

    auto fleet = getFleet(data.fleetOwner);
    int slot = data.positionIndex;
    if (fleet && slot >= 0 && slot < FleetVO::SLOTS && !fleet->ships()[slot]) {
        // Goes first, so that listeners of the signal from assignShipToFleet() can already find
        // the ship by its id.
        _ships.add(ship);
        assignShipToFleet(*fleet, ship, slot);
        return;
    }
    if (fleet) logger.warn("{} has no place of its own in its fleet.", data.id);
    addShip(ship);
}

void FleetModel::removeShipsBut(const std::vector<std::shared_ptr<ShipData>>& present) {
    // Runs over a copy, as removeShip() changes _ships.
    for (const auto& ship : std::vector(_ships.begin(), _ships.end())) {
        const auto fleet = getFleet(ship->fleetOwner);
        // A ship known in slot 2 but listed in slot 4 doesn't stay, and its import then puts it
        // into slot 4. A ship that found its slot taken has an empty fleetOwner, so it differs
        // from its record too and gets another try.
        const bool stays = std::ranges::any_of(present, [&](const auto& data) {
            return data->id == ship->id && data->fleetOwner == ship->fleetOwner &&
                   (!fleet || fleet->getShipIndexByID(ship->id) == data->positionIndex);
        });
        if (!stays) removeShip(ship->id);
    }
}

std::shared_ptr<FleetVO> FleetModel::getFleetByBattleAddress(std::string_view address) const {
    // Fleets outside battles may have an empty address, and an empty search would match the first
    // of them.
    if (address.empty()) return nullptr;
    for (const auto& fleet : _fleets)
        if (fleet->battleServerAddress == address) return fleet;
    return nullptr;
}

void FleetModel::addShip(const std::shared_ptr<ShipVO>& ship) {
    _ships.add(ship);
    _unassignedShips.push_back(ship);
}

// The fleet comes first, because removeShipFromFleet() finds the ship through _ships.
void FleetModel::removeShip(const std::string& id) {
    removeShipFromFleet(id, false);
    std::erase(_unassignedShips, _ships.remove(id));
}

// If the server's record came first, the ship is already known by serverID, and the client's entry
// is a duplicate to remove.
void FleetModel::updateShipID(const std::string& clientID, const std::string& serverID) {
    if (clientID == serverID) return;
    if (getShip(serverID))
        removeShip(clientID);
    else
        _ships.changeID(clientID, serverID);
}

void FleetModel::beginRefit(const std::string& id) {
    auto ship = getShip(id);
    if (!ship) return;
    ship->built = false;
    ship->refiting = true;
}

void FleetModel::finishRefit(const std::string& id) {
    auto ship = getShip(id);
    if (!ship) return;
    ship->built = true;  // first: it decides how the modules count for the ship's costs
    for (const auto& [slot, module] : ship->refitModules()) ship->setModule(slot, module);
    // Modules and name must be taken over before dropRefit(), which clears the planned modules and
    // overwrites the planned name.
    ship->shipName = ship->refitShipName;
    dropRefit(id);
}

void FleetModel::dropRefit(const std::string& id) {
    auto ship = getShip(id);
    if (!ship) return;
    ship->built = true;
    ship->refiting = false;
    // Clear the planned refit once it is done, refused or stopped: it would count for the ship's stats.
    ship->setRefitModules({});
    // Equal names take the renaming fee out of the costs. The call also runs calculateCosts(), so
    // it must follow the changes above.
    ship->setNewShipName(ship->shipName);
    updateFleet(getFleet(ship->fleetOwner).get());
}

// Doesn't take the ship out of another fleet: callers do that first, or two fleets would hold it.
// If the fleet refuses the slot, the ship stays unassigned.
void FleetModel::assignShipToFleet(FleetVO& fleet, const std::shared_ptr<ShipVO>& ship, int slot) {
    if (!fleet.addShip(ship, slot)) return;
    std::erase(_unassignedShips, ship);
    updateFleet(&fleet);
}

// Does nothing for an unknown ship or one without a fleet, so no ship enters _unassignedShips
// twice. The fleet is looked up before the removal, which clears fleetOwner.
void FleetModel::removeShipFromFleet(const std::string& id, bool toUnassigned) {
    auto ship = getShip(id);
    auto fleet = ship ? getFleet(ship->fleetOwner) : nullptr;
    if (!fleet || !fleet->removeShip(*ship)) return;
    ship->storedSlot = {};  // until the server names another
    if (toUnassigned) _unassignedShips.push_back(ship);
    updateFleet(fleet.get());
}

// Works in two passes. The first frees the slots whose ship changes; otherwise a replaced ship
// would be overwritten, keep its fleetOwner and be missing from _unassignedShips. The second fills
// them.
void FleetModel::setShips(FleetVO& fleet, const FleetVO::Ships& ships) {
    const FleetVO::Ships before = fleet.ships();
    for (int slot = 0; slot < FleetVO::SLOTS; ++slot)
        if (before[slot] && before[slot] != ships[slot]) removeShipFromFleet(before[slot]->id);
    for (int slot = 0; slot < FleetVO::SLOTS; ++slot) {
        const auto& ship = ships[slot];
        // Leaves out ships that the model doesn't hold (any more) under their id.
        if (!ship || fleet.ships()[slot] == ship || getShip(ship->id) != ship) continue;
        removeShipFromFleet(ship->id);
        assignShipToFleet(fleet, ship, slot);
    }
}

void FleetModel::renameFleet(FleetVO& fleet, const std::string& name) {
    fleet.setName(name);
    updateFleet(&fleet);
}

void FleetModel::repairFleet(FleetVO* fleet, bool instant, const TransactionVO* transaction) {
    if (!fleet) return;
    if (instant) {
        for (const auto& ship : fleet->ships())
            if (ship) ship->setCurrentHealth(1);
        fleet->state = FleetStateEnum::DOCKED;
        fleet->updateFleetStats();
        return updateFleet(fleet);
    }
    if (!transaction) return;
    fleet->updateFleetStats();
    // The time already worked is the full time for the present damage minus the remaining time.
    // The stats are therefore computed again just before.
    double elapsed = fleet->repairTime() - transaction->timeRemainingMS() / 1000;
    const bool sideBySide = constant("isNewRepairSystemActive") > 0;
    for (const auto& ship : fleet->ships()) {
        if (elapsed <= 0) return;
        if (!ship || ship->currentHealth() >= 1) continue;
        double seconds = std::min(ship->currentRepairTime(), elapsed);
        ship->setCurrentHealth(ship->currentHealth() + ship->healthGainedASecond() * seconds);
        // Without the newer system, ships are repaired one after another and share the elapsed
        // time. If two ships need 30 and 50 seconds and 40 have passed, the first is whole and the
        // second has had 10. Side by side, the second would have had all 40.
        if (!sideBySide) elapsed -= seconds;
    }
}
