#pragma once
#include "platform/Bitmap.h"

// A part of a bitmap after its filters, made once for all images that show it so.
struct Bitmap::Filtered {
    std::vector<Filter> filters;
    Rectangle region;
    std::optional<Rectangle> grid;
    double width = 0;
    double height = 0;

    Spot spot = {};
    unsigned version = 0;  // of the bitmap
    double margin = 0;
};
