#pragma once
#include <cstdint>
#include <functional>
#include <vector>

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
    static constexpr int COLUMNS = 745;  // of fine cells, and as many rows
    static constexpr double CELL = 18;   // pixels of a fine one

    enum Cell { NEVER_WRITTEN = -1, OPEN_SPACE = 0, PLATFORM = 1, BUILDING = 2, WALL = 3 };

    StarbaseGrid();

    int confirmAddToGrid(const BuildingVO& building) const;  // changes nothing
    int addToGrid(const BuildingVO& building, bool force = false);
    void removeFromGrid(const BuildingVO& building);
    bool canMovePlatform(const BuildingVO& building) const;  // nothing stands on it
    Cell cell(int column, int row) const;

    // Moves the point to where the building fits the grid, and the building there: by fine cells, or by five at once.
    static void snapToGrid(Point& point, BuildingVO& building, bool fine = true);

    static Point convertPointToIsometric(Point grid);
    static Point convertPointFromIsometric(Point screen);
    static Point convertIsoToGrid(Point screen);  // a cell's column and row
    static Point convertGridToIso(Point cell);
    static Point convertBuildingGridToIso(const BuildingVO& building);                // its centre on the screen
    static void convertBuildingIsoToGrid(const Point& center, BuildingVO& building);  // moves it there

    // Every fifth cell on the screen, for the debug console.
    static void showGrid(const std::function<void(Point screen)>& createGridSquare);

private:
    // What a kind of building stands on, and what its cells become.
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
