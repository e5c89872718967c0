/*
 * Draws a solid made of triangles as a lit sprite, seen from 30 degrees above the plane. A Model
 * holds what does not depend on the view: the solid and depth maps from many directions of the
 * sky. For each view a Rendering turns the triangles, maps the key light's shadow, finds the
 * nearest triangle at each sample and then lights, sums and softens the samples. The sky's maps
 * and the solid's rules use the solid's own coordinates, while the key light's map and the viewer
 * use turned ones, so a place must be converted before it passes from one to the other.
 */
#include "pack/solid/Renderer.h"

#include <cstdint>
#include <optional>

namespace {
constexpr float SEEN = 0.5f, LIFTED = 0.8660254f;  // sine and cosine of the viewing angle: 30 degrees above the plane
// x points right, y towards the viewer along the ground, z up. A place appears at height y * SEEN
// - z * LIFTED in the picture, counted downwards, and its product with TO_VIEWER is its depth: the
// larger, the nearer.
const Vec TO_VIEWER{0, LIFTED, SEEN};
// The lights are fixed to the picture and not to the solid, so they stay at the upper left and
// right whatever the heading.
const Vec TO_KEY = unit({-0.62, 0.22, 0.75});
const Vec TO_FILL = unit({0.80, -0.30, 0.25});
// Offsets of five samples in the shadow map, which give shadows soft edges.
constexpr float LOOKS[5][2] = {{-0.9f, -0.4f}, {0.4f, -0.9f}, {0.9f, 0.4f}, {-0.4f, 0.9f}, {0, 0}};
const Vec SKY_LIGHT{0.13, 0.18, 0.30};
const Vec GROUND_LIGHT{0.10, 0.10, 0.14};

// Calls put(index, depth, b1, b2) for every pixel whose middle lies in the triangle. b1 and b2 are the weights of the
// second and third corner.
template <class Put>
void fillTriangle(const float* x, const float* y, const float* depth, int width, int height, Put put) {
    // Twice the signed area. Dividing by it makes the weights positive inside the triangle
    // whichever way round its corners run. Triangles of almost no area are dropped, as the
    // division would blow up.
    float area = (x[1] - x[0]) * (y[2] - y[0]) - (x[2] - x[0]) * (y[1] - y[0]);
    if (std::fabs(area) < 1e-9f) return;
    float scale = 1 / area;
    // Picks the columns whose middles lie between the outermost corners: from 2.6 to 5.4 these are
    // 3 and 4, with middles at 3.5 and 4.5.
    int left = std::max(0, int(std::ceil(std::min({x[0], x[1], x[2]}) - 0.5f)));
    int right = std::min(width - 1, int(std::floor(std::max({x[0], x[1], x[2]}) - 0.5f)));
    int top = std::max(0, int(std::ceil(std::min({y[0], y[1], y[2]}) - 0.5f)));
    int bottom = std::min(height - 1, int(std::floor(std::max({y[0], y[1], y[2]}) - 0.5f)));
    // How much the weights change from one pixel to the next on the right.
    float step1 = (y[2] - y[0]) * scale, step2 = -(y[1] - y[0]) * scale;
    float rise1 = depth[1] - depth[0], rise2 = depth[2] - depth[0];
    for (int row = top; row <= bottom; ++row) {
        float py = row + 0.5f - y[0], px = left + 0.5f - x[0];
        float b1 = (px * (y[2] - y[0]) - (x[2] - x[0]) * py) * scale;
        float b2 = ((x[1] - x[0]) * py - px * (y[1] - y[0])) * scale;
        // Narrow the row to the part where all three weights are positive: long thin triangles then cost no more than
        // they cover.
        float from = 0, to = float(right - left);
        // Finds the step at which a weight crosses zero. A weight of -3 that gains 0.5 a pixel
        // gets there after 6; starting at 5 leaves a pixel of slack for rounding, and the test in
        // the loop below decides. A weight that stays negative empties the row.
        auto narrow = [&](float value, float step) {
            if (step > 0) from = std::max(from, -value / step - 1);
            if (step < 0) to = std::min(to, -value / step + 1);
            if (step == 0 && value < 0) to = -1;
        };
        narrow(b1, step1);
        narrow(b2, step2);
        narrow(1 - b1 - b2, -step1 - step2);
        // Both ends are limited before the cast, because a nearly flat slope can give a number too
        // large for an int. An empty row ends up with `first` behind `last`.
        int first = left + int(std::min(from, float(right - left + 1)));
        int last = left + int(std::floor(std::max(to, -1.0f)));
        b1 += step1 * (first - left);
        b2 += step2 * (first - left);
        for (int column = first; column <= last; ++column, b1 += step1, b2 += step2) {
            // Edges count as inside, so that a pixel on a shared edge is not lost by both
            // triangles. It may be offered twice; the callers' depth tests keep one.
            if (b1 >= 0 && b2 >= 0 && b1 + b2 <= 1) {
                put(std::size_t(row) * width + column, depth[0] + b1 * rise1 + b2 * rise2, b1, b2);
            }
        }
    }
}

// A number from 0 to 1 that looks random but depends only on the three inputs, so patterns stick
// to the surface from picture to picture. The arithmetic is unsigned, where overflow wraps around
// by definition.
float hash(int a, int b, int c) {
    std::uint32_t x = std::uint32_t(a) * 73856093u ^ std::uint32_t(b) * 19349663u ^ std::uint32_t(c) * 83492791u;
    x = (x ^ x >> 13) * 1274126177u;
    x = (x ^ x >> 16) * 2246822519u;
    return float(x >> 8 & 0xffff) / 65535.0f;
}
}  // namespace

// Smooth noise from 0 to 1: blends the hashes of the eight corners of the unit cube around p. The
// easing is flat at both ends, which hides the borders between cubes. Callers scale p to set the
// size of the spots: a factor of 0.11 makes cubes about 9 units wide.
float spotNoise(Vec p) {
    int i = int(std::floor(p.x)), j = int(std::floor(p.y)), k = int(std::floor(p.z));
    auto ease = [](float t) { return t * t * (3 - 2 * t); };
    float a = ease(p.x - i), b = ease(p.y - j), c = ease(p.z - k), sum = 0;
    for (int corner = 0; corner < 8; ++corner) {
        int right = corner & 1, down = corner >> 1 & 1, deep = corner >> 2;
        sum += (right ? a : 1 - a) * (down ? b : 1 - b) * (deep ? c : 1 - c) * hash(i + right, j + down, k + deep);
    }
    return sum;
}

namespace {
// Rows of plates, laid like bricks: the distance to the nearest line between them, and a number that differs from plate
// to plate.
struct Plate {
    float line;
    float own;
};
// Each row draws its own plate length, 0.7 to 1.6 times `width`, and its own shift, so joints do
// not line up. With a width of 10 and a hash of 0.5 the length is 11.5; u = 23 gives 2 + 4.5 =
// 6.5, the middle of column 6 and 5.75 from either side. `seed` changes the layout, `part` only
// the plates' own numbers.
Plate plateAt(float u, float v, float width, float height, int part, int seed) {
    float row = std::floor(v / height), shift = hash(int(row), 7, seed);
    float length = width * (0.7f + 0.9f * shift), along = u / length + shift * 9, column = std::floor(along);
    float toSide = std::min(along - column, 1 - along + column) * length;
    float toRow = std::min(v / height - row, 1 - v / height + row) * height;
    return {std::min(toSide, toRow), hash(int(row), int(column), part * 3 + seed)};
}

// Spreads the directions along a spiral that turns by the golden angle each time. Even steps in z
// cover equal areas of the sphere. With 10 directions z runs from 0.94 to -0.09: a few come from
// just below the horizon and reach slightly overhanging faces.
std::vector<DepthMap> makeSky(const Solid& solid, int directions, int mapSize) {
    std::vector<DepthMap> sky;
    sky.reserve(directions);
    for (int i = 0; i < directions; ++i) {
        double z = 1 - 1.15 * (i + 0.5) / directions, flat = std::sqrt(1 - z * z), turn = (i + 0.5) * 2.399963;
        sky.emplace_back(solid.triangles, Vec{flat * std::cos(turn), flat * std::sin(turn), z}, mapSize, solid.whole);
    }
    return sky;
}

// What is visible at a sample, before lighting.
struct Sample {
    // Larger is nearer, so the first surface found replaces this value.
    float depth = -1e9f;
    // -1 where no surface covers the sample. Its entry in the lit samples then means nothing, and
    // later steps check this first.
    int triangle = -1;
    float b1 = 0;
    float b2 = 0;
};

// A lit sample, with the values from which wearEdges() computes the edges.
struct Lit {
    Vec normal;
    Vec light;
    Vec glow;
    Vec edge;  // light that a worn edge would add here
    float wear = 0;
};
}  // namespace

// Looks at the triangles along `direction` without perspective and keeps the largest depth for
// each cell. A place much deeper than the stored value is in shadow. With `whole` set, places
// where it gives 0 or less count as holes.
DepthMap::DepthMap(const std::vector<Solid::Triangle>& triangles, Vec direction, int size,
                   const std::function<float(Vec)>& whole)
    : direction(direction), _size(size), _depths(std::size_t(size) * size, -1e9f) {
    // For directions near the vertical the cross product with z would be almost zero, so the x
    // axis takes its place.
    _right = unit(std::fabs(direction.z) < 0.95f ? cross(direction, {0, 0, 1}) : Vec{1, 0, 0});
    _up = cross(direction, _right);
    float left = 1e9f, right = -1e9f, top = 1e9f, bottom = -1e9f;
    for (const auto& triangle : triangles) {
        for (Vec corner : triangle.corners) {
            float x = dot(corner, _right), y = dot(corner, _up);
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = std::max(bottom, y);
        }
    }
    _left = left;
    _top = top;
    // Leaves two cells free on each side: a size of 100 and an extent of 48 give a scale of 2 and
    // coordinates from 2 to 98. The minimum keeps a solid without extent from dividing by zero.
    _scale = (size - 4) / std::max({right - left, bottom - top, 1e-6f});
    for (const auto& triangle : triangles) {
        float x[3], y[3], depth[3];
        const Vec* corners = triangle.corners;
        // In closed bodies only faces that point to the light can be nearest to it.
        if (!whole && dot(cross(corners[1] - corners[0], corners[2] - corners[0]), direction) <= 0) continue;
        for (int i = 0; i < 3; ++i) {
            x[i] = (dot(corners[i], _right) - _left) * _scale + 2;
            y[i] = (dot(corners[i], _up) - _top) * _scale + 2;
            depth[i] = dot(corners[i], direction);
        }
        fillTriangle(x, y, depth, size, size, [&](std::size_t index, float d, float b1, float b2) {
            if (d <= _depths[index]) return;
            // A hole must not store a depth, or it would cast a shadow like solid metal.
            if (whole && whole(corners[0] * (1 - b1 - b2) + corners[1] * b1 + corners[2] * b2) <= 0) return;
            _depths[index] = d;
        });
    }
}

// Members are set up in the order of their declaration, so `solid` has to be declared before
// `size` and `sky`. Both read this->solid, because the parameter has been moved from by then.
Model::Model(Solid solid, int skyDirections, int mapSize)
    : solid(std::move(solid)), size(this->solid.size()), sky(makeSky(this->solid, skyDirections, mapSize)) {}

namespace {
// One picture of one view. The constructor finds what is visible and sprite() lights it and gives
// the picture away, so each object serves for a single call. Model and view are held by reference
// and must outlive it.
class Rendering {
public:
    Rendering(const Model& model, const View& view);
    Sprite sprite();

private:
    // From the solid's own coordinates to those of the picture: a quarter turn takes (1, 0, 0) to
    // (0, 1, 0). Heights stay as they are. turnedBack() is the inverse.
    Vec turned(Vec v) const { return {v.x * _cos - v.y * _sin, v.x * _sin + v.y * _cos, v.z}; }
    Vec turnedBack(Vec v) const { return {v.x * _cos + v.y * _sin, v.y * _cos - v.x * _sin, v.z}; }
    void measure();
    void rasterise();
    // Values that change so slowly over a face that one computation per pixel is enough, whatever the number of
    // samples.
    struct Slow {
        int triangle = -1;
        float sky = 0;
        float dirt = 0;
    };
    void shadeAll();
    Lit shade(const Sample& sample, std::vector<Slow>& known) const;
    void addPlates(Spot& spot, Vec face, float dirt) const;
    void burn(Spot& spot, bool within) const;
    Lit light(const Spot& spot, float sky) const;
    float skyAt(Vec place, Vec normal) const;
    void wearEdges();
    void castShadow();
    void addFlames(std::vector<Vec>& glow) const;

    const Model& _model;
    const Solid& _solid;
    const View& _view;
    // _scale is samples per unit of the solid. _bias, 1.2 percent of the solid's size, is the
    // distance by which shadow tests are eased, so that a surface does not shadow itself.
    const float _cos, _sin, _scale, _bias;
    std::vector<Solid::Triangle> _turned;  // the solid's triangles, turned to the heading
    std::vector<float> _skyStrength;       // for each direction: more light comes from the upper left
    // Both vectors have one entry per sample, row by row, under the same index.
    std::vector<Sample> _samples;
    std::vector<Lit> _lit;
    std::optional<DepthMap> _shadow;
    float _left = 0, _top = 0;     // upper left corner of the sampled area, in samples
    int _width = 0, _height = 0;   // size of the sampled area, in samples
    int _insetX = 0, _insetY = 0;  // position of the sampled area in the picture, in pixels
    Sprite _picture;
};

// The order matters: the shadow map and measure() need the turned triangles, and rasterise() needs
// the size and corner that measure() finds.
Rendering::Rendering(const Model& model, const View& view)
    : _model(model),
      _solid(model.solid),
      _view(view),
      _cos(float(std::cos(view.heading))),
      _sin(float(std::sin(view.heading))),
      _scale(float(view.scale * view.samples)),
      _bias(float(0.012 * model.size)),
      _turned(model.solid.triangles) {
    for (auto& triangle : _turned) {
        for (Vec& corner : triangle.corners) corner = turned(corner);
    }
    for (const DepthMap& map : model.sky) {
        // The maps belong to the solid, so their directions turn with it, while the strength is
        // judged in the picture. Straight from above it is 0.55 + 0.9 * 0.65, about 1.14.
        Vec from = turned(map.direction);
        _skyStrength.push_back(0.55f + 0.9f * std::max(0.0f, -from.x * 0.5f - from.y * 0.25f + from.z * 0.65f));
    }
    // Cells grow with the size of the solid in samples: 200 samples give 290 cells. The limit of
    // 1400 bounds memory and time for large pictures.
    int shadowSize = int(std::min(1400.0, model.size * view.scale * view.samples * 1.25 + 40));
    std::function<float(Vec)> whole;
    // The map asks about turned places, but the solid answers for its own. For closed bodies
    // `whole` stays empty, which lets DepthMap skip faces that point away.
    if (_solid.whole) whole = [this](Vec place) { return _solid.whole(turnedBack(place)); };
    _shadow.emplace(_turned, TO_KEY, shadowSize, whole);
    measure();
    rasterise();
}

// Finds the area to sample (where the solid is visible) and the size of the picture, which also holds shadows and
// halos.
void Rendering::measure() {
    struct Extent {
        float left = 1e9f, right = -1e9f, top = 1e9f, bottom = -1e9f;
        void include(float x, float y, float around = 0) {
            left = std::min(left, x - around);
            right = std::max(right, x + around);
            top = std::min(top, y - around);
            bottom = std::max(bottom, y + around);
        }
    };
    // Align to whole pixels from the origin: a turning ship would tremble otherwise.
    Vec center = turned(_view.center);
    float samples = float(_view.samples);
    auto x = [&](Vec place) { return (place.x - center.x) * _scale / samples; };
    auto y = [&](Vec place) {
        return ((place.y - center.y) * SEEN - (place.z - center.z) * LIFTED) * _scale / samples;
    };
    Extent body;
    for (const auto& triangle : _turned) {
        for (Vec corner : triangle.corners) body.include(x(corner), y(corner));
    }
    for (const auto& flame : _solid.flames) {
        // Two circles bound a flame: three radii around its start and 0.3 radii around a point at
        // nine tenths of its length. Beyond that it is too faint to need room.
        for (float way : {0.0f, 0.9f}) {
            Vec place = turned(flame.place + flame.direction * (float(flame.length) * way));
            body.include(x(place), y(place), float(flame.radius * _view.scale) * 3 * (1 - way));
        }
    }
    Extent all = body;
    for (std::size_t i = 0; _view.shadow > 0 && i < _turned.size(); ++i) {
        for (Vec corner : _turned[i].corners) {
            // Slides the corner along the key light down to the ground. From a height of 75 it
            // moves 62 to the right and 22 back.
            Vec shadow = corner - TO_KEY * (corner.z / TO_KEY.z);
            all.include(x(shadow), y(shadow));
        }
    }

    // One pixel of border on each side gives wearEdges() neighbours to look at. Width and height
    // come out as multiples of the samples per pixel, on which shadeAll() relies.
    int left = int(std::floor(body.left)) - 1, top = int(std::floor(body.top)) - 1;
    _width = (int(std::ceil(body.right)) + 1 - left) * _view.samples;
    _height = (int(std::ceil(body.bottom)) + 1 - top) * _view.samples;
    // Adds the centre back in, so that rasterise() can subtract these from absolute coordinates.
    _left = left * samples + center.x * _scale;
    _top = top * samples + (center.y * SEEN - center.z * LIFTED) * _scale;

    int margin = _view.margin, pictureLeft = int(std::floor(all.left)) - margin;
    int pictureTop = int(std::floor(all.top)) - margin;
    // Pixel positions count from the view's centre, so the negated corner puts the sprite's origin
    // there.
    _picture = Sprite(int(std::ceil(all.right)) + margin - pictureLeft,
                      int(std::ceil(all.bottom)) + margin - pictureTop, -pictureLeft, -pictureTop);
    _insetX = left - pictureLeft;
    _insetY = top - pictureTop;
}

// Keeps only the nearest triangle for each sample. Lighting comes later and so is spent on visible
// surfaces alone.
void Rendering::rasterise() {
    _samples.resize(std::size_t(_width) * _height);
    for (std::size_t t = 0; t < _turned.size(); ++t) {
        const Vec* corners = _turned[t].corners;
        // Faces that point away are visible only through the holes of wrecks.
        bool away = dot(cross(corners[1] - corners[0], corners[2] - corners[0]), TO_VIEWER) <= 0;
        if (away && !_solid.whole) continue;
        float x[3], y[3], depth[3];
        for (int i = 0; i < 3; ++i) {
            x[i] = corners[i].x * _scale - _left;
            y[i] = (corners[i].y * SEEN - corners[i].z * LIFTED) * _scale - _top;
            // Depth is in samples like x and y, which the fixed limits in wearEdges() depend on.
            depth[i] = dot(corners[i], TO_VIEWER) * _scale;
        }
        // The unturned triangle with the same index, since holes are defined in the solid's own
        // coordinates.
        const Vec* places = _solid.triangles[t].corners;
        fillTriangle(x, y, depth, _width, _height, [&](std::size_t index, float d, float b1, float b2) {
            Sample& sample = _samples[index];
            if (d <= sample.depth) return;
            if (_solid.whole && _solid.whole(places[0] * (1 - b1 - b2) + places[1] * b1 + places[2] * b2) <= 0) return;
            sample = {d, int(t), b1, b2};
        });
    }
}

// The share of the sky's light that reaches a point.
float Rendering::skyAt(Vec place, Vec normal) const {
    // Place and normal are in the solid's own coordinates. Directions that the normal faces more
    // count for more. The open share darkens corners once more: with half of the sky hidden the
    // extra factor is 0.35 + 0.325 = 0.675. If no direction faces the normal, the result is 0, and
    // the small minimum prevents 0 / 0.
    float light = 0, open = 0, all = 0;
    for (std::size_t i = 0; i < _model.sky.size(); ++i) {
        const DepthMap& map = _model.sky[i];
        float facing = dot(normal, map.direction);
        if (facing <= 0) continue;
        all += facing;
        if (!map.reaches(place, _bias)) continue;
        open += facing;
        light += facing * _skyStrength[i];
    }
    return light * 2.6f / float(_model.sky.size()) * (0.35f + 0.65f * open / std::max(all, 1e-5f)) * 1.25f;
}

Lit Rendering::shade(const Sample& sample, std::vector<Slow>& known) const {
    const Solid::Triangle& triangle = _solid.triangles[sample.triangle];
    const Material& material = _solid.materials[triangle.material];
    float b0 = 1 - sample.b1 - sample.b2;
    auto blend = [&](const Vec* v) { return v[0] * b0 + v[1] * sample.b1 + v[2] * sample.b2; };
    Vec place = blend(triangle.corners), normal = unit(blend(triangle.normals));
    Vec face = unit(cross(triangle.corners[1] - triangle.corners[0], triangle.corners[2] - triangle.corners[0]));
    bool within = dot(turned(face), TO_VIEWER) < 0;  // an inner side, which only wrecks show
    if (within) normal = normal * -1;

    // Looks for this face among those already met in the pixel. With 4 by 4 samples on one face,
    // the costly walk through the sky's maps happens once instead of 16 times.
    auto slow = std::find_if(known.begin(), known.end(), [&](const Slow& s) { return s.triangle == sample.triangle; });
    if (slow == known.end()) {
        Slow fresh{sample.triangle, skyAt(place + normal * (_bias * 0.6f), normal)};
        // Large and small spots, weighted to stay within 0 to 1. Materials without plates skip
        // this, as addPlates() would not read it.
        if (material.plates > 0) fresh.dirt = spotNoise(place * 0.11f) * 0.6f + spotNoise(place * 0.33f) * 0.4f;
        slow = known.insert(known.end(), fresh);
    }

    Spot spot{place, normal, material, triangle.part, material.color, material.glow, material.shine};
    // Each step works on the result of the one before: paint rules see the plates and may cover
    // them, and burning blackens paint and plates alike. burn() calls `whole` and so may run only
    // where it is set.
    addPlates(spot, face, slow->dirt);
    for (const auto& rule : _solid.paint) rule(spot);
    if (_solid.whole) burn(spot, within);
    return light(spot, slow->sky);
}

// Draws plates, their lines, and windows. They lie in the plane of the face, so both sides of a hull look alike.
void Rendering::addPlates(Spot& spot, Vec face, float dirt) const {
    const Material& material = spot.material;
    Vec place = spot.place;
    float ax = std::fabs(face.x), ay = std::fabs(face.y), az = std::fabs(face.z);
    // Level faces take the pattern from x and y, upright ones from z and whichever of x and y runs
    // along them. The absolute value mirrors the pattern: y = 12 and y = -12 both give 62.
    float u = az > 0.55f || ay > ax ? place.x : place.y, v = std::fabs(az > 0.55f ? place.y : place.z) + 50;
    if (material.plates > 0) {
        // Dividing by the scale keeps lines equally thin in pixels at any size. A line is full up
        // to half this width from its middle and gone at one and a half.
        float width = 0.3f / float(_view.scale), size = material.plateSize;
        Plate plate = plateAt(u, v, size * 1.5f, size * 0.8f, spot.part, 1);
        Plate small = plateAt(u, v, size * 0.62f, size * 0.4f, spot.part, 5);
        bool divided = plate.own > 0.5f;
        float line = std::clamp(1.5f - plate.line / width, 0.0f, 1.0f);
        // About half of the large plates are divided into small ones, whose lines are fainter.
        if (divided) line = std::max(line, 0.6f * std::clamp(1.5f - small.line / (width * 0.8f), 0.0f, 1.0f));
        float tone = (plate.own - 0.5f) * 0.42f + (divided ? (small.own - 0.5f) * 0.26f : 0);
        // Three factors: the plate's own tone, its line and the dirt. In the middle of a line with
        // `plates` at 1, only 38 percent of the colour remains.
        spot.color = spot.color * ((1 + material.plates * tone) * (1 - 0.62f * material.plates * line) *
                                   (1 - 0.4f * material.plates * (dirt - 0.35f)));
    }
    // Window sizes are divisors here, so a material with a lit share above 0 needs sizes above 0.
    if (material.windowsLit > 0 && az < 0.6f) {
        float across = u / material.windowWidth, up = place.z / material.windowHeight;
        float column = std::floor(across), row = std::floor(up);
        // A pane fills the middle 60 percent of its cell's width and 44 percent of its height.
        bool pane = std::fabs(across - column - 0.5f) < 0.30f && std::fabs(up - row - 0.5f) < 0.22f;
        // One hash decides whether the window is lit, another sets its brightness from 0.5 to 1.5,
        // so the two do not go together.
        if (pane && hash(int(column), int(row), spot.part + 17) < material.windowsLit) {
            spot.glow += material.windows * (0.5f + hash(int(column), int(row), spot.part));
        }
    }
}

// Blackens wrecks towards their torn edges, which still glow.
void Rendering::burn(Spot& spot, bool within) const {
    // `edge` is 0 at the tear and grows into the body; from 9 on the surface is untouched. At 4.5
    // `burnt` is 0.5: an outer side keeps 56 percent of its colour and a quarter of its glow.
    float edge = _solid.whole(spot.place), burnt = std::clamp(edge / 9, 0.0f, 1.0f);
    spot.color = spot.color * (within ? 0.16f : 0.12f + 0.88f * burnt);
    spot.glow = within ? Vec{} : spot.glow * (burnt * burnt);
    spot.shine *= burnt;
    // Embers appear where the noise exceeds 0.55 and are full from 0.8. They reach 1.3 units from
    // the tear, in patches rather than as an even rim.
    float embers = std::clamp(spotNoise(spot.place * 0.17f) * 4 - 2.2f, 0.0f, 1.0f);
    spot.glow += Vec{1.9, 0.52, 0.08} * (std::clamp(1 - edge / 1.3f, 0.0f, 1.0f) * embers);
}

Lit Rendering::light(const Spot& spot, float sky) const {
    Vec normal = turned(spot.normal);
    Vec above = turned(spot.place) + normal * (_bias * 0.5f);
    float sun = 0;
    // Each of the five looks that reaches the light adds a fifth. The place is lifted off the
    // surface first, against shadows from the surface itself.
    for (const auto& [x, y] : LOOKS) sun += _shadow->reaches(above, _bias * 0.7f, x * 1.6f, y * 1.6f) ? 0.2f : 0;

    static const Vec between = unit(TO_KEY + TO_VIEWER);
    Vec key = _view.key * float(_view.light), fill = _view.fill * float(_view.light);
    // Only the key light is held back by shadows; the fill light reaches every face turned to it.
    float keyed = std::max(0.0f, dot(normal, TO_KEY)) * sun, filled = std::max(0.0f, dot(normal, TO_FILL));
    float grazing = 1 - std::clamp(dot(normal, TO_VIEWER), 0.0f, 1.0f), rim = grazing * grazing * grazing;
    float shine = 0, gloss = spot.material.gloss;
    // Without this test a face turned away from the key light could still show a highlight.
    if (keyed > 0 && spot.shine > 0) {
        // The factor makes narrow highlights brighter: a gloss of 24 gives 1.33, one of 90 gives
        // 4.08.
        shine = std::pow(std::clamp(dot(normal, between), 0.0f, 1.0f), gloss) * (gloss + 8) / 24 * spot.shine * sun;
    }
    // Light from the ground: 0.4 on faces that look up, 1.7 on those that look down.
    float below = std::clamp(0.5f - normal.z * 0.5f, 0.0f, 1.0f) * 1.3f + 0.4f;
    Vec matt = key * (keyed * 0.62f) + SKY_LIGHT * sky + GROUND_LIGHT * below + fill * (filled * 0.35f);
    Vec reflected = key * shine + fill * (rim * (0.25f + filled) * 0.8f * (0.25f + spot.shine));
    if (spot.material.metal) reflected = reflected * spot.color * 1.6f;

    Lit lit;
    lit.normal = normal;
    lit.light = spot.color * matt + reflected;
    lit.glow = spot.glow;
    lit.wear = spot.material.edges;
    float caught = std::clamp(dot(normal, TO_KEY) * 0.6f + 0.4f, 0.0f, 1.0f) * (0.35f + 0.65f * sun);
    // Worked out here, while colour and shadow are at hand. wearEdges() adds it only where it
    // finds an edge.
    lit.edge = (spot.color * 0.6f + Vec{0.1, 0.1, 0.1}) * key * ((0.12f + 0.55f * caught) * lit.wear * 0.42f);
    return lit;
}

// Brightens convex edges. Darkens inner edges, and surfaces next to something nearer to the viewer.
void Rendering::wearEdges() {
    std::vector<float> bright(_samples.size()), dark(_samples.size());
    // Half of the eight neighbours are enough: each pair is met once, and both samples are marked.
    static constexpr int NEIGHBOURS[4][2] = {{1, 0}, {0, 1}, {1, 1}, {-1, 1}};
    for (int y = 0; y + 1 < _height; ++y) {
        for (int x = 1; x + 1 < _width; ++x) {
            std::size_t a = std::size_t(y) * _width + x;
            if (_samples[a].triangle < 0) continue;
            for (const auto& [dx, dy] : NEIGHBOURS) {
                std::size_t b = a + std::size_t(dy) * _width + dx;
                if (_samples[b].triangle < 0) continue;
                float nearer = _samples[b].depth - _samples[a].depth;
                // Up to 7 samples of depth apart, two neighbours pass for one bent surface; beyond
                // that, one lies in front of the other.
                if (std::fabs(nearer) < 7) {
                    // The way from one sample to the other in space, rebuilt from the step in the
                    // picture and the difference in depth. If the normals spread apart along it,
                    // the edge is convex.
                    Vec way{double(dx), dy * SEEN + nearer * LIFTED, -dy * LIFTED + nearer * SEEN};
                    // Reaches 1 where the normals differ by about 57 degrees, so right angles
                    // count in full.
                    float bend = std::min(1.0f, (1 - dot(_lit[a].normal, _lit[b].normal)) * 2.2f);
                    auto& worn = dot(_lit[b].normal - _lit[a].normal, way) > 0 ? bright : dark;
                    worn[a] = std::max(worn[a], bend);
                    worn[b] = std::max(worn[b], bend);
                } else {
                    // Only the farther sample darkens. A gap of 13 gives 0.4, and from 26 on it
                    // stays at 0.8.
                    std::size_t behind = nearer > 0 ? a : b;
                    dark[behind] = std::max(dark[behind], std::min(1.0f, std::fabs(nearer) / 26) * 0.8f);
                }
            }
        }
    }
    // Applied after all pairs are compared, since each sample keeps the strongest mark from any
    // neighbour.
    for (std::size_t i = 0; i < _samples.size(); ++i) {
        Lit& lit = _lit[i];
        lit.light = lit.light * (1 - 0.45f * dark[i] * lit.wear) + lit.edge * bright[i];
    }
}

// Goes from each pixel back to the ground below it and asks the depth maps what stands in the way.
// The alpha of the solid must already be in the picture, because the shadow fills only the part
// left bare.
void Rendering::castShadow() {
    int samples = _view.samples;
    float all = 0;
    for (const DepthMap& map : _model.sky) all += std::max(0.0f, map.direction.z);
    for (int y = 0; y < _picture.height(); ++y) {
        for (int x = 0; x < _picture.width(); ++x) {
            float bare = 1 - _picture.at(x, y).alpha;
            if (bare < 0.01f) continue;
            float sx = (x - _insetX + 0.5f) * samples + _left, sy = (y - _insetY + 0.5f) * samples + _top;
            // Undoes the projection at height 0, where depth along the ground appears halved. The
            // key light's map takes the turned place, the sky's maps the solid's own.
            Vec ground{sx / _scale, sy / _scale / SEEN, 0}, place = turnedBack(ground);
            float hidden = 0, closed = 0;
            for (const auto& [dx, dy] : LOOKS) {
                hidden += _shadow->reaches(ground, _bias * 0.3f, dx * 2.5f, dy * 2.5f) ? 0 : 0.2f;
            }
            for (const DepthMap& map : _model.sky) {
                if (map.direction.z > 0.05f && !map.reaches(place, _bias * 0.3f)) closed += map.direction.z;
            }
            // The shadow is laid over colours that are gamma-encoded: half the light is far more than half the value
            // there.
            float light = (1 - 0.62f * hidden) * (1 - std::min(closed / all * 1.25f, 0.85f));
            constexpr float SOFT = 18;  // pixels over which the shadow fades out
            // The shadow ends at a set distance to either side of the origin and at the back edges
            // of the foundation. Outside, `room` is negative and becomes 0.
            double beside = _view.shadow - std::abs(x + 0.5 - _picture.originX);
            double behind = (std::min(place.x, place.y) + _view.foundation) * _view.scale;
            float room = float(std::min(beside, behind)) / SOFT;
            // Full shadow from the key light alone leaves 0.38 of the light, which is 0.64 when
            // encoded, and so an alpha of 0.36.
            float alpha = (1 - std::pow(light, 1 / 2.2f)) * std::clamp(room, 0.0f, 1.0f);
            // Leave out the faintest shadows: they would only make the picture larger.
            _picture.at(x, y).alpha += std::max(0.0f, (alpha - 0.05f) / 0.95f) * bare;
        }
    }
}

// Strings 22 soft dots along each flame, shrinking and fading towards the tip.
void Rendering::addFlames(std::vector<Vec>& glow) const {
    for (const auto& flame : _solid.flames) {
        for (int i = 0; i < 22; ++i) {
            float along = i / 21.0f, rest = 1 - along;
            Vec place = turned(flame.place + flame.direction * float(flame.length * along));
            float radius = std::max(float(flame.radius) * std::pow(rest, 0.75f) * _scale, 0.8f);
            float centerX = place.x * _scale - _left;
            float centerY = (place.y * SEEN - place.z * LIFTED) * _scale - _top, depth = dot(place, TO_VIEWER) * _scale;
            // The second factor weakens dots that overlap, so that brightness hardly depends on
            // scale. Dots 2 samples apart with a radius of 10 count 2 / 5.5 = 0.36.
            float strength = std::pow(rest, 1.1f) *
                             std::min(1.0f, float(flame.length) * _scale / 22 / std::max(radius * 0.55f, 1e-3f));
            float hot = std::pow(rest, 3.2f) * 0.10f;
            Vec color = (flame.color * 0.30f + Vec{hot, hot, hot}) * strength;
            for (int y = std::max(0, int(centerY - radius * 3)); y < std::min(_height, int(centerY + radius * 3 + 1));
                 ++y) {
                for (int x = std::max(0, int(centerX - radius * 3));
                     x < std::min(_width, int(centerX + radius * 3 + 1)); ++x) {
                    std::size_t index = std::size_t(y) * _width + x;
                    // Hides the flame behind surfaces that are more than half a radius nearer.
                    // Empty samples have a depth far below any flame and let it show.
                    if (_samples[index].depth >= depth + radius * 0.5f) continue;
                    float dx = x - centerX, dy = y - centerY;
                    glow[index] += color * std::exp(-(dx * dx + dy * dy) / (radius * radius * 0.9f));
                }
            }
        }
    }
}

// Goes through the samples pixel by pixel and not row by row, because `known` holds values for one
// pixel only. With 3 samples a side, i = 5 is row 1, column 2.
void Rendering::shadeAll() {
    _lit.resize(_samples.size());
    std::vector<Slow> known;
    int samples = _view.samples;
    for (int y = 0; y < _height; y += samples) {
        for (int x = 0; x < _width; x += samples) {
            known.clear();
            for (int i = 0; i < samples * samples; ++i) {
                std::size_t index = std::size_t(y + i / samples) * _width + x + i % samples;
                if (_samples[index].triangle >= 0) _lit[index] = shade(_samples[index], known);
            }
        }
    }
}

// Averages the samples into pixels. Edges need all samples lit, the shadow needs the finished
// alpha, and the halos need the summed glow, which sets the order here.
Sprite Rendering::sprite() {
    shadeAll();
    wearEdges();

    int samples = _view.samples;
    Sprite& sprite = _picture;
    float share = 1.0f / float(samples * samples);
    std::vector<Vec> flames;
    if (!_solid.flames.empty()) {
        flames.resize(_samples.size());
        addFlames(flames);
    }
    std::vector<float> glow(std::size_t(sprite.width()) * sprite.height() * 3);
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            std::size_t index = std::size_t(y) * _width + x;
            Sprite::Pixel& pixel = sprite.at(x / samples + _insetX, y / samples + _insetY);
            Vec shining;
            if (_samples[index].triangle >= 0) {
                pixel.light += (_lit[index].light + _lit[index].glow) * share;
                // Alpha is the covered share: 12 of 16 samples give 0.75. Flames add light without
                // alpha and so cover nothing behind them.
                pixel.alpha += share;
                shining = _lit[index].glow;
            }
            if (!flames.empty()) {
                pixel.light += flames[index] * share;
                shining += flames[index];
            }
            float* sum = &glow[(std::size_t(y / samples + _insetY) * sprite.width() + x / samples + _insetX) * 3];
            sum[0] += shining.x * share;
            sum[1] += shining.y * share;
            sum[2] += shining.z * share;
        }
    }
    if (_view.shadow > 0) castShadow();

    // Three halos. Each blurs the one before it further.
    static constexpr float DEVIATIONS[3] = {1.2f, 2.97f, 5.66f}, STRENGTHS[3] = {0.40f, 0.38f, 0.20f};
    // The same buffer is blurred again each time. Deviations add up as squares, so the halos have
    // about 1.2, 3.2 and 6.5 pixels in all.
    for (int halo = 0; halo < 3; ++halo) {
        soften(glow, sprite.width(), sprite.height(), 3, DEVIATIONS[halo]);
        float strength = STRENGTHS[halo] * float(_view.glow);
        for (int y = 0; y < sprite.height(); ++y) {
            for (int x = 0; x < sprite.width(); ++x) {
                const float* light = &glow[(std::size_t(y) * sprite.width() + x) * 3];
                sprite.at(x, y).light += Vec{light[0], light[1], light[2]} * strength;
            }
        }
    }
    // A member is not moved on return by itself; without this the whole picture would be copied.
    return std::move(_picture);
}
}  // namespace

// Leaves the model as it is, so one model can serve any number of headings and scales.
Sprite render(const Model& model, const View& view) {
    return Rendering(model, view).sprite();
}
