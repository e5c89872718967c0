#pragma once
#include "base/Context.h"

class ContextMenu;
class FleetModel;
class FTEStepVO;
class MissionModel;
class MissionVO;
class PrototypeModel;
class ServerController;
class Timer;
class ToastController;
class ViewController;

// The first-time training, a script of steps. It goes on by what the player does, and follows the missions that the
// server gives him meanwhile: whoever comes back begins where his mission does. Whoever has none never notices it.
class FTEController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;

    bool running() const;
    bool complete() const { return _complete; }
    bool startInSector() const;  // a beginner's first place
    int step() const;

    void beginSession();
    void setReady();    // a place of the game is seen
    void nextStep();    // the player has done what the step asked for
    void missBattle();  // the first one may be over, or gone, before he has fought it out
    void skipFTE();
    void report(int stepId);                              // to the server, which counts how far beginners come
    void checkMissionRequired(const MissionVO& mission);  // it is the current one now, or done

    bool progressStepOnStateChange = false;   // the step lasts until the next place is seen
    std::weak_ptr<ContextMenu> closeContext;  // a menu that stays open as long as the step

private:
    bool fights() const;
    bool jumpTo(const MissionVO& mission);
    void show();
    void tell();
    void finish();

    EventDispatcher* _events = nullptr;
    FleetModel* _fleetModel = nullptr;
    MissionModel* _missionModel = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
    ServerController* _serverController = nullptr;
    ToastController* _toastController = nullptr;
    ViewController* _viewController = nullptr;
    std::shared_ptr<FTEStepVO> _step;  // while it runs
    std::shared_ptr<Timer> _delay;
    bool _ready = false;
    bool _complete = false;
    bool _skipped = false;
};
