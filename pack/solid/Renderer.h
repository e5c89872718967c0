#pragma once
#include <functional>
#include <vector>

#include "pack/solid/Solid.h"
#include "pack/solid/Sprite.h"

// How far a direction sees before something stands in the way: a map of depths along it.
class DepthMap {
public:
    DepthMap(const std::vector<Solid::Triangle>& triangles, Vec direction, int size,
             const std::function<float(Vec)>& whole = nullptr);
    const Vec direction;
    // `bias` keeps a surface from shading itself; the offset is in pixels of the map.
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

// What is drawn: a solid with what it hides of its own sky, which doesn't depend on the heading. Any number of threads
// may render one model.
class Model {
public:
    explicit Model(Solid solid, int skyDirections = 36, int mapSize = 160);
    const Solid solid;
    const double size;
    const std::vector<DepthMap> sky;
};

struct View {
    double heading = 0;  // clockwise, in radians; buildings stand at 45°, icons at 36°
    double scale = 1;    // pixels a unit
    Vec center;          // the point of the model that becomes the sprite's origin
    int samples = 3;     // a pixel and direction
    int margin = 22;     // clear pixels around, room for the halo
    double glow = 1;
    double light = 1;
    Vec key{1.75, 1.62, 1.42};  // from the upper left, with shadows
    Vec fill{0.35, 0.55, 1.0};  // from behind on the right
    double shadow = 0;          // onto the ground at z = 0, as black alpha: how many pixels to either side it may reach
};

Sprite render(const Model& model, const View& view);

// Smooth noise over the model's space, 0 to 1, one hill a unit. For paint rules.
float spotNoise(Vec place);
