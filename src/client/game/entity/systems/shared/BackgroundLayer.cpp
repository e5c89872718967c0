/*
 * Stores the pictures of one sky layer and finds those that a view touches. add() enters each item
 * in a map that owns it and in an R-tree that knows its rectangle; a query asks the tree for ids
 * and looks them up in the map.
 */
#include "game/entity/systems/shared/BackgroundLayer.h"

#include <algorithm>

#include "platform/DeviceMetrics.h"

namespace {
constexpr double SCALES[] = {1, 1, 1, 0.5, 0.75, 1, 1.1, 1.1, 1, 1};
}

const std::vector<double>& BackgroundLayer::speeds() {
    static const std::vector<double> speeds{0.005, 0.009, 0.01, 0.025, 0.03, 0.035, 0.13, 0.15, 0.25, 0.35};
    return speeds;
}

// Counting from index * 10000 keeps ids apart between layers: layer 2 starts with "bg20001". At
// speed 0.01, a scene 5000 wide adds 50 to the screen's width.
BackgroundLayer::BackgroundLayer(int index, double sceneWidth, double sceneHeight)
    : _index(index),
      _count(index * 10000),
      _width(DeviceMetrics::MAX_WIDTH_PIXELS + sceneWidth * parallaxSpeed()),
      _height(DeviceMetrics::MAX_HEIGHT_PIXELS + sceneHeight * parallaxSpeed()) {}

const BackgroundItem& BackgroundLayer::add(const char* type, const std::string& label, double width, double height,
                                           double x, double y, double scale) {
    scale *= SCALES[_index];
    std::string id = "bg" + std::to_string(++_count);
    BackgroundItem item{id, type, label, _index, x, y, width * scale, height * scale, scale};
    _tree.addRRectangle({x, y, x + item.width, y + item.height}, id);
    return _items.emplace(id, std::move(item)).first->second;
}

void BackgroundLayer::tile(const char* type, const std::string& label, double width, double height, Point growth) {
    const Point before = _tiled;
    _tiled = {std::max(before.x, _width + growth.x), std::max(before.y, _height + growth.y)};
    if (_tiled == before) return;
    // The grid always starts at 0, so new tiles line up with old ones. If 1024 wide tiles reach
    // 3000 and the limit grows to 3200, only the column at 3072 is added.
    for (double y = 0; y <= _tiled.y; y += height)
        for (double x = 0; x <= _tiled.x; x += width)
            if (x > before.x || y > before.y) add(type, label, width, height, x, y);
}

std::vector<const BackgroundItem*> BackgroundLayer::getItemsByRect(double x, double y, double width,
                                                                   double height) const {
    // Only the position is scaled: at speed 0.025, a view at 2000 starts at 50 in the layer.
    x *= parallaxSpeed();
    y *= parallaxSpeed();
    std::vector<const BackgroundItem*> found;
    for (const std::string& id : _tree.contains({x, y, x + width, y + height})) found.push_back(&_items.at(id));
    return found;
}
