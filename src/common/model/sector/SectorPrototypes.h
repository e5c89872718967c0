#pragma once
#include "model/prototype/PrototypeVO.h"

// The prototypes that describe a sector. Any of them may be null: the texts that depend on it are then empty.
struct SectorPrototypes {
    PrototypeVOPtr sectorPrototype;
    PrototypeVOPtr sectorNamePrototype;
    PrototypeVOPtr sectorEnumPrototype;

    void find(const std::string& sector, const std::string& sectorName, const std::string& sectorEnum);

    // Two text keys, whose texts are shown one after the other.
    std::string sectorName() const { return nameString(sectorNamePrototype); }
    std::string sectorEnum() const { return nameString(sectorEnumPrototype); }

private:
    static std::string nameString(const PrototypeVOPtr& prototype) {
        return prototype ? prototype->getUnsafeValue("nameString").text() : "";
    }
};
