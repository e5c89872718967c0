#pragma once
#include "pack/solid/Vec.h"

// What a surface is made of. Every hull, building and icon is painted with a dozen of these.
struct Material {
    Vec color;
    float shine = 0.25f;
    float gloss = 24;  // how narrow the shine is
    float plateSize = 9;
    float plates = 1;    // how clearly plates and their lines show
    float edges = 1;     // how clearly edges catch the light
    bool metal = false;  // shines in its own colour
    Vec glow;            // light that it gives

    // Lit windows in rows, on upright faces only.
    Vec windows;
    float windowWidth = 0;
    float windowHeight = 0;
    float windowsLit = 0;  // 0 to 1

    int mark = 0;  // for paint rules that single it out

    bool operator==(const Material&) const = default;
};

inline Material plated(int rgb, double shine, double gloss, double plateSize, double plates = 1) {
    Material material;
    material.color = linear(rgb);
    material.shine = float(shine);
    material.gloss = float(gloss);
    material.plateSize = float(plateSize);
    material.plates = float(plates);
    return material;
}

// Light strips take 1.0 to 1.7, engines 2 to 3.
inline Material lamp(int rgb, double strength) {
    Material material = plated(0, 0, 10, 9, 0);
    material.glow = linear(rgb) * float(strength);
    material.edges = 0;
    return material;
}

inline Material glass(int rgb = 0x0A1622, double shine = 1.2, double gloss = 90) {
    return plated(rgb, shine, gloss, 9, 0);
}

inline Material withWindows(Material material, Vec light, double width, double height, double lit) {
    material.windows = light;
    material.windowWidth = float(width);
    material.windowHeight = float(height);
    material.windowsLit = float(lit);
    return material;
}
