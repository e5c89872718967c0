#pragma once
#include "pavrel/View.h"

// Shown after the session has ended: offers to connect again.
class ReconnectView : public View {
public:
    ViewEnum type() const override { return ViewEnum::UI; }

private:
    void init() override;
    void addEffects() override;
};
