#pragma once
#include <functional>
#include <set>

#include "server/Works.h"
#include "server/battle/Archive.h"

// Daily crates, achievements, news, and the record of past battles.
class Rewards {
public:
    Rewards(Desk& desk, Rules& rules, Works& works, World& world, const Archive& archive);
    void greet(Account& captain);
    void tellAwards(Account& captain);            // sends the achievements reached since the last call
    void updateNews(Account& captain);            // offers a new day's crate, and withdraws news that no longer holds
    void tellLastBattle(Account& captain) const;  // sends the outcome as news, to a captain who didn't watch the end

    // `text` is a name below CodeString.News. The news is withdrawn as soon as `holds` returns false; without `holds`
    // it stays until the next login. Another text under the same key replaces the news silently, while the same text
    // causes a new notice.
    using Condition = std::function<bool(const Account&)>;
    void tellNews(Account& captain, const std::string& key, const std::string& text, Condition holds = {});
    bool hasNews(const Account& captain, const std::string& key) const;  // whether it was told since the login

    // For the battle web service. battlesOf() lists the battles of a player, or of all players if the key is empty,
    // that match the filter: "" (any), "pvp", "pve", "pvpbase", "pvpfleet" or "bestpve". battle() returns a single
    // battle, or an absent value if the key is unknown.
    Value battlesOf(const std::string& playerKey, const std::string& filter) const;
    Value battle(const std::string& key) const;
    std::string recording(const std::string& key) const { return _archive.load(key); }

private:
    void claimDaily(Account& captain, StarbaseClaimDailyRequest& request);
    void readNews(Account& captain, StarbaseMotDReadRequest& request);
    void achievements(Account& captain, StarbaseRequestAchievementsRequest& request);
    void claimAchievement(Account& captain, StarbaseClaimAchievementRewardRequest& request);
    void scores(Account& captain, StarbaseAllScoresRequest& request);
    void listBattles(Account& captain, BattleLogListRequest& request);
    void showBattle(Account& captain, BattleLogDetailRequest& request);

    bool hasRivals(const Account& captain) const;
    void tellDaily(Account& captain) const;
    std::vector<std::shared_ptr<AchievementData>> reached(const Account& captain) const;
    std::vector<std::shared_ptr<BattleLogDetailsResponse>> allBattles(const std::string& playerKey) const;
    std::shared_ptr<BattleLogDetailsResponse> findBattle(const std::string& key) const;

    Rules& _rules;
    Works& _works;
    World& _world;
    const Archive& _archive;
    std::map<std::string, std::set<std::string>> _toldAwards;  // by captain key: achievements that the client knows
    struct ToldNews {
        std::string text;
        Condition holds;
    };
    std::map<std::string, std::map<std::string, ToldNews>> _toldNews;  // since the login, by captain key and news key
};
