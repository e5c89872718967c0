#pragma once
#include "ui/kit/BitmapButton.h"

// Dots for the pages of a window, between two arrows. Unread pages are marked. A single page has no dots.
class PipComponent : public Widget {
public:
    using Turned = std::function<void(int page)>;
    PipComponent(Point place, Turned turned);
    // `read` tells for each page whether it was read; doesn't call the listener
    void show(const std::vector<bool>& read, int page);

private:
    const Turned _turned;
};
