#pragma once
#include <functional>
#include <numbers>
#include <utility>
#include <vector>

#include "base/Geometry.h"
#include "pack/solid/Material.h"
#include "pack/solid/Vec.h"

struct Spot;

// A model made of small simple bodies: x points ahead, y to the right (towards the viewer at heading 0), z up.
//
// Every body is a stack of rings (stack()); each ring is a closed line of points. All other functions compute rings.
// Chamfer every box by 5 to 20 per cent of its short side: small pictures are readable by their edges.
class Solid {
public:
    using Plan = std::vector<Point>;  // seen from above
    using Ring = std::vector<Vec>;

    // `smooth` is the cosine of an angle. At each corner, faces whose normals differ by less from the mean normal there
    // are shaded with that mean, and look round. 0 keeps all edges hard.
    void stack(const std::vector<Ring>& rings, const Material& material, double smooth = 0, bool firstCap = true,
               bool lastCap = true);

    // Extrudes a plan from z0 to z1. `roof` scales the upper end.
    void prism(const Plan& plan, double z0, double z1, const Material& material, double chamfer = 0,
               double lowerChamfer = 0, double roof = 1);
    void box(double x0, double x1, double y0, double y1, double z0, double z1, const Material& material,
             double chamfer = 0, double roof = 1);

    // A long body along x, through cross-sections.
    struct Section {
        double x, beam, low, high, cut, y = 0;  // beam is half the width; cut, 0 to 1, takes off the corners
    };
    void hull(const std::vector<Section>& sections, const Material& material);
    struct Oval {
        double x, beam, z, up, down, y = 0;
    };
    void oval(const std::vector<Oval>& sections, const Material& material, int sides = 16, double smooth = 0.3);

    // A body of revolution about an axis. The profile holds pairs of the position along the axis and the radius there.
    using Profile = std::vector<std::pair<double, double>>;
    void lathe(Vec foot, Vec axis, const Profile& profile, const Material& material, int sides = 12,
               double smooth = 0.5, bool caps = true);
    // The same with a given angle of the first corner: `turn`, in radians.
    void lathe(Vec foot, Vec axis, const Profile& profile, const Material& material, int sides, double smooth,
               bool caps, double turn);
    // `from` cuts off the lower part: 0 leaves the upper half, -1 the whole ball.
    void ball(Vec center, double radius, const Material& material, int sides = 16, int rows = 9, double flat = 1,
              double from = -1);

    // A flat blade between its root and its tip.
    struct Chord {
        double front, back, y, z, thickness;
    };
    void wing(const Chord& root, const Chord& tip, const Material& material, bool both = true, double edge = 0.25);
    // A bent pipe or horn through the given points.
    void tube(const std::vector<Vec>& points, const std::vector<double>& radii, const Material& material, int sides = 8,
              double smooth = 0.3, double flat = 1);
    // A horizontal ring with a round cross-section, or a sector of it.
    void ring(Vec center, double radius, double thickness, const Material& material, int sides = 40, double flat = 1,
              double from = 0, double to = 2 * std::numbers::pi, int sectionSides = 8);

    // Position and direction of a part that joins another solid.
    struct Place {
        Vec move;
        Vec ahead{1, 0, 0};
        Vec right{0, 1, 0};
        Vec up{0, 0, 1};
        double scale = 1;
        static Place turned(double angle, Vec move = {}, double scale = 1);
    };
    void join(const Solid& part, const Place& place);  // adds the part with its flames and paint rules

    // The flame behind an engine. Ship sprites are drawn without flames: the client shows the thruster as a separate
    // sprite.
    struct Flame {
        Vec place;
        double length, radius;
        Vec color;
        Vec direction{-1, 0, 0};
    };
    std::vector<Flame> flames;

    // Rules that repaint the surface, called for every sampled point.
    std::vector<std::function<void(Spot&)>> paint;

    // For wrecks: the distance to the torn edge in units of the model, above 0 where the solid still exists. Null for
    // undamaged solids.
    std::function<float(Vec)> whole;

    struct Triangle {
        Vec corners[3];
        Vec normals[3];
        int material;
        int part;  // number of the body: each has different plates
    };
    std::vector<Triangle> triangles;
    std::vector<Material> materials;
    double size() const;  // the longest side of the bounding box

private:
    int indexOf(const Material& material);
    int _parts = 0;
};

// A point of the surface while it is painted, in the model's coordinates.
struct Spot {
    Vec place;
    Vec normal;
    const Material& material;
    int part;  // number of the body, as in Solid::Triangle
    Vec color;
    Vec glow;
    float shine;
};

Solid::Plan rectangle(double x0, double x1, double y0, double y1, double cut = 0);
Solid::Plan polygon(int corners, double radius, double x = 0, double y = 0, double turn = 0);

// Calls work(1) for the right side and work(-1) for the left.
template <class Work>
void bothSides(Work work) {
    work(1.0);
    work(-1.0);
}
