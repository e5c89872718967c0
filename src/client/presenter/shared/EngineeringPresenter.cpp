/*
 * Looks through the buildings of the current base to tell whether a repair is due and to find the
 * one to show.
 */
#include "presenter/shared/EngineeringPresenter.h"

#include <algorithm>

#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"

bool EngineeringPresenter::needsRepair() const {
    const auto& base = _starbaseModel->currentBase();
    // Health 1 means undamaged, so a single building at 0.99 is enough. Without a base or
    // buildings the result is false.
    return base && !_transactionController->getBaseRepairTransaction() &&
           std::ranges::any_of(base->buildings(), [](auto& building) { return building->currentHealth() < 1; });
}

void EngineeringPresenter::showDamage() {
    const auto& buildings = _starbaseModel->currentBase()->buildings();
    const auto worst = std::ranges::min_element(buildings, {}, &BuildingVO::currentHealth);
    auto hand = _game->getSystem<IStarbaseInteractSystem>();
    // worst is end() if there are no buildings, so this test must come before **worst. With
    // healths 0.4, 0.2 and 0.2, the second building is taken.
    if (!hand || worst == buildings.end()) return;
    const Point place = StarbaseGrid::convertBuildingGridToIso(**worst);
    hand->moveToLocation(place.x, place.y);
}
