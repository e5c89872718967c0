#pragma once
#include <map>
#include <string>

#include "pack/kit/Orders.h"

using Drawings = std::map<std::string, void (*)(Canvas&, const Order&)>;
Drawings buttonDrawings();
Drawings panelDrawings();
Drawings windowDrawings();
Drawings markDrawings();
Drawings thingDrawings();

// Draws on a canvas of the order's size. Throws for an unknown drawing.
void drawSkin(Canvas& canvas, const Order& order);
