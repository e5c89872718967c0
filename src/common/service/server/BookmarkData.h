#pragma once
#include <string>

class Fields;

// A place in a sector that the player has marked. Prototypes are named by their keys.
struct BookmarkData {
    std::string name;
    std::string sector;
    std::string sectorNamePrototype;
    std::string sectorEnumPrototype;
    std::string sectorPrototype;
    int x = 0;
    int y = 0;
    int index = 0;  // number of the bookmark; requests send it in a field of their own

    void fields(Fields& f);
};
