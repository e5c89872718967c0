/*
 * Models the buildings of a base in code: a function for each kind starts from an empty Solid,
 * piles simple shapes onto it from the ground up and returns it. The level, counted from 1, steers
 * heights, numbers of parts and extras. The functions keep no state between calls and are reached
 * through the table of buildingPlans(), which pairs each with its name and size. Some radii,
 * angles and heights are shared with or repeated in MovingParts.cpp, where the moving pieces are
 * drawn, so both places have to change together.
 */
#include "pack/base/Buildings.h"

#include <cmath>
#include <numbers>

#include "pack/base/Parts.h"
#include "pack/ships/Fittings.h"

namespace {
using std::numbers::pi;

// Turns an angle in radians and a distance from the z axis into a point, and passes z through:
// around(pi / 2, 10, 3) is about (0, 10, 3).
Vec around(double angle, double radius, double z = 0) {
    return {std::cos(angle) * radius, std::sin(angle) * radius, z};
}

// Calls `work` for `count` parts around the middle: each is built facing x and then turned into its place.
template <class Work>
void inCircle(Solid& solid, int count, double first, Work work) {
    // The parts share a full turn equally, starting at `first`: four parts from pi / 4 land at 45,
    // 135, 225 and 315 degrees. A count of zero adds nothing and never reaches the division.
    for (int i = 0; i < count; ++i) {
        Solid part;
        work(part, i);
        solid.join(part, Solid::Place::turned(first + i * 2 * pi / count));
    }
}

// A terraced tower with four wings: the heart of the base.
Solid commandCenter(const Style& s, int level) {
    Solid solid;
    foundation(solid, s, 84, 5);
    double high = 15 + level * 2.2;
    inCircle(solid, 4, 0, [&](Solid& wing, int) {
        wing.prism({{30, -13}, {74, -9}, {74, 9}, {30, 13}}, 4, high, s.wall, 2);
        // Starts one unit below the top of the wing, so the two bodies overlap and no slit shows.
        // The other buildings stack their storeys in the same way.
        wing.prism({{30, -8}, {66, -5.5}, {66, 5.5}, {30, 8}}, high - 1, high + 5 + level * 1.8, s.cabin, 2);
        wing.box(40, 60, -3, 3, high + 4 + level * 1.8, high + 5.4 + level * 1.8, s.dark, 0.5);
        wing.box(73.6, 74.6, -5, 5, 7, 11, s.strip);
        clutter(wing, s, 44, 72, -7, 7, high - 0.4, 3 + level, 3, 0.9);
    });
    if (level >= 3) {
        // Starts an eighth of a turn on from the wings, so the towers stand in the gaps between
        // them. Each is built at x = 62 and carried to its place by the turn.
        inCircle(solid, 4, pi / 4, [&](Solid& tower, int) {  // flanking towers
            double top = 22 + level * 4;
            storey(tower, s, 9.5, 4, top, s.vault, 0.86, 62, 0);
            storey(tower, s, 6.5, top - 1, top + 5, s.dark, 1, 62, 0);
            tower.ring({62, 0, top - 5}, 9, 0.8, s.strip, 20, 1, 0, 2 * pi, 4);
            if (level >= 4) spire(tower, s, top + 5, 13, 62, 0);
        });
    }
    // The foot and width of the next tier. Both run on through the loop and still place the drum,
    // dome and spire after it. Level 1 builds two tiers and leaves z = 34.4 and radius = 27.5;
    // level 5 builds six and leaves 85.6 and 10.7.
    double z = 4, radius = 44;
    for (int i = 0; i < level + 1; ++i) {
        double height = 14.5 - i * 0.8;
        storey(solid, s, radius, z, z + height, i % 2 ? s.wall : s.cabin, 0.91);
        // This band ends 1.3 above its tier, while the next tier starts 1.1 above it, so an
        // overlap of 0.2 closes the joint.
        storey(solid, s, radius * 0.9, z + height - 1, z + height + 1.3, s.strip, 1);
        clutter(solid, s, -radius * 0.8, radius * 0.8, -radius * 0.8, radius * 0.8, z + height, 5, 20 + i, 0.9);
        z += height + 1.1;
        radius *= 0.79;
    }
    // By now radius has shrunk once more for a tier that isn't built; 1.15 widens it again to
    // about 0.91 of the last tier.
    storey(solid, s, radius * 1.15, z, z + 4, s.dark, 1);
    glassDome(solid, s, radius * 0.95, z + 3, 0.8, s.pane);
    spire(solid, s, z + 2 + radius * 0.74, 14 + level * 2);
    return solid;
}

// A dock between gantries, with a hull on the stocks.
Solid constructionBay(const Style& s, int level) {
    Solid solid;
    foundation(solid, s, 84, 4);
    solid.box(-74, 74, -34, 34, 3.4, 4.6, s.dark);
    for (int i = 0; i < 13; ++i) {
        double x = -72 + i * 12;
        // x runs from -72 to 72 in steps of 12, so only the two outermost bars lie beyond 65 and
        // get the strip.
        solid.box(x - 0.9, x + 0.9, -33, 33, 4.3, 5, std::fabs(x) > 65 ? s.strip : s.steel);
    }
    // Read at level - 1, as is SIZES, so level has to be 1 to 5 and both tables need an entry for
    // each. Levels 4 and 5 share a hull class and differ in size, 0.98 against 1.1.
    static constexpr HullClass STOCKS[] = {HullClass::HeavyFighter, HullClass::Corvette, HullClass::Destroyer,
                                           HullClass::Battleship, HullClass::Battleship};
    static constexpr double SIZES[] = {1.35, 1.25, 1.1, 0.98, 1.1};
    Solid hull = makeHull(s.people, STOCKS[level - 1]);
    // Has to come before the join, which takes the hull as it is at that moment.
    hull.flames.clear();
    solid.join(hull, Solid::Place::turned(0, {-2, 0, 21}, SIZES[level - 1]));

    int gantries = 2 + level / 2;
    double top = 44 + level * 3;
    for (int i = 0; i < gantries; ++i) {
        // Spreads the gantries evenly from -64 to 64: three stand at -64, 0 and 64. Levels 1 to 5
        // have 2, 3, 3, 4 and 4 of them, so the divisor is at least 1, and 128.0 keeps the
        // division from dropping fractions.
        double x = -64 + 128.0 * i / (gantries - 1);
        bothSides([&](double side) {
            solid.prism(rectangle(x - 4.6, x + 4.6, side * 47 - 5, side * 47 + 5, 1.4), 3, top, s.wall, 1.2, 0, 0.8);
            solid.box(x - 1, x + 1, side * 42 - 0.8, side * 42 + 0.8, 12, top - 12, s.strip);
            solid.box(x - 6, x + 6, side * 47 - 6.4, side * 47 + 6.4, 3, 8, s.dark, 1);
        });
        solid.box(x - 2.4, x + 2.4, -45, 45, top - 3, top + 2, i + 1 == gantries ? s.ochre : s.steel, 1);
        solid.box(x - 4, x + 4, -8 + i * 5, 2 + i * 5, top - 7, top - 2, s.dark, 0.8);  // the crab, with its cable
        // Shares the crab's shift of 5 per gantry, so the cable hangs from its middle, and ends at
        // z = 30 whatever the height of the gantry.
        solid.tube({{x, -3.0 + i * 5, top - 7}, {x, -3.0 + i * 5, 30}}, {0.35}, s.dark, 4, 0);
    }
    solid.box(-68, 68, -49, -45, top - 1, top + 3, s.wall, 1);  // only the far rail: a near rail would hide the hull
    double works = 13 + level * 3;
    solid.box(-62, -22, -76, -58, 3, works + 6, s.cabin, 2);
    solid.box(-17, 26, -74, -60, 3, works - 2, s.paint, 2);
    solid.box(32, 62, -76, -58, 3, works + 2, s.cabin, 2);
    clutter(solid, s, -58, -26, -73, -61, works + 5.6, 7, 11, 1.1);
    clutter(solid, s, 36, 58, -73, -61, works + 1.6, 6, 12, 1.1);
    solid.box(-62, -8, 58, 73, 3, 8 + level, s.steel, 1.6);
    solid.box(6, 60, 58, 72, 3, 7 + level, s.paint, 1.6);
    clutter(solid, s, -58, -12, 61, 70, 8 + level, 9, 5, 1.2);
    clutter(solid, s, 10, 56, 61, 69, 7 + level, 7, 6, 1.1);
    return solid;
}

// A landing field with rings of light, ships at rest and the harbour master's house.
Solid dock(const Style& s, int level) {
    Solid solid;
    foundation(solid, s, 84, 5);
    solid.prism(polygon(8, 62, 0, 0, pi / 8), 4, 5.5, s.deck, 0.2);
    // The rings are centred on x = 8, where the first ship stands, and not on the foundation. The
    // outer one reaches x = -40 and stays clear of the house, whose front is at -56.
    solid.ring({8, 0, 5.7}, 48, 1, s.strip, 56, 0.5, 0, 2 * pi, 4);
    solid.ring({8, 0, 5.7}, 30, 0.8, s.ochre, 44, 0.5, 0, 2 * pi, 4);
    for (int i = 0; i < 8; ++i) {
        Vec place = around(i * pi / 4 + pi / 8, 67);
        lightPost(solid, s, place.x, place.y, 11);
    }
    double top = 20 + level * 4;
    solid.prism(rectangle(-80, -56, -30, 30, 4), 4, top, s.cabin, 2.4);
    solid.prism(rectangle(-78, -61, -20, 20, 4), top - 1, top + 10, s.wall, 2.4);
    // Straddles the front of the upper floor at x = -61, so the pane stands out 1.4 units towards
    // the field.
    solid.box(-61.4, -59.6, -16, 16, top + 3, top + 7.6, s.pane);
    clutter(solid, s, -77, -63, -18, 18, top + 9.6, 7, 31, 1);
    spire(solid, s, top + 9, 14 + level * 1.5, -70, 0);

    auto park = [&](HullClass hullClass, Vec place, double turn, double size) {
        Solid hull = makeHull(s.people, hullClass);
        hull.flames.clear();
        solid.join(hull, Solid::Place::turned(turn, place, size));
    };
    if (level < 3) {
        park(HullClass::Fighter, {8, 0, 13}, -0.35, 1.5);
        if (level == 2) park(HullClass::Fighter, {24, 40, 11}, 0.5, 1);
    } else {
        // Levels 3 and 4 get a corvette, the first enlarged by 1.1, and level 5 a destroyer. The
        // fighters beside it number level - 2: at level 5 they stand at x = -12, 18 and 48.
        park(level == 5 ? HullClass::Destroyer : HullClass::Corvette, {10, -2, 16}, -0.25, level == 3 ? 1.1 : 1);
        for (int i = 0; i < level - 2; ++i) park(HullClass::Fighter, {-12.0 + i * 30, 54, 10}, 0.3, 0.75);
    }
    if (level >= 4) {
        solid.prism(rectangle(-30, 30, -80, -62, 4), 4, 18 + level, s.vault, 2);
        clutter(solid, s, -26, 26, -77, -65, 17.7 + level, 8, 32, 1.1);
    }
    return solid;
}

// A dome of fire in a cage, with cooling towers. The rotor on top is a separate animation (MovingParts.cpp).
Solid reactorStation(const Style& s, int level) {
    Solid solid;
    foundation(solid, s, 41);
    double radius = reactorRadius(level);
    storey(solid, s, 28, 2, 13, s.wall);
    storey(solid, s, 24.5, 12, 15.6, s.dark, 1);
    solid.ball({0, 0, 14}, radius, s.fire, 22, 9, 0.85, 0);
    for (int i = 0; i < 10; ++i) {
        std::vector<Vec> rib;
        for (int k = 0; k < 7; ++k) {
            // Climbs from 0 to 1.41 radians, about 81 degrees, so a rib stops just short of the
            // top, where the cap sits. The extra 1.4 on the radius keeps it outside the fire, and
            // 0.87 flattens its arc.
            double up = k * 0.235;
            rib.push_back(
                around(i * pi / 5 + 0.3, (radius + 1.4) * std::cos(up), 14 + (radius + 1.4) * 0.87 * std::sin(up)));
        }
        solid.tube(rib, {1.7}, i % 2 ? s.steel : s.wall, 6, 0.2);
    }
    // The rotor is placed by the same reactorCrown(level). Its foot starts at the crown and this
    // cap ends 0.4 above it, so the rotor is sunk in the cap and no gap opens between the two
    // pictures.
    double crown = reactorCrown(level);
    solid.lathe({0, 0, crown - 5}, {0, 0, 1}, {{0, 8}, {3, 8.4}, {5, 6.4}, {5.4, 4}}, s.wall, 14, 0.4);
    clutter(solid, s, -32, 32, -36, 36, 2.6, 12, 41, 0.9);
    static constexpr Point CORNERS[] = {{-30, -30}, {30, -30}, {-30, 30}, {30, 30}};
    // Levels 4 and 5 both show four towers; the min also keeps the index inside CORNERS. The order
    // of the table decides which corner is built on first.
    for (int i = 0; i < std::min(4, level); ++i) {
        auto [x, y] = CORNERS[i];
        // Stretches only the heights, from 0.81 at level 1 to 1.05 at level 5, which puts the rims
        // at about 29.5 and 37.7. The widths stay as they are.
        double h = 0.75 + 0.06 * level;
        solid.lathe({x, y, 2}, {0, 0, 1},
                    {{0, 8.2}, {14 * h, 6}, {26 * h, 5.6}, {34 * h, 6.6}, {34 * h, 5}, {30 * h, 4}}, s.wall, 16, 0.4);
        solid.lathe({x, y, 2 + 28 * h}, {0, 0, 1}, {{0, 4.8}, {0.4, 4.8}}, s.strip, 14, 0.4);
        solid.lathe({x, y, 2 + 9 * h}, {0, 0, 1}, {{0, 7.4}, {2, 7.2}}, s.paint, 16, 0.4);
        // Runs from about 36.5 to 25.5 units off the middle, so the inner end is buried in the
        // drum of radius 28.
        solid.tube({{x * 0.86, y * 0.86, 6}, {x * 0.6, y * 0.6, 6}}, {2}, s.steel, 8);
    }
    return solid;
}

// A ring of stands for the canisters, which are separate sprites (MovingParts.cpp).
Solid resourceDepot(const Style& s, int) {
    Solid solid;
    foundation(solid, s, 41);
    // Turns pixels into units of the model: 2.085 is the scale() of this plan, 10 * 9 * 0.95 / 41,
    // rounded. If the depot's cells or half change in the table, this divisor has to follow, or
    // the canisters miss their stands.
    double ring = DEPOT_RING / 2.085, floor = DEPOT_FLOOR / 2.085;
    solid.lathe({0, 0, 2}, {0, 0, 1}, {{0, ring + 8}, {floor - 3, ring + 7.4}, {floor - 2.4, ring + 6}}, s.rim, 32,
                0.3);
    solid.lathe({0, 0, floor - 1.4}, {0, 0, 1}, {{0, ring + 6}, {0.5, ring + 5.6}}, s.deck, 32, 0.3);
    for (int i = 0; i < 10; ++i) {
        const double angle = i * pi / 5 + pi / 20;  // the angles at which the client places the canisters
        Vec place = around(angle, ring);
        solid.lathe({place.x, place.y, floor - 1.6}, {0, 0, 1}, {{0, 5.6}, {1.4, 5.4}, {1.6, 4.6}}, s.dark, 16, 0.3);
        // pi / 10 is half the step between two stands, so a post stands in the middle of each gap.
        Vec post = around(angle + pi / 10, ring + 4.6);
        solid.box(post.x - 0.7, post.x + 0.7, post.y - 0.7, post.y + 0.7, floor - 2, floor + 2.4, s.strip);
        Vec pipe = around(angle, ring - 5), end = around(angle, 8);
        solid.tube({{pipe.x, pipe.y, floor}, {end.x, end.y, floor}}, {0.9}, s.steel, 6);
    }
    // kept low, as the far canisters are drawn behind it
    storey(solid, s, 12, floor - 2, floor + 4, s.cabin, 0.9);
    solid.ball({0, 0, floor + 3.6}, 7, s.pane, 16, 7, 0.55, 0);
    solid.ring({0, 0, floor + 4}, 8, 0.6, s.strip, 24, 1, 0, 2 * pi, 4);
    clutter(solid, s, -38, 38, -39, -34, 2.6, 6, 51, 0.8);
    clutter(solid, s, -38, 38, 34, 39, 2.6, 6, 52, 0.8);
    return solid;
}

// Halls, masts and the mount of the dish, which turns and is a separate animation.
Solid surveillance(const Style& s, int level) {
    Solid solid;
    foundation(solid, s, 41);
    double mount = dishMount(level);
    storey(solid, s, 26, 2, 9 + level * 0.8, s.cabin);
    // Ends 5 below the mount, while the collar starts 7 below it and closes at the mount itself,
    // so hall and collar overlap by 2 at whatever height dishMount() gives.
    storey(solid, s, 17, 8 + level * 0.8, mount - 5, s.wall, 0.9);
    solid.lathe({0, 0, mount - 7}, {0, 0, 1}, {{0, 9}, {3, 8}, {7, 4.4}}, s.dark, 12, 0.3);
    clutter(solid, s, -24, 24, -22, 22, 8.6 + level * 0.8, 10, 61, 0.8);
    struct Mast {
        double x, y, height;
    };
    static constexpr Mast MASTS[] = {{-32, -28, 34}, {-32, 28, 27}, {30, -30, 22}, {31, 20, 30}, {0, -34, 40}};
    // Level n raises the first n masts, so those of a lower level keep their places. The table
    // holds five, which is the highest level this loop can take.
    for (int i = 0; i < level; ++i) {
        auto [x, y, h] = MASTS[i];
        solid.lathe({x, y, 2}, {0, 0, 1}, {{0, 2.8}, {4, 1.3}, {h, 0.5}}, s.steel, 6, 0);
        for (double up : {0.45, 0.7})
            solid.lathe({x, y, 2 + h * up}, {0, 0, 1}, {{-0.3, 2.4}, {0.3, 2.4}}, s.wall, 10, 0);
        solid.ball({x, y, h + 3}, 1.2, i % 2 ? s.beacon : s.strip, 8, 5);
    }
    return solid;
}

// A garden under glass.
Solid officersLounge(const Style& s, int level) {
    Solid solid;
    foundation(solid, s, 41);
    double low = 7 + level;
    storey(solid, s, 34, 2, low, s.cabin, 0.97);
    storey(solid, s, 29, low - 1, low + 3, s.wall, 0.98);
    storey(solid, s, 27, low + 2.4, low + 3.6, s.strip, 1);
    double radius = 21 + level;
    for (int i = 0; i < 6 + level; ++i) {  // trees
        // Steps of 2.4 radians, about 137 degrees, scatter the trees without rows, and the
        // distance cycles through 0.3 to 0.66 of the radius. At level 5 the farthest tree reaches
        // 17.2 + 3.6 = 20.8, well inside the glass at 26.
        Vec place = around(i * 2.4, radius * (0.3 + 0.09 * (i % 5)));
        solid.lathe({place.x, place.y, low + 3}, {0, 0, 1}, {{0, 3.6}, {4, 3}, {9, 0.3}}, plated(0x2E8A48, 0.2, 20, 3),
                    7, 0.3);
    }
    glassDome(solid, s, radius, low + 3, 0.66, s.pane, 10);
    if (level >= 3) {
        for (double side : {-1.0, 1.0}) {
            storey(solid, s, 6.5, 2, 14 + level * 3, s.cabin, 0.9, 30, side * 30);
            storey(solid, s, 4.4, 13 + level * 3, 16 + level * 3, s.dark, 1, 30, side * 30);
        }
    }
    // 0.66 is the factor given to glassDome() above; the two must stay equal for the spire to meet
    // the top of the dome.
    if (level >= 5) spire(solid, s, low + 2 + radius * 0.66, 14);
    clutter(solid, s, -38, 38, -39, -35, 2.6, 7, 71, 0.8);
    return solid;
}

// A round hall with a globe of light over it, and the houses of the pupils.
Solid academy(const Style& s, int level) {
    Solid solid;
    foundation(solid, s, 41);
    double top = 10 + level * 1.5;
    solid.ring({0, 0, top * 0.5 + 1}, 25, 6, s.cabin, 40, top / 12, 0.5, 2 * pi - 0.5, 6);
    for (int i = 0; i < 12; ++i) {
        // Divides by 11 for 12 pillars, so the first and last stand at both ends of the arc, 0.75
        // and 2 * pi - 0.75. The space between them faces the opening in the ring of the hall.
        Vec place = around(0.75 + i * (2 * pi - 1.5) / 11, 18);
        solid.lathe({place.x, place.y, 2}, {0, 0, 1}, {{0, 1.6}, {1, 1}, {top - 1, 0.9}, {top, 1.7}}, s.wall, 8, 0.2);
    }
    storey(solid, s, 12, 2, 7, s.dark, 0.9);
    storey(solid, s, 8, 6, 9 + level, s.wall, 0.7);
    // Adding globe to the height fixes the lower edge instead of the middle: it hangs at 17 +
    // level * 2, or 19 at level 1, where the storey below ends at 10.
    double globe = 7 + level * 0.9, height = 17 + level * 2 + globe;
    // A dimmed copy, as the circles drawn over the ball still need the full glow of s.fire to
    // stand out.
    Material faint = s.fire;
    faint.glow = faint.glow * 0.35f;
    solid.ball({0, 0, height}, globe * 0.93, faint, 20, 13);
    for (int i = 0; i < 3; ++i) {  // meridians and the equator
        // Steps over half a turn are enough, as an upright circle shows on both sides: three of
        // them give six meridians, 60 degrees apart.
        double a = i * pi / 3;
        Solid circle;
        circle.ring({0, 0, 0}, globe, 0.5, s.fire, 36, 1, 0, 2 * pi, 4);
        solid.join(circle, {{0, 0, height}, {0, 0, 1}, around(a, 1), around(a + pi / 2, 1), 1});
    }
    solid.ring({0, 0, height}, globe * 1.35, 0.7, s.strip, 40, 0.5, 0, 2 * pi, 4);
    for (int i = 0; i < std::min(level, 4); ++i) {
        static constexpr Point CORNERS[] = {{-31, -31}, {-31, 31}, {31, -31}, {31, 31}};
        auto [x, y] = CORNERS[i];
        storey(solid, s, 7.5, 2, 12 + level * 2.4, s.cabin, 0.92, x, y);
        storey(solid, s, 5, 11 + level * 2.4, 14 + level * 2.4, s.paint, 0.8, x, y);
    }
    return solid;
}

// A great gun on a bastion.
Solid weaponsFacility(const Style& s, int level) {
    Solid solid;
    foundation(solid, s, 41);
    storey(solid, s, 35, 2, 15, s.cabin, 0.93);
    storey(solid, s, 26, 14, 21 + level, s.wall, 0.9);
    clutter(solid, s, -30, 30, -30, 30, 14.6, 14, 81, 0.9);
    double z = 21 + level;
    solid.lathe({0, 0, z - 1}, {0, 0, 1}, {{0, 15}, {3, 15}, {4, 13}}, s.dark, 16, 0.3);
    solid.box(-14, 12, -11, 11, z + 2, z + 15, s.paint, 3);
    solid.box(-17, -13, -7, 7, z + 4, z + 12, s.steel, 1);
    solid.box(-8, 4, -4, 4, z + 14.6, z + 16.6, s.dark, 0.6);
    int guns = 1 + (level >= 2) + (level >= 5);
    for (int i = 0; i < guns; ++i) {
        // Centres the row on y = 0: two guns stand at -4 and 4, three at -8, 0 and 8. The 2.0
        // keeps the half that an integer division would drop.
        double y = (i - (guns - 1) / 2.0) * 8, length = 0.8 + 0.06 * level;
        Vec foot{10, y, z + 8.6}, aim{1, 0, 0.12};
        solid.lathe(foot, aim,
                    {{0, 3.4},
                     {13 * length, 3},
                     {13.5 * length, 2.1},
                     {36 * length, 1.8},
                     {36 * length, 2.8},
                     {41 * length, 2.8}},
                    s.steel, 10, 0.2);
        for (double at : {15.0, 20.0, 25.0})
            solid.lathe(foot, aim, {{at * length, 2.5}, {(at + 1.4) * length, 2.5}}, s.strip, 10, 0);
    }
    if (level >= 3) {
        for (double side : {-1.0, 1.0}) turret(solid, 28, side * 27, 13.6, 4.4, s.wall, s.dark);
    }
    solid.box(32.4, 33.6, -7, 7, 5, 11, s.strip);
    return solid;
}

// Armour plates like the leaves of a bud around a core.
Solid defenseFacility(const Style& s, int level) {
    Solid solid;
    foundation(solid, s, 41);
    storey(solid, s, 33, 2, 12, s.wall, 0.95);
    solid.ball({0, 0, 11}, 22, s.steel, 12, 7, 0.75, 0);
    solid.lathe({0, 0, 11}, {0, 0, 1}, {{0, 24}, {1.6, 23.4}}, s.strip, 24, 0.3);
    int leaves = 5 + (level + 1) / 2;
    double top = 22 + level * 3;
    inCircle(solid, leaves, 0.2, [&](Solid& leaf, int i) {
        // Three slices from foot to tip. Each lists its corners in the same order, as corners of
        // equal index are joined; the slices move inward from 34 to 25, which makes the leaf lean
        // over the core.
        leaf.stack({{{34, -9, 3}, {34, 9, 3}, {29, 8, 3}, {29, -8, 3}},
                    {{33, -8.4, top * 0.6}, {33, 8.4, top * 0.6}, {29, 7.6, top * 0.6}, {29, -7.6, top * 0.6}},
                    {{25, -3, top + 4}, {25, 3, top + 4}, {22.6, 2.6, top + 4}, {22.6, -2.6, top + 4}}},
                   i % 2 ? s.paint : s.wall);
        leaf.box(33.2, 34.2, -0.8, 0.8, 7, top * 0.5, s.strip);
    });
    solid.lathe({0, 0, 26}, {0, 0, 1}, {{0, 8}, {4, 6.4}, {5, 3}, {10 + level, 2}}, s.wall, 8, 0.2);
    solid.ball({0, 0, 37 + level * 1.2}, 4 + level * 0.4, s.fire, 14, 9);
    return solid;
}

// A crystal that floats within a ring.
Solid techFacility(const Style& s, int level) {
    Solid solid;
    foundation(solid, s, 41);
    storey(solid, s, 32, 2, 9, s.wall, 0.95);
    storey(solid, s, 17, 8, 17 + level, s.cabin, 0.82);
    clutter(solid, s, -28, 28, -28, 28, 8.6, 12, 91, 0.8);
    double ring = 24 + level * 2;
    solid.ring({0, 0, ring}, 23, 3.2, s.steel, 44);
    solid.ring({0, 0, ring}, 26.2, 0.7, s.strip, 44, 1, 0, 2 * pi, 5);
    if (level >= 3) solid.ring({0, 0, ring + 7 + level}, 16, 1.8, s.wall, 40);
    if (level >= 5) solid.ring({0, 0, ring + 20}, 10, 1.3, s.paint, 36);
    for (int i = 0; i < 4 + (level > 3) * 2; ++i) {
        double a = i * 2 * pi / (4 + (level > 3) * 2) + pi / 4;
        // The arm ends 25 from the middle at the height of the ring, whose band reaches from 19.8
        // to 26.2, so the ring rests on the arms.
        solid.tube({around(a, 31, 4), around(a, 32, 16), around(a, 25, ring)}, {3.2, 2.5, 2}, s.wall, 6, 0);
        Vec foot = around(a, 35);
        solid.box(foot.x - 2.6, foot.x + 2.6, foot.y - 2.6, foot.y + 2.6, 2, 7, s.paint, 0.8);
    }
    // Starts 4 + level / 2 above the storey below, which ends at 17 + level. This gap makes the
    // crystal float.
    solid.lathe({0, 0, 21 + level * 1.5}, {0, 0, 1},
                {{0, 0.3}, {9, 5.4 + level * 0.4}, {13, 5.4 + level * 0.4}, {25 + level, 0.3}}, s.fire, 6, 0);
    return solid;
}

// A crane over a half-built fighter, next to the drawing halls.
Solid shipFacility(const Style& s, int level) {
    Solid solid;
    foundation(solid, s, 41);
    double hall = 13 + level * 2.4;
    solid.box(-37, -12, -34, 34, 2, hall, s.cabin, 2);
    solid.box(-33, -17, -24, 24, hall - 1, hall + 5, s.wall, 1.6);
    clutter(solid, s, -35, -14, -32, 32, hall - 0.3, 13, 101, 0.9);
    solid.prism(rectangle(-8, 38, -20, 34, 5), 2, 4.6, s.deck, 0.8);
    // The strips lie at y = -15 and 29, centred on 7 like the deck and the hull.
    for (double side : {-1.0, 1.0}) solid.box(-6, 36, 7 + side * 22 - 0.5, 7 + side * 22 + 0.5, 4.4, 5.2, s.strip);
    Solid hull = makeHull(s.people, level < 4 ? HullClass::Fighter : HullClass::HeavyFighter);
    hull.flames.clear();
    solid.join(hull, Solid::Place::turned(0.12, {15, 7, 12}, 1.02));
    double top = 34 + level * 2;
    storey(solid, s, 5.4, 2, top, s.ochre, 0.85, 2, -27);
    Solid boom;  // reaches over the hull
    boom.box(-16, 44, -2.2, 2.2, -2, 2.4, s.ochre, 0.8);
    boom.box(-18, -9, -3.6, 3.6, -4, 3.4, s.dark, 1);
    boom.tube({{34, 0, -2}, {34, 0, -13}}, {0.4}, s.dark, 4, 0);
    boom.box(30, 38, -2.6, 2.6, -17, -12, s.paint, 0.8);
    boom.lathe({0, 0, 2}, {0, 0, 1}, {{0, 3.4}, {6, 1}}, s.dark, 6, 0);
    // The boom is modelled around the axis of the mast, so one turn swings it about (2, -27). Its
    // hook, 34 units out, ends near (19, 2.5), over the hull at (15, 7).
    solid.join(boom, Solid::Place::turned(1.05, {2, -27, top + 2}));
    if (level >= 3) solid.box(10, 36, -37, -25, 2, 10, s.paint, 1.4);
    if (level >= 5) spire(solid, s, hall + 4.6, 18, -25, 0);
    return solid;
}

// A ball of light between claws.
Solid shieldGenerator(const Style& s, int level) {
    Solid solid;
    foundation(solid, s, 41);
    storey(solid, s, 29, 2, 10, s.wall, 0.94);
    solid.lathe({0, 0, 9}, {0, 0, 1}, {{0, 19}, {5, 18}, {6, 16}}, s.dark, 18, 0.3);
    // 3, 3, 4, 4 and 5 claws for levels 1 to 5. sparks() in MovingParts.cpp repeats this count,
    // the angle 0.5 and the radius of the ball below; if they differ, the arcs miss the claws.
    int claws = 3 + (level > 2) + (level > 4);
    for (int i = 0; i < claws; ++i) {
        double a = i * 2 * pi / claws + 0.5;
        solid.tube({around(a, 28, 4), around(a, 31, 20), around(a, 26, 37), around(a, 13, 47 + level)},
                   {5, 4.4, 3.4, 1.2}, s.paint, 6, 0);
        solid.tube({around(a, 32.4, 5), around(a, 34.8, 20), around(a, 29, 38)}, {1.1}, s.strip, 5, 0);
    }
    solid.ball({0, 0, SHIELD_BALL}, 9.5 + level * 0.7, s.fire, 20, 13);
    solid.lathe({0, 0, 13}, {0, 0, 1}, {{0, 7}, {7, 3.4}, {10, 5}}, s.steel, 12, 0.3);
    return solid;
}

// The mount of a turret. Its turning head is a separate sprite.
Solid defensePlatform(const Style& s, int) {
    Solid solid;
    foundation(solid, s, 19, 2.4);
    storey(solid, s, 13.5, 2, 7, s.wall, 0.9);
    storey(solid, s, 9.5, 6.4, TURRET_MOUNT, s.steel, 0.86);
    solid.lathe({0, 0, TURRET_MOUNT - 0.6}, {0, 0, 1}, {{0, 6.6}, {1, 6.4}}, s.dark, 16, 0.3);
    solid.lathe({0, 0, 7}, {0, 0, 1}, {{0, 11.2}, {0.7, 11}}, s.strip, 20, 0.3);
    for (int i = 0; i < 4; ++i) {
        Vec place = around(i * pi / 2 + pi / 4, 15);
        solid.box(place.x - 1.6, place.x + 1.6, place.y - 1.6, place.y + 1.6, 2, 6, s.paint, 0.5);
    }
    return solid;
}

// The mast at each end of a force field. The floor beneath it is a separate sprite.
Solid pylon(const Style& s, int level) {
    Solid solid;
    double top = 34 + level * 4;
    storey(solid, s, 11, 4, 14, s.wall, 0.9);
    storey(solid, s, 7.6, 13, top, s.steel, 0.66);
    for (int i = 0; i < 4; ++i) {
        double a = i * pi / 2;
        Vec low = around(a, 7.4, 15), high = around(a, 5.6, top - 5);
        solid.tube({low, high}, {0.7}, s.strip, 4, 0);
        if (level >= 3)
            solid.tube({around(a + pi / 4, 12, 5), around(a + pi / 4, 11, 18), around(a + pi / 4, 6, 26)},
                       {2, 1.7, 1.2}, s.paint, 6, 0);
        // the ends of the force field's walls
        const double end = top - 4;
        solid.tube({around(a, 17.6, 0), around(a, 17.6, end)}, {1.5, 1.1}, s.steel, 6, 0);
        solid.tube({around(a, 17.6, end - 1), around(a, 17.6, end + 4)}, {1.3}, s.strip, 6, 0);
        solid.tube({around(a, 7, end - 12), around(a, 17.6, end - 4)}, {1.5, 0.9}, s.paint, 6, 0);
    }
    solid.lathe({0, 0, top - 1}, {0, 0, 1}, {{0, 3.6}, {2, 6.4}, {4.4, 6.4}, {6, 3.4}}, s.wall, 10, 0);
    // pylonGlow() lays its flash over this ball and uses the same pylonBall(level) and radius.
    solid.ball({0, 0, pylonBall(level)}, 3.6 + level * 0.3, s.fire, 14, 9);
    return solid;
}
}  // namespace

const std::vector<BuildingPlan>& buildingPlans() {
    // The third value has to match the size that the function passes to foundation(), since
    // scale() divides by it: 84 over 15 cells gives about 1.53 pixels per unit. The levels flag is
    // false for the two functions that ignore their level. The table is built on the first call,
    // and the reference stays valid until the program ends.
    static const std::vector<BuildingPlan> plans{
        {"CommandCenter", 15, 84, true, commandCenter},
        {"ConstructionBay", 15, 84, true, constructionBay},
        {"Dock", 15, 84, true, dock},
        {"ReactorStation", 10, 41, true, reactorStation},
        {"ResourceDepot", 10, 41, false, resourceDepot},
        {"Surveillance", 10, 41, true, surveillance},
        {"OfficersLounge", 10, 41, true, officersLounge},
        {"Academy", 10, 41, true, academy},
        {"WeaponsDesignFacility", 10, 41, true, weaponsFacility},
        {"DefenseDesignFacility", 10, 41, true, defenseFacility},
        {"AdvancedTechFacility", 10, 41, true, techFacility},
        {"ShipDesignFacility", 10, 41, true, shipFacility},
        {"ShieldGenerator", 5, 41, true, shieldGenerator},
        {"PointDefensePlatform", 5, 19, false, defensePlatform},
        {"Pylon", 5, 19, true, pylon},
    };
    return plans;
}
