#include "presenter/shared/EngineeringPresenter.h"

#include "controller/transaction/TransactionController.h"
#include "event/TransactionEvent.h"
#include "model/asset/AssetModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"

void EngineeringPresenter::inject(Context& context) {
    CastovarPresenter::inject(context);
    context.fill(_assetModel, _fleetModel, _starbaseModel, _transactionController);
}

const std::map<int, TransactionPtr>& EngineeringPresenter::transactions() const {
    return _transactionController->transactions();
}

void EngineeringPresenter::addTransactionListener(int kind, const Listener<TransactionVO*>& listener) {
    _transactionController->addListener(kind, listener);
}

TransactionPtr EngineeringPresenter::getBaseRepairTransaction() const {
    return _transactionController->getBaseRepairTransaction();
}

TransactionPtr EngineeringPresenter::getStarbaseBuildingTransaction(const std::string& constructionCategory) const {
    return _transactionController->getStarbaseBuildingTransaction(constructionCategory);
}

TransactionPtr EngineeringPresenter::getStarbaseResearchTransaction(const std::string& buildingClass) const {
    return _transactionController->getStarbaseResearchTransactionByBuildingType(buildingClass);
}

std::shared_ptr<BuildingVO> EngineeringPresenter::getBuildingByID(const std::string& id) const {
    return _starbaseModel->getBuildingByID(id, false);
}

std::shared_ptr<ResearchVO> EngineeringPresenter::getResearchByID(const std::string& id) const {
    return _starbaseModel->getResearchByID(id, false);
}

std::shared_ptr<ShipVO> EngineeringPresenter::getShipVOByID(const std::string& id) const {
    return _fleetModel->getShip(id);
}

std::shared_ptr<FleetVO> EngineeringPresenter::getRepairFleetByID(const std::string& id) const {
    return _fleetModel->getFleet(id);
}

int EngineeringPresenter::getBuildingCount(const std::string& itemClass) const {
    const auto& base = _starbaseModel->currentBase();
    return base ? base->getBuildingCount(itemClass) : 0;
}

std::string EngineeringPresenter::transactionImage(const TransactionVO& transaction) const {
    auto image = [&](const std::string& assetName, std::string AssetVO::*size) {
        auto asset = _assetModel->getEntityData(assetName);
        return asset ? (*asset).*size : "";
    };
    const std::string& type = transaction.type;
    if (type == TransactionEvent::STARBASE_BUILD_SHIP || type == TransactionEvent::STARBASE_REFIT_SHIP) {
        if (auto ship = getShipVOByID(transaction.id)) return image(ship->asset(), &AssetVO::largeImage);
    } else if (type == TransactionEvent::STARBASE_REPAIR_FLEET) {
        auto fleet = getRepairFleetByID(transaction.id);
        if (fleet && fleet->ships()[0]) return image(fleet->ships()[0]->asset(), &AssetVO::largeImage);
    } else if (type == TransactionEvent::STARBASE_RESEARCH) {
        if (auto research = _starbaseModel->getResearchByID(transaction.id))
            return image(research->uiAsset(), &AssetVO::mediumImage);
    } else if (type == TransactionEvent::STARBASE_BUILDING_BUILD ||
               type == TransactionEvent::STARBASE_BUILDING_UPGRADE ||
               type == TransactionEvent::STARBASE_REFIT_BUILDING || type == TransactionEvent::STARBASE_REPAIR_BASE) {
        if (auto building = getBuildingByID(transaction.id)) return image(building->asset(), &AssetVO::mediumImage);
    }
    return "";
}
