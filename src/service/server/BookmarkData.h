#pragma once
#include <string>

class Fields;

// A place in a sector that the player has marked. Of the prototypes it gives the keys.
struct BookmarkData {
    std::string name;
    std::string sector;
    std::string sectorNamePrototype;
    std::string sectorEnumPrototype;
    std::string sectorPrototype;
    int x = 0;
    int y = 0;
    int index = 0;  // its number; what is sent to the server states it apart

    void fields(Fields& f);
};
