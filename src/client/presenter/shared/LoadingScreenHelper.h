#pragma once
#include "model/prototype/PrototypeModel.h"

struct LoadingScreenHelper {
    // A random record, chosen with a probability proportional to its "weight". The list must not be empty.
    static PrototypeVOPtr chooseRandomPrototypeByWeight(const PrototypeList& records);
};
