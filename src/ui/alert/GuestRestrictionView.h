#pragma once
#include "pavrel/View.h"

// A guest has tried what only registered players may do.
class GuestRestrictionView : public View {
    void init() override;
};
