#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IStarbasePresenter.h"

// Tells how badly the base is damaged. One order repairs all of it, and only that closes the window.
class RepairBaseView : public PresentedView<IStarbasePresenter> {
private:
    void init() override;
    void onEscapePressed() override {}
};
