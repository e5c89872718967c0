#pragma once
#include <string_view>

#include "pack/kit/Canvas.h"

// Small signs of one colour, made of lines and plain shapes, for buttons and badges.
void drawSign(Canvas& canvas, std::string_view name, Point center, double size, Shade shade);
// The same sign with a shadow beneath it.
void drawRaisedSign(Canvas& canvas, std::string_view name, Point center, double size, std::uint32_t color);
