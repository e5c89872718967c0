/*
 * Finds the picture for a transaction and tells whether the current base needs repair. The type of
 * a transaction decides which kind of record its id refers to; that record leads to an asset, and
 * the asset to the image.
 */
#include "presenter/shared/EngineeringPresenter.h"

#include <algorithm>

#include "event/TransactionEvent.h"
#include "model/asset/AssetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/transaction/TransactionVO.h"

std::string EngineeringPresenter::transactionImage(const TransactionVO& transaction) const {
    // The member pointer picks the size to read, so one lambda serves large and medium images. An
    // asset that is not found gives an empty string.
    auto image = [&](const std::string& assetName, std::string AssetVO::*size) {
        auto asset = AssetModel::instance().getEntityData(assetName);
        return asset ? (*asset).*size : "";
    };
    const std::string& type = transaction.type;
    if (type == TransactionEvent::STARBASE_BUILD_SHIP || type == TransactionEvent::STARBASE_REFIT_SHIP) {
        if (auto ship = getShipVOByID(transaction.id)) return image(ship->asset(), &AssetVO::largeImage);
    } else if (type == TransactionEvent::STARBASE_REPAIR_FLEET) {
        if (auto fleet = getRepairFleetByID(transaction.id)) return image(fleet->asset(), &AssetVO::largeImage);
    } else if (type == TransactionEvent::STARBASE_RESEARCH) {
        if (auto research = _starbaseModel->getResearchByID(transaction.id))
            return image(research->uiAsset(), &AssetVO::mediumImage);
    } else if (type == TransactionEvent::STARBASE_BUILDING_BUILD ||
               type == TransactionEvent::STARBASE_BUILDING_UPGRADE ||
               type == TransactionEvent::STARBASE_REFIT_BUILDING || type == TransactionEvent::STARBASE_REPAIR_BASE) {
        if (auto building = getBuildingByID(transaction.id)) return assetOf(*building).mediumImage;
    }
    // Reached for a type not listed above, and for an id whose record is not found.
    return "";
}

bool EngineeringPresenter::needsRepair() const {
    const auto& base = _starbaseModel->currentBase();
    // The base is tested first because the last condition dereferences it. No base, a repair
    // already under way or no buildings all give false. A building whose currentHealth() is
    // exactly 1 counts as whole, anything below as damaged.
    return base && !_transactionController->getBaseRepairTransaction() &&
           std::ranges::any_of(base->buildings(), [](auto& building) { return building->currentHealth() < 1; });
}
