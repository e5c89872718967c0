#pragma once
#include "pavrel/View.h"

// Shown after the session has ended or the server has refused the login: offers to connect again.
class ReconnectView : public View {
public:
    ViewEnum type() const override { return ViewEnum::UI; }

private:
    void init() override;
    void addEffects() override;
};
