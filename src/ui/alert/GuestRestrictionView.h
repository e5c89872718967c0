#pragma once
#include "pavrel/View.h"

// Tells a guest that only registered players may do this.
class GuestRestrictionView : public View {
    void init() override;
};
