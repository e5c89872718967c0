#pragma once
#include <vector>

#include "orv/Entity.h"

// Marks an entity that was created as a part of another entity (see VCList).
class VisualComponent : public Object {
public:
    std::weak_ptr<Entity> parent;
    std::vector<std::shared_ptr<Entity>> children;  // further parts, which are removed with this one
};
