/*
 * Stores place, heading and depth, and passes changes on to linked positions. Links get the same
 * coordinates and heading, without an offset, but keep their difference in depth. Both ends of a
 * link hold plain pointers, so unlink() clears them before a position goes away.
 */
#include "game/entity/components/shared/Position.h"

#include <cmath>

Position::~Position() {
    unlink();
}

void Position::init(double x, double y, double rotation, int layer) {
    move(x, y);
    setRotation(rotation);
    _startRotation = _rotation;
    _layer = layer;
}

// Servers may send coordinates or headings that are no finite numbers. These are ignored.
void Position::move(double x, double y) {
    if (!std::isfinite(x) || !std::isfinite(y)) return;
    _x = x;
    _y = y;
    dirty = true;
    for (Position* link : _links) link->move(x, y);
}

void Position::setRotation(double rotation) {
    if (ignoreRotation || !std::isfinite(rotation)) return;
    _rotation = rotation;
    dirty = true;
    for (Position* link : _links) link->setRotation(rotation);
}

void Position::setTargetRotation(double rotation) {
    _startRotation = _rotation;
    double difference = rotation - _rotation;
    // Wraps the difference into -pi to pi: from 3 to -3 radians it is -6, which becomes about
    // 0.28.
    _rotationDelta = std::atan2(std::sin(difference), std::cos(difference));
}

void Position::setDepth(int depth) {
    // Needs the old _depth: going from 5 to 10 takes a link from 7 to 12.
    for (Position* link : _links) link->setDepth(depth + link->_depth - _depth);
    _depth = depth;
    depthDirty = true;
}

void Position::addLink(Position& child) {
    child._parent = this;
    _links.push_back(&child);
}

void Position::removeLink(Position& child) {
    if (std::erase(_links, &child)) child._parent = nullptr;
}

void Position::unlink() {
    if (_parent) _parent->removeLink(*this);
    for (Position* link : _links) link->_parent = nullptr;
    _links.clear();
}
