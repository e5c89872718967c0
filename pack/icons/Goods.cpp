/*
 * Models goods, boosts and rewards as solids put together from simple parts, and also plaques,
 * medals and crates. goods() pairs a name with a function that adds the model to the Solid it is
 * given; x points to the front, y sideways and z up. Flat things such as badges, gears and the
 * clock are first built lying down in a Solid of their own, and raise() then sets them upright,
 * which turns their x into height. Neighbouring parts often overlap a little, so that no gap shows
 * between them.
 */
#include "pack/icons/Workshop.h"

using namespace stuff;

namespace {

constexpr Vec UP{0, 0, 1};
constexpr Vec AHEAD{1, 0, 0};

const Material CRYSTAL = glowing(plated(0xBFD8FF, 1.6, 60, 9, 0), 0x9A7CFF, 0.35);

// Adds a part that was modelled lying down: upright, with its face to the viewer.
void raise(Solid& s, const Solid& part, Vec place) {
    constexpr double TURN = 0.55;
    double c = std::cos(TURN), n = std::sin(TURN);
    // The three vectors say where the part's x, y and z axes go: x goes up, and z goes to the
    // front, turned 0.55 radians (about 32 degrees) towards y. They have length 1, are at right
    // angles, and the third is the cross product of the first two. Otherwise the part would come
    // out distorted or mirrored.
    s.join(part, {place, {0, 0, 1}, {n, -c, 0}, {c, n, 0}});
}

// The profile lists pairs of distance along the axis and radius: widest at 30 percent of the
// height, then narrowing almost to a point. The sign of `lean` chooses the side to which the tip
// leans.
void shard(Solid& s, double x, double y, double height, double radius, double lean) {
    s.lathe({x, y, 0}, {lean, lean * 0.3, 1},
            {{0, radius * 0.7}, {height * 0.3, radius}, {height * 0.72, radius * 0.86}, {height, 0.2}}, CRYSTAL, 6, 0);
}

// Coins are 3.1 thick and 3.6 apart, so a dark gap separates them; seven of them reach 24.7. Each
// is shifted by 0.7 in a direction that turns with i, which makes the pile uneven but the same on
// every run.
void coins(Solid& s, double x, double y, int count, double radius = 8) {
    for (int i = 0; i < count; ++i) {
        double off = i * 2.4;
        s.prism(polygon(8, radius, x + 0.7 * std::sin(off), y + 0.7 * std::cos(off), 0.39), i * 3.6, i * 3.6 + 3.1,
                GOLD, 0.8);
    }
}

void gear(Solid& s, Vec place, double radius, const Material& material) {
    Solid wheel;
    Solid::Plan teeth;
    // Ten teeth of four points each, 0.6283 radians (a tenth of a turn) apart. A tooth rises from
    // 0.8 of the radius to the full radius and falls back. The offsets must run from low to high,
    // or the outline would cross itself.
    for (int i = 0; i < 10; ++i) {
        for (auto [turn, reach] : {std::pair{-0.20, 0.80}, {-0.13, 1.0}, {0.13, 1.0}, {0.20, 0.80}}) {
            double angle = i * 0.6283 + turn;
            teeth.push_back({std::cos(angle) * radius * reach, std::sin(angle) * radius * reach});
        }
    }
    wheel.prism(teeth, -3.4, 3.4, material, 1);
    // The hub starts at 3, inside the wheel that ends at 3.4, and stands out in front of it.
    wheel.lathe({0, 0, 0}, UP, {{3, radius * 0.36}, {4.6, radius * 0.32}}, DARK, 16, 0.2);
    raise(s, wheel, place);
}

void wrench(Solid& s, Vec place, double lean) {
    Solid tool;
    tool.box(-17, 11, -2.8, 2.8, -2, 2, LIGHT, 1);
    tool.prism({{9, -5}, {14, -8}, {22, -7}, {22, -3.4}, {16, -2}, {16, 2}, {22, 3.4}, {22, 7}, {14, 8}, {9, 5}}, -2.6,
               2.6, LIGHT, 0.8);
    tool.lathe({-18, 0, 0}, UP, {{-2.4, 5}, {2.4, 5}}, LIGHT, 14, 0.2);
    // Longer than the round end it runs through, 3 against 2.4 to either side, so that it shows as
    // a dark hole.
    tool.lathe({-18, 0, 0}, UP, {{-3, 2.4}, {3, 2.4}}, DARK, 10, 0.2);
    double c = std::cos(lean), n = std::sin(lean);
    // The tool's length goes into the plane of y and z, and its flat side faces straight ahead.
    // `lean` is the angle above the horizontal: 0 lays the tool level, and 0.8 raises the jaw by
    // about 46 degrees.
    s.join(tool, {place, {0, c, n}, {0, -n, c}, {1, 0, 0}});
}

}  // namespace

// `metal` must be 0 to 4, an index into COLORS. After raise(), an angle of 0 points up: an odd
// number of corners has one corner on top, while an even number is turned by half a step and has
// an edge there.
void plaque(Solid& s, int metal, int corners) {
    static const int COLORS[] = {0x6E7C8A, 0xA86A3C, 0xB8C4D0, 0xE0A030, 0x9AA8FF};
    Material rim = plated(COLORS[metal], 1.0, 26, 9, 0);
    Solid flat;
    flat.prism(polygon(corners, 22, 0, 0, corners % 2 ? 0 : 3.14159 / corners), -3, 3, rim, 1.6, 1.6);
    flat.prism(polygon(corners, 17.6, 0, 0, corners % 2 ? 0 : 3.14159 / corners), 2, 4.2,
               plated(0x123048, 0.6, 30, 9, 0), 0.6);
    for (int i = 0; i < corners; ++i) {
        // Half a step for even numbers matches the turn of the polygons above, so the studs lie in
        // the corners. Their distance of 19.6 puts them on the rim, between the inner plate at
        // 17.6 and the edge at 22.
        double angle = (i + (corners % 2 ? 0.0 : 0.5)) * 2 * 3.14159 / corners;
        flat.lathe({std::cos(angle) * 19.6, std::sin(angle) * 19.6, 2.4}, UP, {{0, 1.7}, {1.4, 1.2}},
                   metal == 4 ? core(0x9A7CFF) : rim, 8, 0.2);
    }
    raise(s, flat, {0, 0, 22});
}

// Ranks run from 1 to 20, four to a tier: rank 14 gives tier 13 / 4 = 3 and 13 % 4 + 1 = 2 stars.
// A higher rank would read past the end of SHAPES.
void medal(Solid& s, int rank) {
    const Material silver = plated(0xC4CCD4, 0.9, 26, 9, 0), grey = plated(0x5A646E, 0.6, 26, 9, 0);
    int tier = (rank - 1) / 4, stars = (rank - 1) % 4 + 1;
    Solid badge;
    // Ten points, alternately at full reach and at 0.45 of it, make five tips. The first lies at
    // angle 0, which raise() turns upwards.
    auto star = [&](double x, double y, double size, double z) {
        Solid::Plan plan;
        for (int i = 0; i < 10; ++i) {
            double angle = i * 0.62832, reach = i % 2 ? size * 0.45 : size;
            plan.push_back({x + std::cos(angle) * reach, y + std::sin(angle) * reach});
        }
        badge.prism(plan, z, z + 2.4, silver, size * 0.16);
    };
    if (tier >= 2) {  // wings, one more feather a tier
        for (double side : {1.0, -1.0}) {
            for (int i = 0; i < tier; ++i) {
                // The first feather is the highest and longest; the following ones sit 7 lower and
                // are 4 shorter.
                double x = 7 - i * 7.0, reach = 31 - i * 4.0;
                badge.prism({{x + 3, side * 10}, {x + 9, side * reach}, {x + 4, side * reach}, {x - 3, side * 10}}, -2,
                            1.4, silver, 0.8);
            }
        }
    }
    if (tier >= 4) {
        // Sixteen rays around the badge, at steps of a sixteenth of a turn. Their bases at 14 are
        // hidden by the badge, whose radius is 17, so that just the tips show.
        for (int i = 0; i < 16; ++i) {
            double angle = i * 0.3927, wide = 0.13;
            badge.prism({{std::cos(angle - wide) * 14, std::sin(angle - wide) * 14},
                         {std::cos(angle) * 24, std::sin(angle) * 24},
                         {std::cos(angle + wide) * 14, std::sin(angle + wide) * 14}},
                        -2.4, 0.6, silver, 0.4);
        }
    }
    static constexpr int SHAPES[] = {4, 6, 24, 8, 24};  // corners, by tier
    int corners = SHAPES[tier];
    // Without a turn the square of the lowest tier stands on a corner, as a diamond. The other
    // shapes have an edge on top.
    double turn = corners == 4 ? 0 : 3.14159 / corners;
    badge.prism(polygon(corners, 17, 0, 0, turn), -2, 3, silver, 1.8, 1);
    badge.prism(polygon(corners, 13.6, 0, 0, turn), 2.2, 3.8, grey, 0.5);
    // The row is the number of stars less one, and the first coordinate is height after raise().
    // Places that are not listed are zero and are not read, since the loop ends at `stars`.
    static constexpr double PLACES[4][4][2] = {
        {{0, 0}}, {{0, -4.6}, {0, 4.6}}, {{4, 0}, {-3, -5}, {-3, 5}}, {{5.4, 0}, {0, -5.6}, {0, 5.6}, {-5.4, 0}}};
    for (int i = 0; i < stars; ++i) star(PLACES[stars - 1][i][0], PLACES[stars - 1][i][1], stars == 1 ? 8 : 4.6, 3.4);
    // The rays reach 24 from the centre, so at this height the lowest one just touches the ground.
    raise(s, badge, {0, 0, 24});
}

// `day` counts from 0 to 6 and indexes the paints, bands and lights, which must keep the same
// length. It also decides how many prizes lie in an open crate.
void crate(Solid& s, int day, Lid lid) {
    static const int PAINTS[] = {0x586B7E, 0x3A6A88, 0x2F8A7A, 0x3C7A3C, 0xA05A24, 0x8A2F3A, 0x5A3C9A};
    static const Material* const BANDS[] = {&DARK, &DARK, &STEEL, &STEEL, &GOLD, &GOLD, &GOLD};
    const Material wall = plated(PAINTS[day], 0.5, 26, 11, 0.7), &band = *BANDS[day];
    int lights[] = {ENERGY, ENERGY, LIFE, LIFE, AMBER, AMBER, 0x9A7CFF};
    s.box(-15, 15, -18, 18, 0, 18, wall, 2.4);
    // The bands stand out from the wall on every side by 0.4 or more. Surfaces in the same plane
    // would compete for the same pixels.
    for (double y : {-11.0, 11.0}) s.box(-15.8, 15.8, y - 2, y + 2, -0.4, 18.4, band, 0.8);
    s.box(14.6, 16.4, -5, 5, 8, 16, day < 3 ? STEEL : GOLD, 1);
    s.box(16, 17, -1.6, 1.6, 10, 14, strip(lights[day]));
    // A closed lid hides the inside, so the function ends here without slab or prizes.
    if (lid == Lid::CLOSED) {
        s.prism(rectangle(-15.6, 15.6, -18.6, 18.6, 2.4), 18.4, 27, wall, 2, 0, 0.76);
        for (double y : {-8.6, 8.6}) s.prism(rectangle(-16, 16, y - 2, y + 2), 18, 27.8, band, 0.8, 0, 0.8);
        return;
    }
    Solid cover;
    cover.prism(rectangle(0, 30, -18.6, 18.6, 2.4), 0, 8, wall, 2, 0, 0.8);
    for (double y : {-11.0, 11.0}) cover.prism(rectangle(-0.4, 30.4, y - 2, y + 2), -0.2, 8.6, band, 0.8, 0, 0.84);
    // The cover was modelled flat, with its hinge at x = 0. This puts the hinge on the upper rear
    // edge of the crate and tips the cover back by about 20 degrees from upright; its outer side,
    // which was z, now faces the rear.
    s.join(cover, {{-15, 0, 19}, {-0.34, 0, 0.94}, {0, 1, 0}, {-0.94, 0, -0.34}});
    // The crate is a solid block, so this slab stands for its inside. It ends at 18.3, just above
    // the walls at 18, and would be hidden if it were lower. It glows if there are prizes and is
    // dark in an empty crate.
    s.box(-12.6, 12.6, -15.6, 15.6, 16, 18.3, lid == Lid::OPEN ? core(lights[day]) : plated(0x0A1018, 0.1, 10, 9, 0));
    if (lid == Lid::EMPTY) return;
    // Even numbers are shards and odd ones small piles of coins, so day 4 shows three shards and
    // two piles.
    for (int i = 0; i <= day; ++i) {
        Solid prize;
        if (i % 2)
            coins(prize, 0, 0, 2, 4.4);
        else
            shard(prize, 0, 0, 13 + i, 3.4, 0.1 * (i - 2));
        // The remainders scatter the prizes without chance: number 0 lies at -7, -11, number 1 at
        // -2, -2 and number 3 at -6, -7. For the seven possible numbers the places differ and stay
        // on the slab. Height 17 sinks the feet into it.
        s.join(prize, {{-7.0 + (i * 5) % 14, -11.0 + (i * 9) % 23, 17}});
    }
}

Things goods() {
    return {
        {"Palladium",
         [](Solid& s) {
             // The tall shard stands upright in the middle. The others lean the way they are
             // displaced, so the cluster opens outwards.
             shard(s, 0, 0, 36, 7.5, 0);
             shard(s, -9, 5, 22, 5.4, -0.30);
             shard(s, 9, -5, 26, 5.6, 0.28);
             shard(s, 7, 8, 17, 4.4, 0.2);
             shard(s, -7, -8, 16, 4.4, -0.15);
         }},
        {"Alloy",
         [](Solid& s) {
             // Two ingots lie side by side and the third on top, in the middle. Each is stretched
             // between two end faces whose corners are listed in the same order, so that matching
             // corners are joined.
             for (auto [y, z] : {std::pair{-9.0, 0.0}, {9.0, 0.0}, {0.0, 9.0}}) {
                 s.stack({{{-15, y - 8, z}, {-15, y + 8, z}, {-13, y + 5.6, z + 8}, {-13, y - 5.6, z + 8}},
                          {{15, y - 8, z}, {15, y + 8, z}, {13, y + 5.6, z + 8}, {13, y - 5.6, z + 8}}},
                         plated(0x9FB4C8, 0.9, 26, 9, 0));
             }
         }},
        {"Credits",
         [](Solid& s) {
             int layer = 0;
             for (auto [x, y] : {std::pair{0.0, 0.0}, {1.2, -1.0}, {-0.6, 0.8}}) {
                 s.prism(polygon(8, 15, x, y, 0.39), layer * 6, layer * 6 + 5, GOLD, 1.4);
                 ++layer;
             }
             // The plate and the sign share the offset of the topmost coin, -0.6, 0.8, and start
             // slightly inside what lies below them. If that coin moves, they have to move too.
             s.prism(polygon(8, 10, -0.6, 0.8, 0.39), 16.6, 17.8, plated(0x9A6414, 0.6, 24, 9, 0), 0.3);
             s.prism({{-5.6, -2.4}, {4.4, -6}, {1.4, 0.8}, {4.4, 7.6}, {-5.6, 4}}, 17.6, 19.4, GOLD, 0.5);
         }},
        {"Energy",
         [](Solid& s) {
             s.lathe({0, 0, 0}, UP, {{0, 10}, {5, 11}, {7, 9}}, STEEL, 12, 0.3);
             s.lathe({0, 0, 6}, UP, {{0, 8}, {19, 8}}, lamp(0xFFC830, 1.9), 12, 0.4);
             s.lathe({0, 0, 24}, UP, {{0, 9}, {2, 11}, {7, 10}, {9, 5}, {12, 5}}, STEEL, 12, 0.3);
             // The posts stand at 9, just outside the glass at 8, and their ends are sunk into the
             // base and the cap.
             for (int i = 0; i < 4; ++i) {
                 double x = std::cos(i * 1.57 + 0.4) * 9, y = std::sin(i * 1.57 + 0.4) * 9;
                 s.box(x - 1, x + 1, y - 1, y + 1, 5, 26, DARK);
             }
         }},
        {"Synthetics",
         [](Solid& s) {
             s.ball({0, 0, 13}, 13, glowing(plated(0x2A9A4A, 1.3, 50, 9, 0), 0x40E070, 0.55), 18, 11, 0.95);
             s.lathe({0, 0, 0}, UP, {{0, 9}, {4, 11}, {6, 8}}, STEEL, 12, 0.3);
             s.ring({0, 0, 13}, 13.4, 1.6, LIGHT, 28);
             s.lathe({0, 0, 24}, UP, {{0, 6}, {4, 5}, {5, 3}}, STEEL, 12, 0.3);
         }},
        // boosts
        {"Clock",
         [](Solid& s) {
             Solid watch;
             watch.lathe({0, 0, 0}, UP, {{-4, 15}, {-3, 18}, {3, 18}, {4.4, 16}}, GOLD, 30, 0.3);
             watch.lathe({0, 0, 3.6}, UP, {{0, 15}, {0.8, 15}}, PANE, 30, 0.3);
             // Every third mark is larger, for the quarters. The first lies at angle 0, which is
             // the top once the clock is raised.
             for (int i = 0; i < 12; ++i) {
                 double x = std::cos(i * 0.5236) * 12.6, y = std::sin(i * 0.5236) * 12.6;
                 watch.lathe({x, y, 4.2}, UP, {{0, i % 3 ? 0.8 : 1.4}, {0.8, i % 3 ? 0.8 : 1.4}}, strip(ENERGY), 8, 0);
             }
             // The long hand runs along x and therefore points up; the short one runs sideways.
             // They share the square around the centre.
             watch.box(-1.0, 10.6, -1.0, 1.0, 4.6, 6, strip(0xFFFFFF));
             watch.box(-1.0, 1.0, -7.6, 1.0, 4.6, 6, strip(0xFFFFFF));
             raise(s, watch, {0, 0, 19});
             s.lathe({0, 0, 36}, UP, {{0, 2.6}, {4, 2.6}, {4, 4.6}, {8, 4.6}}, GOLD, 12, 0.2);
         }},
        {"Bubble",
         [](Solid& s) {
             s.prism(polygon(8, 21, 0, 0, 0.39), 0, 5, STEEL, 2);
             s.box(-6, 6, -6, 6, 5, 15, LIGHT, 2);
             s.lathe({0, 0, 15}, UP, {{0, 4}, {4, 3}, {9, 0.8}}, BLUE, 8, 0);
             // Each rib is a whole arch from one side over the top to the other, so four of them
             // at steps of 45 degrees look like eight.
             for (int rib = 0; rib < 4; ++rib) {
                 std::vector<Vec> arch;
                 for (int k = 0; k <= 14; ++k) {
                     double turn = k * 3.14159 / 14, out = std::cos(turn) * 19;
                     arch.push_back(
                         {out * std::cos(rib * 0.7854), out * std::sin(rib * 0.7854), 5 + std::sin(turn) * 25});
                 }
                 s.tube(arch, {0.8}, strip(ENERGY), 6, 0);
             }
             // The radius follows the ribs: at height 17 their sine is 12 / 25 = 0.48, their
             // cosine about 0.877, and 19 * 0.877 is about 16.7. A ring at another height needs
             // another radius.
             s.ring({0, 0, 17}, 16.6, 0.8, strip(ENERGY), 32);
             s.ring({0, 0, 6}, 19, 1.2, strip(ENERGY), 32);
         }},
        {"Repair",
         [](Solid& s) {
             gear(s, {-6, 0, 18}, 18, BRASS);
             wrench(s, {7, 0, 19}, 0.8);
         }},
        {"Salvage",
         [](Solid& s) {
             s.box(-10, 10, -10, 10, 0, 15, plated(0x6A5A48, 0.3, 20, 5), 1.6);
             // The claws come down over the corners of the block, which lie about 14.1 from the
             // axis. Their tips end at 10, inside the block, so it looks gripped. The second list
             // gives the thickness at each point.
             for (int i = 0; i < 4; ++i) {
                 double angle = i * 1.5708 + 0.785, x = std::cos(angle), y = std::sin(angle);
                 s.tube({{x * 4, y * 4, 30}, {x * 17, y * 17, 25}, {x * 18, y * 18, 13}, {x * 10, y * 10, 8}},
                        {2.8, 2.6, 2.2, 0.8}, BRASS, 6, 0);
             }
             s.lathe({0, 0, 28}, UP, {{0, 6}, {5, 6}, {7, 2.4}, {18, 2.2}}, STEEL, 12, 0);
             s.lathe({0, 0, 29}, UP, {{0, 6.4}, {2, 6.4}}, strip(AMBER), 12, 0);
         }},
        {"Bounty",
         [](Solid& s) {
             Solid badge;
             Solid::Plan star;
             for (int i = 0; i < 10; ++i) {
                 double angle = i * 0.62832, reach = i % 2 ? 11 : 21;
                 star.push_back({std::cos(angle) * reach, std::sin(angle) * reach});
             }
             badge.prism(star, -2, 3, GOLD, 1.8, 1);
             badge.lathe({0, 0, 2}, UP, {{0, 8.6}, {2.2, 8}}, DARK, 20, 0.2);
             badge.lathe({0, 0, 4}, UP, {{0, 3}, {1.6, 2.4}}, core(0xFF5040), 14, 0.2);
             // Steps of a fifth of a turn put the balls on the five tips of the star.
             for (int i = 0; i < 5; ++i)
                 badge.ball({std::cos(i * 1.2566) * 20, std::sin(i * 1.2566) * 20, 1}, 2.8, GOLD, 10, 7);
             raise(s, badge, {0, 0, 20});
         }},
        {"Treasure", [](Solid& s) { crate(s, 4, Lid::OPEN); }},
        {"Speed",
         [](Solid& s) {
             Solid arrows;
             double x = -13;
             // The arrows point up after raise(). With a step of 11, the tip of one ends 3 below
             // the notch of the next.
             for (const Material& material : {STEEL, BLUE, strip(ENERGY)}) {
                 arrows.prism({{x - 3, -16}, {x + 5, -16}, {x + 15, 0}, {x + 5, 16}, {x - 3, 16}, {x + 7, 0}}, -2.6,
                              2.6, material, 0.8);
                 x += 11;
             }
             raise(s, arrows, {0, 0, 18});
             s.box(-9, 9, -12, 12, -4, 0, DARK, 1.4);
         }},
        {"Income",
         [](Solid& s) {
             coins(s, -8, -9, 3);
             coins(s, -8, 9, 5);
             coins(s, 9, 0, 7);
         }},
        {"ShipSlot",
         [](Solid& s) {
             s.box(-22, 22, -16, 16, 0, 4, DARK, 2);
             bothSides([&](double side) {
                 for (double x : {-14.0, 14.0}) s.box(x - 3, x + 3, side * 15 - 2.4, side * 15 + 2.4, 3, 24, STEEL, 1);
                 s.box(-18, 18, side * 15 - 2, side * 15 + 2, 23, 27, BRASS, 1);
                 s.box(-16, 16, side * 12.4 - 0.6, side * 12.4 + 0.6, 4, 5.4, strip(ENERGY));
             });
             s.hull({{18, 1, 12, 14, 0.5}, {6, 4.6, 10, 17, 0.5}, {-14, 5.6, 9, 18, 0.5}}, LIGHT);
             s.wing({2, -13, 5, 13, 2.4}, {-8, -16, 11, 12, 1.2}, BLUE);
         }},
        {"Blueprint",
         [](Solid& s) {
             Material sheet = plated(0x1F5F9A, 0.3, 20, 9, 0);
             s.box(-17, 17, -20, 20, 0, 1.4, sheet);
             // One loop draws the grid in both directions. The factor 1.3 spreads the lines across
             // y, since the sheet is longer that way.
             for (double at : {-12.0, -6.0, 0.0, 6.0, 12.0}) {
                 s.box(at - 0.3, at + 0.3, -18, 18, 1.4, 1.8, lamp(ENERGY, 0.8));
                 s.box(-15, 15, at * 1.3 - 0.3, at * 1.3 + 0.3, 1.4, 1.8, lamp(ENERGY, 0.8));
             }
             s.hull({{13, 0.8, 1.6, 2.8, 0.4}, {0, 4.6, 1.6, 3.4, 0.4}, {-12, 4, 1.6, 3.4, 0.4}}, strip(0xA0D8F0));
             s.wing({2, -11, 4, 2.4, 1.2}, {-7, -13, 12, 2.4, 0.8}, strip(0xA0D8F0));
             for (double x : {-18.0, 18.0}) s.lathe({x, -21, 2.4}, {0, 1, 0}, {{0, 3}, {42, 3}}, sheet, 12, 0.3);
         }},
        // rewards
        {"Chest",
         [](Solid& s) {
             Material violet = plated(0x3A2C78, 0.8, 30, 11, 0.6);
             s.box(-15, 15, -20, 20, 0, 19, violet, 2.4);
             s.prism(rectangle(-15.6, 15.6, -20.6, 20.6, 2.4), 19.4, 31, violet, 2.4, 0, 0.74);
             for (double y : {-13.0, 13.0}) {
                 s.box(-16, 16, y - 2.4, y + 2.4, -0.4, 19.6, GOLD, 0.8);
                 // The lid narrows towards the top, so its bands sit closer to the middle than
                 // those on the body: at 10.7 instead of 13.
                 s.prism(rectangle(-16.2, 16.2, y * 0.82 - 2.4, y * 0.82 + 2.4), 19, 31.9, GOLD, 0.8, 0, 0.78);
             }
             // This belt covers the seam between the body, which ends at 19, and the lid, which
             // starts at 19.4.
             s.box(-16, 16, -21, 21, 17.6, 20.6, GOLD, 0.8);
             s.lathe({15, 0, 19}, AHEAD, {{0, 6.4}, {3, 6}, {4, 4}}, GOLD, 6, 0);
             s.lathe({18.4, 0, 19}, AHEAD, {{0, 3.4}, {2, 2.6}, {3, 0.4}}, core(0x9A7CFF), 6, 0);
         }},
        {"Trophy",
         [](Solid& s) {
             s.prism(polygon(8, 11, 0, 0, 0.39), 0, 7, DARK, 2);
             // The profile climbs the outside to the lip, steps in from 14.6 to 12.6 and goes back
             // down, which makes the cup hollow.
             s.lathe({0, 0, 6}, UP,
                     {{0, 7}, {3, 3}, {10, 2.6}, {13, 6}, {18, 11}, {30, 14}, {32, 14.6}, {32, 12.6}, {20, 8}}, GOLD,
                     24, 0.2);
             // At this height the inner wall is about 9.5 from the axis and the outer one 12.5. A
             // radius of 11.4 ends inside the wall, so the glowing surface closes the cup without
             // a gap.
             s.lathe({0, 0, 30}, UP, {{0, 11.4}, {0.8, 11.4}}, core(AMBER), 20, 0);
             bothSides([&](double side) {
                 s.tube({{0, side * 12, 34}, {0, side * 21, 33}, {0, side * 20, 22}, {0, side * 9, 18}},
                        {1.9, 2, 1.9, 1.4}, GOLD, 8);
             });
         }},
        {"Event",
         [](Solid& s) {
             s.prism(polygon(6, 13), 0, 5, DARK, 2);
             s.ball({0, 0, 22}, 10, core(AMBER), 18, 11);
             Solid hoop;
             hoop.ring({0, 0, 0}, 17.4, 1.8, LIGHT, 36, 0.6);
             // Tilts the hoop by about 20 degrees around y, so that its front edge stands higher
             // than the rear one and it does not look like a flat line.
             s.join(hoop, {{0, 0, 22}, {0.94, 0, 0.34}, {0, 1, 0}, {-0.34, 0, 0.94}});
             for (int i = 0; i < 3; ++i)
                 s.tube({{std::cos(i * 2.094) * 10, std::sin(i * 2.094) * 10, 4},
                         {std::cos(i * 2.094) * 13, std::sin(i * 2.094) * 13, 14}},
                        {2.2, 1}, STEEL, 6, 0);
         }},
    };
}
