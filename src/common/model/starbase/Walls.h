#pragma once
#include <memory>
#include <string>
#include <vector>

class BuildingVO;

// A force field between two pylons of a base.
struct Wall {
    std::shared_ptr<const BuildingVO> one;
    std::shared_ptr<const BuildingVO> other;

    std::string id() const;
};

// Finds all force fields: undamaged pylons connect if they are in line, within reach, and nothing stands between them.
std::vector<Wall> wallsOf(const std::vector<std::shared_ptr<const BuildingVO>>& buildings);
