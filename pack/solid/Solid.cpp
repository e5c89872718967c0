/*
 * Builds solids as lists of triangles. The shape methods turn their measurements into a row of
 * rings, each with the same number of points, and hand them to `stack`, directly or through
 * `prism` or the longer `lathe`. `stack` joins neighbouring rings with quads, works out normals,
 * turns the surface outward, closes the ends on request and appends the triangles. Triangles refer
 * to their material by index and carry a part number counted in `_parts`. `join` copies another
 * solid in, renumbering both, so that the copied paint rules still find only their own triangles.
 */
#include "pack/solid/Solid.h"

#include <algorithm>
#include <array>
#include <numbers>
#include <numeric>

namespace {
using std::numbers::pi;

Vec middle(const Solid::Ring& ring) {
    Vec sum;
    for (Vec point : ring) sum += point;
    return sum * (1.0f / float(ring.size()));
}

// Triangulates a flat polygon by clipping its ears.
std::vector<std::array<int, 3>> triangulate(const Solid::Plan& plan) {
    // Twice the signed area of the triangle a, b, c, positive when the path turns left. For (0,0),
    // (1,0), (0,1) it is 1.
    auto turn = [&](int a, int b, int c) {
        return (plan[b].x - plan[a].x) * (plan[c].y - plan[a].y) - (plan[c].x - plan[a].x) * (plan[b].y - plan[a].y);
    };
    std::vector<int> left(plan.size());
    std::iota(left.begin(), left.end(), 0);
    double area = 0;
    for (std::size_t i = 0; i < plan.size(); ++i) {
        const auto &a = plan[i], &b = plan[(i + 1) % plan.size()];
        area += a.x * b.y - b.x * a.y;
    }
    // The ear test expects counterclockwise order. Only the list of indices is reversed, so the
    // results still index the plan as it was given.
    if (area < 0) std::reverse(left.begin(), left.end());

    std::vector<std::array<int, 3>> triangles;
    // Each pass clips one ear. A degenerate outline may offer none, and then this flag ends the
    // loop instead of letting it run forever.
    bool found = true;
    while (left.size() > 3 && found) {
        found = false;
        for (std::size_t i = 0; i < left.size() && !found; ++i) {
            int a = left[(i + left.size() - 1) % left.size()], b = left[i], c = left[(i + 1) % left.size()];
            // Inward or straight corners can't be ears; clipping them would add area outside the
            // polygon or an empty triangle.
            if (turn(a, b, c) <= 1e-9) continue;
            // An ear may hold no other remaining point, not even on its border. Points are told
            // apart by index, so a second point at the same position as a corner also blocks the
            // ear.
            bool empty = std::none_of(left.begin(), left.end(), [&](int d) {
                return d != a && d != b && d != c && turn(a, b, d) >= -1e-9 && turn(b, c, d) >= -1e-9 &&
                       turn(c, a, d) >= -1e-9;
            });
            if (!empty) continue;
            triangles.push_back({a, b, c});
            left.erase(left.begin() + std::ptrdiff_t(i));
            found = true;
        }
    }
    if (left.size() >= 3) triangles.push_back({left[0], left[1], left[2]});
    return triangles;
}

// Moves each corner so that both its edges shift inward by `by`. The number and order of points
// stay the same, which `stack` needs to connect the result with the original outline. Keep `by`
// small compared with the plan's width, or corners pass each other.
Solid::Plan inset(const Solid::Plan& plan, double by) {
    std::size_t count = plan.size();
    double area = 0;
    for (std::size_t i = 0; i < count; ++i) {
        const auto &a = plan[i], &b = plan[(i + 1) % count];
        area += a.x * b.y - b.x * a.y;
    }
    // The sign of the area tells the direction of the outline, so that `inward` points inside for
    // either one.
    double side = area > 0 ? 1 : -1;
    auto inward = [&](Point a, Point b) {
        Point edge = b - a;
        double size = std::max(distance(a, b), 1e-9);
        return Point{-edge.y / size * side, edge.x / size * side};
    };
    Solid::Plan smaller;
    for (std::size_t i = 0; i < count; ++i) {
        Point here = plan[i];
        Point before = inward(plan[(i + count - 1) % count], here), after = inward(here, plan[(i + 1) % count]);
        Point both = before + after;
        // At a right angle the normals (0,1) and (1,0) add up to (1,1), the product is 1 and the
        // corner moves by `by` along both axes. On a straight line the sum is twice the normal,
        // the product 2, and the point again moves by `by`. The lower bound of 0.35 keeps very
        // sharp corners from shooting far away.
        double reach = by / std::max(both.x * before.x + both.y * before.y, 0.35);
        smaller.push_back(here + both * reach);
    }
    return smaller;
}

Solid::Ring raised(const Solid::Plan& plan, double z) {
    Solid::Ring ring;
    for (const auto& point : plan) ring.push_back({point.x, point.y, z});
    return ring;
}
}  // namespace

// Equal materials share one entry. New ones go to the end, so indices already stored in triangles
// stay valid.
int Solid::indexOf(const Material& material) {
    auto found = std::find(materials.begin(), materials.end(), material);
    if (found == materials.end()) found = materials.insert(found, material);
    return int(found - materials.begin());
}

// The longest side of the bounding box. It needs at least one triangle; without any, the starting
// values give a huge negative number.
double Solid::size() const {
    Vec low{1e9, 1e9, 1e9}, high{-1e9, -1e9, -1e9};
    for (const Triangle& triangle : triangles) {
        for (Vec corner : triangle.corners) {
            low = {std::min(low.x, corner.x), std::min(low.y, corner.y), std::min(low.z, corner.z)};
            high = {std::max(high.x, corner.x), std::max(high.y, corner.y), std::max(high.z, corner.z)};
        }
    }
    return std::max({high.x - low.x, high.y - low.y, high.z - low.z});
}

// Every ring needs as many points as the first one, with point i of one ring facing point i of the
// next. Each call makes one part. At least two rings are needed for a surface or a lid.
void Solid::stack(const std::vector<Ring>& rings, const Material& material, double smooth, bool firstCap,
                  bool lastCap) {
    int index = indexOf(material), part = _parts++;
    int rows = int(rings.size()) - 1, columns = int(rings[0].size());
    // Columns wrap around, so -1 means the last point and `columns` the first. Rows don't wrap.
    auto at = [&](int row, int column) { return rings[row][(column + columns) % columns]; };

    // One normal for each face, as long as the face is large: where faces share normals, small ones weigh less.
    std::vector<Vec> faces(std::size_t(rows) * columns);
    auto face = [&](int row, int column) { return faces[std::size_t(row) * columns + (column + columns) % columns]; };
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            Vec a = at(row, column), b = at(row + 1, column), nextA = at(row, column + 1),
                nextB = at(row + 1, column + 1);
            // The cross product of the diagonals is as long as twice the quad's area: a unit
            // square gives 2. Unlike the product of two edges, it still works where one edge has
            // shrunk to a point.
            faces[std::size_t(row) * columns + column] = cross(nextA - b, nextB - a);
        }
    }
    // The normal of one face at one of its corners. `smooth` is the cosine of the largest angle
    // that is still rounded off: with 0.5, the face takes the shared normal if that lies within
    // 60° of its own. Otherwise the edge stays sharp.
    auto normal = [&](int row, int column, int cornerRow, int cornerColumn) {
        Vec own = unit(face(row, column));
        if (smooth == 0) return own;
        Vec shared;
        // Up to four faces meet at a corner; the first and last ring have faces on one side only.
        // Lids aren't counted, so their rims stay crisp.
        for (int r = cornerRow - 1; r <= cornerRow; ++r) {
            if (r < 0 || r >= rows) continue;
            shared += face(r, cornerColumn - 1) + face(r, cornerColumn);
        }
        shared = unit(shared);
        return dot(shared, own) > smooth ? shared : own;
    };

    std::vector<Triangle> sides;
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            Vec a = at(row, column), b = at(row + 1, column), nextA = at(row, column + 1),
                nextB = at(row + 1, column + 1);
            Vec normalA = normal(row, column, row, column), normalB = normal(row, column, row + 1, column);
            Vec normalNextA = normal(row, column, row, column + 1);
            Vec normalNextB = normal(row, column, row + 1, column + 1);
            sides.push_back({{a, nextA, nextB}, {normalA, normalNextA, normalNextB}, index, part});
            sides.push_back({{a, nextB, b}, {normalA, normalNextB, normalB}, index, part});
        }
    }

    // Rings may run in either direction: the sign of the volume tells which side is outside.
    Vec center;
    // The lids are still missing here, and the volume of an open surface depends on the point it
    // is measured from. The middle of the shape gives a dependable sign.
    for (const Ring& ring : rings) center += middle(ring) * (1.0f / float(rings.size()));
    double volume = 0;
    for (const Triangle& t : sides) {
        volume += dot(t.corners[0] - center, cross(t.corners[1] - center, t.corners[2] - center));
    }
    if (volume < 0) {
        for (Triangle& t : sides) {
            // Swapping two corners reverses the winding. Their normals must move along with them,
            // and also change sign, since they came from the same inward faces.
            std::swap(t.corners[1], t.corners[2]);
            std::swap(t.normals[1], t.normals[2]);
            for (Vec& normal : t.normals) normal = normal * -1;
        }
    }

    auto close = [&](const Ring& ring, const Ring& next) {
        Vec out;
        // Adds up a fan of triangles from the first point. In a concave ring the reversed ones
        // cancel out, so the sum still stands on the ring's plane with the right sign.
        for (std::size_t i = 1; i + 1 < ring.size(); ++i) out += cross(ring[i] - ring[0], ring[i + 1] - ring[0]);
        // A ring that has shrunk to a point or a line has nothing to close.
        if (length(out) < 1e-7) return;
        out = unit(out);
        Vec away = middle(ring) - middle(next);
        // Two axes in the ring's plane, to flatten it for `triangulate`. The helper axis changes
        // when the ring faces nearly up or down, as the cross product with z would vanish there.
        Vec u = unit(std::fabs(out.z) < 0.9f ? cross(out, {0, 0, 1}) : cross(out, {1, 0, 0})), v = cross(out, u);
        Plan flat;
        for (Vec point : ring) flat.push_back({dot(point, u), dot(point, v)});
        // The lid must face away from the neighbouring ring, whichever way the points run.
        bool turned = dot(out, away) < 0;
        Vec facing = turned ? out * -1 : out;
        for (auto [a, b, c] : triangulate(flat)) {
            Triangle lid{{ring[a], ring[b], ring[c]}, {facing, facing, facing}, index, part};
            if (dot(cross(lid.corners[1] - lid.corners[0], lid.corners[2] - lid.corners[0]), facing) < 0) {
                std::swap(lid.corners[1], lid.corners[2]);
            }
            sides.push_back(lid);
        }
    };
    // Lids come after the volume test because they find their own outside; flipping them there
    // would turn them wrong.
    if (firstCap) close(rings.front(), rings[1]);
    if (lastCap) close(rings.back(), rings[rings.size() - 2]);

    for (const Triangle& t : sides) {
        Vec area = cross(t.corners[1] - t.corners[0], t.corners[2] - t.corners[0]);
        // Where a ring shrinks to a point, as at the tip of a cone, one triangle of each quad has
        // no area and is dropped.
        if (dot(area, area) > 1e-14f) triangles.push_back(t);
    }
}

// Stacks the outline from bottom to top, with an extra inset ring for each chamfer. From 0 to 10
// with an upper chamfer of 1, the rings lie at 0, 9 and 10. `roof` scales the top outline: 1 gives
// upright walls, 0.5 a top half as wide.
void Solid::prism(const Plan& plan, double z0, double z1, const Material& material, double chamfer, double lowerChamfer,
                  double roof) {
    std::vector<Ring> rings;
    if (lowerChamfer > 0) rings.push_back(raised(inset(plan, lowerChamfer), z0));
    rings.push_back(raised(plan, z0 + lowerChamfer));
    Plan top = plan;
    Point center{0, 0};
    // This is the average of the corners, not of the area, so the roof narrows toward the side
    // where corners crowd together.
    for (const Point& point : plan) center = {center.x + point.x / plan.size(), center.y + point.y / plan.size()};
    for (Point& point : top) point = (point - center) * roof + center;
    rings.push_back(raised(top, z1 - chamfer));
    if (chamfer > 0) rings.push_back(raised(inset(top, chamfer), z1));
    stack(rings, material);
}

void Solid::box(double x0, double x1, double y0, double y1, double z0, double z1, const Material& material,
                double chamfer, double roof) {
    // One chamfer cuts both the upright edges and the upper rim; the lower rim stays sharp.
    prism(rectangle(x0, x1, y0, y1, chamfer), z0, z1, material, chamfer, 0, roof);
}

void Solid::hull(const std::vector<Section>& sections, const Material& material) {
    std::vector<Ring> rings;
    for (const auto& [x, beam, low, high, cut, y] : sections) {
        // `beam` is half the width, and `cut` the share of the half width and half height taken
        // off each corner. With a beam of 4, heights 0 to 6 and a cut of 0.25, the deck spans 3 to
        // either side of y and the upright flanks run from 0.75 to 5.25.
        double side = cut * beam, edge = cut * (high - low) / 2;
        rings.push_back({{x, y - beam + side, high},
                         {x, y + beam - side, high},
                         {x, y + beam, high - edge},
                         {x, y + beam, low + edge},
                         {x, y + beam - side, low},
                         {x, y - beam + side, low},
                         {x, y - beam, low + edge},
                         {x, y - beam, high - edge}});
    }
    stack(rings, material);
}

void Solid::oval(const std::vector<Oval>& sections, const Material& material, int sides, double smooth) {
    std::vector<Ring> rings;
    for (const auto& [x, beam, z, up, down, y] : sections) {
        Ring ring;
        for (int i = 0; i < sides; ++i) {
            // The half step puts flat edges at top and bottom when the number of sides is even:
            // four sides have corners at 45°, 135°, 225° and 315°. `up` and `down` stretch the two
            // halves separately.
            double angle = (2 * i + 1) * pi / sides, rise = std::sin(angle);
            ring.push_back({x, y + beam * std::cos(angle), z + (rise > 0 ? up : down) * rise});
        }
        rings.push_back(ring);
    }
    stack(rings, material, smooth);
}

void Solid::lathe(Vec foot, Vec axis, const Profile& profile, const Material& material, int sides, double smooth,
                  bool caps) {
    // Half a step of turn makes a four-sided lathe on an upright axis stand with its faces, not
    // its corners, toward x and y.
    lathe(foot, axis, profile, material, sides, smooth, caps, pi / sides);
}

void Solid::lathe(Vec foot, Vec axis, const Profile& profile, const Material& material, int sides, double smooth,
                  bool caps, double turn) {
    // With a unit axis, the profile's distances are in the model's units, however long the given
    // axis is.
    axis = unit(axis);
    Vec u = unit(std::fabs(axis.z) < 0.9f ? cross(axis, {0, 0, 1}) : Vec{1, 0, 0}), v = cross(axis, u);
    std::vector<Ring> rings;
    for (const auto& [along, radius] : profile) {
        Ring ring;
        for (int i = 0; i < sides; ++i) {
            double angle = i * 2 * pi / sides + turn;
            ring.push_back(foot + axis * float(along) + u * float(std::cos(angle) * radius) +
                           v * float(std::sin(angle) * radius));
        }
        rings.push_back(ring);
    }
    stack(rings, material, smooth, caps, caps);
}

void Solid::ball(Vec center, double radius, const Material& material, int sides, int rows, double flat, double from) {
    Profile profile;
    // `from` is the height where the ball starts, as a share of the radius: -1 for a whole ball, 0
    // for a dome. Both limits stop just short of the poles, so the end rings keep a small radius.
    double low = std::asin(std::max(from, -0.999)), high = pi / 2 * 0.995;
    for (int i = 0; i < rows; ++i) {
        // Needs at least two rows, because of the division by `rows - 1`.
        double angle = low + (high - low) * i / (rows - 1);
        profile.push_back({std::sin(angle) * radius * flat, std::cos(angle) * radius});
    }
    lathe(center, {0, 0, 1}, profile, material, sides, 0.1);
}

void Solid::wing(const Chord& root, const Chord& tip, const Material& material, bool both, double edge) {
    for (double side : {1.0, -1.0}) {
        std::vector<Ring> rings;
        for (const auto& [front, back, y, z, thickness] : {root, tip}) {
            double length = front - back, half = thickness / 2;
            // `edge` is the share of the chord that slopes toward the front; the rear slope is 0.6
            // times as long. From front 10 to back 0 with an edge of 0.2, the full thickness runs
            // from 8 to 1.2.
            double fore = front - length * edge, aft = back + length * edge * 0.6;
            rings.push_back({{front, y * side, z},
                             {fore, y * side, z + half},
                             {aft, y * side, z + half},
                             {back, y * side, z},
                             {aft, y * side, z - half},
                             {fore, y * side, z - half}});
        }
        // The second wing is mirrored in y, which reverses its rings, but `stack` finds the
        // outside by itself. Each wing becomes a part of its own.
        stack(rings, material);
        if (!both) break;
    }
}

void Solid::tube(const std::vector<Vec>& points, const std::vector<double>& radii, const Material& material, int sides,
                 double smooth, double flat) {
    std::vector<Ring> rings;
    std::size_t last = points.size() - 1;
    for (std::size_t i = 0; i <= last; ++i) {
        // The direction at a point runs from its predecessor to its successor, so bends are shared
        // evenly; the ends use their only neighbour. Needs at least two points.
        Vec ahead = unit(points[std::min(i + 1, last)] - points[i > 0 ? i - 1 : 0]);
        Vec side = cross(ahead, {0, 0, 1});
        // A vertical stretch has no sideways direction of its own, so x stands in.
        side = length(side) > 1e-4f ? unit(side) : Vec{1, 0, 0};
        Vec up = cross(side, ahead);
        // A short list of radii repeats its last value, so a single radius is enough for the whole
        // tube. The list must not be empty.
        double radius = radii[std::min(i, radii.size() - 1)];
        Ring ring;
        for (int k = 0; k < sides; ++k) {
            double angle = k * 2 * pi / sides;
            ring.push_back(points[i] + side * float(std::cos(angle) * radius) +
                           up * float(std::sin(angle) * radius * flat));
        }
        rings.push_back(ring);
    }
    stack(rings, material, smooth);
}

void Solid::ring(Vec center, double radius, double thickness, const Material& material, int sides, double flat,
                 double from, double to, int sectionSides) {
    std::vector<Ring> rings;
    // One section more than `sides`, because `stack` doesn't connect the last ring with the first:
    // in a full circle the last section lies on the first.
    for (int i = 0; i <= sides; ++i) {
        double angle = from + (to - from) * i / sides;
        Ring section;
        for (int k = 0; k < sectionSides; ++k) {
            double turn = (2 * k + 1) * pi / sectionSides, out = radius + thickness * std::cos(turn);
            section.push_back(center +
                              Vec{out * std::cos(angle), out * std::sin(angle), thickness * flat * std::sin(turn)});
        }
        rings.push_back(section);
    }
    // Only an arc gets lids. In a full circle they would be hidden walls inside the ring; the
    // tolerance absorbs rounding of the angles.
    bool open = std::fabs(to - from - 2 * pi) > 1e-6;
    stack(rings, material, 0.5, open, open);
}

Solid::Place Solid::Place::turned(double angle, Vec move, double scale) {
    double c = std::cos(angle), s = std::sin(angle);
    return {move, {c, s, 0}, {-s, c, 0}, {0, 0, 1}, scale};
}

// `part` must be a different solid, since the loops append to the same kind of lists they read.
// The axes of `place` should be perpendicular unit vectors: normals are turned without being
// normalized again, and the paint rules undo the turn by projecting onto the axes.
void Solid::join(const Solid& part, const Place& place) {
    auto turned = [&](Vec v) { return place.ahead * v.x + place.right * v.y + place.up * v.z; };
    auto placed = [&](Vec v) { return turned(v) * float(place.scale) + place.move; };
    // A left-handed frame mirrors the part and so reverses the winding. Unlike in `stack`, the
    // normals only change places and keep their sign, because turning them has already mirrored
    // them correctly.
    bool mirrored = dot(cross(place.ahead, place.right), place.up) < 0;
    std::vector<int> indices;
    // Maps the part's material indices to the ones here. If the part has A and B and this solid
    // only B, then A is added as 1 and the map is 1, 0.
    for (const Material& material : part.materials) indices.push_back(indexOf(material));
    for (Triangle triangle : part.triangles) {
        for (Vec& corner : triangle.corners) corner = placed(corner);
        for (Vec& normal : triangle.normals) normal = turned(normal);
        if (mirrored) {
            std::swap(triangle.corners[1], triangle.corners[2]);
            std::swap(triangle.normals[1], triangle.normals[2]);
        }
        triangle.material = indices[triangle.material];
        triangle.part += _parts;
        triangles.push_back(triangle);
    }
    for (const auto& rule : part.paint) {  // the rules expect coordinates of the part's own space
        // The rule and the place are copied, so the part may be gone when the rule runs. The range
        // of part numbers keeps it off triangles that came from elsewhere.
        paint.push_back([rule, place, first = _parts, last = _parts + part._parts](Spot& spot) {
            if (spot.part < first || spot.part >= last) return;
            auto back = [&](Vec v) { return Vec{dot(v, place.ahead), dot(v, place.right), dot(v, place.up)}; };
            Spot own = spot;
            // Undoes `placed` in reverse order: move, scale, then turn. The scale must not be
            // zero.
            own.place = back((spot.place - place.move) * float(1 / place.scale));
            own.normal = back(spot.normal);
            rule(own);
            // Only these results go back; changes a rule makes to its place or normal are lost.
            spot.color = own.color;
            spot.glow = own.glow;
            spot.shine = own.shine;
        });
    }
    // Must follow the triangles and the paint rules, which both use the old count as their offset.
    _parts += part._parts;
    for (Flame flame : part.flames) {
        flame.place = placed(flame.place);
        flame.direction = turned(flame.direction);
        flame.length *= place.scale;
        flame.radius *= place.scale;
        flames.push_back(flame);
    }
}

// Runs counterclockwise if x0 < x1 and y0 < y1. A cut replaces each corner by two points: 10 by 6
// with a cut of 1 starts (1,0), (9,0), (10,1). The cut should stay below half the shorter side.
Solid::Plan rectangle(double x0, double x1, double y0, double y1, double cut) {
    if (cut <= 0) return {{x0, y0}, {x1, y0}, {x1, y1}, {x0, y1}};
    return {{x0 + cut, y0}, {x1 - cut, y0}, {x1, y0 + cut}, {x1, y1 - cut},
            {x1 - cut, y1}, {x0 + cut, y1}, {x0, y1 - cut}, {x0, y0 + cut}};
}

Solid::Plan polygon(int corners, double radius, double x, double y, double turn) {
    Solid::Plan plan;
    for (int i = 0; i < corners; ++i) {
        double angle = i * 2 * pi / corners + turn;
        plan.push_back({x + radius * std::cos(angle), y + radius * std::sin(angle)});
    }
    return plan;
}
