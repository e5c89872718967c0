/*
 * Answers the fleet dock's queries and turns its ship changes into dock transactions. Each change
 * edits a copy of the fleet's ship list, then passes the fleet and the copy to the transaction
 * controller. The player's choices are kept per client at file scope, so they outlast a presenter
 * object.
 */
#include "presenter/starbase/FleetPresenter.h"

#include <algorithm>

#include "enum/TypeEnum.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"

namespace {

struct Choice {
    std::string fleetID;
    std::vector<std::string> itemClasses;
};
PerClient<Choice> choice;

}  // namespace

const std::string& FleetPresenter::selectedFleetID() const {
    return choice->fleetID;
}

void FleetPresenter::setSelectedFleetID(const std::string& id) {
    choice->fleetID = id;
}

const std::vector<std::string>& FleetPresenter::shipSelectionFilter() const {
    return choice->itemClasses;
}

void FleetPresenter::setShipSelectionFilter(std::vector<std::string> itemClasses) {
    choice->itemClasses = std::move(itemClasses);
}

int FleetPresenter::dockLevel() const {
    auto dock = _starbaseModel->getBuildingByClass(TypeEnum::DOCK);
    return dock ? dock->level() : 0;
}

int FleetPresenter::maxFleetPower() const {
    const auto& base = _starbaseModel->currentBase();
    return base ? base->maxPower() : 0;
}

bool FleetPresenter::isBesieged() const {
    // This reads the home base, while maxFleetPower reads the current one.
    const auto base = _starbaseModel->homeBase();
    return base && !base->battleServerAddress.empty();
}

void FleetPresenter::assignShipToFleet(FleetVO& fleet, const std::shared_ptr<ShipVO>& ship, int slot) {
    FleetVO::Ships ships = fleet.ships();
    // at() throws for a slot outside the list; -1 turns into a huge index and is refused too.
    ships.at(std::size_t(slot)) = ship;
    _transactionController->dockUpdateFleet(fleet, ships);
}

void FleetPresenter::removeShipFromFleet(FleetVO& fleet, const std::string& shipID) {
    FleetVO::Ships ships = fleet.ships();
    // The entry becomes null instead of being erased, so the other ships keep their slots.
    // Pointers are compared, so the fleet must hold the model's own object.
    std::ranges::replace(ships, _fleetModel->getShip(shipID), nullptr);
    _transactionController->dockUpdateFleet(fleet, ships);
}

void FleetPresenter::launchFleet(const std::vector<std::shared_ptr<FleetVO>>& fleets) {
    if (fleets.empty()) return;
    std::vector<std::string> ids;
    for (const auto& fleet : fleets) ids.push_back(fleet->id);
    _transactionController->dockLaunchFleet(ids);
    gotoFleet(*fleets.front());
}

void FleetPresenter::updateRepair() {
    auto repair = dockTransaction();
    // Without a repair, or once its time is up, fleet stays null and nothing is updated.
    auto fleet = repair && repair->timeRemainingMS() > 0 ? getFleet(repair->id) : nullptr;
    if (fleet) _fleetModel->repairFleet(fleet.get(), false, repair.get());
}
