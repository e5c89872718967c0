#pragma once
#include "pavrel/View.h"

// All that is left of the game after its session has ended: the way back into it.
class ReconnectView : public View {
public:
    ViewEnum type() const override { return ViewEnum::UI; }

private:
    void init() override;
    void addEffects() override;
};
