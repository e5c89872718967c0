/*
 * Collects achievements, scores and mission times from the server's responses and announces them
 * by signals. New values overwrite those with the same key, and the others stay, so a response may
 * bring just a part.
 */
#include "model/achievement/AchievementModel.h"

#include <algorithm>
#include <cmath>

#include "event/ToastEvent.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "service/server/incoming/StarbaseResponses.h"

void AchievementModel::addScores(const std::vector<std::shared_ptr<ScoreData>>& scores) {
    for (const auto& score : scores) _scores[score->scoreKey] = score->value;
}

void AchievementModel::addData(const StarbaseAchievementsResponse& response) {
    addScores(response.scores);
    for (const auto& data : response.achievements) {
        _achievements[data->key] =
            std::make_shared<AchievementVO>(AchievementVO{data->key, data->achievementPrototype, data->claimedFlag});
        // The record is stored in either case. The flag only decides whether the player is told,
        // and an achievement without a known prototype gets no toast.
        if (!response.unlockToast) continue;
        ToastEvent toast(ToastEnum::ACHIEVEMENT);
        toast.prototype = PrototypeModel::instance().getAchievementPrototypeByName(data->achievementPrototype);
        if (toast.prototype) _events->dispatch(toast);
    }
    // Sent once after the loop, so listeners see the whole response.
    onAchievementsUpdated.dispatch(_achievements, _scores);
}

void AchievementModel::addAllScoreData(const StarbaseAllScoresResponse& response) {
    addScores(response.scores);
    for (const auto& score : response.missionScores) _missionTimes[score->instancedMissionID] = score->bestTime;
    onAllScoresUpdated.dispatch(_scores, _missionTimes);
}

// Goes through the achievements in the order of their keys and returns the first that is unclaimed
// and open to the player's faction. An empty faction means that it is open to all.
PrototypeVOPtr AchievementModel::waitingAward() const {
    for (auto& [key, achievement] : _achievements) {
        auto step = PrototypeModel::instance().getAchievementPrototypeByName(achievement->achievementPrototype);
        if (!step || achievement->claimedFlag) continue;
        const std::string& people = step->getUnsafeValue("factionType").text();
        if (people.empty() || people == currentUser().faction) return step;
    }
    return nullptr;
}

double AchievementModel::getScoreValueByName(const std::string& scoreKey) const {
    auto score = _scores.find(scoreKey);
    // Cuts towards zero: 7.9 becomes 7.
    return score == _scores.end() ? 0 : std::trunc(score->second);
}
