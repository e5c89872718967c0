/*
 * Finds things by name and renders solids to images, measuring each projected outline first so
 * that it fits the image and sits in its middle.
 */
#include "pack/icons/Workshop.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "pack/solid/Renderer.h"

Solid thing(const std::string& name) {
    static const Things all = [] {
        Things things = modules();
        // merge() skips names already present, so a module wins over goods of the same name.
        things.merge(goods());
        return things;
    }();
    auto found = all.find(name);
    if (found == all.end()) throw std::invalid_argument("Nothing is called " + name);
    Solid solid;
    found->second(solid);
    return solid;
}

Image shot(const Solid& solid, int width, int height, const Pose& pose) {
    double c = std::cos(pose.heading), s = std::sin(pose.heading);
    double left = 1e9, right = -1e9, top = 1e9, foot = -1e9;
    for (const Solid::Triangle& triangle : solid.triangles) {
        for (Vec corner : triangle.corners) {
            // Seen from 30 degrees above: depth shrinks to 0.5, height to 0.866, and y grows
            // downwards. gate() in Scenes.cpp repeats this formula.
            double x = corner.x * c - corner.y * s, y = (corner.x * s + corner.y * c) * 0.5 - corner.z * 0.8660254;
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            foot = std::max(foot, y);
        }
    }
    View view;
    view.heading = pose.heading;
    // The tighter side decides. The solid needs at least one triangle, or the extents keep their
    // inverted start values.
    view.scale = std::min(width * pose.share / (right - left), height * pose.share / (foot - top));
    view.samples = 2 + (view.scale < 3) + (view.scale < 1);
    // keeps the halo equally wide for things of all sizes
    view.glow = pose.glow * std::min(1.0, 0.35 + view.scale * 0.4);
    // An outline from -20 to 80 at scale 2 in 340 pixels gives x = 110, with margins of 70.
    double x = width / 2.0 - (left + right) / 2 * view.scale, y = height / 2.0 - (top + foot) / 2 * view.scale;
    return render(Model(solid, 36, std::clamp(width, 140, 260)), view).image(width, height, x, y);
}
