#pragma once
#include <vector>

#include "base/Object.h"
#include "platform/Geometry.h"

// Where an entity stands in the world, which way it faces, and above what it lies. What is linked to it follows.
class Position : public Object {
public:
    ~Position() override;
    void init(double x, double y, double rotation = 0, int layer = 10);
    void destroy() override { unlink(); }

    double x() const { return _x; }
    double y() const { return _y; }
    Point point() const { return {_x, _y}; }
    void move(double x, double y);

    // Angles in radians, clockwise, 0 to the right.
    double rotation() const { return _rotation; }
    void setRotation(double rotation);
    bool ignoreRotation = false;

    // Where it is turning to, by the shorter way.
    double targetRotation() const { return _startRotation + _rotationDelta; }
    void setTargetRotation(double rotation);
    void turn(double share) { setRotation(_startRotation + _rotationDelta * share); }  // of the way, 0 to 1

    int layer() const { return _layer; }  // LayerEnum
    int depth() const { return _depth; }  // within its layer; what has none, -1, lies on top
    void setDepth(int depth);

    // The render system has to place it anew, or to put it among its neighbours anew.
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
