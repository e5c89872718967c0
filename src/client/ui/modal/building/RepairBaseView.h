#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IStarbasePresenter.h"

// Tells how badly the base is damaged. Its only button orders the repair of all buildings; the window can't be closed
// in any other way.
class RepairBaseView : public PresentedView<IStarbasePresenter> {
private:
    void init() override;
    void onEscapePressed() override {}
};
