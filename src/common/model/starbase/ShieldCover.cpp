/*
 * Tests whether a building's middle lies within a generator's shield radius, measured in fine
 * cells.
 */
#include "model/starbase/ShieldCover.h"

#include <cmath>

#include "enum/TypeEnum.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseGrid.h"

bool covers(const BuildingVO& generator, const BuildingVO& building) {
    if (generator.itemClass() != TypeEnum::SHIELD_GENERATOR || &generator == &building || !generator.firstModule())
        return false;
    constexpr double MIDDLE = 2.5;  // of a generator, in cells from its corner
    const Point source{generator.baseX + MIDDLE, generator.baseY + MIDDLE};
    const double half = building.sizeX() / 2.0;
    const Point middle{building.baseX + half, building.baseY + half};
    // The radius becomes whole cells: 200 / 18 is 11.1, so 11. A middle exactly 11 cells away
    // isn't covered.
    return distance(middle, source) < std::round(generator.shieldRadius() / StarbaseGrid::CELL);
}
