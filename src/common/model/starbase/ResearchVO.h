/*
 * Ties a researched prototype to its base and owner; level and required building class are looked
 * up by field name on each call.
 */
#pragma once
#include "model/prototype/OwnedVO.h"

struct ResearchData;

// A technology that a base has researched.
class ResearchVO : public OwnedVO {
public:
    std::string id;
    std::string baseID;
    std::string playerOwnerID;

    void importData(const ResearchData& data, PrototypeVOPtr prototype);
    int level() const { return getUnsafeValue("level").integer(); }
    const std::string& requiredBuildingClass() const { return getValue("requiredBuildingClass").text(); }
};
