#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// Shown before the tutorial: explains the game, and asks whether the player wants the tutorial.
class FTETipView : public PresentedView<IUIPresenter> {
public:
    ViewEnum type() const override { return ViewEnum::HOVER; }

private:
    void init() override;
    void onClose() override;
    void skip();
};
