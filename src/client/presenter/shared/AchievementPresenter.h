/*
 * Lets a view ask for achievements and claim rewards through the player controller, and read
 * scores and the waiting award from the achievement model. Requests return no data; updates come
 * through the model's signal, so add the listener before the first request.
 */
#pragma once
#include "controller/PlayerController.h"
#include "model/achievement/AchievementModel.h"
#include "model/starbase/StarbaseModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IAchievementPresenter.h"

class AchievementPresenter : public CastovarPresenter<IAchievementPresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_achievementModel, _playerController, _starbaseModel);
    }

    void requestAchievements() override { _playerController->requestAchievements(); }
    void onAddAchievementsUpdatedListener(const Listener<const Achievements&, const Scores&>& listener) override {
        _achievementModel->onAchievementsUpdated.add(listener);
    }
    double getScoreValueByName(const std::string& scoreKey) const override {
        return _achievementModel->getScoreValueByName(scoreKey);
    }
    /* The key is passed on as it is; whether the reward is earned or already claimed isn't tested
       here. */
    void claimAchievementReward(const std::string& achievementKey) override {
        _playerController->claimAchievementReward(achievementKey);
    }
    PrototypeVOPtr waitingAward() const override { return _achievementModel->waitingAward(); }
    /* The limit comes from the starbase model, not from the achievements. */
    int maxCredits() const override { return _starbaseModel->maxCredits(); }

private:
    AchievementModel* _achievementModel = nullptr;
    PlayerController* _playerController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
};
