#pragma once
#include <memory>
#include <string>
#include <vector>

class BuildingVO;

// A wall of force between two pylons of a base.
struct Wall {
    std::shared_ptr<const BuildingVO> one;
    std::shared_ptr<const BuildingVO> other;

    std::string id() const;
};

// Pylons that are whole and in line join, as far as they reach and where nothing stands between them.
std::vector<Wall> wallsOf(const std::vector<std::shared_ptr<const BuildingVO>>& buildings);
