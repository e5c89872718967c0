#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// Behind the story: its dialogues, the captain's log, and the first-time training.
class IMissionPresenter : public ICastovarPresenter {
public:
    virtual std::shared_ptr<MissionVO> currentMission() const = 0;
    virtual std::shared_ptr<MissionVO> getStoryMission(int chapter, int mission) const = 0;  // to read of

    // What is said and promised at one of MissionEvent's moments; of the current mission, or one of the story's.
    virtual std::shared_ptr<MissionInfoVO> getMissionInfo(const std::string& type, int chapter = -1, int mission = -1,
                                                          bool greetingOnly = false) const = 0;
    virtual void acceptMission() = 0;
    virtual void showReward() = 0;
    virtual void acceptMissionReward() = 0;
    virtual std::string moveToMissionTarget() = 0;  // a text key when the player has to do something first
    virtual void showSector() = 0;                  // where his home is
    virtual void unpauseBattle() = 0;

    virtual void startInstancedMission(const std::string& id) = 0;
    virtual bool isInstancedMissionOn() const = 0;
    virtual void requestAllScores() = 0;  // with the best times of those that the player has flown

    virtual void fteNextStep() = 0;
    virtual void fteSkip() = 0;
    virtual int fteStep() const = 0;
};
