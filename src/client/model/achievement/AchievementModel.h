#pragma once
#include <map>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/achievement/AchievementVO.h"

class PrototypeVO;
struct ScoreData;
struct StarbaseAchievementsResponse;
struct StarbaseAllScoresResponse;

// The player's achievements, and the scores that achievements and events depend on.
class AchievementModel : public Model {
public:
    using Achievements = std::map<std::string, std::shared_ptr<AchievementVO>>;  // by key
    using Scores = std::map<std::string, double>;                                // by score key
    using MissionTimes = std::map<int, int>;                                     // best times by instancedMissionID

    void addData(const StarbaseAchievementsResponse& response);
    void addAllScoreData(const StarbaseAllScoresResponse& response);
    double getScoreValueByName(const std::string& scoreKey) const;  // without its fraction; 0 for an unknown score

    // An achievement whose reward the player can claim; null if there is none. Some achievements are for one faction
    // only.
    std::shared_ptr<PrototypeVO> waitingAward() const;

    Signal<const Achievements&, const Scores&> onAchievementsUpdated;
    Signal<const Scores&, const MissionTimes&> onAllScoresUpdated;

private:
    void addScores(const std::vector<std::shared_ptr<ScoreData>>& scores);

    Achievements _achievements;
    Scores _scores;
    MissionTimes _missionTimes;
};
