#pragma once
#include <string>

class BuildingVO;

// The picture of a building, depending on its level and health.
struct BuildingArt {
    std::string type;  // name of the sprite pack
    std::string label;
    bool damaged = false;
    bool destroyed = false;
    const char* part = nullptr;  // TypeEnum of its moving part; null if there is none

    static BuildingArt of(const BuildingVO& building, const std::string& spriteName);
};
