#pragma once
#include <functional>
#include <vector>

#include "pack/solid/Solid.h"
#include "pack/solid/Sprite.h"

// A map of depths along one direction: tells whether light from that direction reaches a point.
class DepthMap {
public:
    DepthMap(const std::vector<Solid::Triangle>& triangles, Vec direction, int size,
             const std::function<float(Vec)>& whole = nullptr);
    const Vec direction;
    // `bias` keeps a surface from shading itself. The offsets are in pixels of the map.
    bool reaches(Vec place, float bias, float offsetX = 0, float offsetY = 0) const {
        int x = std::clamp(int((dot(place, _right) - _left) * _scale + 2 + offsetX), 0, _size - 1);
        int y = std::clamp(int((dot(place, _up) - _top) * _scale + 2 + offsetY), 0, _size - 1);
        return _depths[std::size_t(y) * _size + x] <= dot(place, direction) + bias;
    }

private:
    Vec _right, _up;
    float _left, _top, _scale;
    int _size;
    std::vector<float> _depths;
};

// A solid with the depth maps of its skylight, which don't depend on the heading. Several threads may render the same
// model.
class Model {
public:
    explicit Model(Solid solid, int skyDirections = 36, int mapSize = 160);
    const Solid solid;
    const double size;
    const std::vector<DepthMap> sky;
};

struct View {
    double heading = 0;  // clockwise, in radians; buildings stand at 45°, icons at 36°
    double scale = 1;    // pixels per unit of the model
    Vec center;          // the point of the model that becomes the sprite's origin
    int samples = 3;     // samples per pixel, in each direction
    int margin = 22;     // empty pixels around the model and its shadow, as room for the halo
    double glow = 1;
    double light = 1;
    Vec key{1.75, 1.62, 1.42};  // light from the upper left, which casts shadows
    Vec fill{0.35, 0.55, 1.0};  // light from behind on the right
    // how many pixels to the left and right of the origin the shadow on the ground (z = 0) may reach; 0 for no shadow
    double shadow = 0;
    // half the width of the model's foundation: no shadow falls behind it, where the ground may end
    double foundation = 0;
};

Sprite render(const Model& model, const View& view);

// Smooth noise over the model's space, 0 to 1, about one hill per unit. For paint rules.
float spotNoise(Vec place);
