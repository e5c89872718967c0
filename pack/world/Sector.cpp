/*
 * Builds stations, gates, wrecks and other objects as solids and renders them to pictures. A style
 * supplies the materials, a building function joins boxes, rings and storeys into a `Solid`, and
 * `render` turns its model into a sprite that is cut to the wanted size. Bases are first listed as
 * orders and then drawn by index into a list of fixed length. The gate is put together from two
 * sources: its ring is rendered once, while the light inside is computed on the screen for each
 * frame, so both have to agree on radius, scale and heading.
 */
#include "pack/world/Sector.h"

#include <cmath>
#include <numbers>

#include "pack/base/Ruins.h"
#include "pack/base/Style.h"
#include "pack/ships/Fittings.h"
#include "pack/solid/Glow.h"
#include "pack/solid/Renderer.h"

namespace {
using std::numbers::pi;
// The cosine of 30 degrees: the share of a height that shows when one looks down at that angle.
// Depth along the ground shrinks by the sine, which is the 0.5 in `addVortex`.
constexpr double LIFTED = 0.8660254;

struct Settler {
    People people;
    // `prefix` goes before the name of a base, `key` after the name of an object. They are not
    // interchangeable.
    const char *prefix, *key;
};
constexpr Settler SETTLERS[] = {
    {People::Vur, "VUR_", "VUR"}, {People::Zavovovudiv, "SOV_", "Zavovovudiv"}, {People::Ziriraza, "ROZ_", "Ziriraza"}};

// A ring with spokes around a tower. With each stage the ring grows wider and the tower higher. Later stages also have
// more spokes, piers and further rings.
Solid station(const Style& s, int stage) {
    Solid solid;
    // Stages run from 1 to 5, so the radius goes from 53 to 81. The parts on the ring are placed
    // relative to it and move outwards with it.
    double radius = 46 + stage * 7;
    solid.ring({0, 0, 0}, radius, 6 + stage * 0.5, s.cabin, 56, 0.85);
    solid.ring({0, 0, 0}, radius + 5.8 + stage * 0.5, 0.5, s.strip, 56, 0.9, 0, 2 * pi, 5);
    if (stage >= 2) solid.ring({0, 0, 2}, radius - 13, 2, s.steel, 44);
    int spokes = stage < 3 ? 4 : 6;
    for (int i = 0; i < spokes; ++i) {
        // Built along the x axis and only then turned into place, so the coordinates below are
        // distances from the tower.
        Solid spoke;
        spoke.box(14, radius - 4, -3.2, 3.2, -3.6, 3.6, s.wall, 1);
        spoke.box(20, radius - 12, -0.9, 0.9, 3.2, 4.4, s.strip);
        spoke.box(radius - 10, radius + 12, -8, 8, -8, 9, i % 2 ? s.wall : s.paint, 2.2);
        spoke.box(radius - 6, radius + 6, -5, 5, 8, 13, s.steel, 1.4);
        spoke.box(radius + 11.4, radius + 13, -4.6, 4.6, -3.6, 3.6, s.strip);
        clutter(spoke, s, radius - 4, radius + 4, -4, 4, 12.8, 2, i, 0.8);
        if (stage >= 4 && i % 2 == 0) {  // piers
            spoke.box(radius + 12, radius + 30, -2, 2, -2, 2, s.dark, 0.6);
            spoke.prism({{radius + 28, -9}, {radius + 41, -5}, {radius + 41, 5}, {radius + 28, 9}}, -4.4, 4.4, s.wall,
                        1.4);
        }
        solid.join(spoke, Solid::Place::turned(i * 2 * pi / spokes + 0.2));
        double between = i * 2 * pi / spokes + 0.2 + pi / spokes;
        turret(solid, std::cos(between) * radius, std::sin(between) * radius, 5.4 + stage * 0.4, 3.8, s.wall, s.dark);
    }
    double z = -4, size = 20 + stage * 1.6;
    for (int i = 0; i <= stage; ++i) {
        double height = 11 + (i % 2 ? 0 : 2);
        storey(solid, s, size, z, z + height, i % 2 ? s.wall : s.cabin, 0.92);
        // This band closes the gap between two storeys: the next one begins 0.8 above the end of
        // this one, and the band reaches from 0.8 below that end to 0.9 above it.
        storey(solid, s, size * 0.87, z + height - 0.8, z + height + 0.9, s.strip, 1);
        z += height + 0.8;
        size *= 0.8;
    }
    storey(solid, s, size * 1.12, z - 1.6, z + 3, s.dark, 0.9);
    spire(solid, s, z + 2, 16 + stage * 3);
    z = -3;
    size = 22 + stage * 1.8;
    // Stages 1 to 3 all have three storeys here, but the storeys get taller: three of 12.2 at
    // stage 1, three of 14.6 at stage 3, five of 17 at stage 5. They overlap by 1, which leaves no
    // gap.
    for (int i = 0; i < std::max(3, stage); ++i) {  // a tower downwards, longer with every stage
        double height = 11 + stage * 1.2;
        storey(solid, s, size, z - height, z + 1, i % 2 ? s.vault : s.wall, 1);
        z -= height;
        size *= 0.72;
    }
    solid.lathe({0, 0, z + 1}, {0, 0, -1}, {{0, size}, {3, size * 0.9}, {12 + stage * 2, 1}}, s.fire, 10, 0);
    if (stage == 5) {  // a second ring below
        solid.ring({0, 0, -34}, radius * 0.62, 4.4, s.vault, 48);
        // Six struts, turned by the same angles as the six spokes of this stage, so that they meet
        // the main ring beneath the spokes.
        for (int i = 0; i < 6; ++i) {
            Solid strut;
            strut.tube({{radius * 0.62, 0, -34}, {radius * 0.9, 0, -3}}, {2}, s.steel, 6, 0);
            solid.join(strut, Solid::Place::turned(i * pi / 3 + 0.2));
        }
    }
    return solid;
}

Image drawStation(Solid solid, int stage) {
    // The client shifts bases by (6, 40) pixels, and writes their names at the upper edge of the picture.
    int width = 300, height = 2 * (81 + 16 * stage);
    View view;
    view.heading = 0.3;
    view.scale = 1.12;
    // The origin is placed 6 pixels left of the middle and 40 above it, which cancels the client's
    // shift.
    return render(Model(std::move(solid), 30, 200), view).image(width, height, width / 2.0 - 6, height / 2.0 - 40);
}

// Shared by the solid ring, its view and the vortex. `addVortex` repeats the projection of the
// renderer by hand, so a view with other values than these would move the light out of the ring.
constexpr double GATE_RADIUS = 58, GATE_SCALE = 1.2, GATE_HEADING = 0.72;

// An upright ring whose axis lies along x.
Solid gate(const Style& s) {
    Solid solid;
    constexpr int SEGMENTS = 12;
    // The part's y axis runs along the ring and its z axis along the axis of the gate. The three
    // directions are at right angles and right-handed, so parts are turned but not mirrored.
    auto upright = [](double angle) {
        double c = std::cos(angle), t = std::sin(angle);
        return Solid::Place{{}, {0, c, t}, {0, -t, c}, {1, 0, 0}, 1};  // a part's x axis points away from the middle
    };
    for (int i = 0; i < SEGMENTS; ++i) {
        // Taking 0.05 radians off both ends leaves gaps of nearly 6 units between the segments.
        // The glowing rim further down runs across them.
        double from = i * 2 * pi / SEGMENTS + 0.05, to = (i + 1) * 2 * pi / SEGMENTS - 0.05;
        std::vector<Solid::Ring> rings;
        for (int k = 0; k < 5; ++k) {
            double angle = from + (to - from) * k / 4, c = std::cos(angle), t = std::sin(angle);
            Solid::Ring ring;
            for (auto [x, out] :
                 {std::pair{-9.0, 0.0}, {-6.0, 7.0}, {6.0, 7.0}, {9.0, 0.0}, {5.0, -5.0}, {-5.0, -5.0}}) {
                ring.push_back({x, (GATE_RADIUS + out) * c, (GATE_RADIUS + out) * t});
            }
            rings.push_back(ring);
        }
        solid.stack(rings, i % 3 ? s.wall : s.paint);
        Solid part;
        part.box(GATE_RADIUS + 5, GATE_RADIUS + 13, -4.4, 4.4, -6, 6, s.steel, 1.6);
        part.box(GATE_RADIUS + 12, GATE_RADIUS + 14, -2, 2, -3.4, 3.4, s.fire);
        if (i % 3 == 0) {
            if (s.people == People::Zavovovudiv) {
                part.tube({{GATE_RADIUS + 8, 0, 0}, {GATE_RADIUS + 24, 5, 0}, {GATE_RADIUS + 38, 2, 0}}, {5, 3.6, 0.3},
                          s.paint, 9, 0.2);
            } else {
                part.prism(
                    {{GATE_RADIUS + 10, -5}, {GATE_RADIUS + 34, -2}, {GATE_RADIUS + 34, 2}, {GATE_RADIUS + 10, 5}}, -3,
                    3, s.wall, 1.2);
                part.box(GATE_RADIUS + 34, GATE_RADIUS + 37, -1, 1, -1, 1, s.beacon);
            }
        }
        solid.join(part, upright((from + to) / 2));
    }
    // 49 cross-sections for 48 steps: the last lies on the first and closes the band.
    std::vector<Solid::Ring> rim;
    for (int i = 0; i <= 48; ++i) {
        double angle = i * 2 * pi / 48, c = std::cos(angle), t = std::sin(angle), low = GATE_RADIUS - 5.4,
               high = GATE_RADIUS - 4.2;
        rim.push_back(
            {{-2.4, low * c, low * t}, {-2.4, high * c, high * t}, {2.4, high * c, high * t}, {2.4, low * c, low * t}});
    }
    solid.stack(rim, s.fire, 0, false, false);
    return solid;
}

// The rotating light within the gate. `turn` runs from 0 to 1; both give the same picture.
void addVortex(Sprite& sprite, Vec light, double turn) {
    double c = std::cos(GATE_HEADING), s = std::sin(GATE_HEADING), radius = (GATE_RADIUS - 5.5) * GATE_SCALE;
    for (int y = 0; y < sprite.height(); ++y) {
        for (int x = 0; x < sprite.width(); ++x) {
            double px = x + 0.5 - sprite.originX, py = y + 0.5 - sprite.originY;
            // Undoes the projection to find the point of the upright disc behind a pixel. Sideways
            // on the disc moves a pixel in both directions, so that share is taken out before the
            // height is read: 33 pixels left and 18.8 down is the point 50 units along the disc at
            // height 0. The sine of the heading must not be 0, as the disc would then be seen edge
            // on.
            double across = px / -s, up = (0.5 * c * across - py) / LIFTED;  // position on the disc
            double way = std::hypot(across, up) / radius, inside = std::clamp((1 - way) * radius, 0.0, 1.0);
            if (inside <= 0) continue;
            // Three spiral arms: the pattern repeats with every third of a circle, so a full
            // `turn` moves it by 120 degrees, back onto itself. Reading the noise by sine and
            // cosine of `arm` avoids a seam. The 0.04 keeps the logarithm finite in the middle.
            double angle = std::atan2(up, across), arm = angle * 3 + std::log(way + 0.04) * 5.2 - turn * 2 * pi;
            Vec place{std::cos(arm) * 1.4 + way * 3, std::sin(arm) * 1.4, way * 5};
            double clouds = spotNoise(place) * 0.5 + spotNoise(place * 2) * 0.3 + spotNoise(place * 4) * 0.2;
            double shine = std::clamp(clouds * 1.6 - 0.42, 0.0, 1.0) * (0.25 + 0.9 * std::pow(way, 1.5)) +
                           std::exp(-std::pow(way / 0.2, 2)) * 1.3 + std::exp(-(1 - way) / 0.08) * 0.9 + 0.05;
            // At most 0.85, so that the background still shows faintly through the gate.
            double alpha = std::clamp(0.35 + shine * 0.4, 0.0, 0.85) * inside;
            auto& pixel = sprite.at(x, y);
            pixel.light = pixel.light * float(1 - alpha) +
                          (light * float(shine * 0.8) + Vec{1, 1, 1} * float(shine * shine * 0.3)) * float(inside);
            pixel.alpha = float(pixel.alpha * (1 - alpha) + alpha);
        }
    }
}

Solid tradeDepot(const Style& s) {
    Solid solid;
    solid.box(-70, 70, -7, 7, -7, 7, s.steel, 2);
    const Material* colors[] = {&s.paint, &s.wall, &s.ochre, &s.steel};
    for (int i = 0; i < 6; ++i) {
        double x = -54 + i * 21.6;
        for (double side : {1.0, -1.0}) {
            // 1 on the positive side and 0 on the other, which gives the two sides different
            // colours. In column 1 the inner containers take entries 0 and 3, the outer ones 0 and
            // 2.
            int shift = side > 0;
            solid.box(x - 8.6, x + 8.6, side * 18 - 9, side * 18 + 9, -9, 9, *colors[(i * 3 + shift) % 4], 1.6);
            solid.box(x - 8.6, x + 8.6, side * 38 - 9, side * 38 + 9, -8, 8, *colors[(i + 1 + 2 * shift) % 4], 1.6);
        }
        solid.box(x - 1.2, x + 1.2, -49, 49, -3, 11, s.dark, 0.4);
    }
    storey(solid, s, 17, 6, 24, s.cabin, 0.9);
    storey(solid, s, 12, 23, 30, s.pane, 0.8);
    storey(solid, s, 15, -26, -6, s.wall, 1);
    spire(solid, s, 29, 22);
    for (double side : {1.0, -1.0}) {
        storey(solid, s, 11, -12, 12, s.wall, 1, side * 76, 0);
        solid.box(side * 86 - 1, side * 86 + 1, -5, 5, -3, 3, s.strip);
        solid.box(side * 76 - 5, side * 76 + 5, -5, 5, 11, 13, s.fire);
    }
    return solid;
}

Solid outpost(const Style& s) {
    Solid solid;
    storey(solid, s, 30, -6, 6, s.wall, 0.95);
    storey(solid, s, 22, 5, 19, s.cabin, 0.9);
    storey(solid, s, 14, 18, 27, s.paint, 0.85);
    storey(solid, s, 23, -22, -5, s.vault, 1);
    solid.lathe({0, 0, -21}, {0, 0, -1}, {{0, 13}, {8, 11}, {34, 1}}, s.steel, 10, 0.2);
    spire(solid, s, 26, 24);
    for (int i = 0; i < 3; ++i) {
        Solid arm;
        arm.box(26, 52, -3, 3, -3, 3, s.steel, 0.8);
        arm.box(50, 68, -9, 9, -5, 5, s.wall, 1.8);
        arm.box(52, 66, -26, -10, -0.6, 0.6, s.dark, 0.2);  // collectors
        arm.box(52, 66, 10, 26, -0.6, 0.6, s.dark, 0.2);
        // The panes lie just above the dark sheets and are 1 unit smaller on all sides, which
        // leaves a dark frame.
        arm.box(53, 65, -25, -11, 0.5, 0.9, s.pane);
        arm.box(53, 65, 11, 25, 0.5, 0.9, s.pane);
        arm.box(67.6, 68.6, -4, 4, -2, 2, s.strip);
        turret(arm, 58, 0, 4.6, 3.6, s.paint, s.dark);
        solid.join(arm, Solid::Place::turned(i * 2 * pi / 3 + 0.4));
    }
    return solid;
}

// An abandoned hull: cold, full of holes, broken in two.
Solid derelict(People people) {
    Solid hull = makeHull(people, HullClass::Battleship);
    hull.flames.clear();
    for (Material& material : hull.materials) {
        material.glow = material.glow * 0.03f;
        material.color = mix(material.color, {0.05, 0.05, 0.055}, 0.45f);
        material.windowsLit = 0;
        material.shine *= 0.5f;
    }
    // Below zero the hull is missing. `crack` is negative within 4.5 units of a slanting, wavy
    // surface and so cuts a gap 9 wide: at y = 0 and noise 0.5 it lies from x = -4 to 5. `holes`
    // is negative where the coarser noise is low. The smaller value wins, so either is enough to
    // remove a point.
    hull.whole = [](Vec p) {
        float crack = std::fabs(p.x + 6 + p.y * 0.3f - spotNoise(p * 0.12f) * 13) - 4.5f;
        float holes = (spotNoise(p * 0.08f + Vec{4, 0, 2}) * 0.7f + spotNoise(p * 0.24f) * 0.3f - 0.36f) * 46;
        // The 2 is added to positive values only. Adding it everywhere would move the border
        // itself and shrink the holes.
        return std::min(crack * 1.6f, holes) +
               2 * (std::min(crack * 1.6f, holes) > 0);  // + 2: no point is near enough to a torn edge to glow
    };
    return hull;
}

Solid cargo(const Style& s) {
    Solid solid;
    const Material* colors[] = {&s.ochre, &s.paint, &s.wall};
    for (int i = 0; i < 5; ++i) {
        Solid box;
        box.box(-13, 13, -8, 8, -8, 8, *colors[i % 3], 1.6);
        for (double x : {-7.0, 7.0}) box.box(x - 1.1, x + 1.1, -8.8, 8.8, -8.8, 8.8, s.dark, 0.5);
        box.box(12.4, 13.6, -3, 3, -3, 3, s.fire);
        double a = i * 1.3, tilt = 0.25 * std::sin(i * 2.0), c = std::cos(a), t = std::sin(a), ct = std::cos(tilt),
               st = std::sin(tilt);
        // One place for each of the five crates. The directions in the call below turn a crate by
        // `a` and raise its x end by `tilt`; all three have length 1, so the crate keeps its
        // shape.
        static constexpr double PLACES[5][3] = {{0, 0, 0}, {26, 14, -7}, {-24, 17, 6}, {-17, -23, -4}, {21, -18, 10}};
        solid.join(
            box,
            {{PLACES[i][0], PLACES[i][1], PLACES[i][2]}, {c * ct, t * ct, st}, {-t, c, 0}, {-c * st, -t * st, ct}, 1});
    }
    return solid;
}

Solid beacon(const Style& s) {
    Solid solid;
    solid.lathe({0, 0, -20}, {0, 0, 1}, {{0, 3}, {8, 8}, {26, 8}, {34, 5}}, s.wall, 12, 0.3);
    solid.ring({0, 0, -2}, 9, 1, s.strip, 30);
    solid.lathe({0, 0, 13}, {0, 0, 1}, {{0, 2}, {24, 0.7}}, s.dark, 8, 0.2);
    solid.ball({0, 0, 38}, 3, s.beacon, 12, 9);
    for (double side : {-1.0, 1.0}) {
        // For the negative side the products come in reverse order, -7 before -14, and the box is
        // given its lower bound first.
        solid.box(-1, 1, std::min(side * 7, side * 14), std::max(side * 7, side * 14), -4, -2, s.steel);
        solid.box(-9, 9, side * 30 - 16, side * 30 + 16, -3.6, -2.4, s.dark, 0.3);
        for (int i = 0; i < 4; ++i)
            solid.box(-8, 8, side * 30 - 15 + i * 7.6, side * 30 - 9 + i * 7.6, -2.5, -2, s.pane);
    }
    // The profile runs outwards to radius 8 and then back inside, which makes a thin hollow dish
    // and not a full cone.
    solid.lathe({0, 0, -20}, {0.5, 0.5, -0.7}, {{0, 1}, {5, 2}, {8, 8}, {7.4, 7.4}, {5.4, 2}}, s.wall, 16, 0.3);
    return solid;
}

Image drawObject(Solid solid, double heading, double scale, int width, int height) {
    View view;
    view.heading = heading;
    view.scale = scale;
    return render(Model(std::move(solid), 30, 200), view).image(width, height, width / 2.0, height / 2.0);
}
}  // namespace

Pack::Pictures drawSectorBases(People people, const std::string& key) {
    struct Order {
        std::string name;
        People people;
        int stage;
        bool burning;
    };
    // Five pictures for each stage: the sector's own base, the same one burning with `DMG` at the
    // end, and one for each settler with the prefix in front. That makes 25 in all.
    std::vector<Order> orders;
    for (int stage = 1; stage <= 5; ++stage) {
        std::string name = "StarbaseSector" + key + std::to_string(stage);
        orders.push_back({name, people, stage, false});
        orders.push_back({name + "DMG", people, stage, true});
        for (const Settler& settler : SETTLERS) orders.push_back({settler.prefix + name, settler.people, stage, false});
    }
    // Full length from the start, so that a base is written to its own slot and the order of the
    // names does not depend on which is finished first.
    Pack::Pictures pictures(orders.size());
    sideBySide(int(orders.size()), [&](int i) {
        const Order& order = orders[i];
        Solid solid = station(Style::of(order.people).coarser(1.8), order.stage);
        if (order.burning) {
            // Solidity 0.3 gives about -1.7 and is cut out, 0.4 gives about 3.9 and stays. Unlike
            // in `derelict`, small positive values remain, and these mark the torn edges that
            // glow.
            solid.whole = [](Vec p) {
                float solidity = spotNoise(p * 0.075f) * 0.7f + spotNoise(p * 0.21f) * 0.3f;
                return (solidity - 0.33f) * 55;
            };
        }
        pictures[i] = {order.name, drawStation(std::move(solid), order.stage)};
    });
    return pictures;
}

Pack::Pictures drawTransgate(People people, const std::string& key) {
    constexpr int SIZE = 300, FRAMES = 16;
    Style style = Style::of(people).coarser(1.8);
    View view;
    view.heading = GATE_HEADING;
    view.scale = GATE_SCALE;
    // Rendered once and used for all frames, since only the light turns. It is laid on after the
    // vortex and so covers its rim.
    Sprite ring = render(Model(gate(style), 30, 200), view);
    Pack::Pictures pictures(FRAMES);
    sideBySide(FRAMES, [&](int i) {
        Sprite sprite(SIZE, SIZE, SIZE / 2.0, SIZE / 2.0);
        addVortex(sprite, linear(style.light), double(i) / FRAMES);
        sprite.lay(ring, SIZE / 2.0, SIZE / 2.0);
        pictures[i] = {"Transgate" + key + "^" + std::to_string(i), sprite.image()};
    });
    return pictures;
}

Pack::Pictures drawSectorObjects() {
    Pack::Pictures pictures;
    for (const Settler& settler : SETTLERS) {
        Style style = Style::of(settler.people).coarser(1.8);
        std::string key = settler.key;
        pictures.push_back({"TradeDepot" + key, drawObject(tradeDepot(style), -0.5, 0.8, 230, 190)});
        pictures.push_back({"Outpost" + key, drawObject(outpost(style), 0.3, 0.95, 230, 210)});
        pictures.push_back({"Derelict" + key, drawObject(derelict(settler.people), 0.55, 0.95, 230, 190)});
    }
    pictures.push_back({"DerelictCastovar", drawObject(derelict(People::Castovar), 0.55, 1, 230, 190)});
    Style neutral = Style::neutral();
    pictures.push_back({"MissionCargo", drawObject(cargo(neutral), 0.5, 1, 150, 130)});
    pictures.push_back({"MissionBeacon", drawObject(beacon(neutral), 0.6, 1.1, 150, 150)});
    // A hull in working order: its flames and lights are left as `makeHull` sets them, unlike
    // those of the wrecks.
    Solid convoy = makeHull(People::Vur, HullClass::Transport);
    pictures.push_back({"MissionConvoy", drawObject(std::move(convoy), -0.5, 1.15, 190, 150)});
    return pictures;
}
