#pragma once
#include "server/Works.h"

// Daily crates, achievements, news, and the record of past battles.
class Rewards {
public:
    Rewards(Desk& desk, Rules& rules, Works& works, World& world);
    void greet(Captain& captain) const;

    // The battle web service: a player's battles, or everybody's, as far as the filter lets them pass; and one of them.
    Value battlesOf(const std::string& playerKey, const std::string& filter) const;
    Value battle(const std::string& key) const;

private:
    void claimDaily(Captain& captain, StarbaseClaimDailyRequest& request);
    void readNews(Captain& captain, StarbaseMotDReadRequest& request);
    void achievements(Captain& captain, StarbaseRequestAchievementsRequest& request);
    void claimAchievement(Captain& captain, StarbaseClaimAchievementRewardRequest& request);
    void scores(Captain& captain, StarbaseAllScoresRequest& request);
    void listBattles(Captain& captain, BattleLogListRequest& request);
    void showBattle(Captain& captain, BattleLogDetailRequest& request);

    void tellDaily(Captain& captain) const;
    std::vector<std::shared_ptr<AchievementData>> reached(const Captain& captain) const;
    std::vector<std::shared_ptr<BattleLogDetailsResponse>> allBattles(const std::string& playerKey) const;
    std::shared_ptr<BattleLogDetailsResponse> findBattle(const std::string& key) const;

    Rules& _rules;
    Works& _works;
    World& _world;
};
