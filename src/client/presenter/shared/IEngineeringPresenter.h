#pragma once
#include "event/signal/TransactionSignal.h"
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// For the engineering bar, which shows what is being built, researched and repaired.
class IEngineeringPresenter : public ICastovarPresenter {
public:
    virtual const std::map<int, TransactionPtr>& transactions() const = 0;  // by token
    virtual void addTransactionListener(TransactionSignal::Kind kind, const Listener<TransactionVO*>& listener) = 0;
    virtual TransactionPtr getBaseRepairTransaction() const = 0;
    virtual TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory) const = 0;
    virtual TransactionPtr getStarbaseResearchTransaction(const std::string& buildingClass) const = 0;

    virtual WorkInfo describe(const TransactionVO& work) const = 0;

    virtual bool needsRepair() const = 0;  // whether the current base is damaged, and its repair isn't under way
    // In the starbase: moves the view to the most damaged building. Slight damage can't be seen.
    virtual void showDamage() = 0;
    virtual int getBuildingCount(const std::string& itemClass) const = 0;  // in the current base
};
