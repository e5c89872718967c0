#pragma once
#include <string_view>

#include "pack/kit/Canvas.h"

// Small signs of one color, made of strokes and plain shapes: what buttons and badges say without words.
void drawSign(Canvas& canvas, std::string_view name, Point center, double size, Shade shade);
// The same above its shadow.
void drawRaisedSign(Canvas& canvas, std::string_view name, Point center, double size, std::uint32_t color);
