/*
 * Builds the models of ship modules and base weapons out of simple shapes, as a table from a
 * module's name to a function that adds its parts to a given Solid. All share one frame: x points
 * ahead, y to the side, z up, and most stand on z 0. The helpers at the top make parts that recur,
 * and whole families such as shields and armour differ only in the arguments they pass. Parts
 * overlap slightly where they join, and lights stand a little proud of the surface behind them, so
 * moving one part usually means moving its neighbours.
 */
#include "pack/icons/Workshop.h"

using namespace stuff;

namespace {

constexpr Vec UP{0, 0, 1};
constexpr Vec AHEAD{1, 0, 0};

// A point on a level circle around the z axis, with angle 0 straight ahead. With radius 1 and z 0
// it serves as a direction.
Vec around(double angle, double radius, double z) {
    return {std::cos(angle) * radius, std::sin(angle) * radius, z};
}

void foot(Solid& s, double radius = 17, int corners = 8) {
    s.prism(polygon(corners, radius, 0, 0, 0.39), 0, 6, DARK, 2);
}

// A gun's barrel along x, with a muzzle.
void barrel(Solid& s, double x, double y, double z, double length, double radius, const Material& material = STEEL) {
    // Each pair is a distance along the axis and a radius there. Two pairs at the same distance
    // make a sharp step, as at 0.8 of the length, where the muzzle begins.
    s.lathe({x, y, z}, AHEAD,
            {{0, radius * 1.5},
             {length * 0.2, radius * 1.5},
             {length * 0.24, radius},
             {length * 0.8, radius * 0.9},
             {length * 0.8, radius * 1.45},
             {length, radius * 1.45}},
            material, 10, 0);
}

// The disc reaches 0.4 past the given x, so that it shows in front of a barrel that ends exactly
// there. Its radius should be less than the muzzle's, to leave a rim.
void muzzleLight(Solid& s, double x, double y, double z, double radius, int color) {
    s.lathe({x, y, z}, AHEAD, {{-0.3, radius}, {0.4, radius}}, core(color), 10, 0);
}

// A band 3.2 long, centred on x. Its sides reach inward only to 0.7 of the radius, so it needs a
// thinner barrel or tube running through the middle.
void coil(Solid& s, double x, double y, double z, double radius, const Material& material = DARK) {
    s.lathe({x, y, z}, AHEAD, {{-1.6, radius * 0.7}, {-1.6, radius}, {1.6, radius}, {1.6, radius * 0.7}}, material, 12,
            0.3);
}

// Straight for 0.6 of the length, then narrowing to a tenth of the radius. The material called tip
// covers the whole rocket.
void rocket(Solid& s, double x, double y, double z, double length, double radius, const Material& tip) {
    s.lathe({x, y, z}, AHEAD, {{0, radius}, {length * 0.6, radius}, {length, radius * 0.1}}, tip, 10, 0.3);
}

// A small ship without a pilot: a light in front, an engine on each side.
void drone(Solid& s, Vec place, double size, int color) {
    // The drone is built around the origin at full size and then scaled and moved in one step, so
    // the measures below don't depend on size. The engines reach 22 to each side before scaling.
    Solid body;
    body.ball({0, 0, 0}, 9, LIGHT, 14, 9, 0.8);
    // Begins inside the ball of radius 9 and ends at x 9.6, so only a thin slice of the light
    // stands out.
    body.lathe({8, 0, 0}, AHEAD, {{-2, 4}, {1.6, 3.4}}, core(color), 10, 0.4);
    bothSides([&](double side) {
        body.tube({{0, side * 8, 0}, {-3, side * 16, 2}}, {2, 1.4}, DARK, 6);
        body.lathe({-3, side * 18, 2}, AHEAD, {{-12, 2}, {-9, 4}, {7, 4}, {10, 2}}, STEEL, 8, 0);
    });
    s.join(body, Solid::Place::turned(0, place, size));
}

// Ship shields: claws round a ball of light. Base shields: a lattice dome on a plinth.
void shield(Solid& s, int claws, int color) {
    s.prism(polygon(claws * 2, 18), 0, 5, DARK, 2);
    for (int i = 0; i < claws; ++i) {
        double angle = i * 6.2832 / claws + 0.5;
        // Each claw starts inside the plinth, swings out to 19 beside the ball and closes to 6
        // above it. The ball's top is at 27.4 and the tips are at 34, so the claws surround it
        // without touching.
        s.tube({around(angle, 15, 4), around(angle, 19, 16), around(angle, 15, 27), around(angle, 6, 34)},
               {3.4, 3, 2.4, 1}, LIGHT, 6, 0);
    }
    s.ball({0, 0, 19}, 8.4, core(color), 16, 9);
}

void barrier(Solid& s, int ribs, int color) {
    s.prism(polygon(8, 21, 0, 0, 0.39), 0, 7, STEEL, 2.4);
    s.prism(polygon(8, 17.5, 0, 0, 0.39), 6, 9, DARK, 1);
    s.ball({0, 0, 9}, 9, core(color), 14, 7, 1, 0);
    for (int i = 0; i < ribs; ++i) {
        // Half a turn is shared out, not a whole one, because each arch comes down on both sides.
        // Two ribs stand at 0 and 90 degrees and give four legs.
        double angle = i * 3.1416 / ribs;
        std::vector<Vec> arch;
        // Eleven points from one foot over the top to the other: out runs from 16.5 to -16.5 while
        // the height rises from 8 to 27 and falls back. The feet end inside the dark disc, which
        // reaches up to 9.
        for (int k = 0; k <= 10; ++k) {
            double turn = k * 3.1416 / 10, out = std::cos(turn) * 16.5;
            arch.push_back({out * std::cos(angle), out * std::sin(angle), 8 + std::sin(turn) * 19});
        }
        s.tube(arch, {1.5}, LIGHT, 6, 0);
    }
    // Lies on the ribs: at height 19 the arches are about 13.5 from the middle. A change to their
    // width or height must be followed here.
    s.ring({0, 0, 19}, 13.6, 1.2, BLUE, 32);
}

void armor(Solid& s, const Material& a, const Material& b, const Material& c, double thick, double bend) {
    const Material* layers[] = {&a, &b, &c};
    for (int i = 0; i < 3; ++i) {
        Solid::Plan plan;
        for (auto [x, y] : {Point{-14, -18}, {12, -18}, {20 + bend, 0}, {12, 18}, {-14, 18}, {-20 - bend, 0}})
            plan.push_back({x + 2 * i, y});
        s.prism(plan, i * (thick + 1.6), i * (thick + 1.6) + thick, *layers[i], 1.6);
    }
}

// A flat box with legs, like an electronic component.
void chip(Solid& s, const Material& top) {
    s.box(-17, 17, -17, 17, 0, 4, DARK, 1.4);
    s.box(-13, 13, -13, 13, 4, 9, top, 1.8);
    // Each pass sets one leg on each of the four edges, 16 in all. A leg begins at 16.4, inside
    // the box that ends at 17, so it is attached.
    for (double at : {-10.0, -3.4, 3.4, 10.0}) {
        for (double side : {-1.0, 1.0}) {
            s.box(at - 1.4, at + 1.4, side * 19 - 2.6, side * 19 + 2.6, 0.6, 2.6, BRASS, 0.5);
            s.box(side * 19 - 2.6, side * 19 + 2.6, at - 1.4, at + 1.4, 0.6, 2.6, BRASS, 0.5);
        }
    }
}

// An upright frame that holds a lens, a prism or a gate.
void hoop(Solid& s, double radius, double thick, const Material& material, double z, int sides = 28) {
    Solid ring;
    ring.ring({0, 0, 0}, radius, thick, material, sides);
    // A ring is made lying flat, so it is turned here: its x axis goes up, y stays and its own
    // axis points backwards. The hoop then faces ahead. Choose z larger than radius plus thickness
    // to keep it above the floor.
    s.join(ring, {{0, 0, z}, {0, 0, 1}, {0, 1, 0}, {-1, 0, 0}});
}

}  // namespace

// The keys are the names that recipe() looks up in Icons.cpp. goodsByName() and deeds() there name
// some of them as well, such as "TransgateBeacon" and "StrikeCannon", so a renamed key must be
// changed in those tables too.
Things modules() {
    return {
        // guns
        {"ParticleBlaster",
         [](Solid& s) {
             foot(s);
             s.box(-14, 8, -10, 10, 6, 21, LIGHT, 4);
             barrel(s, 7, 0, 14, 30, 3.6);
             for (double x : {14.0, 20.0, 26.0}) coil(s, x, 0, 14, 6, BLUE);
             // The barrel starts at 7 and is 30 long, so its light belongs at 37.
             muzzleLight(s, 37, 0, 14, 4, ENERGY);
             // Starts just under the body's top at 21 and ends above it, so the strip is rooted in
             // the body and no two faces coincide. The strips on the other guns follow the same
             // rule.
             s.box(-8, 4, -4, 4, 20.6, 23, strip(ENERGY));
         }},
        {"StrikeCannon",
         [](Solid& s) {
             foot(s, 18);
             s.box(-14, 10, -13, 13, 6, 20, RED, 4);
             bothSides([&](double side) { barrel(s, 8, side * 7, 13.5, 32, 2.9); });
             s.box(-10, 4, -3, 3, 19.6, 22, strip(BLAST));
         }},
        {"Railgun",
         [](Solid& s) {
             s.box(-24, -4, -9, 9, 0, 18, LIGHT, 3);
             bothSides([&](double side) { s.box(-6, 38, side * 5 - 2, side * 5 + 2, 6, 13, STEEL, 1); });
             // The clamps enclose the rails and the glowing rod between them, so the light shows
             // only in the stretches between clamps.
             for (double x : {4.0, 14.0, 24.0, 34.0}) s.box(x - 1.6, x + 1.6, -9, 9, 4, 15, DARK, 1);
             s.box(-4, 36, -1.6, 1.6, 8.6, 10.6, core(FORCE));
         }},
        {"PulseLaser",
         [](Solid& s) {
             foot(s);
             s.box(-13, 10, -10, 10, 6, 21, LIGHT, 4);
             s.lathe({8, 0, 14}, AHEAD, {{0, 6}, {6, 6}, {7, 4}, {24, 3.4}, {24, 5}, {30, 5}}, STEEL, 8, 0);
             muzzleLight(s, 38, 0, 14, 3.6, ENERGY);
             s.box(-8, 4, -4, 4, 20.6, 23, strip(ENERGY));
         }},
        {"DisintegrationRay",
         [](Solid& s) {
             foot(s);
             s.box(-17, 4, -9, 9, 5, 20, STEEL, 4);
             // The profile turns back from 16 to 9, which makes a hollow horn: first the outside,
             // then the inside. The ray below starts at x 10, behind the horn's inner end at x 11,
             // so its root is hidden.
             s.lathe({2, 0, 13}, AHEAD, {{0, 4}, {6, 7}, {14, 14}, {16, 14}, {16, 12.6}, {9, 4}}, LIGHT, 16, 0.3);
             s.lathe({10, 0, 13}, AHEAD, {{0, 2}, {16, 1.2}, {18, 2.6}, {20, 0.4}}, core(BLAST), 8, 0.3);
             s.box(-12, -2, -3, 3, 19.6, 22, strip(BLAST));
         }},
        {"GravitonBeam",
         [](Solid& s) {
             foot(s);
             s.box(-18, 0, -11, 11, 5, 21, LIGHT, 4);
             bothSides([&](double side) {
                 s.tube({{-2, side * 8, 13}, {12, side * 13, 13}, {30, side * 9, 13}, {38, side * 4, 13}},
                        {4, 3.4, 2.6, 1}, STEEL, 6, 0);
             });
             s.ball({22, 0, 13}, 6, core(FORCE), 14, 9);
         }},
        // missiles and drones
        {"PlasmaMissile",
         [](Solid& s) {
             s.box(-16, 16, -16, 16, 0, 5, DARK, 2);
             s.box(-13, 15, -14, 14, 5, 29, STEEL, 3);
             // Six rockets in three columns and two rows. They start at 14, one unit inside the
             // front wall at 15.
             for (double y : {-8.0, 0.0, 8.0})
                 for (double z : {11.0, 22.0}) rocket(s, 14, y, z, 9, 3.8, BLUE);
             s.box(-8, 8, -14.6, -13.6, 14, 18, strip(ENERGY));
             s.box(-8, 8, 13.6, 14.6, 14, 18, strip(ENERGY));
         }},
        {"AntimatterTorpedo",
         [](Solid& s) {
             // The blocks rise to 9 while the torpedo's underside is near 7, so it lies sunk into
             // them and doesn't merely touch.
             for (double x : {-12.0, 10.0}) s.box(x - 3, x + 3, -12, 12, 0, 9, DARK, 1.6);
             s.lathe({-24, 0, 15}, AHEAD, {{0, 4}, {4, 7.6}, {34, 8.4}, {46, 5.4}, {54, 1}}, LIGHT, 14, 0.3);
             // The hull is a little over 8 thick here, so a radius of 8.8 keeps the band outside
             // it.
             s.lathe({-2, 0, 15}, AHEAD, {{0, 8.8}, {4, 8.8}}, core(BLAST), 14, 0.3);
             for (double angle : {0.8, 2.36, 3.94, 5.5}) {
                 Vec out{0, std::cos(angle), std::sin(angle)};
                 s.tube({Vec{-22, 0, 15} + out * 6, Vec{-26, 0, 15} + out * 15}, {2.4, 1}, RED, 4, 0, 0.4);
             }
         }},
        {"GravitonBomb",
         [](Solid& s) {
             s.prism(polygon(6, 14), 0, 5, DARK, 2);
             s.ball({0, 0, 20}, 15, STEEL, 20, 13);
             s.ring({0, 0, 20}, 15.4, 2.2, BRASS, 32);
             // Eight above and below the centre, a ball of radius 15 is about 12.7 wide (the root
             // of 225 - 64). A ring of 12.4 is therefore half sunk in its surface.
             s.ring({0, 0, 28}, 12.4, 1.1, core(FORCE), 32);
             s.ring({0, 0, 12}, 12.4, 1.1, core(FORCE), 32);
             s.lathe({0, 0, 33}, UP, {{0, 4}, {4, 4}, {5, 2}}, DARK, 8, 0);
         }},
        {"PhotonBurster",
         [](Solid& s) {
             foot(s, 16);
             s.box(-14, 2, -9, 9, 5, 20, LIGHT, 4);
             s.ring({-2, 0, 13}, 22, 4, STEEL, 20, 1, -0.9, 0.9, 6);
             // The light spans a slightly shorter arc than the steel, so the steel shows beyond
             // both its ends.
             s.ring({-2, 0, 13}, 25.4, 1.8, core(ENERGY), 20, 1, -0.82, 0.82, 6);
         }},
        {"DisintegratorArc",
         [](Solid& s) {
             foot(s, 16);
             s.box(-15, 0, -10, 10, 5, 22, RED, 4);
             s.ring({-6, 0, 13}, 24, 4.4, STEEL, 20, 1, -0.8, 0.8, 6);
             for (double angle : {-0.66, -0.33, 0.0, 0.33, 0.66}) {
                 // One vector of length one serves both to place the emitter on the arc and to
                 // point it outwards, so each stands straight out from the centre that it shares
                 // with the ring.
                 Vec out = around(angle, 1, 0), center{-6, 0, 13};
                 s.lathe(center + out * 26, out, {{0, 3.4}, {9, 0.4}}, core(BLAST), 6, 0);
             }
         }},
        {"KineticPulser",
         [](Solid& s) {
             foot(s, 15);
             s.lathe({0, 0, 5}, UP, {{0, 8}, {22, 5}, {26, 7}, {30, 4}}, STEEL, 10, 0);
             s.ring({0, 0, 16}, 19, 3.4, LIGHT, 36);
             s.ring({0, 0, 16}, 22.6, 1.2, core(FORCE), 36);
             // Four spokes a quarter turn apart. They begin at 6, inside the pillar, and end at
             // 17, in the inner side of the ring.
             for (int i = 0; i < 4; ++i)
                 s.tube({around(i * 1.571 + 0.4, 6, 16), around(i * 1.571 + 0.4, 17, 16)}, {2}, DARK, 6, 0);
         }},
        {"FusionBeamer",
         [](Solid& s) {
             s.box(-28, 0, -11, 11, 0, 16, DARK, 3);
             s.box(-24, -2, -8, 8, 14, 22, LIGHT, 3);
             s.lathe({-4, 0, 12}, AHEAD, {{0, 8}, {30, 6.4}, {30, 9}, {38, 9}, {40, 6.4}}, STEEL, 12, 0.2);
             for (double x : {6.0, 14.0, 22.0})
                 s.lathe({x, 0, 12}, AHEAD, {{-1.6, 8.8}, {1.6, 8.8}}, core(ENERGY), 12, 0.3);
             // The barrel starts at -4 and is 40 long, so it ends at 36; its end has radius 6.4
             // and leaves a narrow rim around the light.
             muzzleLight(s, 36, 0, 12, 6, ENERGY);
         }},
        {"MissileBattery",
         [](Solid& s) {
             s.box(-30, 28, -12, 12, 0, 7, DARK, 2);
             // Eight missiles, two in each block. They start at 16, below the block's top at 17,
             // and point upwards to 25.
             for (double x : {-22.0, -8.0, 6.0, 20.0}) {
                 s.box(x - 6, x + 6, -10, 10, 6, 17, STEEL, 2);
                 for (double side : {-4.6, 4.6})
                     s.lathe({x, side, 16}, UP, {{0, 3.6}, {4, 3.4}, {9, 0.4}}, RED, 10, 0.3);
             }
             s.box(-28, 26, -12.6, -11.6, 2.4, 4.4, strip(BLAST));
             s.box(-28, 26, 11.6, 12.6, 2.4, 4.4, strip(BLAST));
         }},
        {"GravitonPulseNode",
         [](Solid& s) {
             s.box(-30, -10, -10, 10, 0, 18, LIGHT, 3);
             bothSides([&](double side) { s.box(-12, 34, side * 10 - 2.4, side * 10 + 2.4, 4, 14, STEEL, 1.2); });
             for (double x : {0.0, 30.0}) s.box(x - 2, x + 2, -13, 13, 2, 16, DARK, 1);
             // The rails leave 7.6 free on each side of the middle, so a radius of 7.4 just fits
             // between them.
             s.ball({15, 0, 10}, 7.4, core(FORCE), 16, 9);
         }},
        {"DroneBay",
         [](Solid& s) {
             s.box(-20, 10, -18, 18, 0, 26, STEEL, 4);
             s.box(8, 11, -14, 14, 4, 21, DARK, 1);
             s.box(10.4, 11.6, -14, 14, 21, 22.4, strip(ENERGY));
             s.box(10, 26, -14, 14, 1, 4, LIGHT, 1);
             // At 0.62 of full size the drone reaches 13.64 to each side, which just fits the
             // deck's 14.
             drone(s, {20, 0, 11}, 0.62, ENERGY);
         }},
        {"AssaultSquadron",
         [](Solid& s) {
             drone(s, {16, 0, 14}, 0.72, FORCE);
             drone(s, {-8, -16, 10}, 0.62, FORCE);
             drone(s, {-8, 16, 20}, 0.62, FORCE);
         }},
        {"BombardierWing",
         [](Solid& s) {
             s.hull({{24, 2, 10, 14, 0.5}, {8, 7, 7, 18, 0.5}, {-14, 7, 7, 18, 0.5}, {-20, 4, 9, 16, 0.5}}, RED);
             s.wing({6, -16, 6, 12, 3.4}, {-10, -20, 24, 10, 1.6}, STEEL);
             bothSides([&](double side) { rocket(s, -12, side * 14, 6, 20, 3.6, BRASS); });
             s.lathe({24, 0, 12}, AHEAD, {{-2, 2}, {1, 1.6}}, core(BLAST), 8, 0);
             // The axis points backwards, so the positive end of the profile comes out behind the
             // hull's end at -20.
             s.lathe({-20, 0, 12.4}, {-1, 0, 0}, {{-1, 3.4}, {0.8, 3.4}}, core(BLAST), 10, 0);
         }},
        // weapons of a base's turrets
        {"SentinelMount",
         [](Solid& s) {
             s.prism(polygon(8, 16, 0, 0, 0.39), 0, 12, STEEL, 2, 0, 0.86);
             s.box(-13, 9, -11, 11, 12, 25, LIGHT, 4);
             bothSides([&](double side) { barrel(s, 7, side * 5.6, 19, 30, 2.4, DARK); });
             s.box(-9, 2, -4, 4, 24.6, 27, strip(FORCE));
         }},
        {"PointDefenseCluster",
         [](Solid& s) {
             s.prism(polygon(8, 15, 0, 0, 0.39), 0, 11, STEEL, 2, 0, 0.8);
             s.ball({0, 0, 20}, 12, LIGHT, 18, 11);
             // Four barrels that tilt up slightly. Their starts lie inside the ball of radius 12,
             // so no open ends are seen.
             for (double y : {-4.4, 4.4})
                 for (double z : {16.6, 24.0})
                     s.lathe({8, y, z}, {1, 0, 0.12}, {{0, 2.2}, {15, 1.8}, {15, 2.6}, {18, 2.6}}, DARK, 8, 0);
             s.lathe({11, 0, 20.4}, AHEAD, {{-1, 2.6}, {1.4, 2.6}}, core(ENERGY), 10, 0);
         }},
        {"MissilePod",
         [](Solid& s) {
             s.prism(polygon(8, 15, 0, 0, 0.39), 0, 10, STEEL, 2, 0, 0.8);
             s.box(-13, 14, -14, 14, 11, 34, RED, 3);
             // Nine muzzles of radius 3.2. The closest rows are 7 apart, so the discs don't meet,
             // and each stands 0.8 out of the front at 14.
             for (double y : {-8.4, 0.0, 8.4})
                 for (double z : {15.6, 22.6, 29.6})
                     s.lathe({13, y, z}, AHEAD, {{0, 3.2}, {1.8, 3.2}}, core(BLAST), 10, 0);
         }},
        {"BombardmentCannon",
         [](Solid& s) {
             s.prism(polygon(8, 19, 0, 0, 0.39), 0, 9, DARK, 2, 0, 0.9);
             s.box(-16, 6, -14, 14, 8, 22, STEEL, 4);
             // The profile runs back from 40 to 37 at the end, which hollows out the muzzle.
             s.lathe({-4, 0, 19}, {1, 0, 0.55},
                     {{0, 10}, {14, 9}, {15, 6.6}, {32, 6}, {32, 8.6}, {40, 8.6}, {40, 5.6}, {37, 5.6}}, LIGHT, 14,
                     0.2);
             // The light must lie on the tilted axis: 32 ahead of the barrel's start at -4 and
             // 0.55 * 32 = 17.6 above its 19 gives x 28, z 36.6. A new slope or start needs a new
             // point.
             s.lathe({28, 0, 36.6}, {1, 0, 0.55}, {{0, 5.4}, {0.6, 5.4}}, core(BLAST), 12, 0);
         }},
        {"DroneSquadron",
         [](Solid& s) {
             s.prism(polygon(8, 20, 0, 0, 0.39), 0, 7, STEEL, 2);
             s.prism(polygon(8, 16, 0, 0, 0.39), 6, 9, DARK, 1);
             s.ring({0, 0, 9.4}, 13, 1, core(ENERGY), 32);
             drone(s, {0, 0, 22}, 0.85, ENERGY);
         }},
        // defences against missiles and drones
        {"AntiMissileSystem",
         [](Solid& s) {
             foot(s, 15);
             s.box(-10, 8, -8, 8, 6, 18, LIGHT, 3);
             // Five thin barrels, a fifth of a turn apart (1.2566), around an axis at height 13.
             // Their outer sides are 4.9 from it, so the steel band of radius 5.4 below encloses
             // them.
             for (int i = 0; i < 5; ++i) {
                 double angle = i * 1.2566;
                 s.lathe({7, 3.4 * std::cos(angle), 13 + 3.4 * std::sin(angle)}, AHEAD, {{0, 1.5}, {24, 1.4}}, DARK, 6,
                         0);
             }
             s.lathe({26, 0, 13}, AHEAD, {{0, 5.4}, {3, 5.4}}, STEEL, 12, 0.2);
             s.lathe({-4, 0, 18}, {0.4, 0.2, 1}, {{0, 1.4}, {5, 3}, {9, 9}, {9, 7.8}, {6, 2}}, LIGHT, 16, 0.4);
             s.ball({-1, 1.2, 26}, 1.8, core(AMBER), 8, 5);
         }},
        {"DeflectorScreen",
         [](Solid& s) {
             s.prism(polygon(6, 12), 0, 8, DARK, 2);
             for (double angle : {-0.62, 0.0, 0.62}) {
                 Solid plate;
                 plate.box(-2, 2, -7.4, 7.4, -14, 14, BLUE, 1.4);
                 plate.box(1.8, 3, -5, 5, -11, 11, strip(ENERGY), 0.4);
                 // The plate is made facing ahead around its own centre, then turned and moved by
                 // the same angle, so it faces outwards. The strut ends at 15, exactly at the back
                 // of a plate 4 thick at 17.
                 s.join(plate, Solid::Place::turned(angle, around(angle, 17, 20)));
                 s.tube({{0, 0, 7}, around(angle, 15, 17)}, {2.4}, STEEL, 6, 0);
             }
         }},
        {"DistortionWeb",
         [](Solid& s) {
             s.prism(polygon(6, 13), 0, 5, DARK, 2);
             hoop(s, 17, 2.2, STEEL, 22, 6);
             for (int i = 0; i < 6; ++i) {
                 // A spoke and its neighbour a sixth of a turn on. The second thread ties the two
                 // together at 9 from the centre, and the last one meets the first spoke, which
                 // closes the web.
                 Vec out{0, std::cos(i * 1.0472), std::sin(i * 1.0472)},
                     next{0, std::cos(i * 1.0472 + 1.0472), std::sin(i * 1.0472 + 1.0472)};
                 Vec center{0, 0, 22};
                 s.tube({center, center + out * 16}, {0.7}, core(FORCE), 5, 0);
                 s.tube({center + out * 9, center + next * 9}, {0.7}, core(FORCE), 5, 0);
             }
         }},
        {"EnergyShield", [](Solid& s) { shield(s, 3, ENERGY); }},
        {"ConcussiveShield", [](Solid& s) { shield(s, 4, BLAST); }},
        {"KineticShield", [](Solid& s) { shield(s, 5, FORCE); }},
        {"PhaseShield", [](Solid& s) { shield(s, 6, LIFE); }},
        {"PlastisteelArmor", [](Solid& s) { armor(s, STEEL, LIGHT, BLUE, 5.4, 0); }},
        {"DispersionArmor",
         [](Solid& s) {
             armor(s, DARK, STEEL, LIGHT, 5.4, 2);
             // The strips lie on the uppermost plate, whose top is at 19.4 for a thickness of 5.4;
             // they must move if that thickness changes.
             for (double y : {-10.0, 0.0, 10.0}) s.box(-10, 18, y - 1.2, y + 1.2, 19, 20.4, strip(ENERGY));
         }},
        {"DeflectorArmor",
         [](Solid& s) {
             for (int i = 0; i < 3; ++i) {
                 double x = -12.0 + i * 12;
                 // Each slat is an outline repeated at y -18 and 18. It rises towards the front,
                 // and slats 12 apart overlap by 5, the high front edge of one above the low rear
                 // edge of the next, like shingles.
                 s.stack({{{x - 8, -18, 2}, {x + 8, -18, 10}, {x + 7, -18, 14}, {x - 9, -18, 6}},
                          {{x - 8, 18, 2}, {x + 8, 18, 10}, {x + 7, 18, 14}, {x - 9, 18, 6}}},
                         i == 1 ? BLUE : LIGHT);
                 s.box(x - 8, x + 6, -15, 15, 0, 3, DARK, 0.8);
             }
         }},
        {"NeutroniumArmor",
         [](Solid& s) {
             s.box(-20, 20, -18, 18, 0, 16, plated(0x343C48, 0.9, 40, 12), 5);
             for (double x : {-12.0, 12.0})
                 for (double y : {-10.0, 10.0})
                     s.lathe({x, y, 15}, UP, {{0, 3.6}, {2.6, 3.6}, {3.4, 2.4}}, BRASS, 6, 0);
             // Runs through the whole block and stands 0.6 out of each side, so one box makes both
             // lights.
             s.box(-6, 6, -18.6, 18.6, 6, 9, strip(FORCE));
         }},
        {"EnergyBarrier", [](Solid& s) { barrier(s, 2, ENERGY); }},
        {"ConcussiveBarrier", [](Solid& s) { barrier(s, 3, BLAST); }},
        {"KineticBarrier", [](Solid& s) { barrier(s, 4, FORCE); }},
        {"PhaseBarrier", [](Solid& s) { barrier(s, 5, LIFE); }},
        // ship technology
        {"ImpellerNodes",
         [](Solid& s) {
             s.box(-6, 16, -18, 18, 4, 15, DARK, 2);
             bothSides([&](double side) {
                 s.lathe({12, side * 11, 12}, {-1, 0, 0}, {{0, 4}, {3, 8}, {20, 9}, {21, 10.4}, {30, 10.4}, {34, 8.4}},
                         STEEL, 12, 0);
                 // The engine starts at 12 and runs 34 backwards, so its rear end and this light
                 // are at -22.
                 s.lathe({-22, side * 11, 12}, {-1, 0, 0}, {{-0.4, 7.6}, {0.6, 7.6}}, core(ENERGY), 12, 0);
                 s.lathe({13, side * 11, 12}, AHEAD, {{-1, 3.6}, {0.6, 3.6}}, core(ENERGY), 10, 0);
             });
         }},
        {"MassLightening",
         [](Solid& s) {
             s.prism(polygon(8, 19, 0, 0, 0.39), 0, 6, STEEL, 2);
             s.ring({0, 0, 7}, 13, 1.4, core(ENERGY), 32);
             // Nothing connects this block to the plinth: the empty space below 16 makes it appear
             // to float over the glowing ring.
             s.prism(polygon(6, 12), 16, 32, LIGHT, 4, 4);
             s.box(-4, 4, -12, 12, 22, 26, BLUE, 1);
         }},
        {"ProfileSolver",
         [](Solid& s) {
             s.box(-15, 15, -15, 15, 0, 8, STEEL, 2);
             s.stack({{{-6, -14, 8}, {0, -14, 8}, {-8, -14, 32}, {-11, -14, 32}},
                      {{-6, 14, 8}, {0, 14, 8}, {-8, 14, 32}, {-11, 14, 32}}},
                     DARK);
             for (int i = 0; i < 5; ++i) {
                 // Follows the leaning front of the panel, which goes back from x 0 to -8 while z
                 // rises from 8 to 32, a third of a unit for each unit of height. The added 0.3
                 // brings the strips to the surface. Their half widths are 5, 8, 11, 8 and 5.
                 double z = 12 + i * 4, x = 0.3 - (z - 8) * 0.333, half = 11 - std::fabs(i - 2.0) * 3;
                 s.box(x - 0.6, x + 0.7, -half, half, z, z + 2, strip(LIFE));
             }
         }},
        {"CloakingDevice",
         [](Solid& s) {
             s.prism(polygon(8, 13, 0, 0, 0.39), 0, 5, DARK, 2);
             s.oval(
                 {{-22, 2, 18, 2, 2}, {-14, 10, 18, 9, 8}, {2, 13, 18, 12, 10}, {16, 9, 18, 8, 7}, {24, 1, 18, 1, 1}},
                 plated(0x1B2430, 1.2, 50, 14, 0.4), 18, 0.2);
             for (double x : {-8.0, 0.0, 8.0}) s.box(x - 1, x + 1, -14, 14, 17, 19, strip(FORCE));
         }},
        {"ShieldExtender",
         [](Solid& s) {
             foot(s, 14);
             s.lathe({0, 0, 5}, UP, {{0, 7}, {14, 6}, {18, 8}}, STEEL, 10, 0);
             s.ball({0, 0, 26}, 6.4, core(ENERGY), 14, 9);
             // The arms are about a third of a turn apart, and each carries its light one unit
             // above its tip.
             for (double angle : {0.4, 2.5, 4.6}) {
                 s.tube({around(angle, 6, 20), around(angle, 16, 24), around(angle, 20, 36)}, {2.4, 2.2, 0.8}, LIGHT, 6,
                        0);
                 s.ball(around(angle, 20, 37), 1.8, core(ENERGY), 8, 5);
             }
         }},
        {"WarpScrambler",
         [](Solid& s) {
             s.prism(polygon(8, 13, 0, 0, 0.39), 0, 5, DARK, 2);
             hoop(s, 16, 1.8, BRASS, 22);
             s.ring({0, 0, 22}, 12.6, 1.8, LIGHT, 32);
             s.ball({0, 0, 22}, 6.4, core(FORCE), 14, 9);
         }},
        {"TransgateBeacon",
         [](Solid& s) {
             s.box(-9, 9, -16, 16, 0, 6, STEEL, 2);
             hoop(s, 15, 3.4, LIGHT, 21, 12);
             Solid disc;
             disc.lathe({0, 0, 0}, UP, {{-0.6, 11.6}, {0.6, 11.6}}, lamp(ENERGY, 1.5), 24, 0.3);
             // The same turn and height as the hoop, so that the disc stands upright in its
             // opening. Its radius of 11.6 is the hoop's 15 less the thickness of 3.4.
             s.join(disc, {{0, 0, 21}, {0, 0, 1}, {0, 1, 0}, {-1, 0, 0}});
             s.lathe({0, 0, 39}, UP, {{0, 1.4}, {5, 0.8}}, DARK, 6, 0);
             s.ball({0, 0, 45}, 1.8, core(BLAST), 8, 5);
         }},
        // weapons technology
        {"ImprovedTracking",
         [](Solid& s) {
             foot(s, 14);
             s.ball({0, 0, 20}, 12.6, LIGHT, 18, 11);
             // The profile turns back from 4 to 2.6 to form a recess. The amber lens ends at x
             // 13.2, behind the rim at 14.
             s.lathe({10, 0, 20}, AHEAD, {{0, 8}, {4, 7.4}, {4, 6}, {2.6, 5}}, DARK, 16, 0.3);
             s.lathe({12, 0, 20}, AHEAD, {{0, 4}, {1.2, 3.4}}, core(AMBER), 12, 0.3);
             hoop(s, 16, 1.4, BRASS, 20);
         }},
        {"AssessorModule",
         [](Solid& s) {
             chip(s, BLUE);
             for (double x : {-7.0, 0.0, 7.0})
                 for (double y : {-7.0, 0.0, 7.0})
                     if ((x + y) != 0) s.box(x - 2.2, x + 2.2, y - 2.2, y + 2.2, 9, 10.4, strip(ENERGY), 0.4);
         }},
        {"PatternCodifier",
         [](Solid& s) {
             s.lathe({0, 0, 0}, UP, {{0, 18}, {4, 18}, {5, 16}}, DARK, 20, 0.2);
             // Wide discs and narrower lights alternate every 3 units: a disc from 6 to 8.6, a
             // light from 9 to 11.6, the next disc at 12. The last light ends at 29.6, just under
             // the lid at 30.
             for (int i = 0; i < 4; ++i) {
                 s.lathe({0, 0, 6.0 + i * 6}, UP, {{0, 15}, {2.6, 15}}, i % 2 ? STEEL : LIGHT, 24, 0.3);
                 s.lathe({0, 0, 9.0 + i * 6}, UP, {{0, 12}, {2.6, 12}}, strip(LIFE), 24, 0.3);
             }
             s.lathe({0, 0, 30}, UP, {{0, 15}, {2, 15}, {3, 5}, {7, 4}}, STEEL, 24, 0.2);
         }},
        {"ParticleLens",
         [](Solid& s) {
             s.box(-6, 6, -12, 12, 0, 5, DARK, 2);
             hoop(s, 16, 3, STEEL, 21, 24);
             Solid lens;
             // Thickest in the middle and widest at its edge, as a profile around the z axis; the
             // join below stands it up like the hoop around it.
             lens.lathe({0, 0, 0}, UP, {{-4, 4}, {-2, 10}, {0, 13.4}, {2, 10}, {4, 4}},
                        glowing(glass(0x2A6F98, 2, 60), ENERGY, 0.35), 24, 0.2);
             s.join(lens, {{0, 0, 21}, {0, 0, 1}, {0, 1, 0}, {-1, 0, 0}});
         }},
        {"BackscatterRefractor",
         [](Solid& s) {
             s.prism(polygon(8, 18, 0, 0, 0.39), 0, 5, DARK, 2);
             for (double y : {-13.0, 13.0}) s.box(-3, 3, y - 2, y + 2, 4, 17, STEEL, 1);
             const Material crystal = glowing(plated(0xBFD8FF, 1.6, 60, 9, 0), LIFE, 0.30);
             s.stack({{{-14, -11, 12}, {14, -11, 12}, {0, -11, 34}}, {{-14, 11, 12}, {14, 11, 12}, {0, 11, 34}}},
                     crystal);
             // Ends at x -8, just inside the crystal, whose left face is near -8.9 at this height.
             // The white beam thus seems to enter it.
             s.lathe({-26, 0, 20}, AHEAD, {{0, 0.9}, {18, 0.9}}, core(0xFFFFFF), 6, 0);
             const int colors[] = {BLAST, LIFE, FORCE};
             for (int i = 0; i < 3; ++i)
                 s.lathe({7, 0, 21}, {1, 0, 0.34 - i * 0.34}, {{0, 0.9}, {20, 1.3}}, core(colors[i]), 6, 0);
         }},
        {"CoolingCoils",
         [](Solid& s) {
             s.box(-18, 18, -9, 9, 0, 5, DARK, 2);
             std::vector<Vec> wound;
             for (int i = 0; i <= 60; ++i) {
                 // A tenth of a turn for each step, so 60 steps wind six times while x goes from
                 // -16 to 15.8. The lowest point of the wire's middle is 7, and with its radius of
                 // 2 it rests on the base at 5.
                 double angle = i * 0.628;
                 wound.push_back({-16 + i * 0.53, std::cos(angle) * 10, 17 + std::sin(angle) * 10});
             }
             s.tube(wound, {2}, plated(0xB87848, 0.9, 30, 9, 0), 7, 0.2);
             s.lathe({-18, 0, 17}, AHEAD, {{0, 4.4}, {36, 4.4}}, core(ENERGY), 10, 0.3);
         }},
        {"LinearAccelerator",
         [](Solid& s) {
             s.box(-26, 26, -8, 8, 0, 5, DARK, 1.6);
             s.lathe({-26, 0, 14}, AHEAD, {{0, 5}, {52, 5}}, STEEL, 12, 0.2);
             for (int i = 0; i < 5; ++i) {
                 coil(s, -20.0 + i * 10, 0, 14, 9.4, i % 2 ? LIGHT : BLUE);
                 // Five coils have only four gaps; without the test a fifth light would sit behind
                 // the last coil, near the end of the tube.
                 if (i < 4) s.lathe({-15.0 + i * 10, 0, 14}, AHEAD, {{-1, 5.6}, {1, 5.6}}, core(FORCE), 12, 0.3);
             }
         }},
        {"MassAmplifier",
         [](Solid& s) {
             s.prism(polygon(8, 18, 0, 0, 0.39), 0, 6, STEEL, 2);
             s.prism(polygon(8, 18, 0, 0, 0.39), 29, 35, STEEL, 2, 2);
             // Four posts at the diagonals. They reach one unit into both plates, whose facing
             // sides are at 6 and 29.
             for (int i = 0; i < 4; ++i)
                 s.tube({around(i * 1.571 + 0.78, 15, 5), around(i * 1.571 + 0.78, 15, 30)}, {2.2}, DARK, 6, 0);
             s.ball({0, 0, 17.5}, 9, core(FORCE), 16, 9);
         }},
        {"NeutroniumCore",
         [](Solid& s) {
             s.prism(polygon(6, 14), 0, 5, DARK, 2);
             s.ball({0, 0, 20}, 13, plated(0x2A323E, 1.6, 60, 12, 0.3), 20, 13);
             for (double z : {14.0, 26.0}) s.ring({0, 0, z}, 12.6, 1.4, BRASS, 32);
             hoop(s, 15, 1.6, BRASS, 20);
             s.ring({0, 0, 20}, 13.6, 0.8, core(FORCE), 32);
         }},
        {"GuidanceModule",
         [](Solid& s) {
             s.prism(polygon(8, 14, 0, 0, 0.39), 0, 5, DARK, 2);
             s.lathe({0, 0, 5}, UP, {{0, 10}, {12, 10}, {12, 8.6}, {16, 8.6}, {16, 10}, {22, 9}, {32, 4}, {36, 0.6}},
                     LIGHT, 14, 0.3);
             // Fills the groove that the body's profile leaves from z 17 to 21. Its radius of 9
             // lies between the groove's 8.6 and the shoulder's 10, so it shows without standing
             // out.
             s.lathe({0, 0, 17.4}, UP, {{0, 9}, {3.2, 9}}, core(BLAST), 14, 0.3);
             for (int i = 0; i < 4; ++i) {
                 Solid fin;
                 fin.stack({{{9, -0.8, 5}, {17, -0.8, 4}, {15, -0.8, 12}, {9, -0.8, 18}},
                            {{9, 0.8, 5}, {17, 0.8, 4}, {15, 0.8, 12}, {9, 0.8, 18}}},
                           RED);
                 // The fin is modelled once, pointing ahead, and turned by quarters. Its inner
                 // edge at 9 is hidden in the body of radius 10.
                 s.join(fin, Solid::Place::turned(i * 1.571 + 0.5));
             }
         }},
        {"ShapedCharge",
         [](Solid& s) {
             s.box(-12, 4, -13, 13, 0, 5, DARK, 2);
             // The profile turns back from 30 to 14 to form the hollow cone in front. The glowing
             // cone below is narrower and ends at 12.4, before the rim at 14, so it stays inside.
             s.lathe({-16, 0, 17}, AHEAD, {{0, 6}, {4, 11}, {16, 14}, {30, 14}, {30, 11.6}, {14, 2}}, RED, 16, 0.2);
             s.lathe({0, 0, 17}, AHEAD, {{0, 2}, {12, 7}, {12.4, 7}}, core(BLAST), 14, 0.3);
             s.lathe({-4, 0, 17}, AHEAD, {{0, 14.6}, {3, 14.8}}, BRASS, 16, 0.2);
         }},
        {"IntegrityField",
         [](Solid& s) {
             // Makes the twelve edges of a cube. x also serves as y for the bars that run along x,
             // so each pass adds two posts and four bars. The core spans 9 to 23, centred between
             // the bars at 2 and 30, and touches none of them.
             for (double x : {-14.0, 14.0}) {
                 for (double y : {-14.0, 14.0}) s.box(x - 2.4, x + 2.4, y - 2.4, y + 2.4, 0, 32, LIGHT, 0.8);
                 for (double z : {2.0, 30.0}) {
                     s.box(-14, 14, x - 2, x + 2, z - 2, z + 2, STEEL, 0.6);
                     s.box(x - 2, x + 2, -14, 14, z - 2, z + 2, STEEL, 0.6);
                 }
             }
             s.box(-7, 7, -7, 7, 9, 23, core(ENERGY), 2);
         }},
    };
}
