#pragma once
#include <string>

#include "model/prototype/IPrototype.h"

// A place in a sector that the player has marked.
struct BookmarkVO {
    std::string name;
    std::string sector;
    PrototypePtr sectorPrototype;  // any of the three may be missing
    PrototypePtr sectorNamePrototype;
    PrototypePtr sectorEnumPrototype;
    int x = 0;
    int y = 0;
    int index = 0;

    std::string sectorName() const { return nameString(sectorNamePrototype); }
    std::string sectorEnum() const { return nameString(sectorEnumPrototype); }
    std::string displayX() const { return std::to_string(x / 100); }
    std::string displayY() const { return std::to_string(y / 100); }

private:
    static std::string nameString(const PrototypePtr& prototype) {
        return prototype ? prototype->getValue("nameString").text() : "";
    }
};
