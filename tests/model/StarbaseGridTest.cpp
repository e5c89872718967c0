/*
 * Checks the grid on which a starbase is built. Pieces of a given size and category are tried
 * against it, written into it and taken out again, and single cells are read to see what is left
 * behind. The last case turns isometric points into grid cells and back, and checks that both
 * directions agree.
 */
#include <doctest/doctest.h>

#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseGrid.h"

namespace {

// Carries just the prototype fields used here, so no game tables are needed. A piece covers size
// by size cells, counted upwards from baseX and baseY.
struct Piece : BuildingVO {
    Piece(int x, int y, int size, const char* category = "Base", const char* itemClass = "Dock") {
        baseX = x;
        baseY = y;
        setPrototype(make<PrototypeVO>(Value::Map{
            {"itemClass", itemClass}, {"constructionCategory", category}, {"sizeX", size}, {"sizeY", size}}));
    }
};

}  // namespace

TEST_CASE("build grid: buildings and platforms have their allowed places on a new base") {
    StarbaseGrid grid;
    // The last four rows test the border along x. A piece of 5 cells at 445 ends at 449 and fits;
    // at 446 it would end at 450 and doesn't. On the other side, 139 is the first start that fits.
    for (auto [x, y, size, category, result] : {
             std::tuple{289, 289, 10, "Base", StarbaseGrid::ALL_CLEAR},
             {289, 289, 5, "Platform", StarbaseGrid::GRID_OCCUPIED},
             {270, 290, 5, "Platform", StarbaseGrid::ALL_CLEAR},
             {315, 289, 10, "Base", StarbaseGrid::GRID_OCCUPIED},
             {270, 270, 5, "Base", StarbaseGrid::GRID_OCCUPIED},
             {100, 100, 5, "Platform", StarbaseGrid::GRID_OCCUPIED},
             {138, 292, 5, "Platform", StarbaseGrid::GRID_OCCUPIED},  // one cell too far into the border
             {139, 292, 5, "Platform", StarbaseGrid::ALL_CLEAR},
             {445, 292, 5, "Platform", StarbaseGrid::ALL_CLEAR},
             {446, 292, 5, "Platform", StarbaseGrid::GRID_OCCUPIED},
         }) {
        INFO(x, " ", y, " ", category);
        CHECK(grid.confirmAddToGrid(Piece(x, y, size, category)) == result);
    }
}

TEST_CASE("build grid: a removed building leaves the cells as they were") {
    StarbaseGrid grid;
    Piece platform(270, 290, 5, "Platform");
    Piece turret(270, 290, 5, "Defense", "PointDefensePlatform");
    Piece pylon(200, 292, 5, "Defense", "Pylon");
    // This turret needs a platform below it. The refused attempt must leave its cells unchanged.
    CHECK(grid.addToGrid(turret) == StarbaseGrid::GRID_OCCUPIED);
    CHECK(grid.cell(270, 290) == StarbaseGrid::OPEN_SPACE);
    CHECK(grid.addToGrid(platform) == StarbaseGrid::ALL_CLEAR);
    CHECK(grid.canMovePlatform(platform));
    CHECK(grid.addToGrid(turret) == StarbaseGrid::ALL_CLEAR);
    CHECK(!grid.canMovePlatform(platform));
    grid.forceToGrid(platform);  // forced, after the turret: the turret's cells stay
    // This is the far corner of both pieces: 270 + 4 and 290 + 4.
    CHECK(grid.cell(274, 294) == StarbaseGrid::BUILDING);
    grid.removeFromGrid(turret);
    CHECK(grid.cell(274, 294) == StarbaseGrid::PLATFORM);
    grid.addToGrid(pylon);
    CHECK(grid.cell(204, 296) == StarbaseGrid::WALL);
    grid.removeFromGrid(pylon);
    CHECK(grid.cell(204, 296) == StarbaseGrid::OPEN_SPACE);
    // The pylon covered 200 to 204, so 205 was not touched. A freed cell reads OPEN_SPACE, which
    // is not the same as a cell without a write.
    CHECK(grid.cell(205, 296) == StarbaseGrid::NEVER_WRITTEN);
}

TEST_CASE("build grid: dragged buildings snap to the cells that the server uses") {
    for (auto [size, category, itemClass, cell, y] : {std::tuple{10, "Base", "Dock", 289, 2492.009},
                                                      {5, "Defense", "PointDefensePlatform", 292, 2498.373},
                                                      {10, "Platform", "StarbasePlatformA", 285, 2441.097},
                                                      {5, "Defense", "Pylon", 290, 2472.917}}) {
        CAPTURE(itemClass);
        Piece piece(0, 0, size, category, itemClass);
        Point point = {2500, 2500};
        StarbaseGrid::snapToGrid(point, piece);
        CHECK(piece.baseX == cell);
        CHECK(piece.baseY == cell);
        // The two cell numbers are equal, so x stays at 2500 and just y moves to the snapped
        // place.
        CHECK(point.x == doctest::Approx(2500));
        CHECK(point.y == doctest::Approx(y).epsilon(1e-6));
        // The way back from the cells gives the snapped point, not the point that was dragged to.
        Point center = StarbaseGrid::convertBuildingGridToIso(piece);
        CHECK(center.y == doctest::Approx(point.y));
    }
}
