#pragma once

// The place of a picture on the graphics card. It is void once its era is over: see Renderer.
struct Spot {
    int texture = -1;
    int layer = 0;
    unsigned era = 0;
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
    int id() const { return texture << 8 | layer; }
};
