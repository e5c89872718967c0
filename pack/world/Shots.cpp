/*
 * Draws what weapons and engines send out: beams, bolts, missiles, drones, flames, cones and
 * waves. Light effects are painted straight into sprites as fields, lines and dots, while missiles
 * and drones are built as solids and rendered. Shots point along x; beams, flames and cones have
 * their origin in the middle of the left edge, where they leave the ship. Animations follow from
 * the frame number alone, without state carried from one frame to the next, and their names end in
 * `^` and that number.
 */
#include "pack/world/Shots.h"

#include <cmath>
#include <numbers>

#include "pack/ships/Fittings.h"
#include "pack/solid/Glow.h"
#include "pack/solid/Renderer.h"

namespace {
using std::numbers::pi;
const Vec WHITE{1, 1, 1};

Vec hue(int rgb, double strength) {
    return linear(rgb) * float(strength);
}

// A beam with a white core. Waves along it hide that the client stretches it.
Picture beam(const std::string& name, int length, double width, int color, double waves, double twist) {
    // The lowest bit makes the height odd, so that a row of pixels has its middle exactly on the
    // axis: width 2.8 gives 28 and then 29. With an even height the core would be split between
    // two rows.
    int height = int(std::ceil(width * 10)) | 1;
    Sprite sprite(length, height, 0, height / 2.0);
    addField(sprite, [&](double x, double y) {
        double ends = std::min({1.0, x / 6, (length - x) / 10});
        // With a whole number of waves the sway is 0 at both ends, so the beam starts and ends on
        // its axis.
        double sway = std::sin(x / length * 2 * pi * waves) * twist * width;
        double heart = std::exp(-std::pow((y - sway) / (width * 0.5), 2)),
               halo = std::exp(-std::pow(y / (width * 1.5), 2));
        // The second strand mirrors the first and the two cross on the axis. Without twist it
        // would lie on the first and only make it brighter, so it is left out.
        double second = twist > 0 ? std::exp(-std::pow((y + sway) / (width * 0.4), 2)) : 0;
        return (WHITE * float(heart * 1.5 + second * 0.8) + hue(color, 1.5) * float(halo + heart)) * float(ends);
    });
    return {name, sprite.image()};
}

// A bolt with a tail.
Picture bolt(const std::string& name, double length, double width, int color, bool ball = false) {
    int w = int(length + width * 8), h = int(width * 8) | 1;
    Sprite sprite(w, h, w / 2.0, h / 2.0);
    double front = length / 2, back = -length / 2;
    addLine(sprite, back, 0, front, 0, width * 1.7, hue(color, 0.9), 0.05, 1);
    // The white core starts at 40 percent of the way back, so the tail behind it shows the plain
    // colour. For length 26 it runs from -5.2 to 13.
    addLine(sprite, back * 0.4, 0, front, 0, width * 0.7, WHITE * 1.3f + hue(color, 1), 0.1, 1);
    if (ball) {
        addDot(sprite, front * 0.6, 0, width * 1.9, hue(color, 1.7));
        addDot(sprite, front * 0.6, 0, width, WHITE * 1.8f);
    }
    return {name, sprite.image()};
}

Picture drawn(const std::string& name, Solid solid, double scale, int width, int height) {
    View view;
    view.scale = scale;
    view.samples = 4;
    view.margin = 8;
    view.glow = 0.7;
    return {name, render(Model(std::move(solid), 24, 70), view).image(width, height, width / 2.0, height / 2.0)};
}

// The missile lies along x with its middle at 0 and its nose at `length / 2`. All parts are placed
// in shares of length and radius, so both can be changed freely without parts coming loose.
Solid missile(int body, int band, int light, double length, double radius, int fins) {
    Solid solid;
    Material skin = plated(body, 0.5, 26, 6), ring = plated(band, 0.5, 26, 6);
    double l = length, r = radius;
    solid.lathe({-l / 2, 0, 0}, {1, 0, 0}, {{0, r * 0.7}, {l * 0.08, r}, {l * 0.66, r}, {l * 0.86, r * 0.66}, {l, 0.1}},
                skin, 12, 0.3);
    solid.lathe({l * 0.1, 0, 0}, {1, 0, 0}, {{0, r * 1.06}, {l * 0.07, r * 1.06}}, ring, 12, 0.3);
    for (int i = 0; i < fins; ++i) {
        double a = i * 2 * pi / fins + pi / 4, c = std::cos(a), s = std::sin(a);
        // A fin is stretched between two sections of four corners. The root is at 0.8 radii,
        // inside the hull, so no gap shows; the tip is at 2.3 radii and further back, which sweeps
        // the fin.
        solid.stack({{{-l * 0.5, c * r * 0.8, s * r * 0.8},
                      {-l * 0.2, c * r * 0.8, s * r * 0.8},
                      {-l * 0.2, c * r * 0.8 + 0.3, s * r * 0.8},
                      {-l * 0.5, c * r * 0.8 + 0.3, s * r * 0.8}},
                     {{-l * 0.56, c * r * 2.3, s * r * 2.3},
                      {-l * 0.42, c * r * 2.3, s * r * 2.3},
                      {-l * 0.42, c * r * 2.3 + 0.2, s * r * 2.3},
                      {-l * 0.56, c * r * 2.3 + 0.2, s * r * 2.3}}},
                    ring);
    }
    solid.lathe({-l * 0.5, 0, 0}, {-1, 0, 0}, {{-0.2, r * 0.6}, {0.3, r * 0.5}}, lamp(light, 2.6), 10, 0);
    solid.flames.push_back({{-l * 0.5, 0, 0}, l * 0.75, r * 0.8, linear(light)});
    return solid;
}

// The client rotates drones with their flight: they are flat, and look alike from all sides.
Solid drone(int body, int paint, int light, int arms) {
    Solid solid;
    Material skin = plated(body, 0.4, 26, 5), wing = plated(paint, 0.4, 26, 5);
    solid.ball({0, 0, 0}, 5, skin, 18, 11, 0.55);
    solid.lathe({0, 0, 1.8}, {0, 0, 1}, {{0, 2.6}, {0.8, 2.2}}, lamp(light, 2.2), 14, 0);
    for (int i = 0; i < arms; ++i) {
        double a = i * 2 * pi / arms, c = std::cos(a), s = std::sin(a);
        // The arms begin at radius 4, inside the body of radius 5, so they join it without a gap.
        solid.tube({{c * 4, s * 4, 0}, {c * 8, s * 8, 0.6}, {c * 12, s * 12, -0.4}}, {1.7, 1.5, 0.3}, wing, 8, 0.2,
                   0.5);
    }
    solid.lathe({4, 0, 0}, {1, 0, 0}, {{0, 1.2}, {5, 0.7}, {5, 1.1}, {6.5, 1.1}}, skin, 8, 0.2);
    solid.flames.push_back({{-4.6, 0, 0}, 8, 1.6, linear(light)});
    return solid;
}
}  // namespace

Pack::Pictures drawShots() {
    Pack::Pictures pictures{
        bolt("ParticleBlaster", 26, 1.8, 0x6BD7FF),
        bolt("StrikeCannon", 20, 2.4, 0xFFB050, true),
        bolt("Railgun", 46, 1.3, 0x9FC0FF),
        bolt("SentinelMount", 24, 1.8, 0x7CFFB0),
        bolt("BombardmentCannon", 34, 3.6, 0xFF7A30, true),
        bolt("GravitonPulseNode", 34, 4.4, 0xB070FF, true),
        beam("PulseLaser", 256, 1.7, 0x4FB8FF, 0, 0),
        beam("DisintegrationRay", 256, 2.3, 0xFF5A30, 5, 0.7),
        beam("GravitonBeam", 256, 2.8, 0xA060FF, 4, 1.1),
        beam("FusionBeamer", 256, 3.4, 0xFFD070, 3, 0.35),
        beam("PDBeam", 128, 1.5, 0x80FFD0, 0, 0),
        beam("DroneLaser", 256, 1.1, 0xFF6060, 0, 0),
        beam("AntiMissileSystem", 256, 1.2, 0xC8F0FF, 0, 0),
        drawn("PlasmaMissile", missile(0x8C98A4, 0x2A78B0, 0x6BD7FF, 15, 1.7, 4), 1.3, 56, 30),
        drawn("AntimatterTorpedo", missile(0x3A4048, 0xA03020, 0xFF70A0, 19, 2.6, 4), 1.3, 70, 36),
        drawn("GravitonBomb", missile(0x40365C, 0x8A5AC0, 0xC080FF, 12, 3.6, 3), 1.4, 60, 40),
        drawn("MissileBattery", missile(0x9AA0A6, 0xC07028, 0xFFA040, 16, 1.9, 4), 1.3, 60, 32),
        drawn("VUR_Missile", missile(0x9AA8B6, 0x1F78AC, 0x6BD7FF, 16, 1.8, 4), 1.3, 60, 32),
        drawn("SOV_Missile", missile(0x5C5088, 0xA07E58, 0xC96BFF, 15, 2.1, 3), 1.3, 60, 32),
        drawn("TY_Missile", missile(0x7A6656, 0x9C3A1C, 0xFF7D4F, 15, 2.5, 4), 1.3, 60, 34),
        drawn("MissilePod", missile(0x9AA0A6, 0x5C6268, 0xFFB070, 15, 1.8, 4), 1.3, 60, 32),
        drawn("Drone", drone(0x8496A8, 0x5C6A78, 0x9FE0FF, 4), 1.25, 64, 44),
        drawn("VUR_Drone", drone(0x8496A8, 0x1F78AC, 0x6BD7FF, 3), 1.25, 64, 44),
        drawn("SOV_Drone", drone(0x534A78, 0xA07E58, 0xC96BFF, 5), 1.25, 64, 44),
    };

    // White: the client tints it. The trail is as high as its thickness in the tables, so that it is centred.
    Sprite trail(30, 2, 0, 0);
    // The size of the trail is repeated in these loops, so both have to change together. Only
    // light is set here; alpha stays as the sprite was made.
    for (int x = 0; x < 30; ++x) {
        for (int y = 0; y < 2; ++y) trail.at(x, y).light = WHITE * 1.4f;
    }
    pictures.push_back({"MissileTrail", trail.image()});
    for (int i = 0; i < 8; ++i) {
        Sprite charge(96, 96, 48, 48);
        addFlash(charge, 0, 0, 8.6 + 0.8 * std::sin(i * pi / 4), WHITE * 6);
        for (int k = 0; k < 5; ++k) {
            // The rays turn by 9 degrees a frame, and 8 frames make 72, just the angle between two
            // rays, so the directions fit when the animation starts again. The outer end moves 5
            // pixels inwards with each frame and then leaps back: 40, 35, 30, 25, 40 for the first
            // ray.
            double angle = k * 2 * pi / 5 + i * pi / 20, way = 40 - (i * 5 + k * 7) % 20;
            addLine(charge, std::cos(angle) * way, std::sin(angle) * way, std::cos(angle) * 9, std::sin(angle) * 9, 0.9,
                    WHITE, 0.1, 1);
        }
        pictures.push_back({"WeaponCharge^" + std::to_string(i), charge.image()});
    }
    // A cloud of splinters that stops missiles.
    for (int i = 0; i < 8; ++i) {
        Sprite flak(150, 110, 75, 55);
        double time = (i + 0.5) / 8;
        for (int k = 0; k < 38; ++k) {
            // Steps of 2.4 radians and the square root scatter the splinters evenly over an
            // ellipse that opens from about half its size.
            double angle = k * 2.4, way = std::sqrt((k + 1) / 39.0) * (0.45 + 0.55 * time),
                   x = std::cos(angle) * way * 62, y = std::sin(angle) * way * 40;
            // A splinter lights up and dies along half a sine wave. Every fifth starts at the same
            // moment, the others up to 0.32 later: at time 0.5 the last group is at 0.33 of its
            // life, the first at 0.65. The clamp keeps the sine from going negative.
            double life = std::sin(std::clamp(time * 1.3 - k % 5 * 0.08, 0.0, 1.0) * pi);
            addDot(flak, x, y, 1.6 + k % 3, hue(0xFFE0A0, 1.5 * life));
            addDot(flak, x, y, 5, hue(0x60C0FF, 0.35 * life));
        }
        pictures.push_back({"DeflectorScreen^" + std::to_string(i), flak.image()});
    }
    return pictures;
}

Pack::Pictures drawThrusters() {
    struct Flame {
        const char* folder;
        int color;
        double width, length;
    };
    static constexpr Flame FLAMES[] = {{"VUR", 0x4FC8FF, 1, 1},
                                       {"SOV", 0xB050FF, 0.9, 0.85},
                                       {"ROZ", 0xFF7A30, 1.2, 0.9},
                                       {"CAS", 0x38F050, 0.7, 1.1}};
    constexpr int WIDTH = 62, HEIGHT = 64, FRAMES = 6;
    Pack::Pictures pictures;
    for (const Flame& flame : FLAMES) {
        for (int i = 0; i < FRAMES; ++i) {
            Sprite sprite(WIDTH, HEIGHT, 0, HEIGHT / 2.0);
            // The two waves make one and two full turns in six frames, so the flicker loops
            // without a jump. The length changes by less than 12 percent.
            double flicker = 1 + 0.07 * std::sin(i * 2 * pi / FRAMES) + 0.05 * std::sin(i * 4 * pi / FRAMES + 1);
            addField(sprite, [&](double x, double y) {
                // Soft edges: the flame swells a little behind the nozzle and thins out long before its end.
                double along = x / (47 * flame.length * flicker);
                if (along > 1.15) return Vec{};
                double radius = 12.5 * flame.width * (0.72 + 1.1 * along) * std::exp(-along * 2.1) + 1.5;
                // The clamp brings the light down to 0 at 1.15, exactly where the early return
                // cuts the flame off, so no edge shows.
                double fade = std::exp(-along * 2.3) * std::clamp((1.15 - along) * 3, 0.0, 1.0);
                double across = y / radius, wide = std::exp(-across * across);
                // Bright knots that travel away from the nozzle. They move by a sixth of a turn
                // per frame, which again fits the six frames.
                double diamonds = 1 + 0.22 * std::cos(along * 19 - i * pi / 3) * (1 - along);
                double heart = std::exp(-across * across * 4) * std::pow(fade, 1.5);
                double halo = std::exp(-std::pow(y / (radius * 2.1), 2)) * fade * 0.16;
                // The flame is drawn over the hull, so it begins with a rounded end.
                double drop = std::clamp((x - y * y * 0.06) / 6, 0.0, 1.0);
                // Turns the straight ramp into one that starts and ends gently: 0.25 becomes 0.16,
                // 0.5 stays. The factor `y * y` above lets the outer parts begin later, by 6
                // pixels at y = 10, which rounds the end.
                drop *= drop * (3 - 2 * drop);
                return (hue(flame.color, 1.7 * (wide * fade * diamonds + halo)) + WHITE * float(heart * 1.6)) *
                       float(drop);
            });
            pictures.push_back({std::string(flame.folder) + "/Thruster^" + std::to_string(i), sprite.image()});
        }
    }
    return pictures;
}

Pack::Pictures drawPhotonBurster() {
    // A fan of light bullets.
    constexpr int WIDTH = 380, HEIGHT = 190, FRAMES = 12;
    Pack::Pictures pictures;
    for (int i = 0; i < FRAMES; ++i) {
        Sprite sprite(WIDTH, HEIGHT, 0, HEIGHT / 2.0);
        addField(sprite, [&](double x, double y) {
            // 0 on the axis and 1 at the edge of the cone. At the right end the cone is 93 pixels
            // wide to either side, which just fits into half the height of 95.
            double open = std::fabs(y) / (6 + x * 0.23), far = x / WIDTH;
            if (open > 1) return Vec{};
            return hue(0x50B8FF,
                       0.34 * std::pow(1 - open * open, 2) * (1 - far) * (0.8 + 0.2 * std::sin(x * 0.16 - i * 1.6)));
        });
        for (int k = 0; k < 46; ++k) {
            // The bullets stay inside the cone, as 0.21 is less than its slope of 0.23. Each flies
            // the whole way twice in 12 frames, so the loop closes. The 26 pixels taken off leave
            // room for its streak of 15, and the fade over the first 30 hides its leap back to the
            // start.
            double spread = std::sin(k * 2.4) * 0.21,
                   way = std::fmod(k * 0.137 + double(i) / FRAMES * 2, 1.0) * (WIDTH - 26);
            double fade = std::min(1.0, way / 30) * (1 - way / WIDTH * 0.7);
            addLine(sprite, way, spread * way, way + 15, spread * (way + 15), 1.5,
                    hue(0x8FDCFF, 2 * fade) + WHITE * float(fade * 0.8), 0.2, 1);
        }
        pictures.push_back({"PhotonBurster^" + std::to_string(i), sprite.image()});
    }
    return pictures;
}

Pack::Pictures drawDisintegratorArc() {
    // Lightning that moves over everything ahead of the ship.
    constexpr int WIDTH = 320, HEIGHT = 190, FRAMES = 12;
    Pack::Pictures pictures;
    for (int i = 0; i < FRAMES; ++i) {
        Sprite sprite(WIDTH, HEIGHT, 0, HEIGHT / 2.0);
        addField(sprite, [&](double x, double y) {
            double open = std::fabs(y) / (5 + x * 0.27);
            return open > 1 ? Vec{} : hue(0xFF5A20, 0.3 * std::pow(1 - open, 1.6) * (1 - x / WIDTH));
        });
        for (int k = 0; k < 6; ++k) {
            double angle = (k - 2.5) * 0.09 + 0.05 * std::sin(i * 1.7 + k * 2.1),
                   way = WIDTH * (0.7 + 0.25 * std::sin(k * 3.3 + i));
            // The last argument differs for every frame and bolt, so no two of them share it.
            addBolt(sprite, 2, 0, std::cos(angle) * way, std::sin(angle) * way, 1.3, hue(0xFF9050, 1.5) + WHITE * 0.5f,
                    0.09, "arc " + std::to_string(i) + " " + std::to_string(k));
        }
        pictures.push_back({"DisintegratorArc^" + std::to_string(i), sprite.image()});
    }
    return pictures;
}

Pack::Pictures drawKineticPulser() {
    // A wave in the plane of the battle. The client enlarges it from a tenth to the full size of the picture.
    constexpr int WIDTH = 520, HEIGHT = 260, FRAMES = 8;
    Pack::Pictures pictures;
    for (int i = 0; i < FRAMES; ++i) {
        Sprite sprite(WIDTH, HEIGHT, WIDTH / 2.0, HEIGHT / 2.0);
        addField(sprite, [&](double x, double y) {
            // Doubling y flattens the circle to half its height, as a ring in a plane seen at 30
            // degrees. `way` is 1 where the wave would touch the border of the picture.
            double way = std::hypot(x, y * 2) / (WIDTH / 2.0), angle = std::atan2(y * 2, x);
            if (way > 1) return Vec{};
            // The front stays at 0.955 in all frames, because the growth comes from the client. It
            // is sharper outside than inside, and has faded to almost nothing at 1, where the
            // picture ends.
            double ahead = (way - 0.955) / (way > 0.955 ? 0.013 : 0.02), edge = std::exp(-ahead * ahead);
            double trail = std::exp(-(0.955 - std::min(way, 0.955)) * 11);
            // The frame number shifts the noise along `way`, so the rags behind the front drift
            // outwards. Values below 0 are cut off in the next line and leave real gaps.
            double torn = spotNoise(Vec{std::cos(angle) * 9, std::sin(angle) * 9, way * 5 - i * 0.7}) * 1.5 - 0.25;
            return hue(0xA870FF, 1.1 * edge + 0.55 * trail * std::max(0.0, torn)) + WHITE * float(edge * 0.45);
        });
        pictures.push_back({"KineticPulser^" + std::to_string(i), sprite.image()});
    }
    return pictures;
}
