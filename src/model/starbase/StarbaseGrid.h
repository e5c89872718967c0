#pragma once
#include <functional>
#include <unordered_map>

#include "platform/Geometry.h"

class BuildingVO;

// Where buildings may stand. The base is drawn aslant on the screen; here it is a square of fine cells, each of which
// is open space, platform, building or wall.
class StarbaseGrid {
public:
    static constexpr int ALL_CLEAR = 0;
    static constexpr int GRID_OCCUPIED = 1;

    // On the screen. No building may have its centre in the border.
    static constexpr double PLAY_SPACE_WIDTH = 5000;
    static constexpr double PLAY_SPACE_HEIGHT = 5000;
    static constexpr double PLAY_SPACE_NOBUILD_WIDTH = 540;
    static constexpr double PLAY_SPACE_NOBUILD_HEIGHT = 540;

    enum Cell { NEVER_WRITTEN = -1, OPEN_SPACE = 0, PLATFORM = 1, BUILDING = 2, WALL = 3 };

    StarbaseGrid();

    int confirmAddToGrid(const BuildingVO& building) const;  // changes nothing
    int addToGrid(const BuildingVO& building, bool force = false);
    void removeFromGrid(const BuildingVO& building);
    bool canMovePlatform(const BuildingVO& building) const;  // nothing stands on it
    Cell cell(int column, int row) const;

    // Moves the point to where the building fits the grid, and the building there: by fine cells, or by five at once.
    void snapToGrid(Point& point, BuildingVO& building, bool fine = true) const;

    Point convertPointToIsometric(Point grid) const;
    Point convertPointFromIsometric(Point screen) const;
    Point convertIsoToGrid(Point screen) const;  // a cell's column and row
    Point convertGridToIso(Point cell) const;
    Point convertBuildingGridToIso(const BuildingVO& building) const;                // its centre on the screen
    void convertBuildingIsoToGrid(const Point& center, BuildingVO& building) const;  // moves it there

    // Every fifth cell on the screen, for the debug console.
    void showGrid(const std::function<void(Point screen)>& createGridSquare) const;

private:
    enum Mode { TEST, PLACE, FORCE, REMOVE };
    struct Footprint;
    static int index(double x, double y, double cellSize, int columns);
    void placeBase();
    void fill(int firstColumn, int lastColumn, int firstRow, int lastRow, Cell cell);
    bool inBorder(const BuildingVO& building) const;

    std::unordered_map<int, Cell> _cells;
};
