#pragma once
#include "ui/kit/Widget.h"

class IPrototype;

// A blueprint that was found, in a frame of its rarity's colour.
class BlueprintPicture : public Widget {
public:
    BlueprintPicture(Point at, const IPrototype& blueprint);
    void showParts(int collected, bool shines);  // beneath it: how many the player has

private:
    const int _parts;
};
