#pragma once
#include <set>

#include "server/Works.h"
#include "server/battle/Archive.h"

// Daily crates, achievements, and the record of past battles.
class Rewards {
public:
    Rewards(Desk& desk, Rules& rules, Works& works, World& world, const Archive& archive);
    void greet(Account& captain);
    void tellAwards(Account& captain);  // sends the achievements reached since the last call

    // For the battle web service. battlesOf() lists the battles of a player, or of all players if the key is empty,
    // that match the filter: "" (any), "pvp", "pve", "pvpbase", "pvpfleet" or "bestpve". battle() returns a single
    // battle, or an absent value if the key is unknown.
    Value battlesOf(const std::string& playerKey, const std::string& filter) const;
    Value battle(const std::string& key) const;
    std::string recording(const std::string& key) const { return _archive.load(key); }

private:
    void claimDaily(Account& captain, StarbaseClaimDailyRequest& request);
    void achievements(Account& captain, StarbaseRequestAchievementsRequest& request);
    void claimAchievement(Account& captain, StarbaseClaimAchievementRewardRequest& request);
    void scores(Account& captain, StarbaseAllScoresRequest& request);
    void listBattles(Account& captain, BattleLogListRequest& request);
    void showBattle(Account& captain, BattleLogDetailRequest& request);

    void tellDaily(Account& captain) const;
    std::vector<std::shared_ptr<AchievementData>> reached(const Account& captain) const;
    std::vector<std::shared_ptr<BattleLogDetailsResponse>> allBattles() const;
    std::shared_ptr<BattleLogDetailsResponse> findBattle(const std::string& key) const;

    Rules& _rules;
    Works& _works;
    World& _world;
    const Archive& _archive;
    std::map<std::string, std::set<std::string>> _toldAwards;  // by captain key: achievements that the client knows
};
