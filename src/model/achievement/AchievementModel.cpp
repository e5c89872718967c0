/*
 * Merges each server response into maps of achievements, scores and mission times, then announces
 * the whole maps through a signal. What a response doesn't mention keeps its earlier value. The
 * two queries at the end read those maps and change nothing.
 */
#include "model/achievement/AchievementModel.h"

#include <algorithm>

#include "base/Numbers.h"
#include "event/ToastEvent.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "service/server/incoming/StarbaseResponses.h"

void AchievementModel::addScores(const std::vector<std::shared_ptr<ScoreData>>& scores) {
    for (const auto& score : scores) _scores[score->scoreKey] = score->value;
}

// Scores go in first, so a listener to a toast already finds the new ones. The toasts go out
// inside the loop, before the later achievements of the same response are stored; the signal
// follows once all are in.
void AchievementModel::addData(const StarbaseAchievementsResponse& response) {
    addScores(response.scores);
    for (const auto& data : response.achievements) {
        _achievements[data->key] =
            std::make_shared<AchievementVO>(data->key, data->achievementPrototype, data->claimedFlag);
        if (!response.unlockToast) continue;
        ToastEvent toast(ToastEnum::ACHIEVEMENT);
        toast.prototype = PrototypeModel::instance().getAchievementPrototypeByName(data->achievementPrototype);
        if (toast.prototype) _events->dispatch(toast);
    }
    onAchievementsUpdated.dispatch(_achievements, _scores);
}

void AchievementModel::addAllScoreData(const StarbaseAllScoresResponse& response) {
    addScores(response.scores);
    for (const auto& score : response.missionScores) _missionTimes[score->instancedMissionID] = score->bestTime;
    onAllScoresUpdated.dispatch(_scores, _missionTimes);
}

// An achievement without a known prototype doesn't count, nor does a claimed one. An empty
// factionType admits every player.
bool AchievementModel::awardWaits() const {
    return std::ranges::any_of(_achievements, [](auto& one) {
        auto step = PrototypeModel::instance().getAchievementPrototypeByName(one.second->achievementPrototype);
        if (!step || one.second->claimedFlag) return false;
        const std::string& people = step->getUnsafeValue("factionType").text();
        return people.empty() || people == currentUser().faction;
    });
}

unsigned AchievementModel::getScoreValueByName(const std::string& scoreKey) const {
    auto score = _scores.find(scoreKey);
    return score == _scores.end() ? 0 : unsigned(toInt(score->second));
}
