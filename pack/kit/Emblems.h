#pragma once
#include <string>

#include "pack/kit/Canvas.h"

// The signs under which peoples ("VUR", "SOV", "ROZ", "CAS") and corporations ("Starwind", …) sail.
void drawEmblem(Canvas& canvas, const std::string& whose, Point center, double size);
std::uint32_t emblemColor(const std::string& whose);
