#pragma once
#include <vector>

#include "base/Geometry.h"
#include "base/Object.h"

// Where an entity is in the world, which way it faces, and in which order it is drawn. Linked entities move and turn
// with this one.
class Position : public Object {
public:
    ~Position() override;
    void init(double x, double y, double rotation = 0, int layer = 10);
    void destroy() override { unlink(); }

    double x() const { return _x; }
    double y() const { return _y; }
    Point point() const { return {_x, _y}; }
    void move(double x, double y);
    void move(Point place) { move(place.x, place.y); }

    // Angles in radians, clockwise, 0 to the right.
    double rotation() const { return _rotation; }
    void setRotation(double rotation);
    bool ignoreRotation = false;

    // The heading to which the entity turns, the shorter way round.
    double targetRotation() const { return _startRotation + _rotationDelta; }
    void setTargetRotation(double rotation);
    // `share` of the turn is done, 0 to 1
    void turn(double share) { setRotation(_startRotation + _rotationDelta * share); }

    int layer() const { return _layer; }  // a LayerEnum; in the sky, the index of a BackgroundLayer
    int depth() const { return _depth; }  // order within its layer; -1: above all that have a depth
    void setDepth(int depth);

    // RenderSystem must update the place of the display object, or its order among its neighbours.
    bool dirty = true;
    bool depthDirty = false;

    void addLink(Position& child);
    void removeLink(Position& child);
    Position* linkedTo() const { return _parent; }

private:
    void unlink();

    double _x = 0;
    double _y = 0;
    double _rotation = 0;
    double _startRotation = 0;
    double _rotationDelta = 0;
    int _layer = 10;
    int _depth = -1;
    Position* _parent = nullptr;
    std::vector<Position*> _links;
};
