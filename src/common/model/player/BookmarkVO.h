#pragma once
#include "model/sector/SectorPrototypes.h"

// A place in a sector that the player has marked.
struct BookmarkVO : SectorPrototypes {
    std::string name;
    std::string sector;
    int x = 0;
    int y = 0;
    int index = 0;

    std::string displayX() const { return std::to_string(x / 100); }
    std::string displayY() const { return std::to_string(y / 100); }
};
