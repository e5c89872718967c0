#pragma once
#include <vector>

#include "pack/core/Image.h"
#include "pack/solid/Vec.h"

// A picture in linear light with premultiplied alpha, and the pixel at which the model's origin lies. Glow adds light
// without covering the background.
class Sprite {
public:
    struct Pixel {
        Vec light;
        float alpha = 0;
    };

    Sprite() = default;
    Sprite(int width, int height, double originX = 0, double originY = 0)
        : originX(originX), originY(originY), _width(width), _height(height), _pixels(std::size_t(width) * height) {}

    int width() const { return _width; }
    int height() const { return _height; }
    Pixel& at(int x, int y) { return _pixels[std::size_t(y) * _width + x]; }
    const Pixel& at(int x, int y) const { return _pixels[std::size_t(y) * _width + x]; }

    // draws `top` with its origin at (x, y), counted from this sprite's upper left corner
    void lay(const Sprite& top, double x, double y, double strength = 1);

    Image image() const;
    // A picture of the given size, with the origin at (x, y).
    Image image(int width, int height, double x, double y) const;

    double originX = 0;
    double originY = 0;

private:
    int _width = 0;
    int _height = 0;
    std::vector<Pixel> _pixels;
};

// The response of film: maps linear light to a colour value, 0 to 1.
float developed(float light);

// Gaussian blur of a picture with `channels` numbers per pixel.
void soften(std::vector<float>& values, int width, int height, int channels, double deviation);
