/*
 * Creates or refreshes missions from the server's records, and tells listeners when a new story
 * mission becomes current or a reward's state changes. Records for the dialogues of other story
 * missions are built on request and stay out of the list.
 */
#include "model/mission/MissionModel.h"

#include "base/Log.h"
#include "enum/FactionEnum.h"
#include "enum/MissionEnum.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "service/server/incoming/data/StarbaseRecords.h"

namespace {
const Logger logger("MissionModel");
}

void MissionModel::importMissionData(const MissionData& data) {
    auto prototype = PrototypeModel::instance().getMissionPrototye(data.missionPrototype);
    if (!prototype) return logger.warn("{} is left out: nobody knows what {} is.", data.id, data.missionPrototype);
    // A known mission is updated in place, so pointers to it stay valid. This neither changes the
    // current mission nor fires the signal.
    if (auto mission = getMissionByID(data.id)) return mission->importData(data, prototype);
    auto mission = make<MissionVO>();
    mission->importData(data, prototype);
    _missions.add(mission);
    if (mission->getUnsafeValue("category").text() != MissionEnum::STORY) return;
    // Set before the dispatch, so that listeners already find the new mission.
    _currentMission = mission;
    _missionUpdated.dispatch();
}

std::shared_ptr<MissionVO> MissionModel::getStoryMission(int chapter, int mission) const {
    const std::string people = FactionEnum::getFactionShort(FactionEnum::playable(currentUser().faction));
    // Builds the name from its parts: chapter 2 and mission 3 give the faction's short name
    // followed by "_Ch2_M3".
    auto prototype = PrototypeModel::instance().getMissionPrototye(people + "_Ch" + std::to_string(chapter) + "_M" +
                                                                   std::to_string(mission));
    if (!prototype) return nullptr;
    auto story = make<MissionVO>();
    story->setPrototype(prototype);
    return story;
}

void MissionModel::missionComplete() {
    if (_currentMission) _currentMission->progress = _currentMission->progressRequired();
}

void MissionModel::missionRewardAccepted(MissionVO& mission, bool accepted) {
    mission.rewardAccepted = accepted;
    _missionUpdated.dispatch();
}
