#pragma once
#include <vector>

#include "pack/solid/Solid.h"

// Parts that ships and buildings share.

void turret(Solid& solid, double x, double y, double z, double size, const Material& house, const Material& barrels,
            double ahead = 1, int guns = 2);

struct Burner {
    Material housing;
    Material fire;
    int light;  // colour of the flame
};
void engine(Solid& solid, const Burner& burner, double x, double y, double z, double radius, double length,
            double flame = 2.4, int sides = 8, double smooth = 0);

// Scatters small boxes over a flat roof, as hatches and vents. With `both` each box is repeated on the other side (-y).
void fittings(Solid& solid, const Material& steel, const Material& dark, double x0, double x1, double y0, double y1,
              double z, int count, int seed, double size = 1, bool both = true);

// Coloured stripes across the upper side, each from x0 to x1.
struct Band {
    double x0, x1;
};
std::function<void(Spot&)> bands(int color, const std::vector<Band>& bands);
