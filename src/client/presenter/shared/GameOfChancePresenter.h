/*
 * Handles the offers that follow battles and the blueprints they concern. Offers are read, removed
 * and restored in the battle model, while purchases go to the transaction controller, which gets
 * the caller's callback. A purchase doesn't touch the list of offers here: the caller removes an
 * offer with removeRerollFromAvailable() and, if refused, gives it back with keepReroll(). As
 * elsewhere, inject() has to run before any of this.
 */
#pragma once
#include "controller/transaction/TransactionController.h"
#include "model/battle/BattleModel.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/prototype/PrototypeModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IGameOfChancePresenter.h"
#include "requirements/Purchases.h"
#include "requirements/Requirements.h"

class GameOfChancePresenter : public CastovarPresenter<IGameOfChancePresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_battleModel, _blueprintModel, _purchases, _requirements, _transactionController);
    }

    /* The vector is the caller's own, so offers can be removed from the model while looping over
       it. The offers in it are shared, not copied. */
    std::vector<Reroll> getAvailableRerolls() override { return _battleModel->getAllAvailableRerolls(); }
    Reroll getAvailableRerollById(const std::string& battleKey) override {
        return _battleModel->getAvailableRerollByID(battleKey);
    }
    UnavailableRerollEnum getUnavailableReroll(const std::string& battleKey) override {
        return _battleModel->getUnavailableRerollByID(battleKey);
    }
    void removeRerollFromAvailable(const std::string& battleKey) override { _battleModel->removeRerollByID(battleKey); }
    void addAvailableRerollUpdatedListener(const Listener<const Reroll&>& listener) override {
        _battleModel->onRerollAdded.add(listener);
    }
    /* This is a different signal from the one for new offers, so a listener added to one isn't
       thereby added to the other. */
    void addRerollFromRerollCallback(const Listener<const Reroll&>& listener) override {
        _battleModel->onRerollUpdated.add(listener);
    }

    void keepReroll(const Reroll& removed) override { _battleModel->keepReroll(removed); }

    /* The callback is taken by value and moved on, which avoids a second copy of what it captures.
       It must not be used here after the move. */
    void purchaseReroll(const std::string& battleKey, const std::string& blueprint, Answered answered) override {
        _transactionController->starbasePurchaseReroll(battleKey, blueprint, std::move(answered));
    }
    void purchaseDeepScan(const std::string& battleKey, Answered answered) override {
        _transactionController->starbasePurchaseDeepScan(battleKey, std::move(answered));
    }

    std::shared_ptr<BlueprintVO> getBlueprintByName(const std::string& name) const override {
        return _blueprintModel->getBlueprintByName(name);
    }
    std::shared_ptr<BlueprintVO> getBlueprintByID(const std::string& id) const override {
        return _blueprintModel->getBlueprintByID(id);
    }
    void removeBlueprintByName(const std::string& name) override { _blueprintModel->removeBlueprintByName(name); }
    void addBlueprintsListener(const Listener<>& listener) override { _blueprintModel->onImported.add(listener); }
    int getBlueprintHardCurrencyCost(const BlueprintVO& blueprint, int parts) const override {
        return _purchases->getBlueprintHardCurrencyCost(blueprint, parts);
    }
    RequirementVO getRequirements(const BlueprintVO& blueprint) const override {
        /* The blueprint's name is the key to its research prototype. If there is none, the result
           is a default RequirementVO, and canResearch() isn't called. The prototype model is
           reached through instance(), so it isn't among the fields that inject() fills. */
        const auto research = PrototypeModel::instance().getResearchPrototypeByName(blueprint.name());
        return research ? _requirements->canResearch(*research) : RequirementVO();
    }
    /* The default for answered stands only in the interface: a call through IGameOfChancePresenter
       may leave it out and passes on an empty function, while a call on this class must name it. */
    void purchaseBlueprint(const BlueprintVO& blueprint, int parts, Answered answered) override {
        _transactionController->buyBlueprintTransaction(blueprint, parts, std::move(answered));
    }

private:
    /* Null until inject() has run. A further dependency needs both a field here and a place in the
       call of fill(). */
    BattleModel* _battleModel = nullptr;
    BlueprintModel* _blueprintModel = nullptr;
    Purchases* _purchases = nullptr;
    Requirements* _requirements = nullptr;
    TransactionController* _transactionController = nullptr;
};
