#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/Geometry.h"

class BuildingVO;

// A force field between two pylons of a base.
struct Wall {
    static constexpr int WIDTH = 5;  // of a pylon and of the force field, in cells

    std::shared_ptr<const BuildingVO> one;
    std::shared_ptr<const BuildingVO> other;

    std::string id() const;
    Rectangle gap() const;  // the cells between the pylons, which the force field fills
};

// Finds all force fields: undamaged pylons connect if they are in line, within reach, and nothing stands between them.
std::vector<Wall> wallsOf(const std::vector<std::shared_ptr<const BuildingVO>>& buildings);
