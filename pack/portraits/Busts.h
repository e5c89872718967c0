#pragma once
#include <string>

#include "pack/core/Image.h"
#include "pack/solid/Solid.h"

// Who is shown. All wear a helmet and a suit: this world shows no bare faces.
struct Bust {
    std::string race;  // "Terran", …, "Castovar", "Zido", "Reruda"
    int variant = 0;   // 0 to 7: decides colours and what the helmet carries; from 4 on, a chain of office
    // of Zido, whose face is a screen: "Smile", "Flirty", "Surprised"; any other text gives a calm face
    std::string mood;
};

// The model looks along x, with its neck at the origin.
Solid bust(const Bust& who);
bool isRace(const std::string& name);
int lightOf(const std::string& race);  // 0xRRGGBB, the colour of the race's lamps
float rimOf(const std::string& race);  // strength of the lamps' light on the shoulder

struct Framing {
    int width;
    int height;
    double units;  // width of the part that is shown, in units of the model: 78 shows head and shoulders
    bool backdrop;
    double head = 0.47;  // position of the head's middle, as a share of the height from the top
    int light = 0;       // colour of the backdrop's light, 0 for the race's own
};
Image portrait(const Bust& who, const Framing& framing);
