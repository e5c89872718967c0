#pragma once
#include "base/Context.h"

class ContextMenu;
class FleetModel;
class FTEStepVO;
class MissionModel;
class MissionVO;
class PrototypeModel;
class ServerController;
class SoundController;
class Timer;
class ToastController;
class ViewController;

// The training of new players: a list of steps. The player's actions continue the training. It also follows the
// missions that the server gives him, so that after a login it begins at the step for the current mission. Players
// without a training mission don't notice it.
class FTEController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;

    bool running() const;
    bool complete() const { return _complete; }
    bool hasMusic() const { return running() && !_skipped; }  // whether it has a theme in place of the places' music
    bool startInSector() const;  // whether the present part of the training takes place in the sector
    int step() const;

    void beginSession();
    void setReady();    // called when a new place can be seen: begins or continues the training
    void nextStep();    // called when the player has done what the step asked for
    void missBattle();  // goes back to an earlier step if the player has left the training's battle
    void missTarget();  // called while the object that the step points at doesn't appear
    void skipFTE();
    void playMusic();
    void report(int stepId);  // tells the server how far the player has come, for its statistics
    void checkMissionRequired(const MissionVO& mission);  // called when the current mission may have changed

    bool progressStepOnStateChange = false;   // the step ends when the next place can be seen
    std::weak_ptr<ContextMenu> closeContext;  // a menu that closes when the step ends

private:
    bool inBattle() const;
    bool jumpTo(const MissionVO& mission);
    bool catchUp(const MissionVO& mission);
    void moveTo(int step);
    void scheduleStep();
    void dispatchStep();
    void finish();

    EventDispatcher* _events = nullptr;
    FleetModel* _fleetModel = nullptr;
    MissionModel* _missionModel = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
    ServerController* _serverController = nullptr;
    SoundController* _soundController = nullptr;
    ToastController* _toastController = nullptr;
    ViewController* _viewController = nullptr;
    std::shared_ptr<FTEStepVO> _step;  // null unless the training runs
    std::shared_ptr<Timer> _delay;
    bool _ready = false;
    bool _complete = false;
    bool _skipped = false;
};
