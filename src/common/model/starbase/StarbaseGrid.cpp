/*
 * Converts between screen positions and grid cells, and records which cells the buildings of a
 * base take up. A screen point is stretched and turned into flat grid pixels, which divided by
 * CELL give column and row. kindOf() drives the bookkeeping: addToGrid() expects one kind of cell
 * under a building and writes another, and removeFromGrid() puts the first kind back. To move a
 * building, remove it before its position changes, then check and add it at the new one.
 */
#include "model/starbase/StarbaseGrid.h"

#include "enum/StarbaseConstructionEnum.h"
#include "enum/TypeEnum.h"
#include "model/starbase/BuildingVO.h"

namespace {

// The server stores positions on this grid: these numbers must never change.
constexpr int COARSE = 5;  // fine cells per coarse cell
constexpr double ISO_SCALE = 0.5;
constexpr double ISO_ROTATION = 0.7853981624999999;  // radians: slightly less than 45 degrees
constexpr Point PIVOT = {StarbaseGrid::PLAY_SPACE_WIDTH / 2, StarbaseGrid::PLAY_SPACE_HEIGHT / 2};
constexpr double OFFSET = 2803.300857312627;  // makes the coordinates of all cells positive

const double COS = std::cos(ISO_ROTATION);
const double SIN = std::sin(ISO_ROTATION);

// Less than 0.5: leaves a margin for rounding errors when a position is converted to a cell.
constexpr double ALMOST_HALF = 0.49;

}  // namespace

// Marks the hub: a block that can't be built on, within it the platform for the first buildings, and strips on its four
// sides to which platforms can be attached.
StarbaseGrid::StarbaseGrid() : _cells(COLUMNS * COLUMNS, NEVER_WRITTEN) {
    // Later marks overwrite earlier ones, so the order counts: the platform is cut out of the
    // block, then the strips out of both.
    auto mark = [this](const Area& area, Cell value) { each(area, [=](std::int8_t& cell) { cell = value; }); };
    mark({265, 265, 61, 61}, BUILDING);
    mark({275, 275, 46, 46}, PLATFORM);
    // Columns 265 to 274 and rows 280 to 314: two coarse cells deep and seven long.
    mark({265, 280, 10, 35}, OPEN_SPACE);
    mark({280, 265, 35, 10}, OPEN_SPACE);
    mark({320, 280, 10, 35}, OPEN_SPACE);
    mark({280, 320, 35, 10}, OPEN_SPACE);
}

// Undoes the flattening of y first, then turns the point about PIVOT. The screen point (2500,
// 2500) gives about (5303, 5303), which is in column 294 and row 294.
Point StarbaseGrid::convertPointFromIsometric(Point screen) {
    double x = screen.x - PIVOT.x;
    double y = (screen.y - PIVOT.y) / ISO_SCALE;
    return {x * COS + y * SIN + PIVOT.x + OFFSET, -x * SIN + y * COS + PIVOT.y + OFFSET};
}

// Reverses convertPointFromIsometric() with its steps in the opposite order, so a change to one
// needs its counterpart in the other.
Point StarbaseGrid::convertPointToIsometric(Point grid) {
    double x = grid.x - OFFSET - PIVOT.x;
    double y = grid.y - OFFSET - PIVOT.y;
    return {x * COS - y * SIN + PIVOT.x, (x * SIN + y * COS) * ISO_SCALE + PIVOT.y};
}

Point StarbaseGrid::convertIsoToGrid(Point screen) {
    Point grid = convertPointFromIsometric(screen);
    // Truncating equals rounding down only from 0 upwards, which is why OFFSET has to keep the
    // coordinates positive.
    return {std::trunc(grid.x * (1 / CELL)), std::trunc(grid.y * (1 / CELL))};
}

Point StarbaseGrid::convertGridToIso(Point cell) {
    return convertPointToIsometric(cell * CELL);
}

Point StarbaseGrid::convertBuildingGridToIso(const BuildingVO& building) {
    double width = building.sizeX();
    double height = building.sizeY();
    // A force field is centred as if it filled one coarse cell, whatever its own size.
    if (building.itemClass() == TypeEnum::FORCEFIELD) width = height = COARSE;
    return convertGridToIso({building.baseX + width * 0.5, building.baseY + height * 0.5});
}

// Writes baseX and baseY directly, not through place(), so a building in hand really moves while
// its home stays.
void StarbaseGrid::convertBuildingIsoToGrid(const Point& center, BuildingVO& building) {
    Point corner = convertPointFromIsometric(center);
    // A building 5 cells wide whose first column is 100 has its centre at 1845. Less 44.1 that is
    // 1800.9, inside column 100. An exact half would give 1800, where a rounding error could yield
    // column 99.
    corner.x -= building.sizeX() * ALMOST_HALF * CELL;
    corner.y -= building.sizeY() * ALMOST_HALF * CELL;
    Point cell = convertIsoToGrid(convertPointToIsometric(corner));
    building.baseX = int(cell.x);
    building.baseY = int(cell.y);
}

void StarbaseGrid::snapToGrid(Point& point, BuildingVO& building) {
    double step = needsPlatform(building) ? CELL : CELL * COARSE;
    Point grid = convertPointFromIsometric(point);
    // Goes down to the edge of a step: with the coarse step of 90, 1000 becomes 990.
    grid.x = std::trunc(grid.x * (1 / step)) * step;
    grid.y = std::trunc(grid.y * (1 / step)) * step;
    // Such a size has its centre in the middle of a step, not on an edge. A platform 5 cells wide
    // goes from 990 to 1035, which puts its first column at 55, a multiple of five.
    if (building.sizeX() % 10 != 0) grid.x += step / 2;
    if (building.sizeY() % 10 != 0) grid.y += step / 2;
    point = convertPointToIsometric(grid);
    convertBuildingIsoToGrid(point, building);
}

void StarbaseGrid::showGrid(const std::function<void(Point screen)>& createGridSquare) {
    for (int column = 0; column < COLUMNS; column += COARSE)
        for (int row = 0; row < COLUMNS; row += COARSE)
            createGridSquare(convertGridToIso({double(column), double(row)}));
}

StarbaseGrid::Kind StarbaseGrid::kindOf(const BuildingVO& building) {
    // Tested before the category, so a pylon becomes a wall whatever its category is.
    if (building.itemClass() == TypeEnum::PYLON) return {OPEN_SPACE, WALL};
    if (building.constructionCategory() == StarbaseConstructionEnum::PLATFORM) return {OPEN_SPACE, PLATFORM};
    return {PLATFORM, BUILDING};
}

bool StarbaseGrid::needsPlatform(const BuildingVO& building) {
    return kindOf(building).needs == PLATFORM;
}

StarbaseGrid::Area StarbaseGrid::footprint(const BuildingVO& building) {
    return {building.baseX, building.baseY, building.sizeX(), building.sizeY()};
}

bool StarbaseGrid::inBorder(const BuildingVO& building) {
    // Only the centre counts, so a footprint may reach into the border. Permitted centres lie
    // between cells 63 and 525 on both axes, well away from the ends of the array.
    Point center = convertBuildingGridToIso(building);
    return center.x < PLAY_SPACE_NOBUILD_WIDTH || center.x > PLAY_SPACE_WIDTH - PLAY_SPACE_NOBUILD_WIDTH ||
           center.y < PLAY_SPACE_NOBUILD_HEIGHT || center.y > PLAY_SPACE_HEIGHT - PLAY_SPACE_NOBUILD_HEIGHT;
}

StarbaseGrid::Cell StarbaseGrid::cell(int column, int row) const {
    // Without this test, column 745 would read the first cell of the next row.
    bool outside = column < 0 || column >= COLUMNS || row < 0 || row >= COLUMNS;
    return outside ? NEVER_WRITTEN : Cell(_cells[column + row * COLUMNS]);
}

template <class Change>
void StarbaseGrid::each(const Area& area, Change change) {
    // Clips the area to the grid, so a footprint that sticks out changes only cells that exist.
    int lastColumn = std::min(area.column + area.columns, COLUMNS);
    int lastRow = std::min(area.row + area.rows, COLUMNS);
    for (int row = std::max(area.row, 0); row < lastRow; ++row)
        for (int column = std::max(area.column, 0); column < lastColumn; ++column)
            change(_cells[column + row * COLUMNS]);
}

// A building that is already on the grid fails at its own place, since its cells no longer hold
// the kind that it needs.
StarbaseGrid::Fit StarbaseGrid::confirmAddToGrid(const BuildingVO& building) const {
    if (inBorder(building)) return GRID_OCCUPIED;
    Cell needed = kindOf(building).needs;
    Area area = footprint(building);
    for (int row = area.row; row < area.row + area.rows; ++row) {
        for (int column = area.column; column < area.column + area.columns; ++column) {
            Cell there = cell(column, row);
            if (there == NEVER_WRITTEN) there = OPEN_SPACE;
            if (there != needed) return GRID_OCCUPIED;
        }
    }
    return ALL_CLEAR;
}

// With `force`, a cell keeps the higher of its old and new value: a building may arrive from the server before its
// platform.
StarbaseGrid::Fit StarbaseGrid::addToGrid(const BuildingVO& building, bool force) {
    // Force skips the test of the cells but not that of the border, where the building is still
    // refused.
    Fit result = force && !inBorder(building) ? ALL_CLEAR : confirmAddToGrid(building);
    if (result != ALL_CLEAR) return result;
    std::int8_t becomes = kindOf(building).becomes;
    each(footprint(building), [=](std::int8_t& cell) { cell = std::max(cell, becomes); });
    return ALL_CLEAR;
}

void StarbaseGrid::removeFromGrid(const BuildingVO& building) {
    // addToGrid() enters nothing in the border, so there is nothing to take back.
    if (inBorder(building)) return;
    std::int8_t beneath = kindOf(building).needs;
    // A platform's cells become open space even where a building stands on them, so ask
    // canMovePlatform() first.
    each(footprint(building), [=](std::int8_t& cell) {
        // Open cells stay as they are: removing a building that was never added creates no
        // platform in open space.
        if (cell > OPEN_SPACE) cell = beneath;
    });
}

bool StarbaseGrid::canMovePlatform(const BuildingVO& building) const {
    Area area = footprint(building);
    for (int row = area.row; row < area.row + area.rows; ++row)
        for (int column = area.column; column < area.column + area.columns; ++column)
            if (cell(column, row) == BUILDING) return false;
    return true;
}
