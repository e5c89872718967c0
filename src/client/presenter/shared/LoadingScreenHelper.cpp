/*
 * Draws a random record by walking through the list and using up a random part of the total
 * weight.
 */
#include "presenter/shared/LoadingScreenHelper.h"

#include "base/Chance.h"

PrototypeVOPtr LoadingScreenHelper::chooseRandomPrototypeByWeight(const PrototypeList& records) {
    auto weight = [](const PrototypeVOPtr& record) { return record->getUnsafeValue("weight").number(); };
    double left = 0;
    for (const auto& record : records) left += weight(record);
    left *= chance();
    for (const auto& record : records) {
        // With weights 1 and 3 and a chance of 0.5, `left` starts at 2, falls to 1, then to -2:
        // the second record is chosen.
        left -= weight(record);
        if (left < 0) return record;
    }
    // Reached when nothing went below 0, for example when all weights are 0.
    return records.back();
}
