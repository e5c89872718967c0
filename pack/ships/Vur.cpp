/*
 * Shapes seven ships from hull sections, wings and small parts, with x running from stern to bow
 * and z up. A builder lays down the body first, sets narrower layers on top of it and adds the
 * parts beside the centre line through bothSides. prow and tower give the larger classes their
 * common features. All builders but transport also assign the ship's paint, which replaces the
 * whole list, so they must run before makeHull appends a livery.
 */
#include "pack/ships/Fittings.h"
#include "pack/ships/Hulls.h"

// The navy of VUR: arrow hulls with split prows and swept blades, straight chamfers, white lights.
namespace {
const Material PLATE = plated(0x8496A8, 0.35, 30, 9);
const Material STEEL = plated(0x4E6174, 0.35, 30, 7);
const Material DARK = plated(0x232D39, 0.3, 20, 5);
const Material BLUE = plated(0x1F78AC, 0.4, 30, 9);
const Material PANE = glass();
const Material STRIP = lamp(0x6BD7FF, 1.5);
const Material CABIN = withWindows(plated(0x74879A, 0.35, 30, 6), linear(0xFFE6B0) * 1.9f, 1.7, 1.9, 0.5);
// Copies STEEL, so it must stay below it.
const Burner BURNER{STEEL, lamp(0x6BD7FF, 3.2), 0x6BD7FF};

// The bridge, on all classes from the corvette up.
void tower(Solid& ship, double x, double z, double size) {
    double s = size;
    // Starts 0.5 below z so that no gap shows on a sloping deck. The upper storey likewise begins
    // at 0.65 of the size, inside this one, which ends at 0.75.
    ship.box(x - s * 1.9, x + s * 1.6, -s * 0.95, s * 0.95, z - 0.5, z + s * 0.75, CABIN, s * 0.22, 0.92);
    ship.box(x - s * 1.4, x + s * 0.7, -s * 0.62, s * 0.62, z + s * 0.65, z + s * 1.5, PLATE, s * 0.2, 0.85);
    ship.box(x + s * 0.25, x + s * 0.85, -s * 0.85, s * 0.85, z + s * 1.05, z + s * 1.4, PANE, s * 0.1);
    ship.lathe({x - s * 0.9, 0, z + s * 1.4}, {0, 0, 1}, {{0, s * 0.13}, {s * 1.3, s * 0.05}}, DARK, 5);
    ship.lathe({x - s * 1.3, s * 0.3, z + s * 1.4}, {0, 0, 1}, {{0, s * 0.1}, {s * 0.8, s * 0.05}}, DARK, 5);
}

// Two blades with a lit slot between them, reaching forward from x.
void prow(Solid& ship, double length, double x, double width, double z, double height, double gap) {
    struct Cut {
        double x, inner, outer, low, high;
    };
    // From tip to root. The inner edge goes from the full gap at the tip to 0.6 of it at the root,
    // so the slot opens forwards. For the heavy fighter the slot's edge lies at 0.35 * 5.2 = 1.82
    // at the tip and 1.09 at the root. The root starts 1 behind x, to be hidden in the hull.
    const Cut cuts[] = {
        {x + length, gap * width, gap * width * 1.25, z - height * 0.12, z + height * 0.12},
        {x + length * 0.55, gap * width * 0.9, width * 0.86, z - height * 0.38, z + height * 0.42},
        {x - 1, gap * width * 0.6, width, z - height * 0.5, z + height * 0.5},
    };
    bothSides([&](double s) {
        std::vector<Solid::Ring> rings;
        for (const auto& [at, a, b, low, high] : cuts) {
            // Size of the cut corners on the outer edge. The limits keep two corners from meeting:
            // together they use at most 60% of the height, and each at most 35% of the width. At
            // the heavy fighter's tip, 0.455 wide and 1.2 high, the width decides and k is 0.16.
            double k = std::min(0.35 * (b - a), 0.3 * (high - low));
            rings.push_back({{at, s * a, high},
                             {at, s * (b - k), high},
                             {at, s * b, high - k},
                             {at, s * b, low + k},
                             {at, s * (b - k), low},
                             {at, s * a, low}});
        }
        ship.stack(rings, PLATE);
    });
    double slot = gap * width;
    // At the root this floor is wider than the slot, 0.8 against 0.6 of the gap, so its edges
    // vanish in the blades. The strip of light that follows rises a little above it.
    ship.box(x - 1, x + length * 0.42, -slot * 0.8, slot * 0.8, z - height * 0.18, z + height * 0.1, DARK);
    ship.box(x - 1, x + length * 0.36, -slot * 0.3, slot * 0.3, z + height * 0.05, z + height * 0.16, STRIP);
}

void fighter(Solid& ship) {
    ship.hull(
        {{24, 0.7, -0.6, 0.6, 0.5}, {9, 3.2, -2.2, 2.4, 0.5}, {-4, 4.6, -2.8, 3.6, 0.5}, {-15, 4.2, -2.4, 3.0, 0.5}},
        PLATE);
    ship.hull({{9, 0.8, 1.8, 2.6, 0.6}, {4, 2.0, 2.2, 4.7, 0.7}, {-3, 1.8, 2.6, 5.0, 0.7}, {-8, 0.8, 2.6, 3.6, 0.6}},
              PANE);
    ship.wing({5, -13, 4, 0, 2.2}, {-9, -17, 17, -1.5, 1.0}, STEEL);
    // A panel on the steel wing. It shows because it is thicker: at 8.5 from the centre the steel
    // wing has tapered to about 1.8, while the panel has 2.3.
    ship.wing({-1, -5, 8.5, 0, 2.3}, {-7.5, -10.5, 14.5, -0.9, 1.7}, BLUE);
    bothSides([&](double s) {
        // Sits on the wing's tip, which ends at 17 to the side and -1.5 in height, so it has to
        // move along with the wing. It reaches from x = -15 to 7.
        ship.lathe({2, s * 16.8, -1.5}, {1, 0, 0}, {{-17, 0.6}, {-16, 1.1}, {-3, 1.1}, {-2, 0.5}, {5, 0.45}}, DARK, 6);
        engine(ship, BURNER, -14, s * 4.6, 0.4, 2.5, 11);
    });
    // The tail fin. Its foot at 2.5 lies inside the hull, and the top ring is shorter and further
    // back, which gives the sweep.
    ship.stack({{{-7, -0.5, 2.5}, {-17, -0.5, 2.5}, {-17, 0.5, 2.5}, {-7, 0.5, 2.5}},
                {{-14, -0.3, 8.5}, {-18.5, -0.3, 8.5}, {-18.5, 0.3, 8.5}, {-14, 0.3, 8.5}}},
               BLUE);
    // bands paints by position alone, so the stripe crosses the hull and the wings wherever they
    // are bright, face up and lie between 4.4 and 5.6.
    ship.paint = {bands(0x1F78AC, {{4.4, 5.6}})};
}

void heavyFighter(Solid& ship) {
    // The blades' root, at x = 9, lies inside the hull that begins at 13, so the joint is hidden.
    // The larger classes overlap in the same way.
    prow(ship, 19, 10, 5.2, 0, 5, 0.35);
    ship.hull({{13, 5.4, -2.6, 2.8, 0.5}, {2, 6.6, -3.2, 4, 0.5}, {-14, 6, -3, 4, 0.5}, {-21, 4.6, -2.2, 3, 0.5}},
              PLATE);
    ship.hull({{10, 1.4, 2.4, 3.2, 0.6}, {5, 2.4, 2.6, 5.6, 0.7}, {-3, 2.2, 3, 5.8, 0.7}, {-8, 1, 3, 4.4, 0.6}}, PANE);
    ship.wing({4, -17, 5, 0, 2.8}, {-8, -20, 20, -3, 1.2}, STEEL);
    ship.wing({-3, -9, 9, -0.3, 3}, {-8, -13, 16, -1.8, 2}, BLUE);
    ship.wing({-8, -19, 3, 3, 1.6}, {-17, -22, 10, 8.5, 0.9}, BLUE);
    bothSides([&](double s) {
        ship.lathe({5, s * 20, -3}, {1, 0, 0}, {{-21, 0.8}, {-19, 1.5}, {-4, 1.5}, {-3, 0.7}, {6, 0.6}}, DARK, 6);
        ship.lathe({5, s * 11.5, -2}, {1, 0, 0}, {{-12, 0.8}, {-11, 1.8}, {-2, 1.8}, {1, 0.6}}, STEEL, 6);
        engine(ship, BURNER, -18, s * 5.4, 0.6, 3.3, 14);
    });
    fittings(ship, STEEL, DARK, -15, -6, 1, 3, 3.9, 3, 4, 0.6);
    ship.paint = {bands(0x1F78AC, {{-10.5, -9}, {-8.4, -7.8}})};
}

void corvette(Solid& ship) {
    prow(ship, 26, 13, 7, 0, 7, 0.3);
    ship.hull({{17, 7.2, -3.6, 3.6, 0.45}, {4, 7.6, -4.2, 4.6, 0.4}, {-20, 8, -4.4, 5, 0.4}, {-32, 6.4, -3.4, 4, 0.4}},
              PLATE);
    ship.hull({{10, 3, 3.6, 4.6, 0.5}, {2, 4, 4, 7, 0.5}, {-22, 4, 4.6, 7.6, 0.5}, {-29, 2.6, 4, 5.6, 0.5}}, STEEL);
    // The deck rises from 7 at x = 2 to 7.6 at x = -22, so it is about 7.35 high here, and the
    // tower's foot at 6.7 is sunk into it.
    tower(ship, -12, 7.2, 3.4);
    ship.wing({6, -24, 7, -1, 4}, {-15, -28, 22, -4, 1.6}, PLATE);
    ship.wing({-4, -12, 12, -1.8, 4}, {-12, -18, 18.5, -3.1, 2.6}, BLUE);
    bothSides([&](double s) {
        ship.lathe({2, s * 22, -4}, {1, 0, 0}, {{-30, 1}, {-27, 2}, {-6, 2}, {-5, 0.9}, {7, 0.8}}, DARK, 6);
        engine(ship, BURNER, -28, s * 9, -0.4, 4, 20);
    });
    engine(ship, BURNER, -32, 0, 1, 3, 8);
    turret(ship, 8, 0, 4.4, 2.6, STEEL, DARK);
    fittings(ship, STEEL, DARK, -26, 8, 5, 6.8, 4.4, 7, 2, 0.8);
    ship.paint = {bands(0x1F78AC, {{-1.5, 0.6}, {1.4, 2.1}})};
}

void destroyer(Solid& ship) {
    prow(ship, 34, 18, 7.6, 0, 9, 0.3);
    ship.hull({{23, 7.8, -4.4, 4.4, 0.4},
               {8, 8.6, -5, 5.4, 0.4},
               {-4, 8.2, -5, 5.8, 0.4},
               {-26, 10.4, -5.6, 6.4, 0.4},
               {-42, 8.6, -4.6, 5, 0.4}},
              PLATE);
    ship.hull({{20, 4, 4, 5.4, 0.5}, {8, 5, 5, 7.6, 0.4}, {-30, 5.4, 5.8, 9, 0.4}, {-39, 3.6, 5, 7, 0.4}}, STEEL);
    tower(ship, -19, 8.7, 4.4);
    ship.wing({8, -32, 9, -1.5, 5}, {-18, -37, 27, -5.5, 2}, PLATE);
    ship.wing({-8, -20, 15, -2.6, 4.6}, {-18, -26, 23, -4.5, 3}, BLUE);
    ship.wing({-22, -36, 5, 7.5, 2.2}, {-33, -40, 13, 16, 1.2}, BLUE);
    bothSides([&](double s) {
        engine(ship, BURNER, -36, s * 11.5, -0.6, 4.6, 24);
        engine(ship, BURNER, -42, s * 4.2, 0.6, 3.4, 9);
        turret(ship, -6, s * 6.4, 5.6, 2.2, STEEL, DARK);
        ship.lathe({0, s * 27, -5.5}, {1, 0, 0}, {{-37, 1}, {-33, 2.2}, {-8, 2.2}, {-7, 1}, {7, 0.9}}, DARK, 6);
    });
    turret(ship, 13, 0, 6.4, 3, STEEL, DARK);
    // Stands higher than the turret in front, to shoot over it: these barrels lie at 8 + 0.7 * 3 =
    // 10.1, and the front house ends at 6.4 + 1.05 * 3 = 9.55.
    turret(ship, 2, 0, 8, 3, STEEL, DARK);
    fittings(ship, STEEL, DARK, -36, 16, 5.6, 7.6, 5.4, 12, 3, 0.9);
    ship.paint = {bands(0x1F78AC, {{-13, -10.5}, {-9.6, -8.8}})};
}

void battleship(Solid& ship) {
    prow(ship, 40, 25, 11, 0, 12, 0.26);
    ship.hull({{31, 11.2, -6, 6, 0.4},
               {14, 12, -6.6, 7, 0.35},
               {0, 11, -6.6, 7.4, 0.35},
               {-32, 15, -7.6, 8.4, 0.35},
               {-56, 12, -6, 6.6, 0.4}},
              PLATE);
    ship.hull({{28, 5.6, 5.6, 7.4, 0.5}, {14, 6.6, 6.6, 10, 0.4}, {-38, 8, 7.6, 12.2, 0.4}, {-52, 5, 6.4, 9, 0.4}},
              STEEL);
    tower(ship, -26, 12, 6);
    ship.wing({4, -46, 14, -2, 7}, {-26, -52, 34, -8, 2.6}, PLATE);
    ship.wing({-14, -30, 20, -3.6, 6.4}, {-27, -38, 30, -6.6, 4}, BLUE);
    ship.wing({-32, -50, 7, 10.5, 3}, {-46, -55, 17, 23, 1.5}, BLUE);
    bothSides([&](double s) {
        ship.hull({{30, 2, -2, 2, 0.4, s * 15},
                   {24, 3.4, -3.6, 3.4, 0.4, s * 15.5},
                   {-2, 4, -4.2, 4.4, 0.4, s * 16},
                   {-10, 2, -2, 3, 0.4, s * 15}},
                  STEEL);
        engine(ship, BURNER, -50, s * 15.5, -1, 6, 30);
        engine(ship, BURNER, -57, s * 5.4, 1, 4.4, 10);
        turret(ship, -8, s * 7, 10.8, 2.6, PLATE, DARK);
        turret(ship, 14, s * 15.6, 4, 2.2, PLATE, DARK);
        turret(ship, -42, s * 11, 8, 2.2, STEEL, DARK);
        ship.lathe({-8, s * 34, -8}, {1, 0, 0}, {{-46, 1.2}, {-41, 2.8}, {-10, 2.8}, {-9, 1.2}, {9, 1.1}}, DARK, 6);
    });
    turret(ship, 21, 0, 8.4, 3.4, PLATE, DARK);
    turret(ship, 8, 0, 10.4, 3.6, PLATE, DARK);
    // The final -1 points the barrels to the stern.
    turret(ship, -46, 0, 10, 3, PLATE, DARK, -1);
    fittings(ship, STEEL, DARK, -48, 22, 9.5, 11.3, 7.1, 18, 5, 1);
    fittings(ship, STEEL, DARK, -12, 4, 1.5, 6, 10.4, 6, 6, 0.9);
    ship.paint = {bands(0x1F78AC, {{-14, -11}, {-10, -9}, {26, 27.4}})};
}

void dreadnought(Solid& ship) {
    prow(ship, 50, 32, 14, 0, 15, 0.24);
    ship.hull({{40, 14.4, -7.6, 7.6, 0.35},
               {22, 15.4, -8.4, 8.6, 0.35},
               {8, 13.6, -8.4, 9, 0.35},
               {-38, 19, -9.6, 10.4, 0.35},
               {-72, 15.6, -7.6, 8.6, 0.4}},
              PLATE);
    ship.hull({{36, 7, 7, 9.2, 0.5}, {18, 8.4, 8, 12.6, 0.4}, {-46, 10.4, 9.6, 15.2, 0.4}, {-66, 6.6, 8.4, 11, 0.4}},
              STEEL);
    // A third layer, which this class alone has. Its roof is about 18.1 high at x = -32, where the
    // tower is set at 18.
    ship.hull({{-6, 5, 12, 13, 0.5}, {-12, 6.4, 13, 17.4, 0.4}, {-46, 6.8, 14, 18.6, 0.4}, {-54, 4, 13, 15, 0.4}},
              CABIN);
    tower(ship, -32, 18, 7.2);
    ship.wing({12, -60, 18, -2.4, 9}, {-32, -68, 44, -10, 3}, PLATE);
    ship.wing({-16, -38, 25, -4.6, 8.4}, {-35, -50, 39, -8.6, 5}, BLUE);
    ship.wing({-42, -64, 9, 13, 3.6}, {-60, -71, 22, 29, 1.8}, BLUE);
    auto side = [&](double s) {
        // The side hull's tip at 84 passes the prow's, which ends at 32 + 50 = 82. As drawHull
        // scales a ship by its foremost and rearmost corners, moving this tip would change the
        // size of the whole ship in its pictures.
        ship.hull({{84, 0.8, -0.8, 0.8, 0.4, s * 19},
                   {64, 3.4, -3, 3, 0.4, s * 20},
                   {44, 5.4, -5, 5, 0.4, s * 21},
                   {4, 5.8, -5.6, 5.8, 0.4, s * 21},
                   {-10, 2.6, -2.6, 3.6, 0.4, s * 20}},
                  PLATE);
        ship.box(40, 56, s * 21 - 3.6, s * 21 + 3.6, 3, 5.4, BLUE, 0.8);
        ship.box(6, 34, s * 25.2 - 1, s * 25.2 + 1, -2.2, 1.4, DARK);
        ship.box(8, 32, s * 26.2 - 0.3, s * 26.2 + 0.3, -1.0, 0.3, STRIP);
        engine(ship, BURNER, -62, s * 20.5, -1.4, 7.6, 38);
        engine(ship, BURNER, -73, s * 10, 1, 5, 12);
        turret(ship, -16, s * 9.4, 12.6, 3, PLATE, DARK);
        turret(ship, 34, s * 20.6, 4.6, 2.6, PLATE, DARK);
        turret(ship, 18, s * 20.8, 5.2, 2.6, PLATE, DARK);
        turret(ship, -54, s * 14.4, 9.8, 2.8, STEEL, DARK);
        ship.lathe({-8, s * 44, -10}, {1, 0, 0}, {{-60, 1.6}, {-54, 3.6}, {-14, 3.6}, {-13, 1.6}, {12, 1.4}}, DARK, 6);
    };
    bothSides(side);
    engine(ship, BURNER, -73, 0, 1, 5.4, 12);
    turret(ship, 28, 0, 10.4, 4.2, PLATE, DARK);
    turret(ship, 12, 0, 13, 4.4, PLATE, DARK);
    turret(ship, -60, 0, 13, 3.6, PLATE, DARK, -1);
    fittings(ship, STEEL, DARK, -62, 30, 11.6, 14, 8.8, 26, 7, 1.1);
    fittings(ship, STEEL, DARK, -8, 10, 2, 8, 13, 7, 8, 1);
    ship.paint = {bands(0x1F78AC, {{-21, -17}, {-15.6, -14.4}, {33, 35}})};
}

void transport(Solid& ship) {
    ship.hull({{46, 3, -2.6, 2.4, 0.5}, {38, 7, -4.6, 5, 0.45}, {26, 7.4, -5, 6.4, 0.4}, {22, 5, -3, 4, 0.4}}, PLATE);
    ship.hull({{43, 3.4, 2.4, 3.4, 0.5}, {37, 4.6, 4, 7.2, 0.5}, {29, 4.4, 5, 7.6, 0.4}}, CABIN);
    ship.box(36.6, 39, -4.9, 4.9, 4.9, 6.3, PANE, 0.2);
    ship.box(-32, 24, -2.6, 2.6, -3, 5, DARK);
    const Material* colors[3] = {&BLUE, &STEEL, &PLATE};
    int hold = 0;
    for (double x : {13.0, -2.0, -17.0}) {
        for (double s : {1.0, -1.0}) {
            // The index moves on by one for each row and for the positive side. The rows become
            // steel and blue, plate and steel, blue and plate, so each colour comes twice and
            // never meets itself across the ship or in the next row on the same side.
            ship.box(x - 6.4, x + 6.4, s * 9 - 6, s * 9 + 6, -5.5, 5.6, *colors[(hold + (s > 0)) % 3], 1.1);
            ship.box(x - 4, x + 4, s * 9 - 4, s * 9 + 4, 5.4, 6.2, DARK, 0.3);
        }
        // Fills 2 of the 2.2 units between rows: a hold ends at x + 6.4 and the next one ahead
        // begins at x + 15 - 6.4 = x + 8.6.
        ship.box(x + 6.4, x + 8.4, -15.6, 15.6, -2, 3.4, DARK, 0.5);
        ++hold;
    }
    ship.hull({{-25, 11, -5, 6.4, 0.35}, {-30, 13, -6, 7.4, 0.35}, {-42, 11, -4.6, 5.4, 0.4}}, PLATE);
    ship.wing({-28, -42, 12, 1, 3}, {-37, -45, 22, 5, 1.4}, BLUE);
    bothSides([&](double s) { engine(ship, BURNER, -42, s * 7.2, 0.4, 4.6, 12); });
    // The destroyer uses seed 3 as well; the other ranges and sizes turn the same draws into a
    // different roof.
    fittings(ship, STEEL, DARK, -39, -29, 1, 8, 7, 7, 3, 0.9);
}
}  // namespace

// makeHull picks an entry by the number of its HullClass, so a new class needs its builder at the
// matching place.
const HullBuilders VUR_HULLS{fighter, heavyFighter, corvette, destroyer, battleship, dreadnought, transport};
