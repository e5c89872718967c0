#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// Shown before the training: explains the game, and asks whether the player wants the training.
class FTETipView : public PresentedView<IUIPresenter> {
public:
    ViewEnum type() const override { return ViewEnum::HOVER; }

private:
    void init() override;
    void onClose() override;
};
