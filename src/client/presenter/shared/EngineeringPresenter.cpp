#include "presenter/shared/EngineeringPresenter.h"

#include <algorithm>

#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"

bool EngineeringPresenter::needsRepair() const {
    const auto& base = _starbaseModel->currentBase();
    return base && !_transactionController->getBaseRepairTransaction() &&
           std::ranges::any_of(base->buildings(), [](auto& building) { return building->currentHealth() < 1; });
}
