#pragma once
#include <string>

#include "pack/core/Image.h"
#include "pack/solid/Solid.h"

// Who is shown. Everybody wears a helmet and a suit: nobody in this world shows a bare face.
struct Bust {
    std::string race;  // "Terran", …, "Castovar", "Zido", "Reruda"
    int variant = 0;   // 0 to 7: colors and what the helmet carries; from 4 on he holds an office
    std::string mood;  // of Zido, whose face is a screen: "", "Smile", "Flirty", "Surprised"
};

// Looks along x; the neck stands on the origin.
Solid bust(const Bust& who);
bool isRace(const std::string& name);
int lightOf(const std::string& race);  // the color of its lamps
float rimOf(const std::string& race);  // how strongly that light falls on its shoulder

struct Framing {
    int width;
    int height;
    double units;  // of the bust from left to right: 78 shows head and shoulders
    bool backdrop;
    double head = 0.47;  // how far down the head's middle stands
    int light = 0;       // of the backdrop; the race's own if 0
};
Image portrait(const Bust& who, const Framing& framing);
