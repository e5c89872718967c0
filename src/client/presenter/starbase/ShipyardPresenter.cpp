/*
 * Keeps the design of the next ship and turns designs into build and refit orders. The design is
 * stored per client at file scope and is created when savedShip is first asked for it. Orders work
 * on ships of the fleet model: a build adds a copy there, a refit changes the ship already there.
 */
#include "presenter/starbase/ShipyardPresenter.h"

#include <algorithm>

#include "enum/TypeEnum.h"
#include "model/fleet/ShipVO.h"
#include "model/player/ClientID.h"
#include "model/player/CurrentUser.h"
#include "model/starbase/BuildingVO.h"

namespace {

// Raised before each use, so that successive build orders get different ship IDs.
PerClient<int> ordered;
PerClient<std::shared_ptr<ShipVO>> saved;

}  // namespace

const std::shared_ptr<ShipVO>& ShipyardPresenter::savedShip() const {
    if (!*saved) *saved = make<ShipVO>();
    // With no hulls available the design stays without a prototype, and the next call tries again.
    if (!(*saved)->prototype())
        if (auto hulls = shipPrototypes(); !hulls.empty()) (*saved)->setPrototype(hulls.front());
    return *saved;
}

void ShipyardPresenter::clearDesign() {
    *saved = nullptr;
}

PrototypeList ShipyardPresenter::shipPrototypes() const {
    PrototypeList hulls = _prototypeModel->getShipPrototypesByFaction(currentUser().faction);
    // The sort is stable, so hulls with equal sort values keep the model's order.
    std::ranges::stable_sort(hulls, {}, [](auto& hull) { return hull->getUnsafeValue("sort").number(); });
    return hulls;
}

void ShipyardPresenter::buildShip(const ShipVO& design, PurchaseTypeEnum purchaseType) {
    auto ship = design.clone();
    ship->id = clientID("ship", ++*ordered);
    // The ship needs its new ID before it enters the model, and has to be there before the order,
    // since getBuildingShip looks it up by the job's id.
    _fleetModel->addShip(ship);
    _transactionController->dockBuildShip(*ship, purchaseType);
}

void ShipyardPresenter::refitShip(const ShipVO& edited, PurchaseTypeEnum purchaseType) {
    auto ship = getShipByID(edited.id);
    // An ID that the model doesn't know ends here, without an order.
    if (!ship) return;
    ship->refitShipName = edited.refitShipName;
    ship->setRefitModules(edited.refitModules());
    // The costs depend on the refit, so they are calculated after the modules are set and before
    // the order goes out.
    ship->calculateCosts();
    _transactionController->dockRefitShip(*ship, purchaseType);
}

// A damaged shipyard can't build ships while the base is being repaired.
bool ShipyardPresenter::isShipyardRepairing() const {
    auto shipyard = _starbaseModel->getBuildingByClass(TypeEnum::CONSTRUCTION_BAY);
    // Health runs from 0 to 1. At 0.4 the yard counts as repairing only while a base repair is
    // running; at 1, or without a yard, it never does.
    return shipyard && shipyard->currentHealth() < 1 && _transactionController->getBaseRepairTransaction();
}
