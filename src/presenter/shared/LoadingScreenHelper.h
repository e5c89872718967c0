#pragma once
#include "model/prototype/PrototypeModel.h"

struct LoadingScreenHelper {
    // One of the records, the more often the higher its "weight". There must be some.
    static PrototypeVOPtr chooseRandomPrototypeByWeight(const PrototypeList& records);
};
