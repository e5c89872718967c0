#pragma once
#include "base/Signal.h"

struct Rectangle;

// Another part of the world has become visible: the background is adjusted. The whole client shares one instance.
class QuadrantSignal : public Object, public Signal<const Rectangle&> {
public:
    void visibleHashChanged(const Rectangle& visible) { dispatch(visible); }
};
