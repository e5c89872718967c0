/*
 * Joins how far the player has come with a mission to the record that describes it. Progress and
 * the accepted flags are stored here, while the goal and the dialogue keys are read from the
 * record at each call, so they follow whichever record was set last.
 */
#pragma once
#include "model/prototype/OwnedVO.h"

struct MissionData;

// A mission, and how far the player has come with it.
class MissionVO : public OwnedVO {
public:
    std::string id;
    std::string sector;
    bool accepted = false;
    bool rewardAccepted = false;
    int progress = 0;

    void importData(const MissionData& data, PrototypeVOPtr prototype);
    void setPrototype(PrototypeVOPtr prototype) override;
    int chapter() const { return _chapter; }  // its key says both: VUR_Ch3_M2
    int mission() const { return _mission; }
    bool isFTE() const { return name().starts_with("FTE_"); }  // one of the tutorial's
    // Progress may overshoot: with 3 required, 3 and 4 both count as complete. This says nothing
    // of whether the reward has been accepted.
    bool complete() const { return progress >= progressRequired(); }

    const std::string& category() const { return getUnsafeValue("category").text(); }  // MissionEnum
    const std::string& objectives() const { return getUnsafeValue("objectives").text(); }
    const std::string& progressEvent() const { return getUnsafeValue("progressEvent").text(); }
    bool leadsIntoSpace() const { return progressEvent() == "Kill"; }  // whatever is to be done there
    int progressRequired() const { return getUnsafeValue("progressRequired").integer(); }

    // The keys of what is said.
    const std::string& greetingDialogue() const { return getUnsafeValue("greetingDialogue").text(); }
    const std::string& briefingDialogue() const { return getUnsafeValue("briefingDialogue").text(); }
    const std::string& situationDialogue() const { return getUnsafeValue("situationDialogue").text(); }
    const std::string& victoryDialogue() const { return getUnsafeValue("victoryDialogue").text(); }
    const std::string& failDialogue() const { return getUnsafeValue("failDialogue").text(); }

    Resources reward() const;
    // Told apart from reward(), since Resources has no field for this currency.
    int palladiumCurrencyReward() const { return getUnsafeValue("hardCurrencyReward").integer(); }
    bool blueprintReward() const { return bool(getUnsafeValue("blueprintReward")); }

    // Without this override, OwnedVO would answer with the costs of the record.
    Resources costs() const override { return {}; }

private:
    int _chapter = 0;
    int _mission = 0;
};
