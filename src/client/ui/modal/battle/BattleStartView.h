#pragma once
#include "base/Loop.h"
#include "pavrel/View.h"
#include "presenter/battle/IBattlePresenter.h"

class WorldDisplay;

// Counts down the seconds to the start of a battle, and closes when it starts.
class BattleStartView : public PresentedView<IBattlePresenter> {
public:
    void inject(Context& context) override;
    // called before the window is shown, and whenever the server sends the start time again
    void update(int currentTick, int startTick);
    bool takesKeys() const override { return false; }

private:
    void init() override;
    void addEffects() override;
    void show();
    void onTimer();
    void onWheel(MouseEvent& event);

    WorldDisplay* _world = nullptr;
    int _seconds = 0;
    std::shared_ptr<Label> _clock;
    std::shared_ptr<Timer> _timer = make<Timer>(1s);
};
