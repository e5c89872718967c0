/*
 * Builds seven hulls from bevelled slabs, wedges, six-sided engines, tanks and girders, with x
 * towards the bow and z up. Each hull function stacks overlapping slabs along the centre line,
 * repeats side parts through `bothSides`, where s is the sign of the side, and keeps the cabin off
 * centre on most warships. Parts are sunk into one another rather than fitted edge to edge, so
 * moving one may open a gap. The larger warships finish by setting stripe painters, which recolour
 * the finished surface by position.
 */
#include <cmath>

#include "pack/ships/Fittings.h"
#include "pack/ships/Hulls.h"

// Ziriraza ships come from the forge: slabs, tanks and frames, blunt rams, huge engines, the bridge off the centre
// line.
namespace {
const Material IRON = plated(0x7A6656, 0.3, 20, 8);
const Material COAL = plated(0x4C4138, 0.3, 20, 6);
const Material DARK = plated(0x26211E, 0.35, 20, 5);
const Material RED = plated(0x9C3A1C, 0.25, 18, 9);
const Material OCHRE = plated(0xB98A3A, 0.25, 18, 9);
const Material PANE = glass(0x1A0F08, 1.1, 80);
const Material FURNACE = lamp(0xFF6A30, 1.9);
const Material FIRE = lamp(0xFF8350, 2.2);
const Material CABIN = withWindows(plated(0x5C5046, 0.3, 20, 6), linear(0xFFC070) * 2, 1.9, 2, 0.5);

void slab(Solid& ship, double x0, double x1, double y0, double y1, double z0, double z1, const Material& material,
          double cut = 1) {
    // The bevels on the top and bottom edges follow the corner cut at 0.7 of its size, so one
    // number sets how heavy all the edges look.
    ship.prism(rectangle(x0, x1, y0, y1, cut), z0, z1, material, cut * 0.7, cut * 0.7);
}

// A blunt wedge at the bow.
void ram(Solid& ship, double x, double beam, double low, double high, double length, const Material& material) {
    // Sections scale towards z = 0, so `low` is expected to be negative. The fighter's wedge runs
    // from x = 7 to 15, widens from 4.2 to 4.45 at 11.8, then ends at 3.61 wide between -1.32 and
    // 0.96.
    ship.hull({{x, beam, low, high, 0.25},
               {x + length * 0.6, beam * 1.06, low, high * 0.95, 0.25},
               {x + length, beam * 0.86, low * 0.55, high * 0.4, 0.3}},
              material);
}

void engine(Solid& ship, double x, double y, double z, double radius, double length) {
    double r = radius, l = length;
    // The axis points aft, so negative profile values lie ahead of x. The body reaches from x +
    // 0.6 l to x - 0.5 l: the fighter's engine at -13 with length 10 spans -7 to -18, its front
    // buried in the slab that ends at -12.
    ship.lathe({x, y, z}, {-1, 0, 0},
               {{-l * 0.6, r * 0.7},
                {-l * 0.55, r},
                {-l * 0.2, r},
                {-l * 0.18, r * 0.86},
                {l * 0.02, r * 0.86},
                {l * 0.04, r * 1.12},
                {l * 0.34, r * 1.12},
                {l * 0.36, r},
                {l * 0.5, r * 1.2}},
               COAL, 6, 0, true, 0);
    // The glowing ring sits at the mouth of the bell, at 0.95 r inside a rim of 1.2 r, and the
    // flame starts at the same x. Changing the bell's length factor means changing all three.
    ship.lathe({x - l * 0.5, y, z}, {-1, 0, 0}, {{-0.6, r * 0.95}, {0.1, r * 0.95}}, FIRE, 6, 0, true, 0);
    ship.flames.push_back({{x - l * 0.5, y, z}, r * 2.97, r * 0.6, linear(0xFF7D4F) * 0.8f});
}

void gun(Solid& ship, double x, double y, double z, double size, double ahead = 1, int guns = 2) {
    turret(ship, x, y, z, size, RED, DARK, ahead, guns);
}

// Glowing furnace behind bars.
void grille(Solid& ship, double x0, double x1, double y, double width, double z, int bars) {
    // `width` is a half width around y: the heavy fighter's -1.6 and 1.6 cover y from -3.2 to 0.
    // The glow rises only 0.05 above z, so the bars, which reach 0.8, stand clear of it.
    ship.box(x0, x1, y - width, y + width, z - 0.6, z + 0.05, FURNACE);
    for (int i = 0; i < bars; ++i) {
        // Dividing by bars - 1 puts a bar on each end, so at least two are needed. Four bars from
        // -9 to -2 stand at -9, -6.67, -4.33 and -2.
        double x = x0 + (x1 - x0) * i / (bars - 1);
        ship.box(x - 0.42, x + 0.42, y - width - 0.5, y + width + 0.5, z - 0.6, z + 0.8, DARK, 0.15);
    }
}

void tank(Solid& ship, double x0, double x1, double y, double z, double radius, const Material& material) {
    double r = radius, l = x1 - x0;
    // Each end is rounded over 0.7 r, so the length must be at least 1.4 r or the profile would
    // run backwards. The transport's tanks, 13.6 long with radius 6.6, need 9.24.
    ship.lathe(
        {x0, y, z}, {1, 0, 0},
        {{0, r * 0.5}, {r * 0.3, r * 0.88}, {r * 0.7, r}, {l - r * 0.7, r}, {l - r * 0.3, r * 0.88}, {l, r * 0.5}},
        material, 12, 0.5);
    // Two straps at 0.3 and 0.7 of the length, one unit wide and slightly larger than the tank so
    // that they show.
    for (double t : {0.3, 0.7})
        ship.lathe({x0 + l * t, y, z}, {1, 0, 0}, {{-0.5, r * 1.08}, {0.5, r * 1.08}}, DARK, 12, 0.5);
}

// An open girder with crossed braces.
void truss(Solid& ship, double x0, double x1, double y, double z, double half, int bays, const Material& material) {
    // The two signs pick the four corners of a square section, one long rail for each.
    for (double a : {1.0, -1.0}) {
        for (double b : {1.0, -1.0}) {
            ship.tube({{x0, y + a * half, z + b * half}, {x1, y + a * half, z + b * half}}, {half * 0.22}, material, 4,
                      0);
        }
    }
    for (int i = 0; i < bays; ++i) {
        // The sign of `turn` flips from bay to bay, so a brace starts at the corner where the last
        // one ended and each face carries an unbroken zigzag. `bays` must not be zero.
        double from = x0 + (x1 - x0) * i / bays, to = x0 + (x1 - x0) * (i + 1) / bays, turn = i % 2 ? -half : half;
        for (double side : {half, -half}) {
            // The first brace crosses the top or bottom face, the second a side face, as `side`
            // moves them to opposite faces.
            ship.tube({{from, y - turn, z + side}, {to, y + turn, z + side}}, {half * 0.16}, material, 4, 0);
            ship.tube({{from, y + side, z - turn}, {to, y + side, z + turn}}, {half * 0.16}, material, 4, 0);
        }
    }
}

// Warning stripes across the deck.
std::function<void(Spot&)> stripes(double x0, double x1, double halfWidth, double width = 1.6) {
    // Everything is captured by value, since the painter outlives this call, and the two colours
    // are converted once instead of at each spot.
    return [=, yellow = linear(0xC9802A), black = linear(0x1B1613)](Spot& spot) {
        bool inside = spot.place.x > x0 && spot.place.x < x1 && std::fabs(spot.place.y) < halfWidth;
        // Only surfaces facing well upwards are striped, and near-black ones are skipped so that
        // dark fittings within the band keep their colour.
        if (!inside || spot.normal.z <= 0.5f || spot.color.x + spot.color.y + spot.color.z <= 0.15f) return;
        // Adding x and y makes the stripes diagonal. With width 1.6, the spot (26, 0) gives 16 and
        // is yellow, while (26, 2) gives 17 and is black. Comparing with 0 also works for negative
        // values, where an odd remainder is -1.
        spot.color = int(std::floor((spot.place.x + spot.place.y) / width)) % 2 == 0 ? yellow : black;
    };
}

void fighter(Solid& ship) {
    slab(ship, -12, 8, -4.4, 4.4, -2.8, 3, IRON);
    ram(ship, 7, 4.2, -2.4, 2.4, 8, RED);
    ship.box(0, 6, -1.8, 1.8, 2.8, 4.9, PANE, 0.6);
    bothSides([&](double s) {
        slab(ship, -9, 4, s * 9.4 - 2.4, s * 9.4 + 2.4, -3, 1.8, RED, 0.8);
        ship.box(-5, -1, s * 6 - 2, s * 6 + 2, -1.4, 0.6, DARK);
        // Giving 9 twice with different radii makes a square step, the collar of the muzzle. The
        // barrel ends at x = 15, level with the tip of the ram.
        ship.lathe({4, s * 9.4, -0.8}, {1, 0, 0}, {{0, 1.1}, {9, 0.9}, {9, 1.3}, {11, 1.3}}, DARK, 6);
    });
    engine(ship, -13, 0, 0.2, 4.2, 10);
}

void heavyFighter(Solid& ship) {
    slab(ship, -16, 9, -5.4, 5.4, -3.6, 3.8, IRON);
    ram(ship, 8, 7.4, -3, 3, 9, RED);
    ship.box(0, 6, 1, 5, 3.6, 6.4, CABIN, 0.7);
    grille(ship, -9, -2, -1.6, 1.6, 4, 4);
    bothSides([&](double s) {
        slab(ship, -13, 8, s * 12.4 - 3.2, s * 12.4 + 3.2, -4, 2.6, RED, 1);
        ship.box(-8, 2, s * 8 - 3, s * 8 + 3, -2, 1, DARK);
        ship.lathe({8, s * 12.4, -1}, {1, 0, 0}, {{0, 1.5}, {9, 1.2}, {9, 1.8}, {12, 1.8}}, DARK, 6);
        engine(ship, -17, s * 12.4, -0.6, 3.6, 9);
    });
    engine(ship, -18, 0, 0.2, 5, 11);
}

void corvette(Solid& ship) {
    slab(ship, -12, 16, -6, 6, -4, 4.4, COAL);
    slab(ship, -26, -4, -8.6, 8.6, -5, 5.8, IRON, 1.4);
    ram(ship, 15, 11, -4.4, 4.6, 15, RED);
    slab(ship, 8, 18, -11.6, 11.6, -3.4, 3.8, IRON, 1.4);
    slab(ship, -18, -8, 2, 8, 5.4, 9.4, CABIN, 0.9);
    // The pane is wider than the cabin and stands 0.4 ahead of it, so it wraps the front corners
    // as a band of windows instead of lying hidden inside.
    ship.box(-10.4, -7.6, 1.6, 8.4, 8, 9.2, PANE, 0.3);
    grille(ship, -22, -8, -3.4, 2.2, 6, 6);
    bothSides([&](double s) {
        // Choosing the colour by side is deliberate asymmetry; only the tanks' paint differs, not
        // their shape.
        tank(ship, -12, 8, s * 11, -0.6, 3.2, s > 0 ? OCHRE : RED);
        engine(ship, -28, s * 7.4, 0, 5.6, 13);
        ship.box(22, 31, s * 8.4 - 1.2, s * 8.4 + 1.2, -2, 0.4, DARK, 0.3);
    });
    gun(ship, 2, 0, 4.6, 2.8);
    ship.paint = {stripes(25, 27.6, 20)};
}

void destroyer(Solid& ship) {
    slab(ship, -20, 26, -7, 7, -5, 5.6, COAL);
    // The broad stern block overlaps the narrow spine from -20 to -10, and the ram begins one unit
    // inside the spine's front end, so no seam opens between them.
    slab(ship, -40, -10, -12, 12, -6.6, 7.4, IRON, 1.8);
    ram(ship, 25, 15, -5.4, 5.4, 18, RED);
    slab(ship, 16, 29, -16, 16, -4.4, 4.8, IRON, 1.8);
    slab(ship, -30, -17, 3, 11, 7, 13, CABIN, 1.1);
    ship.box(-20, -16.6, 2.6, 11.4, 11, 12.6, PANE, 0.4);
    ship.lathe({-27, 7, 13}, {0, 0, 1}, {{0, 0.6}, {7, 0.3}}, DARK, 5);
    grille(ship, -36, -14, -4.4, 3.2, 7.6, 8);
    bothSides([&](double s) {
        tank(ship, -8, 16, s * 12, -0.4, 4.2, s < 0 ? OCHRE : RED);
        engine(ship, -42, s * 10.4, 0, 7, 17);
        ship.box(34, 46, s * 11.4 - 1.6, s * 11.4 + 1.6, -2.4, 0.6, DARK, 0.4);
        slab(ship, -30, -14, s * 15.4 - 3.4, s * 15.4 + 3.4, -4, 3.6, RED, 1.2);
        gun(ship, -22, s * 15.4, 3.8, 2.3);
    });
    engine(ship, -42, 0, 1, 4.6, 12);
    gun(ship, 12, 0, 5.8, 3.4);
    gun(ship, 0, 0, 5.8, 3.4);
    fittings(ship, COAL, DARK, 18, 27, 2, 13, 4.8, 5, 3, 0.9);
    ship.paint = {stripes(38, 41, 30, 2)};
}

void battleship(Solid& ship) {
    slab(ship, -24, 34, -9, 9, -6.4, 7, COAL, 1.6);
    slab(ship, -54, -16, -16, 16, -8.6, 9.8, IRON, 2.4);
    ram(ship, 34, 21, -7, 7, 22, RED);
    slab(ship, 20, 39, -23, 23, -5.6, 6, IRON, 2.4);
    slab(ship, 24, 36, -9, 9, 5.6, 9, COAL, 1.4);
    slab(ship, -42, -24, 4, 14.6, 9.4, 18, CABIN, 1.4);
    slab(ship, -38, -27, 5.6, 13, 17, 21.4, IRON, 1.2);
    ship.box(-29, -25.4, 5, 13.6, 18.4, 20.4, PANE, 0.5);
    ship.lathe({-35, 9, 21}, {0, 0, 1}, {{0, 0.8}, {10, 0.4}}, DARK, 5);
    grille(ship, -50, -22, -6, 4.6, 10, 10);
    bothSides([&](double s) {
        // The paired tanks overlap in height: the upper one reaches down to -1.6 and the lower one
        // up to 0.2, so they read as one bank.
        tank(ship, -12, 19, s * 15.4, 3, 4.6, RED);
        tank(ship, -12, 19, s * 16.4, -4.4, 4.6, s < 0 ? OCHRE : COAL);
        engine(ship, -57, s * 14, 0, 9, 22);
        engine(ship, -50, s * 25, -1.4, 5, 14);
        ship.box(44, 60, s * 16 - 2, s * 16 + 2, -3, 0.8, DARK, 0.5);
        slab(ship, -46, -18, s * 21 - 4.6, s * 21 + 4.6, -6, 5.4, RED, 1.6);
        gun(ship, -25, s * 21, 5.6, 3);
        gun(ship, -38, s * 21, 5.6, 3);
        gun(ship, 29, s * 17, 6.2, 3.2);
    });
    engine(ship, -57, 0, 1.4, 5.8, 16);
    gun(ship, 14, 0, 7.2, 4.4, 1, 3);
    gun(ship, -2, 0, 7.2, 4.4, 1, 3);
    fittings(ship, COAL, DARK, 22, 37, 10, 20, 6, 8, 3, 1);
    // Two separate bands, one over the ram and one near the front of the stern block. As they do
    // not overlap in x, their order does not matter.
    ship.paint = {stripes(51, 54.6, 40, 2.4), stripes(-20, -17.4, 16, 2.4)};
}

void dreadnought(Solid& ship) {
    slab(ship, -30, 44, -12, 12, -8.6, 9.4, COAL, 2);
    slab(ship, -72, -20, -21, 21, -11.4, 12.8, IRON, 3);
    ram(ship, 44, 28, -9.4, 9.4, 28, RED);
    slab(ship, 25, 50, -31, 31, -7.4, 8, IRON, 3);
    slab(ship, 30, 46, -12, 12, 7.6, 12.6, COAL, 1.8);
    slab(ship, -58, -32, 5, 19.6, 12.4, 24, CABIN, 1.8);
    slab(ship, -53, -36, 7.4, 17.6, 23, 30, IRON, 1.6);
    ship.box(-38.6, -34, 6.6, 18.4, 25.4, 28.4, PANE, 0.6);
    ship.lathe({-49, 12.5, 30}, {0, 0, 1}, {{0, 1}, {13, 0.5}}, DARK, 5);
    grille(ship, -67, -26, -8, 6, 13, 14);
    // The girder starts where the ram does but runs on to x = 82, ten units past the ram's tip at
    // 72.
    truss(ship, 44, 82, 0, -1, 2.4, 7, DARK);
    ship.lathe({40, 0, 10.4}, {1, 0, 0}, {{0, 3.4}, {12, 3.2}, {13, 2.2}, {34, 2}, {34, 3}, {39, 3}}, DARK, 8, 0);
    auto side = [&](double s) {
        tank(ship, -16, 24, s * 19.6, 4.4, 6, RED);
        tank(ship, -16, 24, s * 21, -5.6, 6, s < 0 ? OCHRE : COAL);
        engine(ship, -76, s * 18.4, 0, 12, 29);
        engine(ship, -66, s * 33.4, -2, 6.6, 19);
        slab(ship, -62, -24, s * 28 - 6.4, s * 28 + 6.4, -8, 7.2, RED, 2.2);
        for (double x : {-30.0, -43.0, -56.0}) gun(ship, x, s * 28, 7.4, 3.4);
        gun(ship, 38, s * 23, 8.2, 4.2);
        ship.box(57, 78, s * 21 - 2.6, s * 21 + 2.6, -4, 1.2, DARK, 0.6);
        // Centred just outside the slab's edge at 31, the furnace strip is half sunk and shows 0.7
        // beyond the side.
        ship.box(28, 46, s * 31.2 - 0.5, s * 31.2 + 0.5, -1.4, 1.4, FURNACE);
    };
    bothSides(side);
    engine(ship, -76, 0, 2, 7.4, 20);
    gun(ship, 16, 0, 9.8, 5.4, 1, 3);
    gun(ship, -4, 0, 9.8, 5.4, 1, 3);
    fittings(ship, COAL, DARK, 28, 47, 13, 20, 8, 10, 3, 1.2);
    fittings(ship, COAL, DARK, -70, -24, 2, 3, 12.8, 6, 5, 1, false);
    ship.paint = {stripes(66, 70, 50, 3), stripes(-25, -21.6, 21, 3)};
}

void transport(Solid& ship) {
    slab(ship, 24, 40, -8, 8, -5, 6.4, IRON, 1.6);
    ram(ship, 39, 7.4, -4, 5, 8, RED);
    ship.box(37, 41, -5, 3, 5.4, 8.4, PANE, 0.6);
    // Both ends run two units into the bow and stern blocks, which hold this spine between them.
    truss(ship, -30, 26, 0, 2, 2.6, 9, DARK);
    // Pointers let the tanks share the materials above without copying them.
    const Material* colors[4] = {&RED, &OCHRE, &COAL, &IRON};
    int row = 0;
    for (double x : {13.0, -3.0, -19.0}) {
        // Each row takes the next two colours: red and ochre, coal and iron, then red and ochre
        // again as the index wraps. `row` is captured by reference, so it must be raised only
        // after both sides are built.
        bothSides(
            [&](double s) { tank(ship, x - 6.8, x + 6.8, s * 8.6, -0.6, 6.6, *colors[(row * 2 + (s > 0)) % 4]); });
        // A dark frame around the middle of each pair of tanks, rising to 6.8 where the tanks stop
        // at 6, so it shows as a strap across the top.
        slab(ship, x - 1.2, x + 1.2, -15, 15, -3, 6.8, DARK, 0.5);
        ++row;
    }
    slab(ship, -42, -28, -13, 13, -6, 7, IRON, 1.8);
    slab(ship, -39, -31, -9, -2, 6.6, 10.4, CABIN, 0.8);
    bothSides([&](double s) { engine(ship, -44, s * 7.4, 0, 6, 13); });
    grille(ship, -39, -31, 4.4, 3, 7.2, 4);
}
}  // namespace

// Filled by position like any aggregate, so the order of these functions decides which class of
// ship each one builds.
const HullBuilders ZIRIRAZA_HULLS{fighter, heavyFighter, corvette, destroyer, battleship, dreadnought, transport};
