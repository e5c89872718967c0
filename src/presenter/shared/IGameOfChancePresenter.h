#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// What the battles of the last minutes still hold: a blueprint to complete or to try again for, or wrecks to scan. Each
// battle, known by its key, makes one offer.
class IGameOfChancePresenter : public ICastovarPresenter {
public:
    using Reroll = std::shared_ptr<BattleRerollVO>;

    virtual std::vector<Reroll> getAvailableRerolls() = 0;  // those that can still be taken
    virtual Reroll getAvailableRerollById(const std::string& battleKey) = 0;
    virtual int getUnavailableReroll(const std::string& battleKey) = 0;  // why there is none, told once
    virtual void removeRerollFromAvailable(const std::string& battleKey) = 0;
    virtual void addAvailableRerollUpdatedListener(const Listener<const Reroll&>& listener) = 0;  // a new one
    virtual void addRerollFromRerollCallback(const Listener<const Reroll&>& listener) = 0;        // also from a scan

    virtual void keepReroll(const Reroll& removed) = 0;  // what it was removed for has been refused

    using Answered = std::function<void(bool granted)>;
    virtual void purchaseReroll(const std::string& battleKey, const std::string& blueprint, Answered answered) = 0;
    virtual void purchaseDeepScan(const std::string& battleKey, Answered answered) = 0;

    virtual std::shared_ptr<BlueprintVO> getBlueprintByName(const std::string& name) const = 0;
    virtual std::shared_ptr<BlueprintVO> getBlueprintByID(const std::string& id) const = 0;
    virtual void removeBlueprintByName(const std::string& name) = 0;
    virtual void addBlueprintsListener(const Listener<>& listener) = 0;  // the server has told of them
    virtual int getBlueprintHardCurrencyCost(const BlueprintVO& blueprint, int parts) const = 0;
    virtual void purchaseBlueprint(const BlueprintVO& blueprint, int parts, Answered answered = {}) = 0;
};
