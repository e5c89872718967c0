/*
 * Derives the force fields of a base from the positions of its buildings; nothing is stored
 * between calls. wallsOf() picks the usable pylons, tests each pair once with joins(), and drops a
 * pair if another building stands in its gap(). Positions and sizes are in fine cells.
 */
#include "model/starbase/Walls.h"

#include <algorithm>

#include "enum/TypeEnum.h"
#include "model/starbase/BuildingVO.h"

namespace {

bool standsIn(const BuildingVO& building, const Rectangle& gap) {
    return Rectangle{double(building.baseX), double(building.baseY), double(building.sizeX()), double(building.sizeY())}
        .intersects(gap);
}

bool joins(const BuildingVO& one, const BuildingVO& other) {
    constexpr int COARSE = 5;  // fine cells per coarse cell, in which the reach of a pylon is given
    const int dx = std::abs(one.baseX - other.baseX), dy = std::abs(one.baseY - other.baseY);
    const int reach = std::max(one.shieldRadius(), other.shieldRadius()) * COARSE;
    // One of the distances must be 0, so diagonal pairs never join, and their sum is then the
    // distance along the line. With a radius of 4 the reach is 20: pylons 20 cells apart join,
    // those 21 apart don't, and at 5 or less there is no room between them. The larger radius of
    // the two counts.
    return !(dx && dy) && dx + dy > Wall::WIDTH && dx + dy <= reach;
}

}  // namespace

std::string Wall::id() const {
    // Sorting the two ids gives the same wall the same id, whichever pylon comes first in the
    // list.
    return TypeEnum::FORCEFIELD + std::min(one->id, other->id) + "-" + std::max(one->id, other->id);
}

Rectangle Wall::gap() const {
    const int dx = std::abs(one->baseX - other->baseX), dy = std::abs(one->baseY - other->baseY);
    // Only the axis along which the pylons differ is shortened. For pylons at (10, 40) and (30,
    // 40) the gap starts at (15, 40) and is 15 wide and 5 high.
    return {double(std::min(one->baseX, other->baseX) + (dx ? WIDTH : 0)),
            double(std::min(one->baseY, other->baseY) + (dy ? WIDTH : 0)), double(std::max(dx - WIDTH, WIDTH)),
            double(std::max(dy - WIDTH, WIDTH))};
}

std::vector<Wall> wallsOf(const std::vector<std::shared_ptr<const BuildingVO>>& buildings) {
    std::vector<std::shared_ptr<const BuildingVO>> pylons;
    for (const auto& building : buildings)
        if (building->itemClass() == TypeEnum::PYLON && building->currentHealth() == 1 && building->built())
            pylons.push_back(building);
    std::vector<Wall> walls;
    for (std::size_t i = 0; i < pylons.size(); ++i) {
        for (std::size_t j = i + 1; j < pylons.size(); ++j) {
            if (!joins(*pylons[i], *pylons[j])) continue;
            const Wall wall{pylons[i], pylons[j]};
            // Looks at all buildings, including pylons that are damaged or unfinished. A pylon in
            // the middle therefore blocks the longer wall, and only its two neighbours connect to
            // it.
            auto blocks = [&, gap = wall.gap()](auto& building) {
                return building != wall.one && building != wall.other && standsIn(*building, gap);
            };
            if (std::ranges::none_of(buildings, blocks)) walls.push_back(wall);
        }
    }
    return walls;
}
