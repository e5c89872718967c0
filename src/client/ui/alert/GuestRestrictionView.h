#pragma once
#include "pavrel/View.h"

// Tells a guest that the requested action is only for registered players, and offers to register.
class GuestRestrictionView : public View {
    void init() override;
};
