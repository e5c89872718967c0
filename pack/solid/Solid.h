#pragma once
#include <functional>
#include <numbers>
#include <utility>
#include <vector>

#include "pack/solid/Material.h"
#include "pack/solid/Vec.h"

struct Spot;

// A model of small plain bodies: x ahead, y to the right (towards the viewer at heading 0), z up.
//
// There is one way to make a body: a stack of rings, each a closed line of points. Everything else gives it rings.
// Chamfer every box by 5 to 20 per cent of its short side: the edges are what makes small pictures readable.
class Solid {
public:
    struct Point {  // of a plan, seen from above
        double x, y;
    };
    using Plan = std::vector<Point>;
    using Ring = std::vector<Vec>;

    // Faces whose normals differ by less than the angle with this cosine look round; 0 keeps all edges hard.
    void stack(const std::vector<Ring>& rings, const Material& material, double smooth = 0, bool firstCap = true,
               bool lastCap = true);

    // A plan raised from z0 to z1. The roof may be scaled.
    void prism(const Plan& plan, double z0, double z1, const Material& material, double chamfer = 0,
               double lowerChamfer = 0, double roof = 1);
    void box(double x0, double x1, double y0, double y1, double z0, double z1, const Material& material,
             double chamfer = 0, double roof = 1);

    // Long bodies along x, from cross sections.
    struct Section {
        double x, beam, low, high, cut, y = 0;  // beam is half the width; cut takes 0 to 1 of the corners
    };
    void hull(const std::vector<Section>& sections, const Material& material);
    struct Oval {
        double x, beam, z, up, down, y = 0;
    };
    void oval(const std::vector<Oval>& sections, const Material& material, int sides = 16, double smooth = 0.3);

    // Turned on a lathe about an axis: pairs of the way along it and the radius.
    using Profile = std::vector<std::pair<double, double>>;
    void lathe(Vec foot, Vec axis, const Profile& profile, const Material& material, int sides = 12,
               double smooth = 0.5, bool caps = true);
    // An upright one with a corner ahead, for six-sided bodies that lie: `turn` is the angle of the first corner.
    void lathe(Vec foot, Vec axis, const Profile& profile, const Material& material, int sides, double smooth,
               bool caps, double turn);
    // `from` cuts the lower part off: 0 leaves the upper half, -1 the whole.
    void ball(Vec center, double radius, const Material& material, int sides = 16, int rows = 9, double flat = 1,
              double from = -1);

    // A flat blade between its root and its tip.
    struct Chord {
        double front, back, y, z, thickness;
    };
    void wing(const Chord& root, const Chord& tip, const Material& material, bool both = true, double edge = 0.25);
    // A bent pipe or horn.
    void tube(const std::vector<Vec>& points, const std::vector<double>& radii, const Material& material, int sides = 8,
              double smooth = 0.3, double flat = 1);
    // A lying ring of round section, or a part of it.
    void ring(Vec center, double radius, double thickness, const Material& material, int sides = 40, double flat = 1,
              double from = 0, double to = 2 * std::numbers::pi, int sectionSides = 8);

    // Where a part goes when it joins another.
    struct Place {
        Vec move;
        Vec ahead{1, 0, 0};
        Vec right{0, 1, 0};
        Vec up{0, 0, 1};
        double scale = 1;
        static Place turned(double angle, Vec move = {}, double scale = 1);
    };
    void join(const Solid& part, const Place& place);  // with its flames and paint

    // A flame behind an engine. Game sprites of ships leave flames out: the thruster is a sprite of its own.
    struct Flame {
        Vec place;
        double length, radius;
        Vec color;
        Vec direction{-1, 0, 0};
    };
    std::vector<Flame> flames;

    // Rules that repaint the surface, spot by spot.
    std::vector<std::function<void(Spot&)>> paint;

    // What is left of a wreck: above 0 where it still stands, and how far (in its units) from the torn edge.
    std::function<float(Vec)> whole;

    struct Triangle {
        Vec corners[3];
        Vec normals[3];
        int material;
        int part;  // bodies differ in their plates
    };
    std::vector<Triangle> triangles;
    std::vector<Material> materials;
    double size() const;  // the longest side

private:
    int indexOf(const Material& material);
    int _parts = 0;
};

// A point of the surface while it is painted, in the model's own space.
struct Spot {
    Vec place;
    Vec normal;
    const Material& material;
    int part;  // of the solid
    Vec color;
    Vec glow;
    float shine;
};

Solid::Plan rectangle(double x0, double x1, double y0, double y1, double cut = 0);
Solid::Plan polygon(int corners, double radius, double x = 0, double y = 0, double turn = 0);

// Runs the work for the right side (1) and the left (-1).
template <class Work>
void bothSides(Work work) {
    work(1.0);
    work(-1.0);
}
