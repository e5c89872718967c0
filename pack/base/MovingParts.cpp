/*
 * Draws the pictures that lie over the still buildings: spinning rotors, sparks, glows, the dish,
 * canisters, turret heads, the construction ship with its beams, force fields and the grid. Solid
 * pieces are modelled, turned into a Model and rendered through a View, while light is painted
 * straight into a Sprite with bolts, flashes and fields. The public functions loop over levels and
 * frames and return the pictures with their names, which carry level and frame. Sizes and mounting
 * heights have to agree with the models in Buildings.cpp, or a piece drifts off its building.
 */
#include "pack/base/MovingParts.h"

#include <cmath>
#include <map>
#include <numbers>
#include <stdexcept>
#include <string>

#include "pack/base/Parts.h"
#include "pack/base/Style.h"
#include "pack/solid/Glow.h"
#include "pack/solid/Renderer.h"

namespace {
using std::numbers::pi;
// The cosine of 30 degrees: a unit of height covers 0.866 units in the picture, while depth along
// the ground is halved. Code that paints into a Sprite applies both by hand, with y growing
// downwards.
constexpr double LIFTED = 0.8660254;
// These three repeat BuildingPlan::scale() for the cells and half widths in the table of
// buildings, about 2.09, 1.04 and 2.25 pixels per unit, and must follow changes there.
constexpr double LOT_SCALE = 10 * 9 * 0.95 / 41;   // of buildings of ten cells
constexpr double SMALL_SCALE = 5 * 9 * 0.95 / 41;  // of the shield generator
constexpr double MOUNT_SCALE = 5 * 9 * 0.95 / 19;  // of turrets and pylons
const Vec WHITE{1, 1, 1};

// x and y are the pixel at which the origin of the model lands. The solid comes by value, so it
// can be moved into the Model without a copy.
Image drawPart(Solid solid, double scale, double heading, int width, int height, double x, double y) {
    View view;
    view.heading = heading;
    view.scale = scale;
    return render(Model(std::move(solid), 24, 100), view).image(width, height, x, y);
}

// A ring with six fins that spins on the reactor's crown.
Solid rotor(const Style& s, int level, double turn) {
    Solid solid;
    double z = reactorCrown(level) + 2, radius = 6 + level * 0.8;
    solid.lathe({0, 0, z - 2}, {0, 0, 1}, {{0, 4}, {3, 3.4}, {8, 1}}, s.steel, 12, 0.4);
    solid.ring({0, 0, z + 2}, radius, 0.9, s.fire, 36, 1, 0, 2 * pi, 6);
    for (int i = 0; i < 6; ++i) {
        Solid fin;
        // Two slices, at the hub and at the rim. The outer one is wider and higher, which gives
        // the fin the slant of a blade.
        fin.stack({{{2, -0.6, z + 1}, {2, 0.6, z + 1}, {2, 0.6, z + 3}, {2, -0.6, z + 3}},
                   {{radius + 3, -2, z + 1.6},
                    {radius + 3, -0.8, z + 1.6},
                    {radius + 3, 0.4, z + 4.4},
                    {radius + 3, -0.8, z + 4.4}}},
                  s.wall);
        // Only the fins take `turn`; the ring and the foot look the same from all sides.
        solid.join(fin, Solid::Place::turned(turn + i * pi / 3));
    }
    return solid;
}

Solid dish(const Style& s) {
    Solid solid;
    double z = dishMount(5), radius = 23;
    solid.lathe({0, 0, z - 3}, {0, 0, 1}, {{0, 5}, {4, 4.4}, {9, 3}}, s.steel, 12, 0.3);
    solid.box(-3, 3, -6, 6, z + 4, z + 10, s.dark, 1);
    // Made a unit vector, so the distances along it, such as aim * 13 for the rim, are true units.
    // The dish looks up at about 51 degrees.
    Vec foot{0, 0, z + 8}, aim = unit({0.62, 0, 0.78});
    Solid::Profile profile{{0, 3}};
    // Follows a parabola along the back, from the middle to depth 13 and radius 23 at i = 7. The
    // second loop returns along the front, slightly higher and narrower, so the dish is a shell
    // with some thickness.
    for (int i = 1; i <= 7; ++i) profile.push_back({2 + 11 * i * i / 49.0, 3 + (radius - 3) * i / 7.0});
    profile.push_back({13.6, radius});
    profile.push_back({13.2, radius - 1.4});
    for (int i = 6; i >= 1; --i) profile.push_back({3 + 10 * i * i / 49.0, (radius - 1.4) * i / 7.0 + 0.5});
    solid.lathe(foot, aim, profile, s.wall, 26, 0.4);
    solid.lathe(foot + aim * 4, aim, {{0, 1}, {16, 0.7}, {16, 2.6}, {19, 2.6}}, s.dark, 8, 0.2);
    solid.ball(foot + aim * 24, 2, s.beacon, 10, 7);
    for (int i = 0; i < 3; ++i) {
        double a = i * 2 * pi / 3 + pi / 2;
        // Perpendicular to both aim and y, so y and side span the plane of the rim, and the three
        // struts can be spaced around it by angle.
        Vec side = cross(aim, {0, 1, 0});
        Vec rim = foot + aim * 13 + (Vec{0, 1, 0} * float(std::cos(a)) + side * float(std::sin(a))) * float(radius - 2);
        solid.tube({rim, foot + aim * 21}, {0.5}, s.steel, 5, 0);
    }
    return solid;
}

// Arcs between the claws and the ball of a shield generator.
Image sparks(int level, int frame) {
    Sprite sprite(200, 200, 100, 100);
    double x = 0, y = -SHIELD_BALL * SMALL_SCALE * LIFTED, radius = (9.5 + level * 0.7) * SMALL_SCALE;
    // Has to give the same number of claws as shieldGenerator(), just as radius repeats the size
    // of its ball.
    int claws = 3 + (level > 2) + (level > 4);
    Vec light{0.75, 0.95, 1.35};
    for (int i = 0; i < claws; ++i) {
        // Leaves out claws by a fixed pattern, so the arcs jump from frame to frame, yet a new run
        // draws the same ones. In frame 0 the values for claws 0 to 4 are 0, 3, 6, 2 and 5, so
        // claws 2 and 4 stay dark.
        if ((i * 3 + frame * 5) % 7 > 3) continue;
        // The angles of the claws, turned by pi / 4 here because bolts go straight into the
        // picture and no View turns them.
        double a = i * 2 * pi / claws + 0.5 + pi / 4, c = std::cos(a), t = std::sin(a);
        double tipX = c * 17 * SMALL_SCALE, tipY = t * 8.5 * SMALL_SCALE - 46 * SMALL_SCALE * LIFTED;
        std::string name = "spark " + std::to_string(level) + std::to_string(frame) + std::to_string(i);
        // each spark runs over the ball and down its far side
        addBolt(sprite, tipX, tipY, -c * radius, y - t * radius * 0.5, 0.42, light, 0.13, name);
        addBolt(sprite, -c * radius, y - t * radius * 0.5, -c * 12 * SMALL_SCALE, -t * 6 * SMALL_SCALE - 14, 0.36,
                light, 0.2, name + "b");
        addFlash(sprite, tipX, tipY, 1.6, light * 3);
    }
    // A full wave over eight frames, so the ball swells and shrinks without a jump when the frames
    // repeat. drawAnimations() keeps just these eight.
    addFlash(sprite, x, y, radius * (0.62 + 0.08 * std::sin(frame * pi / 4)), light * 0.5f);
    return sprite.image();
}

// White: the client tints it in the owner's colour.
Image pylonGlow(int level, int frame, int frames) {
    Sprite sprite(304, 304, 152, 152);
    double pulse = 0.72 + 0.28 * std::sin(frame * 2 * pi / frames);
    double y = -pylonBall(level) * MOUNT_SCALE * LIFTED, size = 3.6 + level * 0.3;
    addFlash(sprite, 0, y, size * MOUNT_SCALE * 1.1, WHITE * float(2.6 * pulse));
    for (int i = 0; i < 2; ++i) {  // rings of light that climb
        // Each ring climbs from 16 to 34 + level * 4, the top of the pylon, half a cycle apart
        // from the other. Its strength is zero at both ends of the way, so it can start again
        // below unseen.
        double way = std::fmod(double(frame) / frames + i * 0.5, 1.0),
               at = -(16 + way * (18 + level * 4)) * MOUNT_SCALE * LIFTED;
        double radius = (9 - way * 3.4) * MOUNT_SCALE, strength = std::sin(way * pi) * 0.6;
        addField(sprite, [&](double px, double py) {
            // Doubling the height undoes the flattening, so the ring is tested as a circle. Points
            // above its middle are left out, as the far half would lie behind the mast.
            double edge = std::hypot(px, (py - at) * 2) - radius;
            return std::fabs(edge) > 6 || py < at - 1 ? Vec{} : WHITE * float(strength * std::exp(-edge * edge / 3));
        });
    }
    return sprite.image();
}

// 24 by 42 pixels, standing on its lower edge, as the client's table of canisters expects.
Image canister(double fill) {
    Style s = Style::neutral();
    Solid solid;
    double radius = 4.1, height = 17.5;
    Material liquid = lamp(0xFFA030, 1), empty = glass(0x16222E, 0.8, 40);
    solid.lathe({0, 0, 0}, {0, 0, 1}, {{0, radius + 0.9}, {1.6, radius + 0.9}, {2.2, radius}}, s.dark, 16, 0.4);
    // Liquid and empty glass share a column of 13.1 units: a fill of 0.25 gives 3.3 of liquid and
    // 9.8 of glass above it. The two tests avoid a column of no height at 0 and 1.
    if (fill > 0)
        solid.lathe({0, 0, 2}, {0, 0, 1}, {{0, radius * 0.9}, {(height - 4.4) * fill, radius * 0.9}}, liquid, 16, 0.4);
    if (fill < 1) {
        solid.lathe({0, 0, 2 + (height - 4.4) * fill}, {0, 0, 1},
                    {{0, radius * 0.92}, {(height - 4.4) * (1 - fill), radius * 0.92}}, empty, 16, 0.4);
    }
    solid.lathe({0, 0, height - 2.4}, {0, 0, 1},
                {{0, radius + 0.8}, {1.6, radius + 0.8}, {3, radius * 0.7}, {3.4, radius * 0.3}}, s.wall, 16, 0.4);
    for (int i = 0; i < 4; ++i) {
        double a = i * pi / 2 + 0.4, x = std::cos(a) * (radius + 0.3), y = std::sin(a) * (radius + 0.3);
        solid.box(x - 0.35, x + 0.35, y - 0.35, y + 0.35, 1, height - 1, s.steel);
    }
    View view;
    view.scale = LOT_SCALE;
    view.glow = 0.5;
    // The foot has a radius of 5 units, and its front edge appears 5 * 2.085 / 2 = 5.2 pixels
    // below its middle. Raising the origin by that much sets the edge on the lower border.
    return render(Model(std::move(solid), 24, 80), view).image(24, 42, 12, 42 - (radius + 0.9) * LOT_SCALE / 2);
}

Solid constructionShip() {
    Style s = Style::neutral();
    Solid solid;
    solid.prism(polygon(8, 26, 0, 0, pi / 8), -5, 6, s.wall, 3, 3);
    solid.prism(polygon(8, 16, 0, 0, pi / 8), 5, 12, s.cabin, 2.4, 0, 0.85);
    solid.ball({0, 0, 11}, 8, s.pane, 16, 7, 0.6, 0);
    for (int i = 0; i < 4; ++i) {
        Solid arm;
        arm.box(22, 52, -4, 4, -2, 3, s.ochre, 1);
        arm.prism(polygon(6, 9, 55, 0), -8, 7, s.paint, 2, 2);
        arm.lathe({55, 0, -8}, {0, 0, -1}, {{0, 6}, {3, 5}}, s.fire, 8, 0);
        arm.box(26, 46, -0.8, 0.8, 2.6, 3.8, s.strip);
        solid.join(arm, Solid::Place::turned(i * pi / 2));
    }
    solid.lathe({0, 0, -4}, {0, 0, -1}, {{0, 14}, {5, 11}, {7, 6}}, s.dark, 12, 0.3);
    solid.lathe({0, 0, -10.6}, {0, 0, -1}, {{0, 5.4}, {1, 5}}, s.fire, 12, 0);
    return solid;
}

// A cluster of thin beams.
void cluster(Solid& solid, const Style& s, int level) {
    const double more = 1 + 0.05 * level;
    solid.box(-6, 4.5, -5, 5, 1, 8.4, s.wall, 1.4);
    solid.box(-5, 0, -2, 2, 8, 9.8, s.dark, 0.5);
    int guns = 2 + (level + 1) / 2;
    for (int i = 0; i < guns; ++i) {
        // Spreads the barrels over a fixed width and alternates their height. Four guns are 2.1
        // apart while a muzzle is 2.3 wide, so at one height they would run into each other.
        double y = (i - (guns - 1) / 2.0) * 8.4 / guns, z = i % 2 ? 5.9 : 3.7;
        solid.lathe({4, y, z}, {1, 0, 0.08}, {{0, 1}, {6 * more, 0.8}, {6 * more, 1.15}, {8 * more, 1.15}}, s.steel, 8,
                    0.2);
        solid.lathe({4 + 8 * more, y, z + 0.65}, {1, 0, 0.08}, {{-0.3, 0.8}, {0.3, 0.8}}, s.fire, 8, 0);
    }
}

// A hangar for drones.
void hangar(Solid& solid, const Style& s, int level) {
    solid.box(-7, 6.5, -6.4, 6.4, 1, 7 + level * 0.4, s.steel, 1.3);
    solid.box(-6, 2, -5, 5, 6.6 + level * 0.4, 8.6 + level * 0.4, s.wall, 0.8);
    solid.box(6, 7, -4.8, 4.8, 2, 5.8, s.strip);
    for (double y : {-5.4, 0.0, 5.4}) solid.box(5.6, 10, y - 0.5, y + 0.5, 1.4, 6.6, s.paint, 0.2);
    // One lit bar for each level. The fifth ends at x = 2, the edge of the roof, so there is no
    // room for a sixth.
    for (int i = 0; i < level; ++i)
        solid.box(-5.4 + i * 1.6, -4.4 + i * 1.6, -4.4, 4.4, 8.4 + level * 0.4, 9 + level * 0.4, s.fire);
}

// One heavy gun, two from the fourth level on.
void cannon(Solid& solid, const Style& s, int level) {
    const double more = 1 + 0.05 * level;
    solid.box(-7, 4, -5.6, 5.6, 1, 9, s.paint, 1.7);
    solid.box(-9, -6.4, -3.4, 3.4, 2.4, 7.4, s.steel, 0.8);
    for (int i = 0; i < (level > 3 ? 2 : 1); ++i) {
        // A single gun lies in the middle and thickens from 2.0 to 2.2 up to level 3. The pair is
        // slimmer, 1.5 at y = -2.6 and 2.6, so that the two stay apart.
        double y = level > 3 ? i * 5.2 - 2.6 : 0, r = level > 3 ? 1.5 : 1.9 + 0.1 * level;
        solid.lathe({3, y, 5.4}, {1, 0, 0.16},
                    {{0, r * 1.35},
                     {5, r * 1.2},
                     {5.2, r * 0.85},
                     {14 * more, r * 0.75},
                     {14 * more, r * 1.2},
                     {17 * more, r * 1.2}},
                    s.steel, 10, 0.2);
        solid.lathe({3, y, 5.4}, {1, 0, 0.16}, {{7, r}, {8, r}}, s.strip, 10, 0);
    }
}

// A guard with an eye between two guns.
void sentinel(Solid& solid, const Style& s, int level) {
    const double more = 1 + 0.05 * level;
    solid.ball({0, 0, 5.4}, 5 + level * 0.2, s.wall, 16, 11, 0.9);
    solid.lathe({3.6, 0, 6}, {1, 0, 0.1}, {{0, 2.6}, {1.6, 2.4}}, s.fire, 12, 0);
    for (double side : {-1.0, 1.0}) {
        solid.box(-3, 3.4, side * 6.4 - 1.6, side * 6.4 + 1.6, 3, 7.4, s.paint, 0.7);
        solid.lathe({3, side * 6.4, 5.2}, {1, 0, 0.08}, {{0, 1.1}, {9 * more, 0.8}, {9 * more, 1.2}, {11 * more, 1.2}},
                    s.dark, 8, 0.2);
    }
}

// Boxes of missiles.
void missiles(Solid& solid, const Style& s, int level) {
    for (double side : {-1.0, 1.0}) {
        solid.box(-5, 6, side * 4.6 - 3.6, side * 4.6 + 3.6, 2.4, 8.6 + level * 0.4, s.steel, 0.8);
        int rows = level > 2 ? 3 : 2;
        for (int i = 0; i < 2 * rows; ++i) {
            // i % 2 picks the column and i / 2, a whole number, the row. It must be divided before
            // the multiplication: with three rows, z is 3.9, 5.7 and 7.5.
            double y = side * 4.6 + (i % 2 ? 1.6 : -1.6), z = 3.9 + i / 2 * 5.4 / rows;
            solid.lathe({6, y, z + 0.4}, {1, 0, 0}, {{-0.6, 1}, {0.3, 1}, {1.5, 0.1}}, plated(0xB03A24, 0.4, 24, 4), 8,
                        0.3);
        }
    }
    solid.box(-4, 3, -1.4, 1.4, 1, 10.4, s.wall, 0.5);
    solid.ball({-1, 0, 11.4}, 1.1, s.beacon, 8, 5);
}

// Heads of turrets by their codes in the game's tables. Each stands on the middle of its foot, and its barrels point
// along x.
using Head = void (*)(Solid&, const Style&, int level);
const std::map<std::string, Head> HEADS{
    {"CC", cluster}, {"DB", hangar}, {"BC", cannon}, {"SC", sentinel}, {"MP", missiles}};

Solid turretHead(const std::string& code, int level) {
    const auto head = HEADS.find(code);
    // An unknown code stops the run here instead of giving a turret without a head.
    if (head == HEADS.end()) throw std::runtime_error("Nobody has drawn the head of the turret " + code);
    const Style s = Style::neutral();
    Solid solid;
    solid.lathe({0, 0, -0.6}, {0, 0, 1}, {{0, 6.2}, {1.6, 6}}, s.dark, 14, 0.3);
    head->second(solid, s, level);
    return solid;
}
}  // namespace

Pack::Pictures drawAnimations() {
    Pack::Pictures pictures;
    Style s = Style::neutral();
    for (int level = 1; level <= 5; ++level) {
        std::string number = std::to_string(level) + "^";
        // Twelve steps of 5 degrees bring each fin to the place of the next, 60 degrees on, so the
        // loop closes without drawing a full turn.
        for (int i = 0; i < 12; ++i) {
            pictures.push_back({"Turbine" + number + std::to_string(i),
                                drawPart(rotor(s, level, i * pi / 36), LOT_SCALE, pi / 4, 250, 250, 125, 125)});
            pictures.push_back({"BarrierGlow" + number + std::to_string(i), pylonGlow(level, i, 12)});
            if (i < 8) pictures.push_back({"Electric" + number + std::to_string(i), sparks(level, i)});
        }
    }
    // The dish stands still and the view goes round it, 9 degrees at a time, so one Model serves
    // all 40 pictures.
    Model model(dish(s), 30, 160);
    for (int i = 0; i < 40; ++i) {
        View view;
        view.heading = i * pi / 20;
        view.scale = LOT_SCALE;
        pictures.push_back({"Dish5^" + std::to_string(i), render(model, view).image(250, 250, 125, 125)});
    }
    for (int fill : {0, 25, 50, 75, 100}) {
        pictures.push_back({"ResourceDepotCanister_" + std::to_string(fill), canister(fill / 100.0)});
    }
    return pictures;
}

Pack::Pictures drawConstruction() {
    // One canvas for all four pictures. The ship hovers at the top; the beams grow downwards from it.
    constexpr int WIDTH = 258, HEIGHT = 270;
    constexpr double SHIP_Y = 52, GROUND_Y = 198;
    Pack::Pictures pictures{
        {"ConstructionShip", drawPart(constructionShip(), 1.15, pi / 4, WIDTH, HEIGHT, 129, SHIP_Y)}};
    Vec light = linear(0x8FE4FF);
    for (int beam = 0; beam < 2; ++beam) {
        Sprite sprite(WIDTH, HEIGHT, 129, 0);
        for (int i = 0; i < 7; ++i) {
            // Fans seven beams out to 84 pixels on either side. Beam 0 ends up to 34 pixels below
            // GROUND_Y and beam 1 up to 27 above it, so the two pictures trace the near and the
            // far side of the site.
            double spread = (i - 3) / 3.0, x = spread * 84,
                   y = GROUND_Y + (1 - std::fabs(spread)) * 34 * (beam ? -0.8 : 1);
            addLine(sprite, spread * 9, SHIP_Y + 12, x, y, i % 2 == beam ? 1.5 : 0.8, light * 0.5f, 1, 0.5);
        }
        addField(sprite, [&](double x, double y) {
            // The cone of light is 8 pixels wide on each side just below the ship and grows by 78
            // on the way down. The last factor below fades it out from about GROUND_Y on, so it
            // has no hard lower edge.
            double way = (y - SHIP_Y - 12) / (GROUND_Y - SHIP_Y), edge = std::fabs(x) / (8 + 78 * way);
            if (way < 0 || way > 1.12 || edge > 1) return Vec{};
            double waves = 0.65 + 0.35 * std::sin(y * 0.28 + beam * 2 + x * 0.05);
            return light * float(0.2 * (1 - edge * edge) * waves * std::min(1.0, (1.12 - way) * 5));
        });
        pictures.push_back({"ConstructBeam" + std::to_string(beam), sprite.image()});
    }
    Sprite glow(WIDTH, HEIGHT, 129, GROUND_Y);
    addFlash(glow, 0, 0, 34, light * 0.8f, 0.5);
    for (int i = 0; i < 14; ++i) {
        double a = i * 2.4, way = 18 + i * 4.6;
        addFlash(glow, std::cos(a) * way, std::sin(a) * way * 0.5, 1.5, light * 5);
    }
    pictures.push_back({"ConstructGlow", glow.image()});
    return pictures;
}

Pack::Pictures drawTurrets(const std::vector<Turret>& turrets) {
    constexpr int SIZE = 120;
    Pack::Pictures pictures;
    for (const auto& [code, x, y] : turrets) {
        for (int level = 1; level <= 5; ++level) {
            Model model(turretHead(code, level), 24, 90);
            for (int i = 0; i < 45; ++i) {
                View view;
                // 44 steps of 8.18 degrees make 359.9, so the last picture points almost the same
                // way as the first.
                view.heading = i * 8.18 * pi / 180;
                view.scale = MOUNT_SCALE;
                // Moves the origin off the middle by the difference between the common mount and
                // the turret's own x and y: an x that is 3 larger than TURRET_MOUNT_X puts it at
                // 57 instead of 60.
                Image head = render(model, view)
                                 .image(SIZE, SIZE, SIZE / 2.0 + TURRET_MOUNT_X - x, SIZE / 2.0 + TURRET_MOUNT_Y - y);
                pictures.push_back({code + std::to_string(level) + "^" + std::to_string(i), std::move(head)});
            }
        }
    }
    return pictures;
}

Pack::Pictures drawForcefield() {
    // White: the client tints it in the owner's colour. A piece is five cells long. Neighbouring pieces overlap and
    // fade into each other, and the pattern continues.
    constexpr double LENGTH = 64.7, RISE = 32, WALL = 88, FOOT = 51, FADE = 0.07;
    // 0 on the lines between honeycombs, 1 in the middle of each
    auto toComb = [](double along, double up) {
        constexpr double CELLS = 5, SLANT = 0.8660254;
        // Larger than the distances met below, so the first centres tested replace both.
        double x = along * CELLS, y = up * WALL / LENGTH * CELLS, first = 9, second = 9;
        for (int row = int(std::floor(y / SLANT)) - 1, last = row + 3; row <= last; ++row) {
            double shift = row % 2 ? 0.5 : 0, column = std::round(x - shift);
            for (int i = -1; i <= 1; ++i) {
                double away = std::hypot(x - column - shift - i, y - row * SLANT);
                // Has to run before first is updated. With first = 0.5, a new distance of 0.3
                // moves 0.5 into second and then becomes first; a distance of 0.6 can only lower
                // second.
                second = std::min(second, std::max(away, first));
                first = std::min(first, away);
            }
        }
        return second - first;
    };
    auto bell = [](double x, double width) { return std::exp(-x * x / (2 * width * width)); };
    Pack::Pictures pictures;
    for (int side : {-1, 1}) {
        Sprite sprite(80, 164, 40, 82);
        addField(sprite, [&](double x, double y) {
            double along = x / LENGTH + 0.5, up = (FOOT + side * (along - 0.5) * RISE - y) / WALL;
            // Fades from 0 at 0.07 outside the end to 1 at 0.07 inside, and is 0.5 at the end
            // itself. Two overlapping neighbours thus add up to full strength across the joint.
            double ends = std::clamp((std::min(along, 1 - along) + FADE) / (2 * FADE), 0.0, 1.0);
            if (ends == 0) return Vec{};
            double inside = std::clamp(std::min(up, 1 - up) * WALL / 3, 0.0, 1.0);
            double edge = bell(up * WALL, 1.1) + bell((1 - up) * WALL, 1.1);  // bright lines along both edges
            double halo = bell(up * WALL, 7) + bell((1 - up) * WALL, 9);      // wide glow beside these edges
            double veil = 0.05 + 0.1 * std::exp(-up * 5) + 0.06 * std::exp((up - 1) * 6);
            // Three whole waves fit along a piece, as five whole combs do, so both patterns meet
            // at the joints.
            double strands = std::pow(0.5 + 0.5 * std::sin(2 * pi * (along * 3 + 0.25 * std::sin(up * 5))), 4);
            double comb = std::exp(-toComb(along, up) * 11) * (0.05 + 0.22 * std::pow(std::fabs(up - 0.5) * 2, 1.5));
            return WHITE * float(ends * (edge * 0.9 + halo * 0.13 + inside * (veil + 0.05 * strands + comb)));
        });
        pictures.push_back({side < 0 ? "ForcefieldLeft" : "ForcefieldRight", sprite.image()});
    }
    return pictures;
}

Pack::Pictures drawGrid() {
    Pack::Pictures pictures;
    for (const char* people : {"VUR", "Zavovovudiv", "Ziriraza"}) {
        for (int lots = 1; lots <= 3; ++lots) {
            double half = lots * 45, reach = half * 1.41421356;
            // A turned square is half * 1.414 wide on each side and half as high: one lot gives
            // 132 by 68 pixels with the margin. Both numbers are even, so the middle falls between
            // pixels.
            int width = int(std::ceil(reach)) * 2 + 4, height = int(std::ceil(reach / 2)) * 2 + 4;
            Sprite sprite(width, height, width / 2.0, height / 2.0);
            // drawn at three times the size and averaged: slanted lines would show steps
            constexpr int FINE = 3;
            for (int y = 0; y < height * FINE; ++y) {
                for (int x = 0; x < width * FINE; ++x) {
                    // Takes the middle of each fine sample and doubles its height, which undoes
                    // the flattening. The turn by 45 degrees below then gives u and v along the
                    // sides of the square.
                    double sx = (x + 0.5) / FINE - width / 2.0, sy = ((y + 0.5) / FINE - height / 2.0) * 2;
                    double u = (sx + sy) * 0.70710678, v = (sy - sx) * 0.70710678,
                           edge = half - std::max(std::fabs(u), std::fabs(v));
                    if (edge < 0) continue;
                    auto toLine = [&](double at) {
                        // Counts from the border, so a line falls on both edges: for one lot they
                        // lie at -45, -27, -9, 9, 27 and 45.
                        return std::fabs((at + half) / 18 - std::round((at + half) / 18)) * 18;
                    };
                    bool line = std::min(toLine(u), toLine(v)) < 0.6;
                    bool corner = std::min(std::fabs(u), std::fabs(v)) > half - 20;
                    double strength = line ? 0.3 : 0.17 + 0.1 * std::exp(-edge / 9);
                    if (edge < (corner ? 3.4 : 1.7)) strength = 0.95;
                    auto& pixel = sprite.at(x / FINE, y / FINE);
                    // Nine samples add up in a pixel, each with a ninth of its strength, so a
                    // border pixel that is fully covered ends at an alpha of 0.95.
                    pixel.light += WHITE * float(strength * 0.85 / (FINE * FINE));
                    pixel.alpha += float(strength / (FINE * FINE));
                }
            }
            std::string size = std::to_string(lots);
            pictures.push_back({"Iso" + size + "x" + size + people, sprite.image()});
        }
    }
    return pictures;
}
