#pragma once
#include "ui/kit/BitmapButton.h"

// A pip for each page between two arrows. Pages that nobody has read yet are marked; a single page has no pips.
class PipComponent : public Widget {
public:
    using Turned = std::function<void(int page)>;
    PipComponent(Point place, Turned turned);
    void show(const std::vector<bool>& read, int page);  // tells nobody

private:
    const Turned _turned;
};
