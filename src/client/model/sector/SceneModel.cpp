/*
 * Keeps the visible rectangle inside the scene while the focus, the zoom or the screen's size
 * changes. While a scene is ready, each change ends in adjustFocus, which limits the view and then
 * derives the focus from it, so that the two agree.
 */
#include "model/sector/SceneModel.h"

#include <algorithm>

#include "platform/DeviceMetrics.h"

namespace {

// Returns where the view must begin so that it stays within the scene, whose last unit is never shown. A scene smaller
// than the screen is centred.
double keepWithin(double sceneLength, double begin, double viewLength) {
    // For a scene of 1000 and a view of 200, last is 799: a begin of 850 becomes 799, and -20
    // becomes 0.
    const double last = sceneLength - 1 - viewLength;
    if (last < 0) return last / 2;
    return begin + viewLength >= sceneLength ? last : std::max(0.0, begin);
}

}  // namespace

void SceneModel::init() {
    changeResolution();
}

void SceneModel::buildScene(double width, double height) {
    _bounds = {0, 0, width, height};
    _ready = true;
    setFocus(width / 2, height / 2);
}

void SceneModel::cleanup() {
    // Must come before setZoom, which would otherwise limit the focus to the emptied bounds.
    _ready = false;
    _bounds = {};
    setZoom(1);
}

void SceneModel::setFocus(double x, double y) {
    _focus = {x, y};
    adjustFocus(0, 0);
}

void SceneModel::adjustFocus(double dx, double dy) {
    double halfWidth = DeviceMetrics::WIDTH_PIXELS() * 0.5 / _zoom;
    double halfHeight = DeviceMetrics::HEIGHT_PIXELS() * 0.5 / _zoom;
    _viewArea.x = keepWithin(_bounds.width, _focus.x + dx - halfWidth, _viewArea.width);
    _viewArea.y = keepWithin(_bounds.height, _focus.y + dy - halfHeight, _viewArea.height);
    _focus = {_viewArea.x + halfWidth, _viewArea.y + halfHeight};
}

void SceneModel::changeResolution() {
    _viewArea.width = DeviceMetrics::WIDTH_PIXELS() / _zoom;
    _viewArea.height = DeviceMetrics::HEIGHT_PIXELS() / _zoom;
    if (_ready) adjustFocus(0, 0);
}

void SceneModel::setZoom(double zoom) {
    _zoom = zoom;
    changeResolution();
}
