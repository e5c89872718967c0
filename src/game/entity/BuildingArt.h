#pragma once
#include <string>

class BuildingVO;

// Which picture shows a building at its level and health.
struct BuildingArt {
    std::string type;  // of its sprite pack
    std::string label;
    bool damaged = false;
    bool destroyed = false;
    const char* part = nullptr;  // what moves on it while it stands: a TypeEnum

    static BuildingArt of(const BuildingVO& building, const std::string& spriteName);
};
