/*
 * Answers clients' requests about daily crates, achievements, scores and past battles, and gives
 * the battle web service its lists and details. A login goes through greet(), which reports the
 * crate's state and the achievements to claim; later calls of tellAwards() add new ones. Both
 * kinds of claim work out a reward from the tables, deposit it through the rules, record the claim
 * with the captain and then reply. Battles are looked up in the captains' own logs. Apart from
 * references, the state kept here is which achievements each client was told of.
 */
#include "server/Rewards.h"

#include <algorithm>
#include <set>
#include <utility>

#include "base/Clock.h"
#include "base/Fields.h"
#include "model/motd/MotDDailyRewardModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "server/Missions.h"
#include "server/Scans.h"
#include "server/Shop.h"
#include "server/battle/Crews.h"
#include "server/battle/Spoils.h"

namespace {

constexpr double GRACE = millis(24h);  // the week begins anew if a crate isn't claimed so long after it is due
constexpr int DAYS = MotDDailyRewardModel::DAYS;

// The day of the week of daily crates, from 0. Clients compute it in the same way.
int dayOf(const Account& captain) {
    // With loginDay 3, the result is 3 until 24 hours after nextClaim and 0 from then on. The
    // stored day stays as it is until the next claim.
    return Clock::epoch() < captain.nextClaim + GRACE ? captain.loginDay : 0;
}

std::shared_ptr<BattleLogPlayerSummaryInfo> summaryOf(const BattleLogPlayerDetailInfo& player) {
    auto summary = make<BattleLogPlayerSummaryInfo>();
    summary->name = player.name;
    summary->playerKey = player.playerKey;
    summary->race = player.race;
    summary->faction = player.faction;
    summary->wasBase = player.base != nullptr;
    // A base's rating goes before a fleet's. A player with neither keeps the summary's default
    // rating.
    if (player.base)
        summary->rating = player.base->baseRating;
    else if (player.fleet)
        summary->rating = player.fleet->fleetRating;
    return summary;
}

std::shared_ptr<BattleLogSummaryInfo> summaryOf(const BattleLogDetailsResponse& battle) {
    // hasReplay isn't set here, as that takes the archive: battlesOf() fills it in.
    auto summary = make<BattleLogSummaryInfo>();
    summary->battleKey = battle.battleKey;
    summary->startTime = battle.startTime;
    summary->endTime = battle.endTime;
    for (const auto& winner : battle.winners) summary->winners.push_back(summaryOf(*winner));
    for (const auto& loser : battle.losers) summary->losers.push_back(summaryOf(*loser));
    return summary;
}

// The losers' ratings, added up.
int losersRating(const std::shared_ptr<BattleLogDetailsResponse>& battle) {
    int rating = 0;
    for (const auto& loser : battle->losers) rating += summaryOf(*loser)->rating;
    return rating;
}

}  // namespace

Rewards::Rewards(Desk& desk, Rules& rules, Works& works, World& world, const Archive& archive)
    : _rules(rules), _works(works), _world(world), _archive(archive) {
    desk.take(this, &Rewards::claimDaily);
    desk.take(this, &Rewards::achievements);
    desk.take(this, &Rewards::claimAchievement);
    desk.take(this, &Rewards::scores);
    desk.take(this, &Rewards::listBattles);
    desk.take(this, &Rewards::showBattle);
}

void Rewards::greet(Account& captain) {
    tellDaily(captain);
    // Forgetting what was told makes tellAwards() take this as a first call. Otherwise rewards
    // announced earlier but not yet claimed would be left out after a new login.
    _toldAwards.erase(captain.key());
    tellAwards(captain);
}

void Rewards::tellDaily(Account& captain) const {
    double now = Clock::epoch();
    StarbaseDailyResponse response;
    response.escalation = dayOf(captain);
    // Both times count down to 0 and stay there. A crate due in 2 hours gives 2 and 26 hours, in
    // milliseconds.
    response.canNextClaimDelta = std::max(0.0, captain.nextClaim - now);
    response.dailyResetsDelta = std::max(0.0, captain.nextClaim + GRACE - now);
    captain.send(response);
}

// The table gives a crate's credits and goods in per cent of what the depots can hold, its palladium as an amount.
void Rewards::claimDaily(Account& captain, StarbaseClaimDailyRequest&) {
    constexpr double WHOLE = 100;
    double now = Clock::epoch();
    // A claim that comes too early changes nothing, but the reply gives the client the right
    // countdown.
    if (now < captain.nextClaim) return tellDaily(captain);
    // Must be read before loginDay and nextClaim are overwritten below, since it depends on both.
    const int day = dayOf(captain);
    // The table counts days from 1, dayOf() from 0.
    auto bonus = _rules.tables.getLoginBonusPrototypeByDay(day + 1);
    const BaseVO& base = _rules.base(captain);
    Stock reward;
    // With room for 50000 credits and 5 in the table, this gives 2500.
    reward.credits = std::floor(base.maxCredits() * bonus->getValue("creditsReward").number() / WHOLE);
    reward.alloy = std::floor(base.maxResources() * bonus->getValue("resourceReward").number() / WHOLE);
    reward.energy = reward.synthetic = reward.alloy;
    reward.palladium = bonus->getValue("hardCurrencyReward").number();
    StarbaseDailyRewardResponse response;
    // The client is told the full reward. What exceeds the depots' caps isn't lost: deposit()
    // keeps it in captain.owed.
    response.reward = reward;
    response.buffPrototype = bonus->getValue("buff").text();
    _rules.deposit(captain, reward);
    if (!response.buffPrototype.empty()) giveBuff(captain, _rules, _works, response.buffPrototype);
    // The last day is followed by day 0. After a missed week, day is 0 already, so this stores 1.
    captain.loginDay = (day + 1) % DAYS;
    // Counts from the claim, not from when the crate was due, so a late claim moves the next one
    // back.
    captain.nextClaim = now + Rules::NEXT_DAY;
    _world.touch();
    captain.send(response);
    captain.tell("daily reward");
    tellDaily(captain);
}

std::vector<std::shared_ptr<AchievementData>> Rewards::reached(const Account& captain) const {
    std::vector<std::shared_ptr<AchievementData>> all;
    for (auto& achievement : _rules.tables.getAchievementPrototypes()) {
        // Worked out anew from the scores at each call. Just the claims are stored, in
        // captain.rewarded.
        double score = captain.score(achievement->getValue("scoreKey").text());
        if (score < achievement->getValue("scoreRequired").number()) continue;
        auto data = make<AchievementData>();
        data->achievementPrototype = achievement->name();
        // The same key identifies the achievement in claims, in captain.rewarded and in
        // _toldAwards, so its form must stay the same in all of them.
        data->key = captain.key() + ".achievement." + data->achievementPrototype;
        data->claimedFlag = byKey(captain.rewarded, data->key) != nullptr;
        all.push_back(data);
    }
    return all;
}

// After a login the client is sent all achievements that can be claimed. Later it is sent each new one, and announces
// it.
void Rewards::tellAwards(Account& captain) {
    // greeting is true if the captain had no entry yet. The loop below notes claimed achievements
    // as told too, but sends the unclaimed ones.
    auto [told, greeting] = _toldAwards.try_emplace(captain.key());
    StarbaseAchievementsResponse response;
    response.unlockToast = !greeting;
    for (const auto& award : reached(captain))
        if (told->second.insert(award->key).second && !award->claimedFlag) response.achievements.push_back(award);
    if (!response.achievements.empty()) captain.send(response);
}

void Rewards::achievements(Account& captain, StarbaseRequestAchievementsRequest&) {
    StarbaseAchievementsResponse response;
    // Includes claimed achievements, and doesn't mark any as told, so tellAwards() may still
    // announce them.
    response.achievements = reached(captain);
    response.scores = captain.scores;
    captain.send(response);
}

void Rewards::claimAchievement(Account& captain, StarbaseClaimAchievementRewardRequest& request) {
    // Searching the reached ones also checks the score: a key that is unknown or not yet earned
    // gives null, and the request is dropped without a reply.
    auto achievement = byKey(reached(captain), request.achievement);
    if (!achievement || achievement->claimedFlag) return;
    auto record = _rules.tables.getAchievementPrototypeByName(achievement->achievementPrototype);
    Stock reward;
    reward.palladium = record->getValue("hardCurrencyReward").number();
    // Unlike the daily crates, the table holds a fraction here, not per cent: 0.05 of 50000 is
    // 2500.
    reward.credits = std::floor(record->getValue("creditsReward").number() * _rules.base(captain).maxCredits());
    captain.player().xp += record->getValue("experienceReward").integer();
    _rules.deposit(captain, reward);
    // Achievements with more parts count as stronger enemies, which carry rarer blueprints.
    if (const int parts = record->getValue("blueprintRewardParts").integer())
        rewardBlueprint(captain, _rules, drawBlueprint(captain, _rules, parts * LEVELS_A_RARITY), parts);
    achievement->claimedFlag = true;
    // reached() made this object for this call alone. Keeping it here is what makes the next
    // reached() report it as claimed.
    captain.rewarded.push_back(achievement);
    _world.touch();
    captain.tell("achievement");
    StarbaseAchievementsResponse response;
    response.achievements = {achievement};
    captain.send(response);
}

void Rewards::scores(Account& captain, StarbaseAllScoresRequest&) {
    StarbaseAllScoresResponse response;
    response.scores = captain.scores;
    captain.send(response);
}

void Rewards::listBattles(Account& captain, BattleLogListRequest&) {
    BattleLogListResponse response;
    for (const auto& battle : captain.battles) response.battles.push_back(summaryOf(*battle));
    captain.send(response);
}

// The logs of all captains. Those on both sides of a battle have logged it.
std::vector<std::shared_ptr<BattleLogDetailsResponse>> Rewards::allBattles() const {
    std::vector<std::shared_ptr<BattleLogDetailsResponse>> battles;
    // A battle appears once for each captain who logged it, so callers that list battles must drop
    // the repeats.
    for (auto& captain : _world.captains)
        battles.insert(battles.end(), captain->battles.begin(), captain->battles.end());
    return battles;
}

std::shared_ptr<BattleLogDetailsResponse> Rewards::findBattle(const std::string& key) const {
    for (auto& battle : allBattles())
        if (battle->battleKey == key) return battle;
    return nullptr;
}

void Rewards::showBattle(Account& captain, BattleLogDetailRequest& request) {
    // Looks beyond the captain's own log. An unknown key gets no reply.
    if (auto battle = findBattle(request.battleLogID)) captain.send(*battle);
}

Value Rewards::battlesOf(const std::string& playerKey, const std::string& filter) const {
    constexpr std::size_t MOST = 50, BEST = 10;
    const bool best = filter == "bestpve";
    auto isCaptain = [](auto& player) { return !isNPC(player->playerKey); };
    std::vector<std::shared_ptr<BattleLogDetailsResponse>> battles;
    std::set<std::string> listed;
    // Also looks into the logs of the player's enemies, who may have kept a battle for longer.
    for (auto& battle : allBattles()) {
        // The first copy found stands for the battle, and later ones with the same key are
        // skipped.
        if (!listed.insert(battle->battleKey).second) continue;
        auto all = battle->winners;
        all.insert(all.end(), battle->losers.begin(), battle->losers.end());
        auto isAsked = [&](auto& player) { return playerKey.empty() || player->playerKey == playerKey; };
        if (std::ranges::none_of(all, isAsked)) continue;
        const bool pvp = isPvP(*battle);
        // One base on either side is enough to make it a base battle.
        const bool base = std::ranges::any_of(all, [](auto& player) { return player->base != nullptr; });
        // The prefix covers "pvp", "pvpbase" and "pvpfleet", the suffix below "pve" and "bestpve".
        // An empty filter passes every test.
        if (filter.starts_with("pvp") && !pvp) continue;
        if (filter.ends_with("pve") && pvp) continue;
        if ((filter == "pvpbase" && !base) || (filter == "pvpfleet" && base)) continue;
        // Battles that NPCs alone have won don't count among the best.
        if (best && std::ranges::none_of(battle->winners, isCaptain)) continue;
        battles.push_back(battle);
    }
    if (best)
        std::ranges::stable_sort(battles, std::greater(), losersRating);
    else
        std::ranges::stable_sort(battles, std::greater(), &BattleLogDetailsResponse::endTime);
    // Cut after sorting, so the highest ratings or latest battles remain. The minimum matters:
    // resizing 7 battles to 50 would add null pointers, which the loop below would dereference.
    battles.resize(std::min(battles.size(), best ? BEST : MOST));
    Value::List list;
    for (const auto& battle : battles) {
        const auto summary = summaryOf(*battle);
        // Asked after the cut, so the archive is consulted for at most 50 battles.
        summary->hasReplay = _archive.has(battle->battleKey);
        list.push_back(Fields::jsonOf(*summary));
    }
    return list;
}

Value Rewards::battle(const std::string& key) const {
    auto found = findBattle(key);
    return found ? Fields::jsonOf(*found) : Value();
}
