#pragma once
#include "pack/solid/Vec.h"

// The look of a surface. Every hull, building and icon uses about a dozen materials.
struct Material {
    Vec color;
    float shine = 0.25f;
    float gloss = 24;  // the higher, the narrower the highlight
    float plateSize = 9;
    float plates = 1;    // how clearly the lines between plates show
    float edges = 1;     // how bright edges are
    bool metal = false;  // highlights have the material's own colour
    Vec glow;            // light that the surface emits

    // Rows of lit windows, on upright faces only. `windows` is their colour.
    Vec windows;
    float windowWidth = 0;
    float windowHeight = 0;
    float windowsLit = 0;  // share of the windows that are lit

    int mark = 0;  // tells paint rules which surfaces are meant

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

// A material that emits light. Typical strengths: light strips 1.0 to 1.7, engines 2 to 3.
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
