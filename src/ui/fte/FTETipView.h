#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// Before the training: what the game is about, and whether the player wants to be led.
class FTETipView : public PresentedView<IUIPresenter> {
public:
    ViewEnum type() const override { return ViewEnum::HOVER; }

private:
    void init() override;
    void onClose() override;
};
