#include <cmath>
#include <numbers>

#include "pack/core/Pack.h"
#include "pack/ships/Hulls.h"
#include "pack/solid/Renderer.h"

namespace {
constexpr int HEADINGS = 120;
// the client's step between headings: a little more than 3 degrees
constexpr double STEP = 3.025 * std::numbers::pi / 180;

// Length in pixels, from stern to bow. Small ships are drawn larger than in scale, so that they stay recognisable.
double lengthOf(HullClass hullClass) {
    switch (hullClass) {
        case HullClass::Fighter:
            return 58;
        case HullClass::HeavyFighter:
            return 72;
        case HullClass::Corvette:
            return 92;
        case HullClass::Destroyer:
            return 112;
        case HullClass::Battleship:
            return 135;
        case HullClass::Dreadnought:
            return 153;
        case HullClass::Transport:
            return 100;
    }
    return 0;
}

std::string nameOf(People people, HullClass hullClass, int mark) {
    static const char* const SHORTS[] = {"VUR", "SOV", "ROZ", "CAS"};
    static const char* const CLASSES[] = {"Fighter",    "HeavyFighter", "Corvette", "Destroyer",
                                          "Battleship", "Dreadnought",  "Transport"};
    return std::string(SHORTS[int(people)]) + "_" + CLASSES[int(hullClass)] + std::to_string(mark);
}

// All headings of a hull, in pictures of one size with the hull's middle in the middle.
Pack::Pictures drawHull(People people, HullClass hullClass, int mark) {
    Solid hull = makeHull(people, hullClass, mark);
    hull.flames.clear();  // the flame is a separate sprite
    float stern = 1e9f, bow = -1e9f;
    for (const auto& triangle : hull.triangles) {
        for (Vec corner : triangle.corners) {
            stern = std::min(stern, corner.x);
            bow = std::max(bow, corner.x);
        }
    }
    // The client writes a fleet's name above the middle, by 0.29 of the picture's height. This height puts it just over
    // the ship.
    double length = lengthOf(hullClass);
    int half = int(std::lround((0.36 * length + 34) / 0.58));
    View view;
    view.scale = length / (bow - stern);
    view.center = {(stern + bow) / 2, 0, 0};

    Model model(std::move(hull));
    std::string name = nameOf(people, hullClass, mark);
    Pack::Pictures frames(HEADINGS);
    sideBySide(HEADINGS, [&](int i) {
        View turned = view;
        turned.heading = i * STEP;
        frames[i] = {name + "_" + std::to_string(i), render(model, turned).image(2 * half, 2 * half, half, half)};
    });
    return frames;
}
}  // namespace

void addShips(Pack& pack) {
    pack.group("ships", "solid ships");
    for (HullClass hullClass : HULL_CLASSES) {
        for (People people : PEOPLES) {
            for (int mark = 1; mark <= (people == People::Castovar ? 1 : 3); ++mark) {
                pack.sheet("Ships/" + nameOf(people, hullClass, mark),
                           [=] { return drawHull(people, hullClass, mark); });
            }
        }
    }
}
