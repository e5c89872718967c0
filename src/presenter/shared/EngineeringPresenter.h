#pragma once
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IEngineeringPresenter.h"

class FleetModel;
class PrototypeModel;
class StarbaseModel;
class TransactionController;

class EngineeringPresenter : public CastovarPresenter<IEngineeringPresenter> {
public:
    void inject(Context& context) override;

    const TransactionModel::Transactions& transactions() const override;
    void addTransactionListener(int kind, const Listener<TransactionVO*>& listener) override;
    void removeTransactionListener(const Listener<TransactionVO*>& listener) override;
    TransactionPtr getBaseRepairTransaction() const override;
    TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory) const override;
    TransactionPtr getStarbaseResearchTransaction(const std::string& buildingClass) const override;

    std::shared_ptr<BuildingVO> getBuildingByID(const std::string& id) const override;
    std::shared_ptr<ResearchVO> getResearchByID(const std::string& id) const override;
    std::shared_ptr<ShipVO> getShipVOByID(const std::string& id) const override;
    std::shared_ptr<FleetVO> getRepairFleetByID(const std::string& id) const override;

    int getBuildingCount(const std::string& itemClass) const override;
    PrototypeVOPtr getBuildingPrototypeByClassAndLevel(const std::string& itemClass, int level) const override;
    std::shared_ptr<AssetVO> getAssetVO(const std::string& name) const override;
    void loadIcon(const std::string& path, ImageCallback callback) override;
    void loadTransactionIcon(const TransactionVO& transaction, ImageCallback callback) override;

private:
    AssetModel* _assetModel = nullptr;
    FleetModel* _fleetModel = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
};
