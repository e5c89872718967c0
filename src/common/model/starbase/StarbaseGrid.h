#pragma once
#include <cstdint>
#include <functional>
#include <vector>

#include "base/Geometry.h"

class BuildingVO;

// Keeps track of where buildings may stand. The base appears isometric on the screen; here it is a square of fine
// cells. Each cell is open space, platform, building or wall; cells that were never written count as open space.
class StarbaseGrid {
public:
    enum Fit : int { ALL_CLEAR = 0, GRID_OCCUPIED = 1 };

    // In pixels of the screen. The centre of a building can't lie within the border.
    static constexpr double PLAY_SPACE_WIDTH = 5000;
    static constexpr double PLAY_SPACE_HEIGHT = 5000;
    static constexpr double PLAY_SPACE_NOBUILD_WIDTH = 540;
    static constexpr double PLAY_SPACE_NOBUILD_HEIGHT = 540;
    static constexpr int COLUMNS = 745;  // number of fine columns, and of rows
    static constexpr double CELL = 18;   // width of a fine cell in pixels

    enum Cell { NEVER_WRITTEN = -1, OPEN_SPACE = 0, PLATFORM = 1, BUILDING = 2, WALL = 3 };

    StarbaseGrid();

    Fit confirmAddToGrid(const BuildingVO& building) const;  // only checks, doesn't add
    Fit addToGrid(const BuildingVO& building, bool force = false);
    void forceToGrid(const BuildingVO& building) { addToGrid(building, true); }  // whatever its cells hold
    void removeFromGrid(const BuildingVO& building);
    bool canMovePlatform(const BuildingVO& building) const;  // whether no building stands on the platform
    Cell cell(int column, int row) const;

    // Whether the building stands on platforms. Platforms themselves and pylons stand in open space.
    static bool needsPlatform(const BuildingVO& building);

    // Rounds the point and the building's position to fine cells. If the building stands in open space, rounds them to
    // coarse cells, which are five fine ones wide, so that it meets its neighbours.
    static void snapToGrid(Point& point, BuildingVO& building);

    static Point convertPointToIsometric(Point grid);
    static Point convertPointFromIsometric(Point screen);
    static Point convertIsoToGrid(Point screen);  // returns a cell's column and row
    static Point convertGridToIso(Point cell);
    static Point convertBuildingGridToIso(const BuildingVO& building);  // returns the building's centre on the screen
    static void convertBuildingIsoToGrid(const Point& center, BuildingVO& building);  // sets the building's position

    // Calls the function with the screen position of every fifth cell. For the debug console.
    static void showGrid(const std::function<void(Point screen)>& createGridSquare);

private:
    // The kind of cell that a building needs beneath it, and the kind that its cells become.
    struct Kind {
        Cell needs;
        Cell becomes;
    };
    struct Area {
        int column;
        int row;
        int columns;
        int rows;
    };
    static Kind kindOf(const BuildingVO& building);
    static Area footprint(const BuildingVO& building);
    static bool inBorder(const BuildingVO& building);
    template <class Change>
    void each(const Area& area, Change change);

    std::vector<std::int8_t> _cells;
};
