#pragma once
#include "base/Geometry.h"
#include "model/Model.h"

// The part of the world that is visible, in world units. It can't be moved out of the scene.
class SceneModel : public Model {
public:
    void init() override;

    void buildScene(double width, double height);
    void cleanup();
    bool ready() const { return _ready; }
    const Rectangle& bounds() const { return _bounds; }  // size 0 if there is no scene

    // Call these two only while ready(): they limit the view to the scene's bounds.
    void setFocus(double x, double y);
    void adjustFocus(double dx, double dy);

    Point focus() const { return _focus; }  // the point in the middle of the screen
    const Rectangle& viewArea() const { return _viewArea; }
    double zoom() const { return _zoom; }  // pixels per world unit
    void setZoom(double zoom);
    void changeResolution();  // called when the screen's size has changed

private:
    Rectangle _bounds;
    Rectangle _viewArea;
    Point _focus;
    double _zoom = 1;
    bool _ready = false;
};
