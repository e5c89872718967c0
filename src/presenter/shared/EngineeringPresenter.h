#pragma once
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IEngineeringPresenter.h"

class AssetModel;
class FleetModel;
class StarbaseModel;
class TransactionController;

class EngineeringPresenter : public CastovarPresenter<IEngineeringPresenter> {
public:
    void inject(Context& context) override;

    const std::map<int, TransactionPtr>& transactions() const override;
    void addTransactionListener(int kind, const Listener<TransactionVO*>& listener) override;
    TransactionPtr getBaseRepairTransaction() const override;
    TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory) const override;
    TransactionPtr getStarbaseResearchTransaction(const std::string& buildingClass) const override;

    std::shared_ptr<BuildingVO> getBuildingByID(const std::string& id) const override;
    std::shared_ptr<ResearchVO> getResearchByID(const std::string& id) const override;
    std::shared_ptr<ShipVO> getShipVOByID(const std::string& id) const override;
    std::shared_ptr<FleetVO> getRepairFleetByID(const std::string& id) const override;

    int getBuildingCount(const std::string& itemClass) const override;
    std::string transactionImage(const TransactionVO& transaction) const override;

private:
    AssetModel* _assetModel = nullptr;
    FleetModel* _fleetModel = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
};
