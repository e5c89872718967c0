#pragma once
#include "base/Signal.h"

struct Rectangle;

// Another part of the world has come into view: the background follows it. One serves the whole client.
class QuadrantSignal : public Object, public Signal<const Rectangle&> {
public:
    void visibleHashChanged(const Rectangle& visible) { dispatch(visible); }
};
