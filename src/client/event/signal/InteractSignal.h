#pragma once
#include <string_view>

#include "base/Signal.h"

// The view of the world was moved, zoomed or resized. The whole client shares one instance.
class InteractSignal : public Object, public Signal<std::string_view, double, double> {
public:
    static constexpr const char* SCROLL = "scroll";
    static constexpr const char* ZOOM = "zoom";
    static constexpr const char* RESOLUTION_CHANGE = "resolutionChange";

    void scroll(double x, double y) { dispatch(SCROLL, x, y); }  // a position or an offset, depending on the sender
    void zoom(double zoom) { dispatch(ZOOM, zoom, 0); }
    void resolutionChange() { dispatch(RESOLUTION_CHANGE, 0, 0); }
};
