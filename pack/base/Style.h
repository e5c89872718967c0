#pragma once
#include "pack/ships/Hulls.h"
#include "pack/solid/Solid.h"

// How a people builds. Buildings are put together from these parts, so that one plan gives a house of VUR, a hive of
// Zavovovudiv, a forge of Ziriraza or a monument of the empire.
struct Style {
    static Style of(People people);
    static Style neutral();  // for parts that look alike for all
    static Style ruined();   // grey and dark: damaged buildings look alike for all
    // For what is drawn smaller than buildings: with plates of their size it would look like masonry.
    Style coarser(double factor) const;

    People people = People::Vur;
    Material wall, steel, dark, paint, ochre;
    Material deck, apron, rim;  // floors are darker than what stands on them
    Material pane, strip, fire, beacon, green;
    Material cabin, vault;  // with windows: of rooms, of machines
    int light = 0;
};

// The ground plate of a building, reaching `half` to each side.
void foundation(Solid& solid, const Style& style, double half, double height = 3);
// A storey: eight-sided, round, square or six-sided, as the people likes it.
void storey(Solid& solid, const Style& style, double radius, double z0, double z1, const Material& material,
            double roof = 0.94, double x = 0, double y = 0);
// What ends a tower: an antenna, horns, a chimney or a shard.
void spire(Solid& solid, const Style& style, double z, double height, double x = 0, double y = 0);
void lightPost(Solid& solid, const Style& style, double x, double y, double height = 9);
// Small machines on a roof or a floor.
void clutter(Solid& solid, const Style& style, double x0, double x1, double y0, double y1, double z, int count,
             int seed, double size = 1);
// Glass over a garden or a hall, with its ribs.
void glassDome(Solid& solid, const Style& style, double radius, double z, double flat, const Material& inside,
               int ribs = 8);
