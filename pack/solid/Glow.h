#pragma once
#include <functional>
#include <string>
#include <vector>

#include "pack/solid/Sprite.h"

// Light without a body: beams, sparks, flames, halos. Coordinates are pixels from the sprite's origin.

void addDot(Sprite& sprite, double x, double y, double radius, Vec light, double flat = 1);
// A small bright heart in a wide faint halo, as a lamp looks through a lens.
void addFlash(Sprite& sprite, double x, double y, double radius, Vec light, double flat = 1);
// Fades across its width, and from one strength to the other along its way.
void addLine(Sprite& sprite, double x0, double y0, double x1, double y1, double width, Vec light, double from = 1,
             double to = 1);
// A crooked line that forks. Bends more the higher `wild` is.
void addBolt(Sprite& sprite, double x0, double y0, double x1, double y1, double width, Vec light, double wild,
             const std::string& name);
// Light for every pixel, worked out from its place.
void addField(Sprite& sprite, const std::function<Vec(double x, double y)>& light);
