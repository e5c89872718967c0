#pragma once
#include "model/asset/AssetModel.h"
#include "model/transaction/TransactionModel.h"
#include "presenter/ICastovarPresenter.h"

class BuildingVO;
class FleetVO;
class ResearchVO;
class ShipVO;

// Behind the engineering bar, which shows what is being built, researched and repaired.
class IEngineeringPresenter : public ICastovarPresenter {
public:
    virtual const TransactionModel::Transactions& transactions() const = 0;
    virtual void addTransactionListener(int kind,
                                        const Listener<TransactionVO*>& listener) = 0;  // see TransactionSignal
    virtual void removeTransactionListener(const Listener<TransactionVO*>& listener) = 0;
    virtual TransactionPtr getBaseRepairTransaction() const = 0;
    virtual TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory) const = 0;
    virtual TransactionPtr getStarbaseResearchTransaction(const std::string& buildingClass) const = 0;

    // What transactions act on, in all bases.
    virtual std::shared_ptr<BuildingVO> getBuildingByID(const std::string& id) const = 0;
    virtual std::shared_ptr<ResearchVO> getResearchByID(const std::string& id) const = 0;
    virtual std::shared_ptr<ShipVO> getShipVOByID(const std::string& id) const = 0;
    virtual std::shared_ptr<FleetVO> getRepairFleetByID(const std::string& id) const = 0;

    virtual int getBuildingCount(const std::string& itemClass) const = 0;  // in the current base
    virtual PrototypeVOPtr getBuildingPrototypeByClassAndLevel(const std::string& itemClass, int level) const = 0;
    virtual std::shared_ptr<AssetVO> getAssetVO(const std::string& name) const = 0;
    virtual void loadIcon(const std::string& path, ImageCallback callback) = 0;  // below "assets/"

    // The picture of what a transaction acts on. Where there is none, the callback never comes.
    virtual void loadTransactionIcon(const TransactionVO& transaction, ImageCallback callback) = 0;
};
