#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// For the story: its dialogues, the captain's log, and the first-time training.
class IMissionPresenter : public ICastovarPresenter {
public:
    virtual std::shared_ptr<MissionVO> currentMission() const = 0;
    // any mission of the story, for the captain's log; null if it doesn't exist
    virtual std::shared_ptr<MissionVO> getStoryMission(int chapter, int mission) const = 0;

    // The dialogue and rewards for one of MissionEvent's types: of the current mission, or (with chapter and mission)
    // of any mission of the story. Null if there is no such mission. With greetingOnly, the greeting leaves out the
    // mission's situation dialogue.
    virtual std::shared_ptr<MissionInfoVO> getMissionInfo(const std::string& type, int chapter = -1, int mission = -1,
                                                          bool greetingOnly = false) const = 0;
    virtual void acceptMission() = 0;
    virtual void showReward() = 0;
    virtual void acceptMissionReward() = 0;
    virtual std::string moveToMissionTarget() = 0;  // returns a text key if the player has to do something else first
    virtual void showSector() = 0;                  // the sector of the player's base
    virtual void unpauseBattle() = 0;

    virtual void startInstancedMission(const std::string& id) = 0;
    virtual bool isInstancedMissionOn() const = 0;
    virtual void requestAllScores() = 0;  // includes the best times of finished simulations

    virtual void fteNextStep() = 0;
    virtual void fteSkip() = 0;
    virtual int fteStep() const = 0;
};
