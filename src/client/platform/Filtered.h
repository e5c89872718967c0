#pragma once
#include "platform/Bitmap.h"

// A part of a bitmap with filters applied. All images that show the same part with the same size and filters share it.
struct Bitmap::Filtered {
    std::vector<Filter> filters;
    Rectangle region;
    std::optional<Rectangle> grid;
    double width = 0;
    double height = 0;

    Spot spot = {};
    unsigned version = 0;  // the bitmap's _version to which the filters were applied
    double margin = 0;
};
