/*
 * Composes the finished pictures and registers them with the pack. Each picture function creates a
 * Scene, draws the sky's bodies first, then ships, buildings or things over them, and darkens the
 * edges before it returns the image. Fleet, base, gate and battle are reusable groups whose
 * offsets are shares of a given size, so the same code serves a picture 1920 pixels wide and one
 * of 450. The name given to a Scene seeds its random shapes, so renaming a picture also changes
 * its sky.
 */
#include <cmath>
#include <numbers>

#include "pack/base/Buildings.h"
#include "pack/base/Platforms.h"
#include "pack/core/Pack.h"
#include "pack/core/Random.h"
#include "pack/icons/Scene.h"
#include "pack/icons/Workshop.h"
#include "pack/kit/Emblems.h"

// Large pictures for loading screens, events, messages and shared posts.
namespace {

// Radians. The cosine is positive for EAST and negative for WEST, which fleet() relies on to tell
// the two directions apart.
constexpr double EAST = 0.45;  // headings of ships that fly to the right (EAST) and to the left (WEST)
constexpr double WEST = 2.75;

struct Size {
    int width;
    int height;
};
constexpr Size FULL{1920, 1080};

// The flagship at `lead`, the other ships behind it.
void fleet(Scene& scene, People people, Point lead, double length, double heading) {
    // Screen x grows to the right, so "behind" means to the left for ships flying right, and the
    // reverse for the others.
    double side = std::cos(heading) > 0 ? -1 : 1;
    // Distances and sizes are shares of the flagship's length. With a length of 600, flying right,
    // the destroyer is 432 to the left and 216 higher, and 336 long.
    auto ship = [&](HullClass hull, double behind, double y, double share) {
        scene.ship(people, hull, lead + Point{side * behind, y} * length, length * share, heading);
    };
    // Later ships cover earlier ones: these two lie beneath the flagship, the fighters over it.
    ship(HullClass::Destroyer, 0.72, -0.36, 0.56);
    ship(HullClass::Corvette, 0.95, 0.06, 0.42);
    ship(HullClass::Battleship, 0, 0, 1);
    ship(HullClass::HeavyFighter, 0.42, 0.36, 0.3);
    // A negative distance puts these two fighters ahead of the flagship.
    ship(HullClass::Fighter, -0.34, 0.42, 0.24);
    ship(HullClass::Fighter, -0.62, -0.26, 0.2);
}

// The base on its platforms, lit from below.
void base(Scene& scene, Point center, double width) {
    Style style = Style::of(People::Vur);
    auto put = [&](const Solid& solid, double x, double y, double share) {
        scene.solid(solid, center + Point{x, y} * width, width * share);
    };
    auto house = [&](const std::string& name, int level, double x, double y, double share) {
        // A name without a matching plan draws nothing and raises no error, so a misspelt building
        // is simply absent from the picture.
        for (const BuildingPlan& plan : buildingPlans())
            if (plan.name == name) put(plan.make(style, level), x, y, share);
    };
    // Platforms come before all houses, because each solid is pasted as a flat image and only the
    // order decides what covers what. Neighbouring centres are 0.5 across and 0.25 down, the slope
    // that shot() gives to the sides of a square turned by 45 degrees, so the four form a diamond.
    for (auto [x, y] : {Point{0, -0.25}, {-0.5, 0}, {0.5, 0}}) put(platform(style, Lights::LINES), x, y + 0.04, 1.0);
    put(platform(style, Lights::RING), 0, 0.29, 1.0);
    // The houses at the back come first, so that those further down the picture overlap them and
    // not the reverse.
    house("CommandCenter", 5, 0, -0.29, 0.80);
    house("Dock", 4, -0.5, -0.02, 0.80);
    house("ConstructionBay", 5, 0.5, -0.06, 0.80);
    house("ReactorStation", 4, -0.22, 0.22, 0.42);
    house("Surveillance", 5, 0.22, 0.22, 0.42);
    house("ShieldGenerator", 4, 0, 0.32, 0.36);
}

// The glowing disc is painted flat on the canvas, the ring around it is a rendered solid. They fit
// together only because both use TURN and the same projection, and because the ring is drawn last,
// over the disc's rim.
void gate(Scene& scene, Point center, double radius) {
    constexpr double TURN = 0.62;
    // Repeats the projection of shot() for points with x = 0, so a change of the view there must
    // be made here too. With a reach of 100, angle 0 lands 58 left and 41 down, and a quarter turn
    // lands 87 up.
    auto on = [&](double angle, double reach) {  // a point in the gate's plane
        double y = std::cos(angle) * reach, z = std::sin(angle) * reach;
        return Point{center.x - y * std::sin(TURN), center.y + y * std::cos(TURN) / 2 - z * 0.8660254};
    };
    scene.canvas.light(center, radius * 1.7, {0x6BD7FF, 0.5});
    Canvas& canvas = scene.canvas;
    std::vector<Point> rim;
    // 64 steps of 2 pi / 64 close the circle; projected, it becomes a slanted ellipse.
    for (int i = 0; i < 64; ++i) rim.push_back(on(i * 0.0981748, radius));
    canvas.shape(rim);
    canvas.fill(Gradient::round(
        center, 0, radius,
        {{0, {0xFFFFFF, 0.95}}, {0.2, {0x9BE8FF, 0.9}}, {0.6, {0x1F78AC, 0.85}}, {1, {0x123A56, 0.9}}}));
    for (int i = 0; i < 7; ++i) {
        std::vector<Point> arm;
        // Seven arms, 2 pi / 7 apart. The reach grows evenly from the centre to the rim while the
        // angle turns by 24 * 0.16 = 3.84 radians, which bends each arm into a spiral of a bit
        // more than half a turn.
        for (int k = 0; k <= 24; ++k) arm.push_back(on(i * 0.8976 + k * 0.16, radius * k / 24));
        canvas.line(arm).stroke(radius * 0.03, {0xE6F8FF, 0.35});
    }
    Solid ring;
    // The ring is modelled lying flat, in units of its own; solid() scales it to pixels later.
    ring.ring({0, 0, 0}, 41, 4.6, stuff::STEEL, 48, 0.8);
    for (int i = 0; i < 16; ++i) {
        Solid block;
        // The remainder is 0 for blocks 0, 4, 8 and 12, so the blue ones sit a quarter turn apart.
        block.box(-5, 6, -5.4, 5.4, -5, 5, i % 4 ? stuff::LIGHT : stuff::BLUE, 1.4);
        double angle = i * 0.3927;
        // 0.3927 is 2 pi / 16. The block is turned by the same angle at which it is placed, so its
        // outer side keeps facing outwards.
        ring.join(block, Solid::Place::turned(angle, {std::cos(angle) * 41, std::sin(angle) * 41, 0}));
    }
    Solid upright;
    // Stands the ring up: its x axis becomes z, y stays, and z becomes -x. It now lies in the y-z
    // plane, the one that on() draws in.
    upright.join(ring, {{}, {0, 0, 1}, {0, 1, 0}, {-1, 0, 0}});
    // Wider than the disc's diameter of 2 radii, because the blocks reach 47 units from the middle
    // while the ring's own radius is 41.
    scene.solid(upright, center, radius * 2.2, TURN);
}

void battle(Scene& scene, Point middle, double size) {
    // Positions are shares of `size` from the middle. For a size of 560 around {960, 400}, the
    // left flagship is at {428, 500.8}.
    auto at = [&](double x, double y) { return middle + Point{x, y} * size; };
    fleet(scene, People::Vur, at(-0.95, 0.18), size, EAST);
    fleet(scene, People::Ziriraza, at(1, -0.16), size * 0.9, WEST);
    // Beams follow the fleets so they cross over the hulls, and the blasts come last to cover the
    // points where the beams hit. Moving a beam's end means moving its blast as well.
    scene.beam(at(-0.52, 0.22), at(0.72, -0.14), 0x6BD7FF, size * 0.008);
    scene.beam(at(-0.46, 0.30), at(0.70, -0.05), 0x6BD7FF, size * 0.006);
    scene.beam(at(0.52, -0.18), at(-0.66, -0.08), 0xFF7D4F, size * 0.007);
    scene.blast(at(0.74, -0.12), size * 0.15);
    scene.blast(at(-0.68, -0.08), size * 0.09);
}

Image loading(int number) {
    // The number is part of the seed, so two screens of the same people still get different skies.
    std::string name = "Loading" + std::to_string(number);
    auto begin = [&](People people) { return Scene(name, FULL.width, FULL.height, people); };
    if (number == 1) {
        Scene scene = begin(People::Vur);
        scene.planet({1440, 180}, 430, 0);
        scene.moon({880, 150}, 54);
        fleet(scene, People::Vur, {860, 420}, 620, EAST);
        scene.vignette();
        return scene.image();
    }
    if (number == 2) {
        Scene scene = begin(People::Zavovovudiv);
        scene.planet({420, 260}, 330, 0);
        fleet(scene, People::Zavovovudiv, {1120, 430}, 600, WEST);
        scene.vignette();
        return scene.image();
    }
    if (number == 3) {
        Scene scene = begin(People::Ziriraza);
        scene.planet({1500, 330}, 380, 1);
        fleet(scene, People::Ziriraza, {800, 400}, 620, EAST);
        scene.vignette();
        return scene.image();
    }
    if (number == 4) {
        Scene scene = begin(People::Ziriraza);
        // The centre is below the 1080 rows of the picture. The disc's top is at 1500 - 900 = 600,
        // so it shows as a broad horizon under the battle.
        scene.planet({960, 1500}, 900, 0);
        battle(scene, {960, 400}, 560);
        scene.vignette();
        return scene.image();
    }
    if (number == 5) {
        Scene scene = begin(People::Vur);
        scene.planet({1640, 120}, 380, 0);
        base(scene, {900, 470}, 640);
        scene.ship(HullClass::Corvette, {240, 250}, 190, EAST);
        scene.ship(HullClass::Transport, {1560, 640}, 230, WEST);
        scene.vignette();
        return scene.image();
    }
    // Reached by 6 and by any other number without a branch above.
    Scene scene = begin(People::Castovar);
    gate(scene, {1330, 350}, 290);
    fleet(scene, People::Castovar, {760, 430}, 560, EAST);
    scene.vignette();
    return scene.image();
}

void lanterns(Scene& scene, int count) {
    // A fixed seed: the lanterns hang in the same places whatever the scene is called.
    Random random("Lanterns");
    for (int i = 0; i < count; ++i) {
        // Braces evaluate their values from left to right, so x takes the first random number and
        // y the second. As arguments in parentheses their order would be up to the compiler.
        Point place{random.real(0, scene.canvas.width()), random.real(0, scene.canvas.height())};
        double size = random.real(2, 8);
        scene.canvas.light(place, size * 3, {0xFFC060, 0.6});
        scene.canvas.circle(place, size * 0.4).fill({0xFFF0C8});
    }
}

constexpr Size EVENT{450, 250};

Image event(const std::string& name) {
    auto begin = [&](People people) { return Scene(name, EVENT.width, EVENT.height, people); };
    if (name == "Event_LanternNight") {
        Scene scene = begin(People::Zavovovudiv);
        lanterns(scene, 60);
        scene.ship(HullClass::Transport, {225, 130}, 210, EAST);
        scene.vignette();
        return scene.image();
    }
    if (name == "Event_IronFair") {
        Scene scene = begin(People::Ziriraza);
        scene.planet({380, 60}, 110, 1);
        fleet(scene, People::Ziriraza, {210, 120}, 190, EAST);
        scene.vignette();
        return scene.image();
    }
    if (name == "Event_GreatAudit") {
        Scene scene = begin(People::Vur);
        scene.canvas.light({225, 130}, 200, {0xF0B858, 0.35});
        int place = 0;
        // `place` counts the things, giving x = 65, 145, 225, 305 and 385, which is centred on the
        // width of 450. At 70 pixels each they keep gaps of 10. A name that thing() does not know
        // throws.
        for (const char* thing_ : {"Energy", "Alloy", "Credits", "Synthetics", "Palladium"})
            scene.solid(thing(thing_), {65.0 + 80 * place++, 140}, 70, 0.62);
        scene.vignette();
        return scene.image();
    }
    if (name == "Event_GateSong") {
        Scene scene = begin(People::Zavovovudiv);
        gate(scene, {285, 122}, 92);
        scene.ship(HullClass::Corvette, {120, 150}, 130, EAST);
        scene.vignette();
        return scene.image();
    }
    if (name == "Event_SilentCrossing") {
        Scene scene = begin(People::Castovar);
        scene.planet({90, 60}, 90, 0);
        fleet(scene, People::Castovar, {250, 120}, 190, WEST);
        scene.vignette();
        return scene.image();
    }
    // Any name without a branch above ends here, as Event_LongPatrol does.
    Scene scene = begin(People::Vur);
    scene.planet({70, 210}, 120, 0);
    fleet(scene, People::Vur, {235, 115}, 190, EAST);
    scene.vignette();
    return scene.image();
}

constexpr Size BANNER{579, 120};

Image banner(int number) {
    std::string name = "Banner" + std::to_string(number);
    constexpr People PEOPLES[] = {People::Vur, People::Zavovovudiv, People::Ziriraza};
    // `number` must be 1 to 3, as nothing checks the index.
    People people = PEOPLES[number - 1];
    Scene scene(name, BANNER.width, BANNER.height, people);
    scene.planet({500, 110}, 90, 0);
    fleet(scene, people, {210, 54}, 130, EAST);
    scene.vignette(0.5);
    return scene.image();
}

// Pictures for shared posts: 600 by 315 pixels, the format that social networks expect.
constexpr Size SHARED{600, 315};

using Draw = std::function<void(Scene&)>;

Image share(const std::string& file, const Draw& draw) {
    // The people chosen here colour the sky and planets and own the ships for which `draw` names
    // no people.
    bool forge = file.find("Roz") != std::string::npos;
    Scene scene("Share " + file, SHARED.width, SHARED.height, forge ? People::Ziriraza : People::Vur);
    draw(scene);
    // Added here for all shared pictures, so the drawing functions leave it out.
    scene.vignette();
    return scene.image();
}

void blueprint(Scene& scene, std::uint32_t rarity) {
    scene.canvas.light({300, 160}, 280, {rarity, 0.6});
    scene.solid(thing("Blueprint"), {300, 165}, 300, 0.62);
}

// Each key serves three purposes: it is the file's name, part of the scene's seed, and what
// share() searches to choose the people.
std::map<std::string, Draw> shares() {
    return {
        {"BuildingComplete",
         [](Scene& s) {
             base(s, {300, 150}, 210);
         }},
        {"ShipRefit",
         [](Scene& s) {
             s.planet({480, 60}, 130, 0);
             s.ship(HullClass::Destroyer, {270, 160}, 380, EAST);
             s.solid(thing("Repair"), {500, 230}, 110, 0.62);
         }},
        {"ShipResearchComplete",
         [](Scene& s) {
             s.planet({100, 300}, 190, 0);
             s.ship(HullClass::Dreadnought, {300, 150}, 460, EAST);
         }},
        {"ResearchNewTech",
         [](Scene& s) {
             s.canvas.light({300, 160}, 260, {0x6BD7FF, 0.4});
             s.solid(thing("NeutroniumCore"), {150, 180}, 110, 0.62);
             s.solid(thing("GravitonBeam"), {300, 150}, 170, 0.62);
             s.solid(thing("PhaseShield"), {455, 180}, 110, 0.62);
         }},
        {"Leaderboard_Acc",
         [](Scene& s) {
             s.canvas.light({300, 160}, 260, {0xF0B858, 0.45});
             // The fleet goes first, so the trophy stands in front of it.
             fleet(s, People::Vur, {300, 90}, 200, EAST);
             s.solid(thing("Trophy"), {300, 200}, 130, 0.62);
         }},
        {"BaseRating",
         [](Scene& s) {
             base(s, {300, 150}, 190);
             Solid badge;
             medal(badge, 16);
             s.solid(badge, {500, 80}, 130, 0.62);
         }},
        {"Milestone_UserLevels",
         [](Scene& s) {
             s.planet({80, 60}, 110, 0);
             Solid badge;
             medal(badge, 20);
             s.canvas.light({300, 160}, 240, {0x6BD7FF, 0.5});
             s.solid(badge, {300, 155}, 260, 0.62);
         }},
        {"Destroyed_Roz_Base",
         [](Scene& s) {
             s.solid(platform(Style::of(People::Ziriraza), Lights::RING), {320, 190}, 420);
             for (const BuildingPlan& plan : buildingPlans())
                 if (plan.name == "CommandCenter") s.solid(plan.make(Style::of(People::Ziriraza), 4), {320, 150}, 300);
             s.blast({360, 130}, 70);
             s.blast({230, 190}, 44);
             // Names its people, since the scene's default here is Ziriraza, the owner of the
             // burning base.
             s.ship(People::Vur, HullClass::Corvette, {110, 70}, 150, EAST);
         }},
        {"WonPVPMatch",
         [](Scene& s) {
             battle(s, {300, 150}, 190);
         }},
        {"Blueprint_Uncommon", [](Scene& s) { blueprint(s, 0x6ADB4C); }},
        {"Blueprint_Rare", [](Scene& s) { blueprint(s, 0x5285F7); }},
        {"Blueprint_Epic", [](Scene& s) { blueprint(s, 0xAB58FF); }},
        {"Blueprint_Legendary", [](Scene& s) { blueprint(s, 0xFA9D2F); }},
        {"Blueprint_Advanced", [](Scene& s) { blueprint(s, 0xFAFA66); }},
    };
}

// The picture shown before anything else is loaded: the game's name above a planet.
Image firstScreen() {
    Scene scene("First", 1024, 350, People::Vur);
    Canvas& canvas = scene.canvas;
    // The disc's top is at 790 - 500 = 290, exactly where the fade at the bottom begins.
    scene.planet({512, 790}, 500, 0);
    fleet(scene, People::Vur, {176, 128}, 190, EAST);
    scene.ship(People::Zavovovudiv, HullClass::Battleship, {880, 92}, 170, WEST);
    scene.ship(People::Zavovovudiv, HullClass::Fighter, {760, 160}, 54, WEST);
    scene.ship(People::Ziriraza, HullClass::Destroyer, {890, 212}, 140, WEST);
    scene.vignette(0.5);
    // A dark light: it dims the middle so that the emblem and title, drawn after it, stand out
    // from the sky.
    canvas.light({512, 190}, 330, {0x02060C, 0.75});
    drawEmblem(canvas, "CAS", {512, 88}, 92);
    // The dark copy, 3 pixels lower, must come first to end up as a shadow under the bright one.
    for (auto [down, color] : {std::pair{3, 0x02060Cu}, {0, 0xE6F4FFu}})
        canvas.write("CASTOVAR", {512, 226.0 + down}, 96, {color}, 12);
    // The picture's edges fade out, as the screen around it is black.
    canvas.box({0, 0, 160, 350}).cut(Gradient::across(0, 160, {{0, {0, 1}}, {1, {0, 0}}}));
    // The right and bottom edges mirror the stops: nothing is removed at 864, half at 944,
    // everything at 1024. The cuts must follow all drawing, or later strokes would show unfaded at
    // the edges.
    canvas.box({864, 0, 160, 350}).cut(Gradient::across(864, 1024, {{0, {0, 0}}, {1, {0, 1}}}));
    canvas.box({0, 0, 1024, 60}).cut(Gradient::down(0, 60, {{0, {0, 1}}, {1, {0, 0}}}));
    canvas.box({0, 290, 1024, 60}).cut(Gradient::down(290, 350, {{0, {0, 0}}, {1, {0, 1}}}));
    return scene.image();
}

}  // namespace

void addScenes(Pack& pack) {
    pack.group("scenes", "icons kit ships base sky solid");
    // The lambdas copy what they use, so each keeps its own number even when it runs after the
    // loop has moved on.
    for (int number = 1; number <= 6; ++number)
        pack.picture("assets/loading/LS_" + std::to_string(number) + ".png", [=] { return loading(number); });
    for (std::string name : {"LanternNight", "IronFair", "GreatAudit", "GateSong", "SilentCrossing", "LongPatrol"})
        pack.picture("assets/Event_" + name + "_LG.png", [=] { return event("Event_" + name); });
    for (int number = 1; number <= 3; ++number)
        pack.picture("assets/Banner_" + std::to_string(number) + ".png", [=] { return banner(number); });
    // The map is a temporary that dies with the loop, so file and draw are copied into the lambda
    // and not referenced.
    for (const auto& [file, draw] : shares())
        pack.picture("assets/social/" + file + ".png", [file = file, draw = draw] { return share(file, draw); });
    pack.picture("assets/LoadingScreen.png", firstScreen);
}
