#include "model/sector/SceneModel.h"

#include "platform/DeviceMetrics.h"

void SceneModel::init() {
    changeResolution();
}

void SceneModel::buildScene(double width, double height) {
    _bounds = {0, 0, width, height};
    _ready = true;
    setFocus(width / 2, height / 2);
}

void SceneModel::cleanup() {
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
    _viewArea.x = std::max(0.0, _focus.x + dx - halfWidth);
    _viewArea.y = std::max(0.0, _focus.y + dy - halfHeight);
    // The last unit of the scene is never shown. A scene smaller than the screen is aligned to its far edge.
    if (_viewArea.right() >= _bounds.width) _viewArea.x = _bounds.width - 1 - _viewArea.width;
    if (_viewArea.bottom() >= _bounds.height) _viewArea.y = _bounds.height - 1 - _viewArea.height;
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
