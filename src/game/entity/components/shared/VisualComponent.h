#pragma once
#include <vector>

#include "orv/Entity.h"

// On every child entity that a VCList has brought about.
class VisualComponent : public Object {
public:
    std::weak_ptr<Entity> parent;
    std::vector<std::shared_ptr<Entity>> children;  // that belong to it in turn
};
