#pragma once
#include "model/Model.h"
#include "platform/Geometry.h"

// The part of the world that is on screen, in the units of the world. It stays inside the scene.
class SceneModel : public Model {
public:
    void init() override;

    void buildScene(double width, double height);
    void cleanup();
    bool ready() const { return _ready; }
    const Rectangle& bounds() const { return _bounds; }  // of no size while there is no scene

    // Only while there is a scene.
    void setFocus(double x, double y);
    void adjustFocus(double dx, double dy);

    Point focus() const { return _focus; }  // in the middle of the screen
    const Rectangle& viewArea() const { return _viewArea; }
    double zoom() const { return _zoom; }  // pixels in a unit
    void setZoom(double zoom);
    void changeResolution();  // the screen has another size

private:
    Rectangle _bounds;
    Rectangle _viewArea;
    Point _focus;
    double _zoom = 1;
    bool _ready = false;
};
