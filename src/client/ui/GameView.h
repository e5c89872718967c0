#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// Shows nothing itself: adapts the interface to the window's size, as long as the client runs.
class GameView : public PresentedView<IUIPresenter> {
public:
    ViewEnum type() const override { return ViewEnum::UI; }

private:
    void init() override;
    void addEffects() override {}
    void onStateChange(const std::string&) override {}
    void onResize();
};
