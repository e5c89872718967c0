/*
 * Fills a mission from the server's record and answers questions that depend on its key and state.
 * importData() copies the progress and hands over the prototype, whose key setPrototype() splits
 * into chapter and number.
 */
#include "model/mission/MissionVO.h"

#include <tuple>

#include "base/Numbers.h"
#include "event/MissionEvent.h"
#include "service/server/incoming/data/StarbaseRecords.h"

std::string MissionVO::lessonOf(const std::string& key) {
    // find() returns npos if there is no underscore, and npos + 1 wraps to 0, so a lesson of 0
    // means that the key has no third part. In "FTE_VUR_Dock", people is 4 and lesson is 8, which
    // leaves "Dock".
    const std::size_t people = key.find('_') + 1, lesson = key.find('_', people) + 1;
    return isFTE(key) && lesson ? key.substr(lesson) : "";
}

void MissionVO::importData(const MissionData& data, PrototypeVOPtr prototype) {
    id = data.id;
    sector = data.sector;
    accepted = data.accepted;
    rewardAccepted = data.rewardAccepted;
    progress = data.progress;
    setPrototype(std::move(prototype));
}

std::pair<int, int> MissionVO::placeOf(const std::string& key) {
    auto numberAfter = [&key](std::size_t part, std::size_t letters) {
        // In "VUR_Ch3_M2" the underscores are at 3 and 7. Skipping "Ch" reads from 6 and gives 3,
        // skipping "M" reads from 9 and gives 2. A part that is missing or too short gives 0.
        std::size_t begin = part + 1 + letters;
        if (part == std::string::npos || begin >= key.size()) return 0;
        return toInt(textNumber(key.substr(begin, key.find('_', begin) - begin)));
    };
    std::size_t second = key.find('_');
    std::size_t third = second == std::string::npos ? second : key.find('_', second + 1);
    const int mission = numberAfter(third, 1);
    return {numberAfter(second, 2), mission < 0 ? 1 : mission};
}

void MissionVO::setPrototype(PrototypeVOPtr prototype) {
    // Has to come first, as name() reads the key from the new prototype. It throws if that is
    // null.
    OwnedVO::setPrototype(std::move(prototype));
    std::tie(_chapter, _mission) = placeOf(name());
}

std::string_view MissionVO::waitingDialogue() const {
    if (rewardAccepted) return "";
    if (!accepted) return MissionEvent::MISSION_GREETING;
    return complete() ? MissionEvent::MISSION_VICTORY : "";
}

Resources MissionVO::reward() const {
    auto amount = [this](const char* field) -> double { return getUnsafeValue(field).integer(); };
    return {.credits = amount("creditsReward"),
            .alloy = amount("alloyReward"),
            .energy = amount("energyReward"),
            .synthetic = amount("syntheticReward")};
}
