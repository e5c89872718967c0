/*
 * Builds seven ships in one style, with x running from stern to bow, y to the sides and z up. Each
 * builder starts from temple, which piles ever smaller blocks on a large one, and then sets
 * blades, obelisks, engines and turrets at fixed coordinates. These coordinates depend on the
 * heights that temple works out, so a changed block means new positions for what stands on it. The
 * table at the end is how makeHull reaches the builders.
 */
#include <cmath>
#include <numbers>

#include "pack/ships/Fittings.h"
#include "pack/ships/Hulls.h"

// The empire's machines are temples that fly: stepped blocks of black green, thin lines of light between the steps,
// bronze clasps, blades that stand apart, and a halo over the largest.
namespace {
using std::numbers::pi;

const Material STONE = plated(0x3A4C40, 0.03, 16, 7, 1.3);
const Material SHADE = plated(0x202C25, 0.03, 16, 6, 1.2);
const Material DARK = plated(0x121A15, 0.3, 24, 5, 0.6);
const Material BRONZE = plated(0x80683A, 0.3, 26, 6, 0.6);
const Material LINE = lamp(0x38F050, 0.7);
const Material FIRE = lamp(0x58FF6C, 2.4);
const Material LIT = withWindows(STONE, linear(0x7CFF8C) * 1.3f, 2.1, 1.3, 0.13);
// Holds its own copies of BRONZE and FIRE, so it must stay below them: constants in a file are
// initialised from top to bottom.
const Burner BURNER{BRONZE, FIRE, 0x38F050};

// A six-sided block, pointed at both ends, widest at `widest`; `crest` is the share of the beam that is flat on top.
struct Block {
    // `beam` is measured from the centre line to the side, so the full width is twice as much.
    // `sternSize` is the scale of the section at the stern, where 1 is the full section. Callers
    // fill the fields by position, so their order must not change.
    double stern, bow, widest, beam, low, high, y = 0, crest = 0.3, sternSize = 0.5;
};
void block(Solid& ship, const Block& b, const Material& material) {
    double middle = b.low + (b.high - b.low) * 0.4;
    // One cross-section, shrunk by `size` towards the height `middle`. The 0.05 keeps the flat top
    // and bottom from closing to a point at the bow. The six corners follow the same order in
    // every section, so that stack can join them one to one.
    auto section = [&](double x, double size) -> Solid::Ring {
        double side = b.beam * size, top = side * b.crest + 0.05, bottom = side * 0.45 + 0.05;
        double high = middle + (b.high - middle) * size, low = middle + (b.low - middle) * size;
        return {{x, b.y - side, middle}, {x, b.y - top, high},   {x, b.y + top, high},
                {x, b.y + side, middle}, {x, b.y + bottom, low}, {x, b.y - bottom, low}};
    };
    ship.stack({section(b.stern, b.sternSize), section(b.stern + (b.widest - b.stern) * 0.3, 0.5 + b.sternSize / 2),
                section(b.widest, 1), section(b.widest + (b.bow - b.widest) * 0.55, 0.6), section(b.bow, 0.03)},
               material);
}

// A block with steps on its back, and light between the steps.
void temple(Solid& ship, const Block& b, int steps) {
    block(ship, b, LIT);
    double length = b.bow - b.stern, height = b.high - b.low, z = b.high - height * 0.12;
    for (int i = 1; i <= steps; ++i) {
        // The sizes are 0.54, 0.34 and 0.14 for three steps; a fourth would get -0.06 and turn
        // inside out, so three is the limit. For the fighter, 7.1 high, z starts at 4.2 - 0.85 =
        // 3.35 and the step rises by 1.42 to 4.77.
        double size = 0.74 - 0.2 * i, rise = height * 0.2;
        Block step{b.stern + length * 0.07 * i,
                   b.bow - length * (0.16 + 0.13 * i),
                   b.widest - length * 0.02 * i,
                   b.beam * size,
                   z - height * 0.05,
                   z + rise,
                   b.y,
                   0.62,
                   0.7};
        Block gap = step;
        // The lit block is 3% wider than its step but reaches only a fifth of the rise, so it
        // shows as a thin line around the step's foot.
        gap.beam *= 1.03;
        gap.high = z + rise * 0.2;
        gap.crest = 0.97;
        block(ship, gap, LINE);
        block(ship, step, i % 2 ? SHADE : STONE);
        z += rise;
    }
}

// A blade beside the hull, held by bronze clasps that begin at `inner`.
void blade(Solid& ship, double stern, double bow, double y, double z, double beam, double height, double inner) {
    double length = bow - stern;
    bothSides([&](double s) {
        block(ship, {stern, bow, stern + length * 0.36, beam, z - height * 0.5, z + height * 0.5, s * y, 0.2, 0.3},
              SHADE);
        ship.box(stern + length * 0.16, stern + length * 0.56, s * y - beam * 0.06, s * y + beam * 0.06,
                 z + height * 0.2, z + height * 0.53, LINE);
        for (double at : {0.24, 0.46}) {
            double x = stern + length * at, half = length * 0.022 + 0.3;
            // On the negative side the order of the ends flips: 2 and 10.8 become -2 and -10.8.
            // min and max put the smaller one first again.
            ship.box(x - half, x + half, std::min(s * inner, s * y), std::max(s * inner, s * y), z - 0.7, z + 0.9,
                     BRONZE, 0.25);
        }
    });
}

// An upright ring with a stone of light in it.
void halo(Solid& ship, double x, double z, double radius) {
    Solid ring;
    ring.ring({0, 0, 0}, radius, radius * 0.1, BRONZE, 40);
    ring.ring({0, 0, 0}, radius * 0.88, radius * 0.03, LINE, 40, 1, 0, 2 * pi, 4);
    for (int i = 0; i < 8; ++i) {
        Solid claw;
        claw.box(radius * 0.94, radius * 1.28, -radius * 0.06, radius * 0.06, -radius * 0.07, radius * 0.07, SHADE,
                 radius * 0.02);
        ring.join(claw, Solid::Place::turned(i * pi / 4 + pi / 8));
    }
    // The ring was built lying flat. These axes send its x to the ship's y, its y to z and its z
    // to x, so it stands upright across the ship.
    ship.join(ring, {{x, 0, z}, {0, 1, 0}, {0, 0, 1}, {1, 0, 0}, 1});
    ship.lathe({x, 0, z - radius * 0.5}, {0, 0, 1}, {{0, 0.1}, {radius * 0.5, radius * 0.2}, {radius, 0.1}}, FIRE, 6,
               0);
}

void obelisk(Solid& ship, double x, double y, double z, double size) {
    ship.prism(polygon(4, size * 0.6, x, y, pi / 4), z, z + size * 2.6, STONE, size * 0.12, 0, 0.5);
    ship.lathe({x, y, z + size * 2.5}, {0, 0, 1}, {{0, size * 0.3}, {size * 0.7, 0.05}}, FIRE, 4, 0);
}

void fighter(Solid& ship) {
    temple(ship, {-14, 24, -3, 5.5, -2.9, 4.2}, 1);
    blade(ship, -12, 13, 10.8, -0.4, 2.4, 3.9, 2);
    engine(ship, BURNER, -12, 0, 0.3, 2.6, 9);
}

void heavyFighter(Solid& ship) {  // two bows on one stern
    temple(ship, {-20, 10, -8, 7.2, -3.6, 5.5}, 2);
    bothSides([&](double s) {
        block(ship, {-12, 30, 2, 4.1, -3.1, 3.6, s * 7, 0.3, 0.5}, LIT);
        ship.box(0, 17, s * 7 - 0.3, s * 7 + 0.3, 1.4, 3.8, LINE);
        engine(ship, BURNER, -17, s * 4.6, 0, 2.5, 10);
    });
    blade(ship, -18, 8, 16.2, -1, 2.4, 3.9, 6);
}

void corvette(Solid& ship) {
    temple(ship, {-32, 40, -8, 10.1, -5.2, 7.3}, 2);
    blade(ship, -26, 24, 16.4, -0.6, 3.6, 6.5, 4);
    // temple starts its steps at 7.3 - 1.5 = 5.8 and adds 2.5 for each, so the second ends at
    // 10.8. A foot at 10.5 is sunk a little into it.
    obelisk(ship, -17, 0, 10.5, 3.2);
    bothSides([&](double s) { engine(ship, BURNER, -29, s * 4.4, 0, 3.3, 13); });
    turret(ship, 11, 0, 7.9, 2.2, SHADE, BRONZE);
}

void destroyer(Solid& ship) {
    temple(ship, {-42, 52, -12, 12.7, -7, 9.1}, 3);
    blade(ship, -34, 36, 20.2, -0.6, 4.3, 8.3, 5);
    // The clasps begin at 16, near the inner edge of the first blade at 20.2 - 4.3 = 15.9, so this
    // outer blade hangs on the inner one and not on the hull.
    blade(ship, -38, 12, 30.2, -3.4, 3.6, 6.5, 16);
    bothSides([&](double s) {
        engine(ship, BURNER, -39, s * 6, -0.4, 4.2, 16);
        obelisk(ship, -27, s * 5.6, 8.2, 2.8);
        turret(ship, 4, s * 6.4, 5.8, 2, BRONZE, DARK);
    });
    turret(ship, 20, 0, 8.9, 2.8, SHADE, BRONZE);
}

void battleship(Solid& ship) {
    temple(ship, {-54, 58, -18, 16.8, -9.1, 11.7}, 3);
    // The lower rim, at 25.2 - 11 = 14.2, is sunk into the steps, the highest of which ends at
    // 21.7.
    halo(ship, -27, 25.2, 11);
    blade(ship, -44, 62, 25.8, -0.8, 5.5, 10.9, 7);
    blade(ship, -50, 24, 38.6, -4.4, 4.8, 8.6, 21);
    bothSides([&](double s) {
        engine(ship, BURNER, -51, s * 8.4, -0.4, 5.5, 20);
        obelisk(ship, 2, s * 7.6, 9.7, 3);
        turret(ship, 20, s * 6, 8.4, 2.4, BRONZE, DARK);
        turret(ship, -36, s * 10, 7.6, 2.6, BRONZE, DARK);
    });
    engine(ship, BURNER, -54, 0, 2, 4, 10);
    turret(ship, 15, 0, 14.5, 3.2, SHADE, BRONZE);
}

void dreadnought(Solid& ship) {
    temple(ship, {-68, 66, -24, 21.6, -11.7, 14.8}, 3);
    halo(ship, -36, 36, 17);
    bothSides([&](double s) {  // two more temples at its sides
        temple(ship, {-54, 84, -14, 10.8, -9.1, 7.8, s * 30}, 2);
        ship.box(-36, -26, std::min(s * 12, s * 26), std::max(s * 12, s * 26), -2.4, 2, BRONZE, 0.8);
        ship.box(-4, 6, std::min(s * 10, s * 26), std::max(s * 10, s * 26), -2.4, 2, BRONZE, 0.8);
        obelisk(ship, -30, s * 30, 10.8, 4.2);
        engine(ship, BURNER, -64, s * 10.4, -0.4, 7, 25);
        engine(ship, BURNER, -52, s * 30, -0.4, 5.1, 18);
        turret(ship, 14, s * 30, 9.7, 2.8, BRONZE, DARK);
        turret(ship, 34, s * 9, 8.9, 2.6, BRONZE, DARK);
        turret(ship, 8, s * 10.6, 11.4, 2.8, BRONZE, DARK);
    });
    blade(ship, -62, 30, 52.1, -5, 6, 10.9, 34);
    engine(ship, BURNER, -68, 0, 2.6, 5.1, 12);
    turret(ship, 22, 0, 18.3, 4, SHADE, BRONZE);
}

void transport(Solid& ship) {  // a procession of sarcophagi
    temple(ship, {18, 50, 26, 9.1, -5.2, 7.3}, 2);
    // The spine that joins both ends: it runs 6 units into the front temple, which begins at 18,
    // and 12 into the rear one, which ends at -26.
    ship.box(-38, 24, -2.2, 2.2, -2, 2.6, BRONZE, 0.7);
    for (double x : {11.0, -5.0, -21.0}) {
        bothSides([&](double s) {
            ship.lathe({x, s * 9, -4.6}, {0, 0, 1}, {{0, 4.6}, {2.6, 7.2}, {7, 7.2}, {9.8, 4.8}}, LIT, 6, 0);
            ship.lathe({x, s * 9, 4.4}, {0, 0, 1}, {{0, 5.2}, {0.9, 4.8}}, LINE, 6, 0);
            ship.lathe({x, s * 9, 5}, {0, 0, 1}, {{0, 4.6}, {1.4, 3.2}}, SHADE, 6, 0);
        });
    }
    temple(ship, {-44, -26, -36, 14.4, -6.5, 8.3}, 2);
    bothSides([&](double s) { engine(ship, BURNER, -40, s * 6, 0, 4.4, 12); });
}
}  // namespace

// The entries share one signature, so two in the wrong order would still compile and draw the
// wrong class.
const HullBuilders CASTOVAR_HULLS{fighter, heavyFighter, corvette, destroyer, battleship, dreadnought, transport};
