#pragma once
#include <map>
#include <string>

#include "pack/kit/Canvas.h"
#include "pack/lists/Orders.h"

using Drawings = std::map<std::string, void (*)(Canvas&, const PictureOrder&)>;
Drawings buttonDrawings();
Drawings panelDrawings();
Drawings windowDrawings();
Drawings markDrawings();
Drawings thingDrawings();

// Draws on a canvas of the order's size. Throws for an unknown drawing.
void drawSkin(Canvas& canvas, const PictureOrder& order);
