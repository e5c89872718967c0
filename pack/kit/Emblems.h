#pragma once
#include <string>

#include "pack/kit/Canvas.h"

// The emblems of peoples ("VUR", "SOV", "ROZ", "CAS") and corporations ("Starwind", …).
void drawEmblem(Canvas& canvas, const std::string& whose, Point center, double size);
std::uint32_t emblemColor(const std::string& whose);
