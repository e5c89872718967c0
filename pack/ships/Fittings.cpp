/*
 * Adds common parts to a Solid: turrets, engines and scattered roof boxes. Their proportions
 * follow from one or two sizes, so that small and large ships can share them. bands adds no shape;
 * it returns a function that recolours a spot.
 */
#include "pack/ships/Fittings.h"

#include <string>

#include "pack/core/Random.h"

void turret(Solid& solid, double x, double y, double z, double size, const Material& house, const Material& barrels,
            double ahead, int guns) {
    solid.prism(polygon(8, size, x, y, 0.3927), z - 0.5, z + size * 0.35, barrels);
    solid.box(x - size * 0.75, x + size * 0.7, y - size * 0.62, y + size * 0.62, z + size * 0.3, z + size * 1.05, house,
              size * 0.22);
    for (int i = 0; i < guns; ++i) {
        // Centres the row of barrels: two guns lie at -0.31 and +0.31 of `size`, a single one at
        // 0.
        double side = y + (i - (guns - 1) / 2.0) * size * 0.62;
        solid.lathe({x + ahead * size * 0.5, side, z + size * 0.7}, {ahead, 0, 0},
                    {{0, size * 0.17}, {size * 1.5, size * 0.14}, {size * 1.5, size * 0.2}, {size * 1.8, size * 0.2}},
                    barrels, 6);
    }
}

void engine(Solid& solid, const Burner& burner, double x, double y, double z, double radius, double length,
            double flame, int sides, double smooth) {
    double r = radius, l = length;
    // The axis points to the stern, so positive distances lie behind x, which is the housing's
    // middle.
    solid.lathe({x, y, z}, {-1, 0, 0},
                {{-l * 0.5, r * 0.45},
                 {-l * 0.38, r * 0.9},
                 {-l * 0.1, r},
                 {l * 0.2, r},
                 {l * 0.24, r * 1.12},
                 {l * 0.42, r * 1.12},
                 {l * 0.5, r * 0.9}},
                burner.housing, sides, smooth);
    solid.lathe({x - l * 0.5, y, z}, {-1, 0, 0}, {{-0.5, r * 0.78}, {0.3, r * 0.78}}, burner.fire, sides, 0);
    solid.flames.push_back({{x - l * 0.5, y, z}, r * flame * 1.7, r * 0.62, linear(burner.light)});
}

void fittings(Solid& solid, const Material& steel, const Material& dark, double x0, double x1, double y0, double y1,
              double z, int count, int seed, double size, bool both) {
    // The same seed gives the same boxes on each run. Adding or reordering draws below would
    // change the roofs of all ships that use this.
    Random random("fittings " + std::to_string(seed));
    for (int i = 0; i < count; ++i) {
        double x = random.real(x0, x1), y = random.real(y0, y1);
        double length = random.real(0.8, 2.6) * size, width = random.real(0.5, 1.5) * size;
        double height = random.real(0.35, 1.1) * size;
        const Material& material = random.below(2) ? steel : dark;
        for (double side : {1.0, -1.0}) {
            solid.box(x - length, x + length, side * y - width, side * y + width, z - 0.4, z + height, material,
                      std::min(height, width) * 0.3);
            if (!both) break;
        }
    }
}

std::function<void(Spot&)> bands(int color, const std::vector<Band>& bands) {
    return [paint = linear(color), bands](Spot& spot) {
        // Taken once, before painting, so overlapping bands do not brighten each other. Dark spots
        // stay unpainted, and a tone of 0.3 gives paint at 0.45 + 0.48 = 0.93.
        float tone = (spot.color.x + spot.color.y + spot.color.z) / 3;
        if (spot.normal.z <= 0.25f || tone <= 0.09f) return;
        for (const Band& band : bands) {
            if (spot.place.x > band.x0 && spot.place.x < band.x1) spot.color = paint * (0.45f + tone * 1.6f);
        }
    };
}
