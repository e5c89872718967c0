#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

class IAchievementPresenter : public ICastovarPresenter {
public:
    using Achievements = std::map<std::string, std::shared_ptr<AchievementVO>>;  // by key
    using Scores = std::map<std::string, double>;                                // by score key

    virtual void requestAchievements() = 0;
    virtual void onAddAchievementsUpdatedListener(const Listener<const Achievements&, const Scores&>& listener) = 0;
    virtual double getScoreValueByName(const std::string& scoreKey) const = 0;
    virtual void claimAchievementReward(const std::string& achievementKey) = 0;
    virtual PrototypeVOPtr waitingAward() const = 0;  // a reward that the player can claim; null if there is none
    virtual int maxCredits() const = 0;               // rewards in credits are fractions of this amount
};
