#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// The offers of recent battles: to complete a blueprint, to search for another blueprint, or to scan the wrecks. Each
// battle has one offer, known by the battle's key.
class IGameOfChancePresenter : public ICastovarPresenter {
public:
    using Reroll = std::shared_ptr<BattleRerollVO>;

    virtual std::vector<Reroll> getAvailableRerolls() = 0;  // offers that can still be accepted
    virtual Reroll getAvailableRerollById(const std::string& battleKey) = 0;
    // why there is no offer; UNKNOWN from the second call on
    virtual UnavailableRerollEnum getUnavailableReroll(const std::string& battleKey) = 0;
    virtual void removeRerollFromAvailable(const std::string& battleKey) = 0;
    // called for each new offer
    virtual void addAvailableRerollUpdatedListener(const Listener<const Reroll&>& listener) = 0;
    // called with the result of a reroll or a scan
    virtual void addRerollFromRerollCallback(const Listener<const Reroll&>& listener) = 0;

    virtual void keepReroll(const Reroll& removed) = 0;  // restores an offer whose purchase was refused

    using Answered = std::function<void(bool granted)>;
    virtual void purchaseReroll(const std::string& battleKey, const std::string& blueprint, Answered answered) = 0;
    virtual void purchaseDeepScan(const std::string& battleKey, Answered answered) = 0;

    virtual std::shared_ptr<BlueprintVO> getBlueprintByName(const std::string& name) const = 0;
    virtual std::shared_ptr<BlueprintVO> getBlueprintByID(const std::string& id) const = 0;
    virtual void removeBlueprintByName(const std::string& name) = 0;
    virtual void addBlueprintsListener(const Listener<>& listener) = 0;  // called when the server has sent blueprints
    virtual int getBlueprintHardCurrencyCost(const BlueprintVO& blueprint, int parts) const = 0;
    // what the research of the blueprint requires; whether its laboratory is damaged or busy doesn't matter
    virtual RequirementVO getRequirements(const BlueprintVO& blueprint) const = 0;
    virtual void purchaseBlueprint(const BlueprintVO& blueprint, int parts, Answered answered = {}) = 0;
};
