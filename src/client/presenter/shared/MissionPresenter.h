/*
 * Declares the presenter behind the mission windows. Most methods hand the call on to a model or
 * controller; getMissionInfo() is the exception and puts a record together from several sources.
 * It holds no state of its own besides the pointers to those helpers.
 */
#pragma once
#include "controller/PlayerController.h"
#include "controller/TravelController.h"
#include "controller/fte/FTEController.h"
#include "model/mission/MissionModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IMissionPresenter.h"

class ServerController;
class StarbaseModel;
class TransactionController;

class MissionPresenter : public CastovarPresenter<IMissionPresenter> {
public:
    void inject(Context& context) override;

    std::shared_ptr<MissionVO> currentMission() const override { return _missionModel->currentMission(); }
    std::shared_ptr<MissionVO> getStoryMission(int chapter, int mission) const override {
        return _missionModel->getStoryMission(chapter, mission);
    }
    /* Builds a new record at each call, so callers may change it freely. Null if the mission isn't
       found. */
    std::shared_ptr<MissionInfoVO> getMissionInfo(const std::string& type, int chapter, int mission,
                                                  bool greetingOnly) const override;
    void acceptMission() override;
    void showReward() override;
    void acceptMissionReward() override;
    std::string moveToMissionTarget() override { return _travelController->moveToMissionTarget(); }
    void showSector() override;
    void unpauseBattle() override;

    void startInstancedMission(const std::string& id) override;
    bool isInstancedMissionOn() const override;
    void requestAllScores() override { _playerController->requestAllScores(); }

    /* The controller for these three calls comes from the base class, which is why it isn't among
       the fields below. */
    void fteNextStep() override { _fteController->nextStep(); }
    void fteSkip() override { _fteController->skipFTE(); }
    int fteStep() const override { return _fteController->step(); }

private:
    /* Static because it uses only shared prototypes, assets and the current user, and writes to
       nothing but `info`. */
    static void addLine(MissionInfoVO& info, const std::string& dialogue);

    /* All of these are null until inject() has run, and none is owned. */
    MissionModel* _missionModel = nullptr;
    PlayerController* _playerController = nullptr;
    ServerController* _serverController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
    TravelController* _travelController = nullptr;
};
