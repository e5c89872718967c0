#pragma once
#include "model/prototype/OwnedVO.h"

struct MissionData;

// A mission and the player's progress in it.
class MissionVO : public OwnedVO {
public:
    std::string id;
    std::string sector;
    bool accepted = false;
    bool rewardAccepted = false;
    int progress = 0;

    // The key of a tutorial mission consists of "FTE", the people and the lesson, such as "FTE_VUR_Dock".
    static bool isFTE(const std::string& key) { return key.starts_with("FTE_"); }
    static std::string lessonOf(const std::string& key);  // empty for missions outside the tutorial
    static bool isFirstBattle(const std::string& key) { return lessonOf(key) == "Starting_Mission"; }
    // Chapter and number of a mission of the story, such as VUR_Ch3_M2.
    static std::pair<int, int> placeOf(const std::string& key);

    void importData(const MissionData& data, PrototypeVOPtr prototype);
    void setPrototype(PrototypeVOPtr prototype) override;
    int chapter() const { return _chapter; }  // chapter and mission are those of placeOf()
    int mission() const { return _mission; }
    bool isFTE() const { return isFTE(name()); }
    bool complete() const { return progress >= progressRequired(); }
    // The dialogue that waits for the player, as a type of MissionEvent: the mission's greeting, or the thanks after
    // it. Empty if there is none.
    std::string_view waitingDialogue() const;

    const std::string& category() const { return getUnsafeValue("category").text(); }  // MissionEnum
    const std::string& objectives() const { return getUnsafeValue("objectives").text(); }
    const std::string& progressEvent() const { return getUnsafeValue("progressEvent").text(); }
    // true for all missions that a fleet has to fly to, whatever its task there
    bool leadsIntoSpace() const { return progressEvent() == "Kill"; }
    int progressRequired() const { return getUnsafeValue("progressRequired").integer(); }

    // Keys of the dialogues.
    const std::string& greetingDialogue() const { return getUnsafeValue("greetingDialogue").text(); }
    const std::string& briefingDialogue() const { return getUnsafeValue("briefingDialogue").text(); }
    const std::string& situationDialogue() const { return getUnsafeValue("situationDialogue").text(); }
    const std::string& victoryDialogue() const { return getUnsafeValue("victoryDialogue").text(); }
    const std::string& failDialogue() const { return getUnsafeValue("failDialogue").text(); }

    Resources reward() const;
    int palladiumCurrencyReward() const { return getUnsafeValue("hardCurrencyReward").integer(); }
    bool blueprintReward() const { return bool(getUnsafeValue("blueprintReward")); }

    Resources costs() const override { return {}; }

private:
    int _chapter = 0;
    int _mission = 0;
};
