#pragma once
#include "ui/kit/Widget.h"

class IPrototype;

// The picture of a blueprint, in a frame in the colour of its rarity.
class BlueprintPicture : public Widget {
public:
    BlueprintPicture(Point at, const IPrototype& blueprint);
    // shows below the picture how many parts the player has; `shines` adds a pulsing glow
    void showParts(int collected, bool shines);

private:
    const int _parts;
};
