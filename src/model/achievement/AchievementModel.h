#pragma once
#include <map>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/achievement/AchievementVO.h"

class PrototypeVO;
struct ScoreData;
struct StarbaseAchievementsResponse;
struct StarbaseAllScoresResponse;

// What the player has achieved, and the scores by which achievements and events measure it.
class AchievementModel : public Model {
public:
    using Achievements = std::map<std::string, std::shared_ptr<AchievementVO>>;  // by key
    using Scores = std::map<std::string, double>;                                // by score key
    using MissionTimes = std::map<int, int>;                                     // the best, by instanced mission

    void addData(const StarbaseAchievementsResponse& response);
    void addAllScoreData(const StarbaseAllScoresResponse& response);
    double getScoreValueByName(const std::string& scoreKey) const;  // whole; 0 for an unknown one

    // A step whose reward this player can claim, none if there is none. Some ladders are climbed by one people only.
    std::shared_ptr<PrototypeVO> waitingAward() const;

    Signal<const Achievements&, const Scores&> onAchievementsUpdated;
    Signal<const Scores&, const MissionTimes&> onAllScoresUpdated;

private:
    void addScores(const std::vector<std::shared_ptr<ScoreData>>& scores);

    Achievements _achievements;
    Scores _scores;
    MissionTimes _missionTimes;
};
