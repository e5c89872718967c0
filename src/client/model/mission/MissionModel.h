#pragma once
#include "base/Signal.h"
#include "model/Model.h"
#include "model/RecordList.h"

class MissionVO;
struct MissionData;

// The player's missions. The current one is the latest story mission that was added.
class MissionModel : public Model {
public:
    void importMissionData(const MissionData& data);
    std::shared_ptr<MissionVO> getMissionByID(const std::string& id) const { return _missions.find(id); }
    const std::shared_ptr<MissionVO>& currentMission() const { return _currentMission; }

    // A record of a story mission of the player's faction, for showing its dialogues. It has no progress. Null if the
    // story has no such mission.
    std::shared_ptr<MissionVO> getStoryMission(int chapter, int mission) const;

    void missionRewardAccepted(MissionVO& mission, bool accepted);
    void missionComplete();  // sets the current mission's progress to its end

    void addListenerToUpdateMission(const Listener<>& listener) { _missionUpdated.add(listener); }

private:
    RecordList<MissionVO> _missions;
    std::shared_ptr<MissionVO> _currentMission;
    Signal<> _missionUpdated;
};
