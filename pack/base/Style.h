#pragma once
#include "pack/ships/Hulls.h"
#include "pack/solid/Solid.h"

// The building style of a people: materials and common parts. With them one plan gives a house of VUR, a hive of
// Zavovovudiv, a forge of Ziriraza or a monument of the empire.
struct Style {
    static Style of(People people);
    static Style neutral();  // for parts that look alike for every people
    static Style ruined();   // grey and dark, for damaged and destroyed buildings of every people
    // A copy with plates enlarged by `factor`, for models that are drawn smaller than buildings: plates of the usual
    // size would look like masonry there.
    Style coarser(double factor) const;

    People people = People::Vur;
    Material wall, steel, dark, paint, ochre;
    Material deck, apron, rim;  // floors are darker than what stands on them
    Material pane, strip, fire, beacon, green;
    Material cabin, vault;  // materials with lit windows: of rooms, of machine halls
    int light = 0;
};

// The ground plate of a building, reaching `half` to each side.
void foundation(Solid& solid, const Style& style, double half, double height = 3);
// A storey: eight-sided, round, square or six-sided, by the people's style.
void storey(Solid& solid, const Style& style, double radius, double z0, double z1, const Material& material,
            double roof = 0.94, double x = 0, double y = 0);
// The top of a tower: an antenna, horns, a chimney or a shard, by the people's style.
void spire(Solid& solid, const Style& style, double z, double height, double x = 0, double y = 0);
void lightPost(Solid& solid, const Style& style, double x, double y, double height = 9);
// Small machines on a roof or a floor.
void clutter(Solid& solid, const Style& style, double x0, double x1, double y0, double y1, double z, int count,
             int seed, double size = 1);
// Glass over a garden or a hall, with its ribs.
void glassDome(Solid& solid, const Style& style, double radius, double z, double flat, const Material& inside,
               int ribs = 8);
