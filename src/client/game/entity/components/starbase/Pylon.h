#pragma once
#include "orv/Entity.h"

// A pylon. Force fields stretch between neighbouring pylons.
struct Pylon : Object {
    std::shared_ptr<Entity> bottom;  // its foot, which lies among the platforms
    std::uint32_t color = 0;         // of its glow and its force fields
};
