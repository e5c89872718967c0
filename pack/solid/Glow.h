#pragma once
#include <functional>
#include <string>
#include <vector>

#include "pack/solid/Sprite.h"

// Light without a surface: beams, sparks, flames, halos. Coordinates are pixels from the sprite's origin.

void addDot(Sprite& sprite, double x, double y, double radius, Vec light, double flat = 1);
// A small bright spot in a wide faint halo, like a lamp seen through a lens.
void addFlash(Sprite& sprite, double x, double y, double radius, Vec light, double flat = 1);
// A line that fades towards its sides. Its strength changes from `from` to `to` along the way.
void addLine(Sprite& sprite, double x0, double y0, double x1, double y1, double width, Vec light, double from = 1,
             double to = 1);
// A crooked line with forks, like lightning. The higher `wild` is, the more it bends. `name` seeds its shape.
void addBolt(Sprite& sprite, double x0, double y0, double x1, double y1, double width, Vec light, double wild,
             const std::string& name);
// Adds light(x, y) to every pixel.
void addField(Sprite& sprite, const std::function<Vec(double x, double y)>& light);
